#pragma once
// Window: the designer of student information forms.
void DesignStudentInfoForms();  // the command: a form is chosen, or a new one begun, and laid out
