#pragma once
// The program's users, their passwords and rights: one table for the district. The administrator is none of them; that
// password stands in the district's settings.
#include <string>
#include <string_view>

#include "sql/tables/Sql_Privileges.h"

inline constexpr std::string_view AdministratorName = "DEDOZERA";

extern UserPrivileges UserBuffer;
// These tell the user when they fail.
bool ReadUserPrivileges();
bool SaveUserPrivileges(const UserPrivileges&);  // in place of all that are stored

const UserPrivilegeRecord* FindUser(std::string_view userName);  // null: unknown or disabled, or the administrator

// Passwords are kept as hashes with their salt. What other programs have stored as it was typed counts until then.
std::string HashPassword(std::string_view typed);
bool CheckUserPassword(std::string_view userName,
                       std::string_view typed);  // of a user in UserBuffer, or AdministratorName
void ReplaceOlderPassword(std::string_view userName, std::string_view typed);  // after a right login: by its hash
bool AdministratorPasswordMissing();                    // whoever has the SQL login may choose one
bool SetAdministratorPassword(std::string_view typed);  // in every school year. False: the user has been told
// Who opens another year sees and changes also what belongs to no year. Not committed. False: the user has been told.
bool RequireLoginInOtherYears();
void RequireLoginInEarlierYears();  // at a login of the administrator: security may have been switched on before
