// DIBELS Next: a file covers one grade and one period, which its headings name: "NWF-CLS_1st_Middle".
#include "testscores/import/result_layout.h"

namespace testscores {
namespace {
using Line = ResultLine;
enum Group { Scores, Percentiles };  // by measure
enum Option { Fsf, Lnf, Psf, Nwf, Rtf, Dorf, Daze, Composite, Outcome, WithPercentile };

struct Measure {
  const char* name;
  IntRange grades;
  Option option;
  int code;  // its percentile's code is 2000 higher
};
constexpr Measure measures[] = {
    {"FSF", {0, 0}, Fsf, 11400010},
    {"LNF", {0, 1}, Lnf, 11400110},
    {"PSF", {0, 1}, Psf, 11400210},
    {"NWF-CLS", {0, 2}, Nwf, 11400311},
    {"NWF-WWR", {0, 2}, Nwf, 11400312},
    {"DORF-WordsCorrect", {1, 6}, Dorf, 11400411},
    {"DORF-Errors", {1, 6}, Dorf, 11400412},
    {"DORF-Accuracy", {1, 6}, Dorf, 11400413},
    {"DORF-Retell", {1, 6}, Dorf, 11400414},
    {"DORF-RetellQuality", {1, 6}, Dorf, 11400415},
    {"Daze", {3, 6}, Daze, 11400510},
    {"Composite", {0, 6}, Composite, 11400910},
    {"Outcome_Score", {0, 6}, Outcome, 11401010},  // for the year: no period, no percentile
};
constexpr const char* gradeWords[] = {"K", "1st", "2nd", "3rd", "4th", "5th", "6th"};
constexpr std::string_view ignoredHeadings[] = {"District_Name",
                                                "District_Institutional_ID",
                                                "Race_Ethnicity",
                                                "Gender",
                                                "Free_Reduced_Lunch",
                                                "Special_Education",
                                                "Disability_Status_Spec_Ed_Category_Services_Provided",
                                                "Additional_Codes",
                                                "DIBELS_Approved_Accommodations",
                                                "Secondary_ID",
                                                "Birth_Date"};
constexpr std::string_view ignoredBeginnings[] = {"Need_For_Support", "School_Percentile", "District_Percentile"};

struct Headings {  // what they have said so far; the last one counts
  std::vector<Cell> cells;
  std::vector<ValueRun> runs;
  int grade = 0;
  std::string period;

  // These return whether they know the heading.
  bool take(const std::string& heading, int field);
  bool takeOfGrade(const std::string& heading, int field, int ofGrade);
  bool takeMeasure(const std::string& heading, int field, int ofGrade, int item);
};

bool Headings::take(const std::string& heading, int field) {
  static const std::pair<const char*, Cell> students[] = {{"Last", {&Line::lastName, 0, 20}},
                                                          {"First", {&Line::firstName, 0, 20}},
                                                          {"Student_ID", {&Line::studentId, 0, 14}}};
  if (std::ranges::count(ignoredHeadings, heading) ||
      std::ranges::any_of(ignoredBeginnings, [&](std::string_view start) { return heading.starts_with(start); }))
    return true;
  for (const auto& [name, cell] : students)
    if (heading == name) {
      cells.push_back({cell.to, field, cell.width});
      return true;
    }
  for (int ofGrade = 0; ofGrade < std::ssize(gradeWords); ++ofGrade) {
    if (takeOfGrade(heading, field, ofGrade)) return true;
    for (int item = 0; item < std::ssize(measures); ++item)
      if (takeMeasure(heading, field, ofGrade, item)) return true;
  }
  return false;
}

bool Headings::takeOfGrade(const std::string& heading, int field, int ofGrade) {
  static const std::pair<std::string, std::string Line::*> beginnings[] = {
      {"School_", nullptr},  {"School_Institutional_ID_", nullptr}, {"Secondary_Class_", nullptr},
      {"Teacher_", nullptr}, {"Class_", &Line::className},          {"Year_", &Line::year}};
  for (const auto& [beginning, member] : beginnings) {
    if (heading != beginning + gradeWords[ofGrade]) continue;
    grade = ofGrade;
    if (member) cells.push_back({member, field, 99});
    return true;
  }
  return false;
}

bool Headings::takeMeasure(const std::string& heading, int field, int ofGrade, int item) {
  const Measure& measure = measures[item];
  if (!InRanges({&measure.grades, 1}, ofGrade)) return false;
  const std::string name = Fmt("%s_%s", measure.name, gradeWords[ofGrade]);
  if (measure.option == Outcome) {
    if (heading == name) runs.push_back({Scores, item, 1, field, 10, 1});
    return heading == name;
  }
  for (const char* ofPeriod : {"Beginning", "Middle", "End"}) {
    const std::string score = name + "_" + ofPeriod;
    if (heading != score && heading != "National_DDS_Percentile_" + score) continue;
    runs.push_back({heading == score ? Scores : Percentiles, item, 1, field, 10, 1});
    period = ofPeriod;
    return true;
  }
  return false;
}

void interpret(Line& line, const Headings& headings, const TestImportContext& context) {
  line.grade = std::to_string(headings.grade);
  line.date = context.testingDate;
  if (Num_FromText(line.year) != context.testingYear) return;
  const std::string comment = headings.period + (line.className.empty() ? "" : " Class: " + line.className);
  for (int item = 0; item < std::ssize(measures); ++item)
    for (const Group group : {Scores, Percentiles}) {
      const std::string_view score = line.value(group, item);
      const bool requested =
          context.options[measures[item].option] && (group == Scores || context.options[WithPercentile]);
      if (requested && !score.empty() && score != "-1")
        line.addScore(std::to_string(measures[item].code + (group == Scores ? 0 : 2000)), score, comment);
    }
}
}  // namespace

std::optional<ResultLayout> DibelsLayout(const std::string& text, const TestImportContext& context, ResultFile& file) {
  const char delimiter = TabOrComma(text);
  Headings headings;
  int fields = 0;
  for (const std::string& heading : FirstLineOf(text, delimiter))
    if (!headings.take(heading, ++fields)) file.unknownFieldNames.push_back(heading);
  const std::string Line::*const required[] = {&Line::lastName, &Line::firstName, &Line::studentId, &Line::year};
  for (const auto member : required)
    if (std::ranges::none_of(headings.cells, [&](const Cell& cell) { return cell.to == member; })) {
      file.refusal = {NoHeadingsText};
      return {};
    }
  return ResultLayout{.delimiter = delimiter,
                      .hasHeadings = true,
                      .length = fields,
                      .otherLengths = ResultLayout::None,
                      .cells = headings.cells,
                      .runs = headings.runs,
                      .interpret = [headings, &context](Line& line) { interpret(line, headings, context); }};
}
}  // namespace testscores
