#pragma once
// Who keeps others out. The lock of a row does not tell, but desks leave notes with their names.
#include <cstdint>
#include <string>
#include <string_view>

#include "sql/locks.h"

std::string HolderNote_Text(std::string_view table, std::int64_t key, std::string_view user);
std::string Locks_User();  // of Locks_SetHolder

inline constexpr std::int64_t AllRecords = 0;  // in place of a key: whoever has the whole table

// Every message about a lock is made here, since all of them say who has it.
struct HeldRecord {
  const TableName& table;
  std::int64_t key;
  std::string what;  // "this student's schedule"
};
// "ANNA has this student's schedule open", or, where nobody types in it, that it "is being changed": a command or a
// save has its rows.
std::string HeldText(const HeldRecord&);
void TellHeld(const std::string& text, const HeldRecord&);  // `text` says what can't be done now
// `text` when somebody has it, else `failure`.
void TellHeldOrFailed(const SqlErrorList&, const std::string& text, const HeldRecord&, std::string_view failure);

// The rooms above know the users and students, and answer these from the program's start on.
inline std::string (*sqlHolderOf)(const TableName&, std::int64_t key) = nullptr;  // "": nobody who is known
// " ANNA has Lee, Ann open.", in a table with rows of students; "": nobody has
inline std::string (*sqlWhoHasOneOpen)(const TableName&, const std::string& where) = nullptr;

// `text` says that all of a table can't be locked. The user also reads who has it, or one of its records.
void TellHeldTable(const TableName&, const std::string& text);

// SqlWaitForRows for the rows of many students: the user reads who has one of them open.
bool SqlWaitForStudents(const TableName&, const std::string& where, const RowLock&, const std::string& message,
                        std::string_view error);
