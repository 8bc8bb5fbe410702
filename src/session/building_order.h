#pragma once
// A user's rights in a building go by the building's position in District.ini. The database keeps these positions, so
// that a different copy of the file gives nobody another building's rights.
#include <string>

#include "sql/errors.h"

// `fault` says which building's position differs from the database. Empty: none, or the database has no positions yet.
Rc BuildingOrder_Check(SqlErrorList&, std::string& fault);
Rc BuildingOrder_Keep(SqlErrorList&);  // stores those that it doesn't know yet
