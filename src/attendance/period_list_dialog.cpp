#include "attendance/period_list_dialog.h"

#include <algorithm>
#include <numeric>

#include "attendance/day_fields.h"
#include "attendance/reasons_cutoffs.h"
#include "platform/lists.h"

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

constexpr struct Words {
  const char *title, *one, *many;
} kinds[] = {{"Absences", "absence", "absences"},
             {"Tardies", "tardy", "tardies"},
             {"Absences/Tardies", "absent/tardy", "absences/tardies"}};
const Words& wordsOf(const Criterion& c) { return kinds[c.Kind == 2 || c.Kind == 3 ? c.Kind - 1 : 0]; }

std::string countNoun(const Criterion& c) {
  const std::string which = c.ExcusedChoice == Criterion::Excused     ? "excused "
                            : c.ExcusedChoice == Criterion::Unexcused ? "unexcused "
                                                                      : "";
  return which + (static_cast<int>(c.NumberValue) == 1 ? wordsOf(c).one : wordsOf(c).many);
}

Field<Criterion> numberField() {
  return {.item = number,
          .show = [](const Criterion& c) { FieldText_Show(number, std::to_string(static_cast<int>(c.NumberValue))); },
          .take =
              [](Criterion& c) {
                const std::string text = DlgItem_GetText(number);
                const bool valid = text.size() <= 3 && !text.starts_with('-');
                c.NumberValue = valid ? static_cast<double>(Num_FromDecimal(text, 2).value_or(0)) / 100 : 0;
                if (!valid) DlgItem_SetText(number, "0");
                return valid;
              }};
}

Fields<Criterion> fieldsOf(const SchoolCalendar& calendar) {
  std::vector<std::string> periods = {"All"};
  for (int n = 0; n <= LastPeriodNumber; ++n) periods.push_back(std::to_string(n));
  return Fields<Criterion>(
      {Field_Day(fromDay, fromDate, &Criterion::FromDay, calendar, 1, Weekday::Whole),
       Field_Day(toDay, toDate, &Criterion::ToDay, calendar, SchoolDayCount, Weekday::Whole),
       Field_Radio(excused, 3, &Criterion::ExcusedChoice), numberField(),
       Field_Choice(comparison, &Criterion::LessGreaterChoice,
                    {"less than or equals", "greater than or equals", "equals"}),
       Field_Choice(total, &Criterion::TotalChoice, {"total", "for a period"}),
       Field_Choice(period, &Criterion::SectionChoice, periods), Field_Check(detail, &Criterion::IncludeStudentDetail),
       Field_Check(summary, &Criterion::IncludeSummary), Field_Check(fullDays, &Criterion::OnlyCountFullDays)});
}

class ReasonList {
 public:
  explicit ReasonList(const Criterion::ReasonFlags& chosen) {
    std::vector<std::size_t> reasons(chosen.size());
    std::iota(reasons.begin(), reasons.end(), 0);
    List_AllowMany(list_);
    list_.Show(reasons);
    select(chosen);
  }
  void select(const Criterion::ReasonFlags& chosen) {
    for (int row = 0; const bool on : chosen) List_SetSelect(list_, row++, on);
  }
  Criterion::ReasonFlags selected() const {
    Criterion::ReasonFlags chosen{};
    for (const int row : List_SelectedRows(list_)) chosen[static_cast<std::size_t>(row)] = true;
    return chosen;
  }

 private:
  RowList<std::size_t> list_{
      reasonList,
      {{"", 3, Align::Right, [](std::size_t n) { return std::to_string(n); }},
       {"", 0, Align::Left, [](std::size_t n) { return CurrentAdminInfo->ReasonTexts[n].str(); }}}};
};
}  // namespace

bool PAListOptionsDialog(Criterion& criterion, bool byPeriod) {
  const auto calendar = SchoolCalendar::load();
  if (!calendar || !ReadReasonsAndCutoffs()) return false;
  const DlgScope dlg(564);
  Criterion edited = criterion;
  Win_SetTitle(dlg, wordsOf(edited).title);
  for (const ItemId item : {reasonsLabel, reasonList, allReasons, noReasons, periodLabel, period, total})
    DlgItem_Show(item, byPeriod);
  for (const ItemId item : {detail, summary}) DlgItem_Show(item, edited.HasFormOptions);
  DlgItem_Show(fullDays, edited.HasFormOptions && !byPeriod);
  Fields<Criterion> fields = fieldsOf(*calendar);
  fields.Show(edited);
  ReasonList reasons(edited.Reasons);
  DlgItem_SelectText(fromDay);
  Win_Show(dlg);
  for (;;) {
    DlgItem_SetText(noun, countNoun(edited));
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, edited)) continue;
    if (hit == Cancel) return false;
    if (hit == allReasons) reasons.select(Criterion::AllReasons);
    if (hit == noReasons) reasons.select({});
    if (hit != OK) continue;
    if (!edited.HasFormOptions || edited.IncludeStudentDetail || edited.IncludeSummary) break;
    WarningBox("Please select the student details and/or the summary option.");
  }
  edited.Reasons = reasons.selected();
  criterion = edited;
  return true;
}
