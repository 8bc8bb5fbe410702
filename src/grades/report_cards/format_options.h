#pragma once
// How the open building prints its report cards. The options in force are in CurrentAdminInfo.
#include "sql/tables/Sql_SysInfo_Grades.h"

// As stored in ReportCardFormatOptions::FormHeight and the preferences. 0, never set: half a card on a whole page.
struct FormHeight {
  static constexpr std::int16_t Short = 1, Half = 2, Whole = 3, TwoUp = 4, WithAddress = 5;
};

struct RCFormatOptions : ReportCardFormatOptions {
  ReportCardHeaderSeries headings{};  // a line for each CardGrid
  bool operator==(const RCFormatOptions&) const = default;
};
RCFormatOptions DefaultRCFormatOptions();
RCFormatOptions CurrentRCFormatOptions();
void UseRCFormatOptions(const RCFormatOptions&);  // until they are read again

// These tell the user when they fail.
bool ReadRCFormatOptions();
bool SaveRCFormatOptions(const RCFormatOptions&);  // all of them or none

int CardFontPoints(const ReportCardFormatOptions&);
double CardLineSpacing(const ReportCardFormatOptions&);  // in line heights
