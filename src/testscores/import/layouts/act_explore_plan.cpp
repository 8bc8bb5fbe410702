// The ACT and its two forerunners for younger students: fixed lines, with a group of subjects for each score type.
#include "testscores/import/result_layout.h"
#include "testscores/student_scores.h"

namespace testscores {
namespace {
using Line = ResultLine;

// A test's code is its group's code, followed by its subject's two digits.
void addScores(Line& line, const ImportOptions& options, std::span<const char* const> groups,
               std::span<const int> subjects) {
  if (!line.date) line.problems.push_back({LineProblem::NoDate, "Date fields are blank or not valid.  Call QEL."});
  for (int group = 0; group < std::ssize(groups); ++group)
    for (int item = 0; options[group] && item < std::ssize(subjects); ++item) {
      const std::string_view score = line.value(group, item);
      if (score.find_first_not_of(' ') != score.npos && score.front() != '-')
        line.addScore(Fmt("%s%02d", groups[group], subjects[item]), score);
    }
}

Seconds1904 monthOf(std::string_view yyyymm) { return DateOf(NumberAt(yyyymm, 0, 4), NumberAt(yyyymm, 4, 2), 1); }

void interpretAct(Line& line, const ImportOptions& options) {
  static constexpr const char* groups[] = {"801002", "801004"};
  static constexpr int subjects[] = {1, 4, 8, 11, 12, 2, 3, 5, 6, 7, 9, 10, 13, 14};
  constexpr int firstLevelWithWriting = 4, writingSubjects = 2;

  line.leftOut = line.testType.find_first_of(" FSZD") != 0;
  if (line.leftOut && !line.testType.empty())
    line.problems.push_back({LineProblem::UnknownTestType,
                             Fmt("Unexpected ACT test type %c. This record will not be imported. Please call QEL.",
                                 line.testType.front())});
  if (line.leftOut) return;
  if (line.studentId.starts_with('-')) line.studentId.erase(0, 1);
  line.date = monthOf(line.dateText);
  if (!line.date)
    line.date = DateOf(Date_FullYear(NumberAt(line.otherDateText, 2, 2)), NumberAt(line.otherDateText, 0, 2), 1);
  line.dateType = MonthAndYearOnly;
  const bool hasWriting = Num_FromText(line.level) >= firstLevelWithWriting;
  addScores(line, options, groups, std::span(subjects).first(std::size(subjects) - (hasWriting ? 0 : writingSubjects)));
}

constexpr int planSubjects[] = {1, 4, 7, 10, 11, 2, 3, 5, 6};  // EXPLORE has the first seven

void interpretExplore(Line& line, const ImportOptions& options) {
  static constexpr const char* groups[] = {"901004", "901000", "901001"};
  line.date = monthOf(line.dateText);
  line.dateType = MonthAndYearOnly;
  addScores(line, options, groups, planSubjects);
}

void interpretPlan(Line& line, const ImportOptions& options) {
  static constexpr const char* groups[] = {"105004", "105000", "105001", "105002"};
  line.date = DateOf(NumberAt(line.dateText, 0, 4), NumberAt(line.dateText, 4, 2), NumberAt(line.dateText, 6, 2));
  addScores(line, options, groups, planSubjects);
}
}  // namespace

std::optional<ResultLayout> ActLayout(const std::string&, const TestImportContext& context, ResultFile&) {
  return ResultLayout{.length = 783,
                      .otherLengths = ResultLayout::Any,
                      .cells = {{&Line::level, 1, 2},
                                {&Line::lastName, 3, 20, Cell::Trimmed},
                                {&Line::firstName, 28, 16, Cell::Trimmed},
                                {&Line::grade, 89, 2},
                                {&Line::studentId, 91, 9},
                                {&Line::dateText, 227, 6},
                                {&Line::otherDateText, 233, 4},
                                {&Line::testType, 249, 1}},
                      .runs = {{0, 0, 5, 261, 2, 2},
                               {0, 5, 7, 320, 2, 2},
                               {0, 12, 2, 165, 2, -2},
                               {1, 0, 5, 773, 2, 2},
                               {1, 5, 7, 334, 2, 2},
                               {1, 12, 2, 169, 2, -2}},
                      .interpret = [&](Line& line) { interpretAct(line, context.options); },
                      .results = "ACT",
                      .test = "ACT"};
}

std::optional<ResultLayout> ExploreLayout(const std::string&, const TestImportContext& context, ResultFile&) {
  return ResultLayout{.length = 926,
                      .otherLengths = ResultLayout::Any,
                      .cells = {{&Line::lastName, 43, 20, Cell::Trimmed},
                                {&Line::firstName, 68, 16, Cell::Trimmed},
                                {&Line::grade, 126, 1},
                                {&Line::dateText, 127, 6},
                                {&Line::studentId, 913, 15, Cell::Trimmed}},
                      .runs = {{0, 0, 7, 138, 2, 2}, {1, 0, 4, 784, 2, 2}, {1, 5, 2, 792, 2, 2}, {2, 0, 7, 152, 3, 3}},
                      .interpret = [&](Line& line) { interpretExplore(line, context.options); },
                      .results = "EXPLORE",
                      .test = "EXPLORE"};
}

std::optional<ResultLayout> PlanLayout(const std::string&, const TestImportContext& context, ResultFile&) {
  return ResultLayout{.length = 1063,
                      .otherLengths = ResultLayout::Any,
                      .cells = {{&Line::lastName, 44, 20, Cell::Trimmed},
                                {&Line::firstName, 69, 16, Cell::Trimmed},
                                {&Line::grade, 130, 2},
                                {&Line::dateText, 132, 8},
                                {&Line::studentId, 1050, 15}},
                      .runs = {{0, 0, 9, 150, 2, 2},
                               {1, 0, 4, 931, 2, 2},
                               {1, 5, 4, 939, 2, 2},
                               {2, 0, 9, 168, 3, 3},
                               {3, 0, 9, 195, 3, 3}},
                      .interpret = [&](Line& line) { interpretPlan(line, context.options); },
                      .results = "PLAN",
                      .test = "PLAN"};
}
}  // namespace testscores
