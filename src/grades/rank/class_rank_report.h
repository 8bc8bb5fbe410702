#pragma once
// Window: "Class Rank End Of:", and the report of one grade's students by rank and by name.
#include <optional>

#include "session/terms.h"

struct ClassRankEndOfChoice {
  TermType term;  // none: the beginning of the year
  int grade;
};
enum class AskGrade { No, Yes };
std::optional<ClassRankEndOfChoice> ClassRankEndOfDialog(AskGrade);  // remembers a chosen period; none: canceled

void RunClassRank();  // the command
void ClassRankReport(TermType, int grade);
