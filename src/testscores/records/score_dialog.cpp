#include "testscores/records/score_dialog.h"

#include <algorithm>

#include "platform/fields.h"
#include "platform/typed_number.h"
#include "session/codes/code_items.h"
#include "session/codes/test_codes.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/grad_standards.h"

namespace testscores {
namespace {
constexpr int form = 543;
constexpr ItemId familyChoice = 2702, testChoice = 2703, remarkLabel = 2509, dateField = 1101, scoreField = 1103,
                 resultField = 1106, levelField = 1107, commentField = 1108, percentileField = 1109;
constexpr int longestScore = 10, longestResultComment = 40, highestResultScore = 9999;

constexpr DateRule wholeDate{.year = 0, .noYear = NoYear::Refused, .blank = false};

std::string dateRefusal(const ScoreEntry& entry) {
  return FieldText_DateRefusal(dateField, wholeDate,
                               entry.isMainResult()
                                   ? ""
                                   : "Enter a date as month/day/year, such as 9/15/17, or a month of this student's "
                                     "years at school, such as 9/2017.");
}

Field<ScoreEntry> dateOfTest(const ScoreEntry& draft, int gradeNow) {
  const DateRule monthAtSchool{
      .year = 0, .noYear = NoYear::MonthAndYear, .blank = false, .first = CurrentSchoolYear - gradeNow, .past = true};
  const DateRule dayThisYear{.year = CurrentSchoolYear, .blank = false, .past = true};  // "10/24" can be either
  return {.item = dateField,
          .show =
              [](const ScoreEntry& entry) {
                const bool partial = entry.DateType == MonthAndYearOnly || entry.DateType == YearOnly;
                DlgItem_SetTextNoFocus(
                    dateField, partial ? FormatTestScoreDate(entry.Date, entry.DateType) : Date_FieldText(entry.Date));
              },
          .take =
              [=](ScoreEntry& entry) {
                Seconds1904 date = 0;
                if (FieldText_Date(dateField, wholeDate, date) != Typed::Valid &&
                    (entry.isMainResult() || FieldText_Date(dateField, dayThisYear, date) == Typed::Valid ||
                     FieldText_Date(dateField, monthAtSchool, date) != Typed::Valid))
                  return false;
                entry.Date = date;
                entry.DateType = WholeDate;
                return true;
              },
          .typed = true,
          .why = [&draft] { return dateRefusal(draft); }};
}

bool takeScore(ScoreEntry& entry) {
  std::string typed = DlgItem_GetText(scoreField);
  if (entry.isMainResult()) {
    const std::optional<std::int64_t> score =  // cuts off further decimals
        Str_Trim(typed).empty() ? 0 : Num_FromDecimal(typed, entry.isBst() ? 1 : 0);
    if (!score || *score < 0 || *score > highestResultScore) return false;
    typed = std::to_string(*score);
  }
  entry.Score = typed;
  return true;
}

bool takeResult(ScoreEntry& entry) {
  const std::optional<int> result = TextToBstResult(DlgItem_GetText(resultField));
  if (result) entry.Result = static_cast<std::uint8_t>(*result);
  return result.has_value();
}

bool takePercentile(ScoreEntry& entry) {
  const std::string typed = DlgItem_GetText(percentileField);
  if (typed.size() != 2 || !Str_IsDigits(typed)) return false;
  entry.Result = static_cast<std::uint8_t>(Num_FromText(typed));
  return true;
}

bool takeLevel(ScoreEntry& entry) {
  const std::string typed = Str_Trim(DlgItem_GetText(levelField));
  const std::optional<int> level = typed.empty() ? 0 : TextToMcaLevel(typed);
  if (level) entry.ProfLevel = static_cast<std::int16_t>(*level);
  return level.has_value();
}

std::vector<Field<ScoreEntry>> fieldsOf(const ScoreEntry& draft, int gradeNow) {
  using Entry = const ScoreEntry&;
  return {
      dateOfTest(draft, gradeNow),
      Field<ScoreEntry>(Field_Text(1102, &TestScoreRec::Grade)).when([](Entry entry) { return !entry.isBst(); }),
      {.item = scoreField,
       .show = [](Entry entry) { FieldText_Show(scoreField, entry.scoreText(), longestScore); },
       .take = takeScore,
       .typed = true,
       .why =
           [&draft] {
             return draft.isBst() ? "Please enter a test score between 0.0 and 100.0 for percentages or between 0 and "
                                    "999 for scaled score."
                                  : "Please enter a test score between 0 and 9999.";
           }},
      Field_Text(1105, &ScoreEntry::TestName).when(&ScoreEntry::isMainResult),
      {.item = resultField,
       .show = [](Entry entry) { FieldText_Show(resultField, Str_Trim(BstResultToText(entry.Result)), 2); },
       .take = takeResult,
       .typed = true,
       .shown = &ScoreEntry::isBst,
       .why =
           [] {
             return DlgItem_GetText(resultField).size() < 2
                        ? "Please enter a test result: PS, XS, PT, XT, PI, XI, PL, EX, NT, or NP."
                        : "Please enter a test result: PS, PT, PI, PL, XS, XT, XI, EX, NT, or NP.";
           }},
      {.item = percentileField,
       .show = [](Entry entry) { FieldText_Show(percentileField, entry.Result ? Fmt("%02d", entry.Result) : "", 2); },
       .take = takePercentile,
       .refused = "Please enter a valid percentile for this student.",
       .typed = true,
       .shown = &ScoreEntry::isMca},
      {.item = levelField,
       .show = [](Entry entry) { FieldText_Show(levelField, Str_Trim(McaLevelToText(entry.ProfLevel)), 1); },
       .take = takeLevel,
       .refused = "Please enter a valid proficiency level (1,2,3,4,D,E,M,P) for this student.",
       .typed = true,
       .shown = &ScoreEntry::isMca},
      Field_Text(commentField, &TestScoreRec::TestScoresComment)};
}

class ScoreDialog {
 public:
  ScoreDialog(const ScoreEntry& entry, const StudentSummaryRecord& student, std::vector<int> families)
      : student_(student), before_(entry), draft_(entry), families_(std::move(families)) {}

