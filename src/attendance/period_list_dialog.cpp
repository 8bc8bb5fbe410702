#include "attendance/period_list_dialog.h"

#include "attendance/count_words.h"
#include "attendance/day_fields.h"
#include "attendance/reason_list.h"
#include "attendance/reasons_cutoffs.h"

namespace {
using Criterion = PeriodAttendanceCriterion;

enum : ItemId {
  detail = 1001,
  summary = 1002,
  fullDays = 1003,
  allReasons = 1063,
  noReasons = 1064,
  fromDay = 1101,
  toDay = 1102,
  number = 1103,
  excused = 2403,
  noun = 2501,
  reasonsLabel = 2502,
  fromDate = 2503,
  toDate = 2504,
  periodLabel = 2505,
  reasonList = 2601,
  period = 2703,
  comparison = 2704,
  total = 2706
};

const char* titleOf(const Criterion& c) {
  return c.Kind == Criterion::Tardies             ? "Tardies"
         : c.Kind == Criterion::AbsencesOrTardies ? "Absences/Tardies"
                                                  : "Absences";
}

std::string countNoun(const Criterion& c) {
  return CountWords(static_cast<CountedKind>(c.Kind), static_cast<CountedExcuse>(c.ExcusedChoice),
                    static_cast<int>(c.NumberValue) == 1 ? Plural::No : Plural::Yes);
}

Fields<Criterion> fieldsOf(const SchoolCalendar& calendar) {
  std::vector<std::string> periods = {"All"};
  for (int n = 0; n <= LastPeriodNumber; ++n) periods.push_back(std::to_string(n));
  return Fields<Criterion>(
      {Field_Day(fromDay, fromDate, &Criterion::FromDay, calendar, 1, Weekday::Whole),
       Field_Day(toDay, toDate, &Criterion::ToDay, calendar, SchoolDayCount, Weekday::Whole),
       Field_Radio(excused, 3, &Criterion::ExcusedChoice), Field_Count(number, &Criterion::NumberValue),
       Field_Choice(comparison, &Criterion::LessGreaterChoice,
                    {"less than or equals", "greater than or equals", "equals"}),
       Field_Choice(total, &Criterion::TotalChoice, {"total", "for a period"}),
       Field_Choice(period, &Criterion::SectionChoice, periods), Field_Check(detail, &Criterion::IncludeStudentDetail),
       Field_Check(summary, &Criterion::IncludeSummary), Field_Check(fullDays, &Criterion::OnlyCountFullDays)});
}
}  // namespace

bool PAListOptionsDialog(Criterion& criterion, bool byPeriod) {
  const auto calendar = SchoolCalendar::load();
  if (!calendar || !ReadReasonsAndCutoffs()) return false;
  const DlgScope dlg(564);
  Criterion edited = criterion;
  Win_SetTitle(dlg, titleOf(edited));
  for (const ItemId item : {reasonsLabel, reasonList, allReasons, noReasons, periodLabel, period, total})
    DlgItem_Show(item, byPeriod);
  for (const ItemId item : {detail, summary}) DlgItem_Show(item, edited.HasFormOptions);
  DlgItem_Show(fullDays, edited.HasFormOptions && !byPeriod);
  Fields<Criterion> fields = fieldsOf(*calendar);
  fields.Show(edited);
  ReasonList reasons({reasonList, allReasons, noReasons}, edited.Reasons);
  DlgItem_SelectText(fromDay);
  Win_Show(dlg);
  for (;;) {
    DlgItem_SetText(noun, countNoun(edited));
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, edited)) continue;
    if (hit == Cancel) return false;
    reasons.Accept(hit);
    if (hit != OK) continue;
    if (!edited.HasFormOptions || edited.IncludeStudentDetail || edited.IncludeSummary) break;
    WarningBox("Please select the student details and/or the summary option.");
  }
  edited.Reasons = reasons.selected();
  criterion = edited;
  return true;
}
