#pragma once
// Items that report cards of both sorts have: attendance figures, and results for standards and benchmarks.
#include <string>
#include <string_view>

#include "forms/form_items.h"
#include "session/terms.h"

namespace forms {
TermType TermTypeOfShortName(std::string_view);  // "Q1"; none: no such term
std::string NextTermCode(std::string_view);      // "Q2" after "Q1", "Yr" after the last one; others stay

// On the design surface.
std::string AttendanceLabel(const FormItem&), ResultLabel(const FormItem&), CommentLabel(const FormItem&);
void StepAttendance(const Form&, FormItem& copy, bool right);  // the next term; downwards the next figure
}  // namespace forms
