#pragma once
// How messages name students.
#include <span>
#include <string>

#include "sql/lock_holder.h"

inline constexpr const char* OthersAreEditing = "\n\nOther users are editing these students, who were left out:\n\n";
std::string StudentsText(std::size_t count);                      // "1 student", "261 students"
std::string StudentsHereText(std::size_t count);                  // "261 students in Pine Lake High School"
std::string NamesOfStudents(std::span<const int> recordNumbers);  // one per line: the first ten, then how many others
// For HeldText: "Meyer has Adams, Jo open". The table is the one whose rows Meyer's window claims.
HeldRecord HeldStudent(const TableName&, int recordNumber);
