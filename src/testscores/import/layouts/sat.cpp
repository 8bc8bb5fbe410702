// The SAT and the SAT Subject Tests: the same fixed lines, from which each reads its own scores.
#include "session/session.h"
#include "testscores/import/result_layout.h"

namespace testscores {
namespace {
using Line = ResultLine;

struct Subject {
  std::string_view letters;
  int digits;  // the last two of its tests' codes
};
constexpr Subject subjects[] = {{"AH", 3},  {"BY", 7},  {"EB", 29}, {"MB", 30}, {"CH", 8},  {"CL", 20}, {"EH", 4},
                                {"EP", 32}, {"FL", 16}, {"FR", 10}, {"GL", 18}, {"GM", 11}, {"IT", 22}, {"JL", 17},
                                {"KL", 31}, {"LR", 2},  {"LT", 13}, {"MH", 25}, {"PH", 9},  {"SL", 19}, {"SP", 14},
                                {"UH", 27}, {"WH", 15}, {"WR", 26}, {"M1", 23}, {"M2", 24}};

// False: the test was taken before its present form began, or its date is unknown.
bool takeGradeAndDate(Line& line, Seconds1904 presentForm) {
  const int grade = 13 - (Date_FullYear(Num_FromText(line.year)) - CurrentSchoolYear);
  line.grade = std::to_string(grade >= 1 && grade <= 12 ? grade : 11);
  line.date = DateOf(NumberAt(line.dateText, 4, 4), NumberAt(line.dateText, 0, 2), NumberAt(line.dateText, 2, 2));
  return line.date >= presentForm;
}

std::string scoreAt(const Line& line, int group, int item) {
  const std::string_view score = line.value(group, item);
  return std::string(score.substr(0, score.find_last_not_of(' ') + 1));
}

void interpretSat(Line& line, const ImportOptions& options) {
  if (!takeGradeAndDate(line, DateOf(2005, 3, 1))) return;
  for (int group = 0; group < 3; ++group)
    for (int item = 0; options[group] && item < 5; ++item)
      if (const std::string score = scoreAt(line, group, item); !score.empty() && !score.starts_with("NA"))
        line.addScore(Fmt("80300%d%02d", 2 + 2 * group, 1 + 2 * item), score);
}

void interpretSubjectTests(Line& line, const ImportOptions& options) {
  constexpr int subjectGroup = 2;
  if (!takeGradeAndDate(line, DateOf(2004, 10, 1))) return;
  for (int group = 0; group < subjectGroup; ++group)
    for (int item = 0; options[group] && item < 3; ++item) {
      const Subject* subject = std::ranges::find(subjects, line.value(subjectGroup, item), &Subject::letters);
      if (const std::string score = scoreAt(line, group, item); !score.empty() && subject != std::end(subjects))
        line.addScore(Fmt("80500%d%02d", 2 + 2 * group, subject->digits), score);
    }
}

ResultLayout layoutOf(const char* results, std::vector<ValueRun> runs, std::function<void(Line&)> interpret) {
  return {.length = 1174,
          .cells = {{&Line::lastName, 7, 15, Cell::Trimmed},
                    {&Line::firstName, 22, 12, Cell::Trimmed},
                    {&Line::birthMonth, 36, 2},
                    {&Line::birthDay, 38, 2},
                    {&Line::birthYear, 40, 2},
                    {&Line::year, 129, 2},  // of graduation
                    {&Line::dateText, 140, 8}},
          .runs = std::move(runs),
          .interpret = std::move(interpret),
          .results = results,
          .test = "SAT"};
}
}  // namespace

std::optional<ResultLayout> SatLayout(const std::string&, const TestImportContext& context, ResultFile&) {
  return layoutOf("SAT", {{0, 0, 3, 151, 3, 3}, {0, 3, 2, 160, 2, 2}, {1, 0, 3, 615, 2, 4}, {2, 0, 3, 617, 2, 4}},
                  [&](Line& line) { interpretSat(line, context.options); });
}

std::optional<ResultLayout> SatSubjectLayout(const std::string&, const TestImportContext& context, ResultFile&) {
  return layoutOf("SAT Subject Test", {{0, 0, 3, 297, 3, 11}, {1, 0, 3, 677, 2, 8}, {2, 0, 3, 295, 2, 11}},
                  [&](Line& line) { interpretSubjectTests(line, context.options); });
}
}  // namespace testscores
