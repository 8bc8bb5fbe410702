#pragma once
// Window: opening a district: the connection, the year, the building and the user.
#include <cstdint>
#include <optional>

#include "sql/connection.h"

enum class WithoutLogin { TakeTheLast, Ask };

std::optional<std::int16_t> ChooseBuilding();  // none: canceled

// Connects, lets the user choose a building (if none is given) and log in, and reads what every module needs. False:
// nothing is open, and the user has been told why or has canceled. `first` is tried before any other login.
bool OpenSession(const SqlConnectionParams& first = {}, WithoutLogin = WithoutLogin::TakeTheLast,
                 std::optional<std::int16_t> building = {});
