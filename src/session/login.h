#pragma once
// From a connection to an open database. Windows ask their questions between the steps:
//   OpenYear, OpenBuilding, ReadAdminInfo_AllBuildings, a login, RefreshMemoryList; CloseSession undoes them all.
#include <string>
#include <string_view>

bool OpenYear();               // what older databases lack is added; false: the user has been told what is missing
void OpenBuilding(int index);  // in BuildingTable; 0: the district
void CloseSession();           // whatever has been opened so far; work that was not committed is undone

// A building is open, or a district that has none. Else one course number means a course of each building.
bool Login_IsOneSchool();

bool LoginWithoutPassword();  // true: the district has switched security off, and the user is in
// False: the user has been told, after a pause. Wrong names and wrong passwords look alike.
bool LogIn(std::string_view userName, std::string_view password);
// Nobody tries a thousand passwords: each wrong one costs a second, and the last of these tries ends the program.
constexpr int PasswordTries = 5;
void Login_PauseAfterWrongPassword();

// In the desktop's keyring, while the district allows it.
std::string Login_SavedPassword(std::string_view userName);                     // empty: none
void Login_SavePassword(std::string_view userName, std::string_view password);  // empty: forgets it
