#pragma once
// W
void DesignStudentInfoForms();  // the command: a form is chosen, or a new one begun, and laid out
