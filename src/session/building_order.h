#pragma once
// What a user may do in a building goes by the building's place in District.ini. The database keeps these places, so
// that nobody gets the rights of another building by a copy of the file.
#include <string>

#include "sql/errors.h"

// Which building stands elsewhere than in the database. Empty: none, or the database doesn't know their places.
Rc BuildingOrder_Check(SqlErrorList&, std::string& fault);
Rc BuildingOrder_Keep(SqlErrorList&);  // of those that it doesn't know yet
