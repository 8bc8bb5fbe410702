#include "state/minnesota/graduation/results/result_windows.h"

#include <map>

#include "platform/recent_date.h"
#include "session/session.h"
#include "state/minnesota/graduation/content_standards.h"
#include "state/minnesota/graduation/progress/high_standards_pages.h"
#include "state/minnesota/graduation/results/progress_record.h"
#include "state/minnesota/graduation/results/result_sheet.h"
#include "students/records/grad_standards.h"

namespace graduation {
namespace {
using Test = StandardsBasicRow;
using High = StandardsHighRow;
using Text = const std::string&;
constexpr int gradesWithoutAdults = 7800, gradesWithAdults = 7801;
const std::string stored;  // returned by a cell that accepts what was typed

char capitalOf(Text typed) { return typed.empty() ? ' ' : Str_UpperCopy(typed)[0]; }

std::string takeDate(std::string typed, Seconds1904& date, bool required) {
  constexpr int firstYear = 1995;
  Seconds1904 taken = 0;
  switch (Date_FromField(typed, {.year = CurrentSchoolYear, .first = firstYear, .last = 9999}, taken)) {
    case Typed::Refused: return "Enter a date as month/day/year, such as 9/15/2017.";
    case Typed::OtherYear: return "Please enter a date after 1994.";
    default: break;
  }
  if (required && taken == 0) return "Please enter a valid date.";
  date = taken;
  return stored;
}

template <class Row>
std::string dateOf(const Row& row) {
  return Date_ToText(row.TestDate, true);
}

template <class Row>
EditColumn<Row> commentCell() {
  return Cell_Text<Row>({"Comment", 0, Align::Left, [](const Row& row) { return row.Comment.str(); }}, 40,
                        [](Row& row, Text typed) {
                          row.Comment = typed;
                          return stored;
                        });
}

// Test results

// What a new row begins with, kept while the program runs. A class's results then need little more than scores.
struct LastEntered {
  struct OfTest {
    FixedText<20> name;
    Seconds1904 date = Date_Today();
  };
  char test = 'R';
  bool isTyped = false;                   // the row added last has a typed name or date
  std::map<char, OfTest> ofTest, before;  // `before` that row

