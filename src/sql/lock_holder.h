#pragma once
// Finds who keeps others out. A row lock does not tell, but programs leave notes with their users' names.
#include <cstdint>
#include <string>
#include <string_view>

#include "sql/locks.h"

std::string HolderNote_Text(std::string_view table, std::int64_t key, std::string_view user);
std::string Locks_User();  // from Locks_SetHolder

inline constexpr std::int64_t AllRecords = 0;  // in place of a key: the whole table

// Every message about a lock is made here, since all of them say who has it.
struct HeldRecord {
  const TableName& table;
  std::int64_t key;
  std::string what;  // "this student's schedule"
};
// "ANNA has this student's schedule open". If nobody is typing in it, it "is being changed": a command or a save has
// its rows.
std::string HeldText(const HeldRecord&);
void TellHeld(const std::string& text, const HeldRecord&);  // `text` says what can't be done now
// Shows `text` if somebody has it, otherwise `failure`.
void TellHeldOrFailed(const SqlErrorList&, const std::string& text, const HeldRecord&, std::string_view failure);

// Folders above this one know the users and students, and set these when the program starts.
inline std::string (*sqlHolderOf)(const TableName&, std::int64_t key) = nullptr;  // "": nobody is known
// " ANNA has Lee, Ann open.", for tables with rows of students; "": nobody has
inline std::string (*sqlWhoHasOneOpen)(const TableName&, const std::string& where) = nullptr;

// Shows `text`, which says that a whole table can't be locked, and who has it or one of its records.
void TellHeldTable(const TableName&, const std::string& text);

// SqlWaitForRows for the rows of many students: it also tells who has one of them open.
bool SqlWaitForStudents(const TableName&, const std::string& where, const RowLock&, const std::string& message,
                        std::string_view error);
