#pragma once
// Window: "Class Rank End Of:", and the students of one grade by place and by name.
#include <optional>

#include "session/terms.h"

struct ClassRankEndOfChoice {
  TermType term;  // none: the beginning of the year
  int grade;
};
enum class AskGrade { No, Yes };
std::optional<ClassRankEndOfChoice> ClassRankEndOfDialog(AskGrade);  // a chosen period is remembered; none: cancelled

void RunClassRank();  // the command
void ClassRankReport(TermType, int grade);