  void fill(Test& row) {
    row.TestName = ofTest[row.BasicTest].name;
    row.TestDate = ofTest[row.BasicTest].date;
  }
};
LastEntered& lastEntered(int recordType) {
  static std::map<int, LastEntered> ofType;
  return ofType[recordType];
}

template <std::uint8_t recordType>
Test freshTest(const Test* above) {
  LastEntered& last = lastEntered(recordType);
  if (above) last.test = above->BasicTest;
  last.isTyped = false;
  last.before = last.ofTest;
  Test row{.RecordType = recordType, .BasicTest = last.test, .GradeLevel = recordType == McaRecord ? 3 : 0};
  last.fill(row);
  return row;
}

EditColumn<Test> letterCell(const char* title, std::string_view letters, std::string refusal) {
  return Cell_Text<Test>(
      {title, 8, Align::Left, [](const Test& row) { return std::string(1, FlagOrBlank(row.BasicTest)); }}, 1,
      [=](Test& row, Text typed) {
        if (letters.find(capitalOf(typed)) == letters.npos) return refusal;
        LastEntered& last = lastEntered(row.RecordType);
        const bool isBegun = row.TestScore != 0 || row.BasicResult != 0;  // then its name and date stay
        row.BasicTest = last.test = capitalOf(typed);
        if (last.isTyped && !isBegun) {  // the earlier letter gets back its own name and date
          last.ofTest = last.before;
          last.ofTest[row.BasicTest] = {row.TestName, row.TestDate};
        }
        if (!isBegun) last.fill(row);
        return stored;
      });
}

EditColumn<Test> nameCell() {
  return Cell_Text<Test>({"Test Name", 22, Align::Left, [](const Test& row) { return row.TestName.str(); }}, 20,
                         [](Test& row, Text typed) {
                           LastEntered& last = lastEntered(row.RecordType);
                           row.TestName = last.ofTest[row.BasicTest].name = typed;
                           last.isTyped = true;
                           return stored;
                         });
}

EditColumn<Test> testDateCell() {
  return Cell_Text<Test>({"Date", 12, Align::Left, dateOf<Test>}, 10, [](Test& row, Text typed) {
    const std::string refusal = takeDate(typed, row.TestDate, true);
    if (!refusal.empty()) return refusal;
    LastEntered& last = lastEntered(row.RecordType);
    last.ofTest[row.BasicTest].date = row.TestDate;
    last.isTyped = true;
    return stored;
  });
}

template <class Number>
EditColumn<Test> numberCell(const char* title, int digits, Number Test::*member, int most, std::string refusal) {
  return Cell_Text<Test>({title, 7, Align::Right, [=](const Test& row) { return std::to_string(row.*member); }}, digits,
                         [=](Test& row, Text typed) {
                           const int number = Num_FromText(typed);
                           if (!Str_IsDigits("0" + Str_Trim(typed)) || number > most) return refusal;
                           row.*member = static_cast<Number>(number);
                           return stored;
                         });
}

std::string takeScore(Test& row, Text typed) {
  constexpr int mostTenths = 9999;
  const std::optional<std::int64_t> tenths = Num_FromTyped(typed, 1);
  if (!tenths || *tenths < 0 || *tenths > mostTenths)
    return "Please enter a test score between 0.0 and 100.0 for percentages or between 0 and 999 for scaled score.";
  row.TestScore = static_cast<std::int16_t>(*tenths);
  return stored;
}

std::string takeTestResult(Test& row, Text typed) {
  if (typed.size() < 2) return "Please enter a test result: PS, XS, PT, XT, PI, XI, PL, EX, NT, or NP.";
  const std::optional<int> result = TextToBstResult(typed);
  if (!result) return "Please enter a test result: PS, PT, PI, PL, XS, XT, XI, EX, NT, or NP.";
  row.BasicResult = static_cast<std::uint8_t>(*result);
  return stored;
}

std::string takeLevel(Test& row, Text typed) {
  const std::optional<int> level = TextToMcaLevel(typed);
  if (!level) return "Please enter a valid proficiency level (1,2,3,4,D,E,M,P) for this student.";
  row.ProfLevel = static_cast<std::int16_t>(*level);
  return stored;
}

std::string bstHeading(const Test& row) { return TestSubjectName(row.BasicTest); }

std::string mcaHeading(const Test& row) {
  return (row.BasicTest == 'W' ? "Writing" : TestSubjectName(row.BasicTest)) + " Standard";
}

bool McaRowOrder(const Test& a, const Test& b) {  // sorts science and writing together
  const auto place = [](const Test& row) {
    return std::pair(std::string_view("RM").find(row.BasicTest), row.TestDate);
  };
  return place(a) < place(b);
}

Sheet<Test> bstSheet() {
  return {
      .title = "Edit BST and GRAD Test Results",
      .sizeSlot = 17,
      .gradeMenu = gradesWithoutAdults,
      .group = {"", 21, Align::Left, bstHeading},
      .cells = {letterCell("Standard", "RMW",
                           "Please enter a test code: 'R' for Reading, 'M' for Math, or 'W' for Written Composition."),
                nameCell(), testDateCell(),
                Cell_Text<Test>(
                    {"Score", 7, Align::Right, [](const Test& row) { return FormatScoreTenths(row.TestScore); }}, 5,
                    takeScore),
                Cell_Text<Test>({"Result", 7, Align::Left,
                                 [](const Test& row) { return Str_Trim(BstResultToText(row.BasicResult)); }},
                                2, takeTestResult),
                commentCell<Test>()},
      .before = BstGradRowOrder,
      .gone = [](const Test& row) { return row.BasicResult == BasicResult::None; },
      .neededCell = 5,
      .needed = "BST records must include a result.",
      .fresh = freshTest<BstRecord>,
      .read = [](std::uint32_t student) { return ReadTestResults(student, BstRecord); },
      .save = [](const StudentTests& edited,
                 const StudentTests& old) { return SaveTestResults(edited, old, BstRecord); },
      .print = PrintGradStandardsProgressRecord};
}

Sheet<Test> mcaSheet() {
  return {
      .title = "Edit MCA Test Results",
      .sizeSlot = 19,
      .gradeMenu = gradesWithAdults,
      .group = {"", 18, Align::Left, mcaHeading},
      .cells = {letterCell(
                    "Area", "RMSW",
                    "Please enter a test code: 'R' for Reading, 'M' for Math, 'S' for Science, or 'W' for Writing."),
                numberCell("Grade Level", 2, &Test::GradeLevel, 12, "Please enter a grade level for this student."),
                nameCell(), testDateCell(),
                numberCell("Score", 5, &Test::TestScore, 9999, "Please enter a test score between 0 and 9999."),
                numberCell("%tile", 2, &Test::BasicResult, 99, "Please enter a percentile for this student."),
                Cell_Text<Test>({"Prof. Level", 7, Align::Left,
                                 [](const Test& row) { return Str_Trim(McaLevelToText(row.ProfLevel)); }},
                                1, takeLevel),
                commentCell<Test>()},
      .before = McaRowOrder,
      .gone = [](const Test& row) { return FlagOrBlank(row.BasicTest) == ' '; },
      .neededCell = 1,
      .needed = "MCA records must include an area.",
      .fresh = freshTest<McaRecord>,
      .read = [](std::uint32_t student) { return ReadTestResults(student, McaRecord); },
      .save = [](const StudentTests& edited,
                 const StudentTests& old) { return SaveTestResults(edited, old, McaRecord); },
      .print = PrintMcaProgressRecord};
}

// High standards

RecentDate& lastDateCompleted() {
  static RecentDate date;
  return date;
}

std::string takeStandard(High& row, Text typed) {
  const std::string number = Fmt("%06d", Num_FromText(typed));
  if (!Str_IsDigits(typed) || !FindContentStandardIndex(number)) return "Please enter a valid Content Standard number.";
  if (row.HighStandardNum.empty()) row.TestDate = lastDateCompleted().proposed();
  row.HighStandardNum = number;
  return stored;
}

EditColumn<High> flagCell(const char* title, char High::*member, std::string_view letters, std::string refusal) {
  return Cell_Text<High>(
      {title, 6, Align::Left, [=](const High& row) { return Str_Trim(std::string(1, FlagOrBlank(row.*member))); }}, 1,
      [=](High& row, Text typed) {
        if (letters.find(capitalOf(typed)) == letters.npos) return refusal;
        row.*member = capitalOf(typed);
        return stored;
      });
}

std::string takeHighResult(High& row, Text typed) {
  const std::optional<int> result = HighResultOfText(typed);
  if (!result)
    return "Please enter a result: 0, 1, 2, 3, 4, PAS, EQD, EQP, EQU, EQR, IND, LEP, EXT, WAV, HHW, ATT, COM, or INC.";
  row.Result = static_cast<std::uint8_t>(*result);
  return stored;
}

std::string takeDateCompleted(High& row, Text typed) {
  const std::string refusal = takeDate(typed, row.TestDate, false);
  if (refusal.empty()) lastDateCompleted().choose(row.TestDate);
  return refusal;
}

Sheet<High> highSheet() {
  return {
      .title = "Edit High Standards",
      .sizeSlot = 18,
      .gradeMenu = gradesWithoutAdults,
      .hasNarrative = true,
      .group = {"Learning Area", 34, Align::Left,
                [](const High& row) { return LearningAreaName(LearningAreaOf(row.HighStandardNum)); }},
      .cells = {Cell_Text<High>({"Content Standards\nNumber", 8, Align::Left,
                                 [](const High& row) { return row.HighStandardNum.str(); }},
                                6, takeStandard),
                Cell_Shown<High>({"Name", 32, Align::Left,
                                  [](const High& row) { return LookupContentStandardTitle(row.HighStandardNum); }}),
                flagCell(
                    "Standard\nStatus", &High::Status, " ER",
                    "Please enter a Status code: 'R' for Required, 'E' for Elective, or ' ' (blank) for In-progress."),
                flagCell(
                    "Met Technology\nRequirement", &High::TechRequirement, " Y",
                    "Please enter a Technology Requirement Code: 'Y' for met requirement, or ' ' (blank) for either "
                    "not met or not required."),
                Cell_Text<High>(
                    {"Result", 6, Align::Left, [](const High& row) { return Str_Trim(HighResultText(row.Result)); }}, 3,
                    takeHighResult),
                Cell_Text<High>({"Date\nCompleted", 12, Align::Left, dateOf<High>}, 10, takeDateCompleted),
                commentCell<High>()},
      .before = CompareHighStandardRows,
      .gone = [](const High& row) { return !Str_IsDigits(row.HighStandardNum.view().substr(0, 1)); },
      .neededCell = 1,
      .needed = "Please enter a valid Content Standard number.",
      .fresh = [](const High*) { return High{.Status = 'R', .TechRequirement = ' '}; },
      .read = ReadHighStandards,
      .save = SaveHighStandards,
      .print =
          [](const StudentSummaryRecord& student, const StudentStandards& results) {
            PrintHighStandardsTranscript(student, results.year, results.rows, results.narrative);
          }};
}

template <class Row>
void open(Sheet<Row> sheet) {
  const CommandRunning running;
  if (MayRead(Right::StateReporting) && LoadGradStandardsInfo()) ResultSheet<Row>(std::move(sheet)).run();
}
}  // namespace
}  // namespace graduation

void BstGradResultsWin_Open() { graduation::open(graduation::bstSheet()); }
void HighStandardsWin_Open() { graduation::open(graduation::highSheet()); }
void McaResultsWin_Open() { graduation::open(graduation::mcaSheet()); }
