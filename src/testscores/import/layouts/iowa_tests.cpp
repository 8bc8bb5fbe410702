// The Iowa Assessments and their forerunners, ITED and ITBS: fields with tabs and headings, or "|" and no headings.
#include "session/codes/test_score_names.h"
#include "testscores/import/result_layout.h"

namespace testscores {
namespace {
using Line = ResultLine;
constexpr int scoreTypes = 7, rawDomains = 7, percentDomains = 8;  // groups
constexpr int formerSubtests = 22, subtests = 30, skillDomains = 60, scoreWidth = 10;
constexpr int formerFields = 173, assessmentsFields = 352;

std::string GetITEDITBSTestCode(TestImportType type, int group, int item) {
  // The last two digits; 0: the ITED has no such subtest.
  constexpr int ited[formerSubtests] = {1, 2, 3, 0, 0, 20, 0, 0, 0, 4, 0, 0, 6, 21, 8, 10, 11, 0, 0, 12, 13, 0};
  constexpr int itbs[formerSubtests] = {3, 4, 20, 2, 1, 5, 6, 7, 8, 9, 13, 14, 18, 15, 21, 19, 16, 10, 11, 12, 50, 52};
  constexpr int firstTotal = 50;
  const int series = group == 0 ? 0 : group + 1;
  if (type == TestImportType::Ited) return ited[item] ? Fmt("04600%d%02d", series, ited[item]) : "";
  if (group == 0 && itbs[item] >= firstTotal) return Fmt("032001%02d", itbs[item] - firstTotal);
  return Fmt("03200%d%02d", series, itbs[item]);
}

std::string GetIowaAssessmentsTestCode(int level, int group, int item) {
  constexpr int language = 5, lastSubtest = 25, firstWrittenExpressionLevel = 9;
  if (group >= rawDomains) return GetSkillDomainTestCode(group == percentDomains, level, item + 1);
  if (item > lastSubtest) return {};
  const bool upToLanguage = item < language || (item == language && level < firstWrittenExpressionLevel);
  return Fmt("03300%d%02d", group + 1, item + (upToLanguage ? 1 : 2));
}

std::string GetIowaLevelText(int level) {
  if (level == 6) return "Level 05/06";
  if (level == 17) return "Level 17/18";
  return level > 6 && level < 17 ? Fmt("Level %02d", level) : "";
}

void takeDate(Line& line) {
  const std::string text = line.dateText.size() == 7 ? "0" + line.dateText : line.dateText;
  if (text.size() == 8)
    line.date = DateOf(NumberAt(text, 4, 4), NumberAt(text, 0, 2), NumberAt(text, 2, 2));
  else
    line.unexpectedDate = text;
}

void interpretFormer(Line& line, const TestImportContext& context) {
  takeDate(line);
  line.listedAs = Fmt("Gr%02d  %s, %s  %s/%s  %s", Num_FromText(line.grade), line.lastName.c_str(),
                      line.firstName.c_str(), line.birthMonth.c_str(), line.birthYear.c_str(), line.studentId.c_str());
  for (int group = 0; group < scoreTypes; ++group)
    for (int item = 0; context.options[group] && item < formerSubtests; ++item) {
      if (Num_FromText(line.value(group, item)) == 0) continue;
      const std::string code = GetITEDITBSTestCode(context.type, group, item);
      if (!code.empty()) line.addScore(code, line.value(group, item));
    }
}

void interpretAssessments(Line& line, const TestImportContext& context) {
  takeDate(line);
  line.listedAs =
      Fmt("Gr%02d  %s/%s/%s   %s   %s, %s", Num_FromText(line.grade), line.birthMonth.c_str(), line.birthDay.c_str(),
          line.birthYear.c_str(), line.studentId.c_str(), line.lastName.c_str(), line.firstName.c_str());
  const int level = Num_FromText(line.level);
  const std::string comment = GetIowaLevelText(level);
  for (int group = 0; group <= percentDomains; ++group)
    for (int item = 0; context.options[group] && item < std::ssize(line.values[group]); ++item) {
      const std::string_view text = line.value(group, item), score = text.substr(0, text.find_last_not_of(' ') + 1);
      if (score.empty()) continue;
      const std::string code = GetIowaAssessmentsTestCode(level, group, item);
      if (!code.empty()) line.addScore(code, score, comment);
    }
}

void layOutFormer(ResultLayout& layout, const TestImportContext& context) {
  layout.length = formerFields;
  layout.cells.insert(layout.cells.end(), {{&Line::birthYear, 12, 13}, {&Line::studentId, 13, 14}});
  for (int group = 0; group < scoreTypes; ++group)
    layout.runs.push_back({group, 0, formerSubtests, 20 + group * formerSubtests, scoreWidth, 1});
  layout.interpret = [&](Line& line) { interpretFormer(line, context); };
}

void layOutAssessments(ResultLayout& layout, const TestImportContext& context) {
  layout.length = assessmentsFields;
  layout.cells.insert(
      layout.cells.end(),
      {{&Line::birthDay, 12, 2}, {&Line::birthYear, 13, 13}, {&Line::studentId, 14, 14}, {&Line::level, 16, 10}});
  layout.runs = {{0, 0, subtests, 23, scoreWidth, 1},
                 {rawDomains, 0, skillDomains, 53, scoreWidth, 1},
                 {percentDomains, 0, skillDomains, 113, scoreWidth, 1}};
  for (int group = 1; group < scoreTypes; ++group)
    layout.runs.push_back({group, 0, subtests, 173 + (group - 1) * subtests, scoreWidth, 1});
  layout.interpret = [&](Line& line) { interpretAssessments(line, context); };
}

// Such a file has its names where the former tests have theirs, so its scores would be stored as another test's.
bool isOfAssessments(const std::string& text, const ResultLayout& layout) {
  const std::size_t start = layout.hasHeadings ? std::min(text.find_first_of("\r\n"), text.size()) : 0;
  const std::vector<std::string> fields = FirstLineOf(text.substr(start), layout.delimiter);
  return fields.size() >= assessmentsFields && fields[11].size() <= 2 && fields[12].size() == 4;  // day, year of birth
}
}  // namespace

std::optional<ResultLayout> IowaTestsLayout(const std::string& text, const TestImportContext& context,
                                            ResultFile& file) {
  const bool hasTabs = FirstLineOf(text, '\t').size() > 1;
  ResultLayout layout{.delimiter = hasTabs ? '\t' : '|',
                      .hasHeadings = hasTabs,
                      .cells = {{&Line::grade, 6, 2},
                                {&Line::dateText, 7, 40},
                                {&Line::lastName, 8, 20, Cell::Trimmed},
                                {&Line::firstName, 9, 20, Cell::Trimmed},
                                {&Line::birthMonth, 11, 2}}};
  const bool isFormer = context.type != TestImportType::IowaAssessments;
  if (FirstLineOf(text, layout.delimiter).size() <= 1 || (isFormer && isOfAssessments(text, layout))) {
    file.refusal = {
        "Unknown data file format.  Please make sure the file you are attempting to import is the original text file "
        "sent to you by the testing company."};
    return {};
  }
  (isFormer ? layOutFormer : layOutAssessments)(layout, context);
  return layout;
}
}  // namespace testscores
