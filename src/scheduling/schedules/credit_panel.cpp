#include "scheduling/schedules/credit_panel.h"

#include <algorithm>

#include "grades/gpa/gpa.h"
#include "platform/fields.h"
#include "session/admin_info.h"
#include "session/rights.h"
#include "session/student_index.h"

namespace scheduling {
namespace {
struct Previous {
  ItemId item;
  float StuSchedGradesRec::*member;
};
constexpr Previous previous[] = {
    {1102, &StuSchedGradesRec::earned}, {1103, &StuSchedGradesRec::attempted}, {1104, &StuSchedGradesRec::gradePoints}};
constexpr ItemId panel = 2516;
constexpr TermType endOfYear = Term::Sem2;

std::string figure(double value) { return Fmt("%0.3f", value); }
std::string average(double value, bool exists) { return exists ? figure(value) : "-----"; }
}  // namespace

void ShowPreviousCredits(const StuSchedGradesRec& schedule) {
  DlgItem_Show(panel, MayRead(Right::Grades));
  if (!MayRead(Right::Grades)) return;
  for (const auto& [item, member] : previous) {
    DlgItem_SetTextNoFocus(item, figure(schedule.*member));
    DlgItem_Enable(item, !CurrentAdminInfo->IsEnableTransCumLink);  // else they come from the transcript
  }
}

void ShowStudentCredits(const StuSchedGradesRec& schedule, int grade) {
  if (!MayRead(Right::Grades)) return;
  const int level = GradeCodeK12Value(grade);
  const Gpa before = gpa(schedule, Counting::ThroughTerm, {.asOf = Term::None, .gradeLevel = level, .carriedIn = true});
  const Gpa year = gpa(schedule, Counting::ThroughTerm, {.asOf = endOfYear, .gradeLevel = level});
  const Gpa total = gpa(schedule, Counting::ThroughTerm, {.asOf = endOfYear, .gradeLevel = level, .carriedIn = true});
  const double earned = credits(schedule, endOfYear, level);
  const std::pair<ItemId, std::string> texts[] = {{2702, average(before.gpa, before.gpa != 0)},
                                                  {2703, figure(std::max(earned - schedule.earned, 0.0))},
                                                  {2704, figure(year.attempted)},
                                                  {2705, figure(year.points)},
                                                  {2706, average(year.gpa, year.attempted != 0)},
                                                  {2707, figure(earned)},
                                                  {2708, figure(total.attempted)},
                                                  {2709, figure(total.points)},
                                                  {2710, average(total.gpa, total.attempted != 0)}};
  for (const auto& [item, text] : texts) DlgItem_SetText(item, text);
}

bool IsPreviousCredit(ItemId item) { return std::ranges::count(previous, item, &Previous::item) > 0; }

void TakePreviousCredit(ItemId item, StuSchedGradesRec& schedule) {
  const double thousandths = static_cast<double>(FieldText_Decimal(item, 3).value_or(0));
  schedule.*std::ranges::find(previous, item, &Previous::item)->member = static_cast<float>(thousandths / 1000);
}
}  // namespace scheduling
