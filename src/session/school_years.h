#pragma once
// A school year is named by its first calendar year. Table names have that year's last two digits.
constexpr int FirstSchoolYear = 1990, LastSchoolYear = 2089;
