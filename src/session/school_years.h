#pragma once
// A school year is called by its first calendar year. Dates end in February 2040, and a year must end before them.
constexpr int FirstSchoolYear = 1990, LastSchoolYear = 2038;
