#pragma once
// A school year is called by its first calendar year. Tables are called by its last two digits.
constexpr int FirstSchoolYear = 1990, LastSchoolYear = 2089;