  std::optional<ScoreEntry> run() {
    Win_SetTitle(dialog_, Fmt("%s a Test Score Record for %s %s", isNew() ? "Add" : "Edit", student_.FirstName.c_str(),
                              student_.LastName.c_str()));
    for (const int family : families_) Combo_Append(familyChoice, Combo_Text(TestFamilies[family].name));
    const auto own = std::ranges::find(families_, GetFamilyOfTestCode(draft_.Test.view()));
    Combo_SetSelection(familyChoice, isNew() ? 1 : static_cast<int>(own - families_.begin()) + 1);
    DlgItem_Show(remarkLabel, StateSelector == Iowa);
    listTests();
    DlgItem_SelectText(dateField);
    Win_Show(dialog_);
    for (;;) {
      const ItemId hit = Dlg_Modal();
      if (hit == Cancel) return {};
      const bool accepted = fields_.Accept(hit, draft_);
      if (hit == familyChoice) listTests();  // the box has changed even if a value was refused
      if (hit == testChoice) takeTest();
      if (accepted && hit == OK && isComplete()) return draft_;
    }
  }

 private:
  bool isNew() const { return before_.place < 0; }

  void listTests() {
    tests_ = TestCodesOfFamily(families_[Combo_GetSelection(familyChoice) - 1], isNew());
    Combo_Clear(testChoice);
    int chosen = 1;
    for (int n = 1; const TestCodeEntry* test : tests_) {
      Combo_Append(testChoice, Combo_Text(test->name));
      if (draft_.Test.view() == test->code) chosen = n;
      ++n;
    }
    Combo_SetSelection(testChoice, chosen);
    takeTest();
  }

  void takeTest() {
    const TestCodeEntry& test = *tests_[Combo_GetSelection(testChoice) - 1];
    const ScoreEntry last = draft_;
    draft_.Test = test.code;
    if (!isKindOf(last)) {  // its numbers would mean something else
      const ScoreEntry numbers = isKindOf(before_) ? before_ : ScoreEntry{};
      draft_.Score = numbers.Score;
      draft_.Result = numbers.Result;
      draft_.ProfLevel = numbers.ProfLevel;
    }
    DlgItem_SetTextNoFocus(remarkLabel, draft_.isMainResult() ? "" : test.remark);
    fields_.Show(draft_);
  }

  bool isKindOf(const ScoreEntry& other) const {
    return draft_.isBst() == other.isBst() && draft_.isMca() == other.isMca();
  }

  static bool refuse(ItemId field, const std::string& why) {
    WarningBox(why);
    DlgItem_SelectText(field);
    return false;
  }

  bool isComplete() const {
    const bool isResult = draft_.isMainResult();
    if (!isNew() && isResult != before_.isMainResult())
      return refuse(dateField,
                    "Unable to switch test in this way (TestScores record to BasicStandards record or vice versa).  "
                    "You may wish to delete this record and create a new one.");
    if (isResult && std::ssize(draft_.TestScoresComment.view()) > longestResultComment)
      return refuse(commentField,
                    Fmt("Comments must be less than %d characters long for MCA or BST tests.", longestResultComment));
    if (draft_.Date == 0 || draft_.DateType == YearOnly) return refuse(dateField, dateRefusal(draft_));
    if (draft_.isBst() && draft_.Result == 0) return refuse(resultField, "BST records must include a result.");
    return true;
  }

  DlgScope dialog_{form};
  const StudentSummaryRecord student_;
  const ScoreEntry before_;
  ScoreEntry draft_;
  const std::vector<int> families_;
  std::vector<const TestCodeEntry*> tests_;
  Fields<ScoreEntry> fields_{fieldsOf(draft_, GradeCodeK12Value(student_.Grade))};
};
}  // namespace

bool EditTestScore(ScoreEntry& entry, const StudentSummaryRecord& student) {
  const bool isNew = entry.place < 0;
  std::vector<int> families = ListedTestFamilies(isNew);
  std::erase_if(families, [=](int family) { return TestCodesOfFamily(family, isNew).empty(); });
  if (!isNew)  // a student may have brought it from Minnesota
    if (const int own = GetFamilyOfTestCode(entry.Test.view()); !std::ranges::count(families, own))
      families.push_back(own);
  if (families.empty()) {
    WarningBox(
        "No tests are currently enabled.  Please enable tests by selecting Grades - Transcripts - Test Score "
        "Selections.");
    return false;
  }
  const std::optional<ScoreEntry> edited = ScoreDialog(entry, student, std::move(families)).run();
  if (edited) entry = *edited;
  return edited.has_value();
}

}  // namespace testscores
