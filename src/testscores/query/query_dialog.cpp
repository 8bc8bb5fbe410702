#include "testscores/query/query_dialog.h"

#include "platform/days.h"
#include "platform/fields.h"
#include "session/codes/code_items.h"
#include "session/codes/test_codes.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "testscores/query/query_report.h"
#include "testscores/student_scores.h"

namespace testscores {
namespace {
constexpr int form = 334, bstGradFamily = 11, mcaFamily = 49, highestGrade = 12, highestScore = 999'999'999;
constexpr ItemId startDateField = 1101, startGradeField = 1103, atLeastField = 1105, fromField = 1106, toField = 1107,
                 atLeastButton = 2401, rangeButton = 2402, filterButton = 1061;
constexpr Seconds1904 secondsAYear = 365 * SecondsPerDay;

struct Draft : ScoresQuery {
  int testItem = 0;
  bool operator==(const Draft&) const = default;
};

std::vector<const TestCodeEntry*> testsOffered() {
  std::vector<const TestCodeEntry*> tests = TestCodeListOrder();
  std::erase_if(tests, [](const TestCodeEntry* test) {
    return test->family == bstGradFamily || test->family == mcaFamily || !IsTestCodeInUse(test->code);
  });
  return tests;
}

std::vector<Field<Draft>> fieldsOf(const std::vector<const TestCodeEntry*>& tests) {
  std::vector<std::string> names;
  for (const TestCodeEntry* test : tests) names.push_back(Combo_Text(test->name));
  const DateRule rule{.year = CurrentSchoolYear, .blank = false, .rollOver = true};
  return {Field_Choice(2701, &Draft::testItem, names, 0),
          Field_Date(startDateField, &ScoresQuery::startDate, rule),
          Field_Date(1102, &ScoresQuery::endDate, rule),
          Field_Number(startGradeField, &ScoresQuery::startGrade, 0, highestGrade),
          Field_Number(1104, &ScoresQuery::endGrade, 0, highestGrade),
          Field_Radio(atLeastButton, 2, &ScoresQuery::rule),
          Field_Number(atLeastField, &ScoresQuery::atLeast, 0, highestScore),
          Field_Number(fromField, &ScoresQuery::from, 0, highestScore),
          Field_Number(toField, &ScoresQuery::to, 0, highestScore),
          Field_Check(1001, &ScoresQuery::includeSummary),
          Field_Check(1002, &ScoresQuery::includeStudentList)};
}

// Typing a score chooses its rule, and the other rule's scores become 0.
void followScoreRule(ItemId hit, Draft& draft, Fields<Draft>& fields) {
  const bool typed = Dlg_Event().what == DlgEvent::Changed;
  if (hit == atLeastButton || (typed && hit == atLeastField)) {
    draft.rule = ScoresQuery::AtLeast;
    draft.from = draft.to = 0;
  } else if (hit == rangeButton || (typed && (hit == fromField || hit == toField))) {
    draft.rule = ScoresQuery::FromTo;
    draft.atLeast = 0;
  } else {
    return;
  }
  fields.Update(draft);
  if (hit == atLeastButton || hit == rangeButton) DlgItem_SelectText(hit == atLeastButton ? atLeastField : fromField);
}

bool isInOrder(const Draft& draft) {
  if (draft.endGrade < draft.startGrade) {
    DlgItem_Refuse(startGradeField, "The start grade is bigger than the end grade.  Please reenter the grades.");
    return false;
  }
  if (draft.endDate >= draft.startDate) return true;
  DlgItem_Refuse(startDateField, "The start date is later than the end date.  Please reenter the dates.");
  return false;
}

bool TestScoresQueryDialog(Draft& draft, DemographicFilter& filter) {
  const DlgScope dialog(form);
  const std::vector<const TestCodeEntry*> tests = testsOffered();
  Fields<Draft> fields(fieldsOf(tests));
  fields.Show(draft);
  DlgItem_SelectText(startDateField);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (!fields.Accept(hit, draft)) continue;
    followScoreRule(hit, draft, fields);
    if (hit == filterButton) DemographicFilter_Dialog(filter);
    if (hit == OK && isInOrder(draft)) break;
  }
  draft.putInOrder();
  draft.test = tests.empty() ? "" : tests[draft.testItem]->code;
  return true;
}
}  // namespace
}  // namespace testscores

void RunTestScoresQuery() {
  using namespace testscores;
  if (!MayRead(Right::Grades) || !EnsureTestScoresTable()) return;
  const DateTimeFields now = Date_SecondsToRecord(Date_Now());
  const Seconds1904 today = Date_RecordToSeconds({now.year, now.month, now.day});
  Draft query{{.startDate = today - secondsAYear,
               .endDate = today,
               .includeSummary = Preferences.TestQuerySummary != 0,
               .includeStudentList = Preferences.TestQueryStudentList != 0}};
  DemographicFilter filter;
  while (TestScoresQueryDialog(query, filter)) PreviewScoresQuery(query, filter);
  Preferences.TestQuerySummary = query.includeSummary;
  Preferences.TestQueryStudentList = query.includeStudentList;
}
