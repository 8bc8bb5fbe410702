#include "lists/windows/column_criteria.h"

#include <algorithm>

#include "attendance/count_words.h"
#include "attendance/day_fields.h"
#include "attendance/period_list_dialog.h"
#include "lists/windows/status_date_dialog.h"
#include "platform/days.h"
#include "platform/dialogs.h"
#include "reports/grading_period.h"
#include "session/codes/code_items.h"
#include "session/codes/test_codes.h"
#include "session/preferences.h"

namespace {
// "At least" or "From ... to": two radio buttons and three fields, each with consecutive item numbers. Typing selects
// the button, and the other one's scores become 0.
class ScoreItems {
 public:
  ScoreItems(ItemId firstRadio, ItemId firstField, int decimals)
      : radio_(firstRadio), atLeast_(firstField), from_(firstField + 1), to_(firstField + 2), decimals_(decimals) {}

  void Show(ScoreRange& range, ItemId typing = 0) const {
    if (range.rule == ScoreRange::AtLeast)
      range.from = range.to = 0;
    else
      range.atLeast = 0;
    Radio_Check(radio_, range.rule == ScoreRange::AtLeast ? 1 : 2);
    for (const auto& [item, score] : {std::pair(atLeast_, range.atLeast), {from_, range.from}, {to_, range.to}})
      if (item != typing) DlgItem_SetTextNoFocus(item, Fmt("%.*f", decimals_, score));
  }

  void Accept(ItemId hit, ScoreRange& range) const {
    if (hit == radio_ || hit == radio_ + 1) {
      range.rule = hit == radio_ ? ScoreRange::AtLeast : ScoreRange::FromTo;
      Show(range);
      Enter(range);
    } else if (hit >= atLeast_ && hit <= to_ && Dlg_Event().what == DlgEvent::Changed) {
      range.rule = hit == atLeast_ ? ScoreRange::AtLeast : ScoreRange::FromTo;
      double& score = hit == atLeast_ ? range.atLeast : hit == from_ ? range.from : range.to;
      score = Num_RoundDecimals(LeadingNumber(DlgItem_GetText(hit)).value_or(0), decimals_);
      if (Radio_Get(radio_, 2) != range.rule) Show(range, hit);
    }
  }

  bool IsComplete(const ScoreRange& range) const {  // for OK. False: the user is back in the field
    const std::vector<ItemId> asked =
        range.rule == ScoreRange::AtLeast ? std::vector<ItemId>{atLeast_} : std::vector<ItemId>{from_, to_};
    const auto wrong = std::ranges::find_if(
        asked, [&](ItemId item) { return !DlgItem_GetText(item).empty() && !FieldText_Decimal(item, decimals_); });
    if (wrong != asked.end()) DlgItem_Refuse(*wrong, "Enter a number, such as 2.5.");
    return wrong == asked.end();
  }

  void Enter(const ScoreRange& range) const {
    DlgItem_SelectText(range.rule == ScoreRange::AtLeast ? atLeast_ : from_);
  }

 private:
  ItemId radio_, atLeast_, from_, to_;
  int decimals_;
};

namespace days {
constexpr int form = 399, comparisons = 4400;
constexpr ItemId countItem = 1101, unitItem = 2501;

Field<DaysCountCriterion> countField() {
  return {.item = countItem,
          .show = [](const DaysCountCriterion& days) { FieldText_Show(countItem, days.howMany, 3); },
          .take =
              [](DaysCountCriterion& days) {
                const bool isNumber = FieldText_Decimal(countItem, 1).has_value();
                if (isNumber) days.howMany = DlgItem_GetText(countItem);
                return isNumber;
              },
          .refused = "Enter a number, such as 10 or 2.5.",
          .typed = true};
}

std::string unitText(const DaysCountCriterion& days, int field) {
  const double count = LeadingNumber(days.howMany).value_or(0);
  return CountWords(field == FieldId::DaysAbsent ? CountedKind::Absences : CountedKind::Tardies,
                    CountedExcuse{days.excused}, count > 1 || count == 0 ? Plural::Yes : Plural::No);
}
}  // namespace days

namespace tests {
using Test = TestScoreCriterion;
constexpr int form = 396, highestGrade = 12;
constexpr ItemId fromDateItem = 1101, toDateItem = 1102, fromGradeItem = 1103, toGradeItem = 1104, hint = 2502,
                 testItem = 2701;

Field<Test> gradeField(ItemId item, int Test::*member) { return Field_Number(item, member, 0, highestGrade); }

void fill(const std::vector<const TestCodeEntry*>& offered, std::string_view code) {
  std::vector<std::string> names;
  for (const TestCodeEntry* test : offered) names.push_back(Combo_Text(test->name));
  if (offered.empty()) names = {"No tests selected"};
  Combo_Fill(testItem, names);
  const auto own = std::ranges::find(offered, FindTestCode(code));
  Combo_SetSelection(testItem, own == offered.end() ? 1 : static_cast<int>(own - offered.begin()) + 1);
  DlgItem_Enable(OK, !offered.empty());
  DlgItem_Show(hint, offered.empty());
}

// False: the cursor is in the field to correct.
bool isComplete(const Test& test) {
  const auto refuse = [](ItemId item, const char* why) {
    DlgItem_Refuse(item, why);
    return false;
  };
  if (test.fromGrade > test.toGrade)
    return refuse(fromGradeItem, "The start grade is bigger than the end grade.  Please reenter the grades.");
  if (!test.fromDate) return refuse(fromDateItem, "Please enter the start date.");
  if (!test.toDate) return refuse(toDateItem, "Please enter the end date.");
  if (test.fromDate > test.toDate)
    return refuse(fromDateItem, "The start date is later than the end date.  Please reenter the dates.");
  return true;
}
}  // namespace tests
}  // namespace

