#include "scheduling/schedules/credit_panel.h"

#include <algorithm>

#include "grades/gpa/gpa.h"
#include "platform/typed_number.h"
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

std::optional<float> typedIn(ItemId item) {
  const std::optional<int> thousandths = Num_FromTyped(DlgItem_GetText(item), {0, 999'999'999}, 3);
  return thousandths ? std::optional(static_cast<float>(*thousandths / 1000.0)) : std::nullopt;
}

std::string average(double value, bool exists) { return exists ? figure(value) : "-----"; }
}  // namespace

std::vector<Field<StuSchedGradesRec>> PreviousCreditFields() {
  DlgItem_Show(panel, MayRead(Right::Grades));
  std::vector<Field<StuSchedGradesRec>> fields;
  for (const auto& [item, member] : previous) {
    const auto show = [=](const StuSchedGradesRec& schedule) {
      DlgItem_SetTextNoFocus(item, figure(schedule.*member));
    };
    const auto take = [=](StuSchedGradesRec& schedule) {
      const std::optional<float> typed = typedIn(item);
      if (typed) schedule.*member = *typed;
      return typed.has_value();
    };
    fields.push_back({.item = item,
                      .show = show,
                      .take = take,
                      .refused = "Enter a number, such as 12 or 12.5.",
                      .typed = true,
                      .putBack = true,
                      .joined = FieldText_GoesOn});
    DlgItem_Enable(item, !CurrentAdminInfo->IsEnableTransCumLink);  // otherwise they come from the transcript
  }
  return fields;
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

void FollowPreviousCredit(ItemId item, const StuSchedGradesRec& stored, StuSchedGradesRec& schedule) {
  const auto member = std::ranges::find(previous, item, &Previous::item)->member;
  schedule.*member = typedIn(item).value_or(stored.*member);
}
}  // namespace scheduling
