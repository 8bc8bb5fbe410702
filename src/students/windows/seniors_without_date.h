#pragma once
// Window: Seniors with No Graduation Date, shown before runs that report the end of the year.
#include <span>

#include "students/records/contacts.h"

// Checks these record numbers. True: no senior lacks the date, and nothing is asked; or the user wants to go on.
bool SeniorsWithoutGradDateDialog(std::span<const int> students, ContactSource&);
