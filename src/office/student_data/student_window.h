#pragma once
// Window: Edit > Enter Student Data and Edit > Edit Student Data: one student at a time, with all that the school
// knows.
#include <cstdint>

enum class StudentWindow : std::uint8_t { Enter, Edit };  // Enter: also adds students
void EditStudentData_Open(StudentWindow);
extern int EditStudentPane;  // the one in front, kept between openings; from 1
