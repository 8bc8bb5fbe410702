#pragma once
// The steps from a connection to an open database. Windows ask their questions between them: OpenYear, OpenBuilding,
// ReadAdminInfo_AllBuildings, a login, RefreshMemoryList. CloseSession undoes them all.
#include <string>
#include <string_view>

bool OpenYear();               // adds what older databases lack; false: the user has been told what is missing
void OpenBuilding(int index);  // in BuildingTable; 0: the district
void CloseSession();           // closes whatever is open; uncommitted work is undone

// True: a building is open, or a district without any. Otherwise a course number means a course in each building.
bool Login_IsOneSchool();

bool LoginWithoutPassword();  // true: the district has switched security off, and the user is logged in
// False: the user has been told, after a pause. Wrong names and wrong passwords look alike.
bool LogIn(std::string_view userName, std::string_view password);
// Against guessing: each wrong password costs a second, and the last of these tries ends the program.
constexpr int PasswordTries = 5;
void Login_PauseAfterWrongPassword();

// Kept in the desktop's keyring, if the district allows it.
std::string Login_SavedPassword(std::string_view userName);                     // empty: none
void Login_SavePassword(std::string_view userName, std::string_view password);  // empty: forgets it
