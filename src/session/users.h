#pragma once
// The program's users, their passwords and rights, in one table for the district. The administrator is not in it: that
// password is in the district's settings.
#include <string>
#include <string_view>

#include "sql/tables/Sql_Privileges.h"

inline constexpr std::string_view AdministratorName = "DEDOZERA";

extern UserPrivileges UserBuffer;
// These tell the user when they fail.
bool ReadUserPrivileges();
bool SaveUserPrivileges(const UserPrivileges&);  // replaces all that are stored

const UserPrivilegeRecord* FindUser(std::string_view userName);  // null: unknown or disabled, or the administrator

// Passwords are stored as salted hashes. Plain text from other programs works until a login replaces it.
std::string HashPassword(std::string_view typed);
bool CheckUserPassword(std::string_view userName,
                       std::string_view typed);  // of a user in UserBuffer, or AdministratorName
void ReplaceOlderPassword(std::string_view userName, std::string_view typed);  // after a correct login: stores its hash
bool AdministratorPasswordMissing();                    // anyone with the SQL login may then choose one
bool SetAdministratorPassword(std::string_view typed);  // in every school year. False: the user has been told
// Opening another year also opens data that belongs to no year. Not committed. False: the user has been told.
bool RequireLoginInOtherYears();
void RequireLoginInEarlierYears();  // at an administrator login, as security may already have been on
