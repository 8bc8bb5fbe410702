#pragma once
// Window: Iowa: preschool programs of a student, and groups of grade zero that lack a setting.
#include <array>
#include <string>

#include "sql/tables/Sql_Students.h"

bool EditPreschoolDataDialog(GeneralStudentRow&, const StudentSummaryRecord&);  // false: cancelled
std::string FormatPreschoolSummary(const GeneralStudentRow&);                   // "PK: Prog1-...    PK Funds: HS TI"

struct GradeZeroWarning {
  std::string title;
  std::array<std::string, 4> texts;
  std::string printedTitle;
  std::array<bool, 7> groups{};  // that are listed: KA, KB, KC, KD, EC, HK, KG
};
bool MissingEntryDatesDialog(const GradeZeroWarning&);  // true: go on all the same
