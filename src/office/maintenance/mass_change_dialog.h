#pragma once
// Window: Mass Change Fields, again and again until the user cancels. Meanwhile nobody else can change a student.

void MassChangeFieldsCommand();
