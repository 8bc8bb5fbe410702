#pragma once
// Who keeps others out. The lock of a row does not tell, but desks leave notes with their names.
#include <cstdint>
#include <string>
#include <string_view>

#include "sql/locks.h"

std::string HolderNote_Text(std::string_view table, std::int64_t key, std::string_view user);
std::string Locks_User();  // of Locks_SetHolder

// The session knows the users and students, and answers these.
inline std::string (*sqlHolderOfAll)(const TableName&) = nullptr;  // who has all of the table; "": nobody who is known
// Who has by now what this desk had left a note of; "": nobody who is known, or there is no note.
inline std::string (*sqlHolderOfNoted)() = nullptr;
// " ANNA has Lee, Ann open.", in a table with rows of students; "": nobody has
inline std::string (*sqlWhoHasOneOpen)(const TableName&, const std::string& where) = nullptr;

// `text` says that all of a table can't be locked. The user also reads who has it, or one of its records.
void TellHeldTable(const TableName&, const std::string& text);

// SqlWaitForRows for the rows of many students: the user reads who has one of them open.
bool SqlWaitForStudents(const TableName&, const std::string& where, const RowLock&, const std::string& message,
                        std::string_view error);