bool DaysCountDialog(DaysCountCriterion& criterion, int field) {
  using Days = DaysCountCriterion;
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return false;
  const DlgScope dialog(days::form);
  if (field == FieldId::TimesTardy) Win_SetTitle(dialog, "Times Tardy");
  Days edited = criterion;
  Fields<Days> fields({Field_Popup(2701, days::comparisons, &Days::comparison), days::countField(),
                       Field_Radio(2403, 3, &Days::excused),
                       Field_Day(1102, 2502, &Days::fromDay, *calendar, 1, Weekday::Whole),
                       Field_Day(1103, 2503, &Days::toDay, *calendar, SchoolDayCount, Weekday::Whole)});
  fields.Show(edited);
  DlgItem_SelectText(days::countItem);
  Win_Show(dialog);
  for (;;) {
    DlgItem_SetText(days::unitItem, days::unitText(edited, field));
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, edited)) continue;
    if (hit == Cancel) return false;
    if (hit == OK) break;
  }
  criterion = edited;
  return true;
}

bool TestScoresInfoDialog(TestScoreCriterion& criterion, const std::vector<const TestCodeEntry*>& offered) {
  using namespace tests;
  const DlgScope dialog(form);
  const DateRule dates{.year = CurrentSchoolYear, .blank = false, .rollOver = true};
  const ScoreItems scores(2401, 1105, 1);
  Test edited = criterion;
  Fields<Test> fields({Field_Date(fromDateItem, &Test::fromDate, dates), Field_Date(toDateItem, &Test::toDate, dates),
                       gradeField(fromGradeItem, &Test::fromGrade), gradeField(toGradeItem, &Test::toGrade),
                       Field_Radio(2403, 3, &Test::testsToQuery), Field_Check(1001, &Test::includeSummary),
                       Field_Check(1002, &Test::includeStudentList)});
  fill(offered, edited.testCode);
  scores.Show(edited);
  fields.Show(edited);
  DlgItem_SelectText(fromDateItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, edited)) continue;
    scores.Accept(hit, edited);
    if (hit == Cancel) return false;
    if (hit == OK && isComplete(edited) && scores.IsComplete(edited)) break;
  }
  edited.testCode = offered.at(static_cast<std::size_t>(Combo_GetSelection(testItem) - 1))->code;
  edited.ritGroup = Test().ritGroup;
  edited.putInOrder();
  edited.toDate = Day_End(edited.toDate);
  criterion = edited;
  return true;
}

bool GpaInfoDialog(GpaCriterion& criterion) {
  constexpr int form = 401;
  constexpr PeriodItems periods{.popup = 2701, .firstRadio = 2401};
  const DlgScope dialog(form);
  const ScoreItems scores(2410, 1101, 3);
  GpaCriterion edited = criterion;
  Fields<GpaCriterion> fields({Field_Radio(2407, 3, &GpaCriterion::calculation)});
  GradingPeriod_Show(periods, edited.markingSystem, edited.period);
  scores.Show(edited);
  fields.Show(edited);
  scores.Enter(edited);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != OK || !scores.IsComplete(edited);) {
    if (hit == Cancel) return false;
    fields.Accept(hit, edited);
    scores.Accept(hit, edited);
    GradingPeriod_Accept(periods, hit, edited.markingSystem, edited.period);
  }
  edited.putInOrder();
  criterion = edited;
  return true;
}

std::optional<ListCriterion> CreateColumnCriterion(const ListField& field, const ListDefinition& list,
                                                   const ListChoices& choices) {
  ListCriterion criterion = NewCriterion(field);
  if (auto* test = std::get_if<TestScoreCriterion>(&criterion.value)) {
    test->fromDate = Date_Today() - 365 * SecondsPerDay;
    test->toDate = Day_End(Date_Now());
    test->includeSummary = !list.prints(FieldId::TestScore);
  }
  if (auto* periods = std::get_if<PeriodAttendanceCriterion>(&criterion.value))
    periods->FromDay = periods->ToDay = GetTodaysDayNumber();
  if (auto* gpa = std::get_if<GpaCriterion>(&criterion.value)) {
    gpa->markingSystem = Preferences.MarkingSystem;
    gpa->period = Preferences.GradingPeriod;
  }
  if (auto* status = std::get_if<Bounds>(&criterion.value)) status->from = Date_ToText(Date_Now());
  if (!EditColumnCriterion(criterion, choices)) return {};
  return criterion;
}

bool EditColumnCriterion(ListCriterion& criterion, const ListChoices& choices) {
  auto& value = criterion.value;
  if (auto* test = std::get_if<TestScoreCriterion>(&value)) return TestScoresInfoDialog(*test, choices.tests);
  if (auto* days = std::get_if<DaysCountCriterion>(&value)) return DaysCountDialog(*days, criterion.field);
  if (auto* periods = std::get_if<PeriodAttendanceCriterion>(&value)) return PAListOptionsDialog(*periods, true);
  if (auto* gpa = std::get_if<GpaCriterion>(&value)) return GpaInfoDialog(*gpa);
  return EnrollmentHistoryStatusDateDialog(std::get<Bounds>(value).from);
}
