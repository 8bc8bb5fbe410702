#pragma once
// Window: Mass Change Fields, again and again until the user cancels.

void MassChangeFieldsCommand();
