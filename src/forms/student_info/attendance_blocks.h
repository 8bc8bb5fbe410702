#pragma once
// Attendance on student information forms: what a summary counts, and its tables on paper. Summaries of half days can
// be placed and stored, but count and print nothing.
#include <string>
#include <vector>

#include "attendance/period_lists.h"
#include "forms/form_items.h"
#include "forms/form_values.h"

namespace forms {
constexpr int ReasonsLegendKind = 141;
bool IsPeriodSummary(const FormItem&);

PeriodAttendanceCriterion CriterionOf(const FormItem&, int today);  // today: for days that a stored form lacks
void SetCriterion(FormItem&, const PeriodAttendanceCriterion&);
std::string AttendanceItem_SurfaceText(const FormItem&);

// For its period summaries: absences, then tardies, then both.
std::vector<PeriodAttendanceCriterion> CriteriaOf(const Form&, int today);

// For a page procedure, in the item's font.
void drawPeriodSummary(const FormItem&, const Rect& text, const FormValues&);
void drawReasonsLegend(const Rect& text, const FormRun&);  // the reasons that the first criterion counts
}  // namespace forms
