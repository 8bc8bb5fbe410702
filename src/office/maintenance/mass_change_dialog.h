#pragma once
// Window: Mass Change Fields, repeated until the user cancels.

void MassChangeFieldsCommand();
