// Standards and benchmarks. Elementary schools have a whole curriculum, the other schools only work habits. They have
// results for each quarter, and the first teacher's last ones are not imported yet. The middle school has only last
// year's definitions so far, so that the import can be tried.
#include <algorithm>

#include "sample.h"
#include "session/terms.h"
#include "sql/names.h"
#include "sql/other_tables.h"
#include "sql/table.h"
#include "sql/tables/Sql_Incoming.h"
#include "standards/sb_definitions.h"

namespace {
struct Area {
  const char *id, *name;
  bool calculated;  // its teachers send percentages
};
constexpr Area areas[] = {{"ELA", "English Language Arts", false},
                          {"MA", "Mathematics", true},
                          {"SCI", "Science", false},
                          {"WH", "Work Habits", false}};

constexpr const char* workHabits = "WH";

struct Band {  // of grades: a benchmark group
  const char *id, *name;
  int lowest, highest;
};
constexpr Band bands[] = {
    {"K-2", "Primary Grades", 0, 2}, {"3-5", "Intermediate Grades", 3, 5}, {"6-12", "Secondary Grades", 6, 12}};
constexpr const char* expected[] = {"Introduced, with the teacher's help", "Practiced, with little help",
                                    "Mastered by the end of the year"};  // from a band's lowest grade on
constexpr int highestGrade = 5;                                          // that has the whole curriculum

struct Standard {
  const char *area, *id, *text;
  const char* benchmarks[2][2];  // of the primary grades, and of all later ones
};
constexpr Standard curriculum[] = {
    {"ELA",
     "1",
     "Reads grade-level texts accurately and with understanding",
     {{"Uses letters and sounds to read new words", "Retells a story with its key details"},
      {"Reads aloud fluently and with expression", "Finds the main idea and supports it with evidence from the text"}}},
    {"ELA",
     "2",
     "Writes clearly for different purposes and readers",
     {{"Writes complete sentences about one topic", "Uses capitals, spaces and end marks"},
      {"Plans, drafts and revises a text of several paragraphs", "Spells and punctuates correctly"}}},
    {"ELA",
     "3",
     "Speaks and listens in order to learn with others",
     {{"Takes turns in a conversation", "Follows spoken directions of two or three steps"},
      {"Builds on the ideas of others in a discussion", "Gives a short, well-ordered report to the class"}}},
    {"MA",
     "1",
     "Understands numbers and computes with them",
     {{"Counts, reads and compares whole numbers", "Adds and subtracts, and explains how"},
      {"Multiplies and divides whole numbers", "Compares, adds and subtracts fractions and decimals"}}},
    {"MA",
     "2",
     "Describes shapes and measures the world",
     {{"Names and sorts flat and solid shapes", "Tells time, counts coins and measures lengths"},
      {"Classifies figures by their sides and angles", "Finds perimeter, area and volume"}}},
    {"MA",
     "3",
     "Uses patterns and data to solve problems",
     {{"Continues and describes a pattern", "Reads a picture graph and a bar graph"},
      {"Writes a number sentence for a word problem", "Collects data and shows them in tables and graphs"}}},
    {"SCI",
     "1",
     "Asks questions and investigates them",
     {{"Observes with the senses and simple tools", "Records observations in drawings and words"},
      {"Plans and carries out a fair test", "Draws conclusions from the evidence"}}},
    {"SCI",
     "2",
     "Explains how living things and the earth change",
     {{"Tells what plants and animals need to live", "Describes weather and the seasons"},
      {"Describes life cycles and food chains", "Explains how water and wind shape the land"}}},
    {"WH",
     "1",
     "Takes responsibility for learning",
     {{"Stays on task", "Takes care of materials"},
      {"Completes assignments on time", "Checks work and asks for help"}}},
    {"WH",
     "2",
     "Works and plays well with others",
     {{"Shares and takes turns", "Follows the rules of the classroom"},
      {"Does a fair share of group work", "Settles disagreements respectfully"}}}};

struct Symbol {
  const char *id, *name;
  std::int16_t cutoff;
};
constexpr Symbol symbols[] = {
    {"4", "Exceeds", 93}, {"3", "Meets", 78}, {"2", "Approaching", 62}, {"1", "Beginning", 0}};
constexpr const char *praise[] = {"Ready for a challenge.", "A fine example to the class."},
                     *advice[] = {"Please practice at home.", "Works on this in a small group."};

SBId gradeInstance(int grade) { return SBInstance{.number = grade}.id(); }
SBKey benchmarkKey(const Standard& standard, const Band& band, int n) {
  return {standard.area, standard.id, band.id, Fmt("%s.%d", standard.id, n + 1)};
}

// The school's grades in the band that are taught the area.
std::vector<SBDefinition> instancesOf(SBKey key, const School& school, const Band& band) {
  std::vector<SBDefinition> instances;
  const int highest = std::min({school.highest, band.highest, key.area == workHabits ? band.highest : highestGrade});
  for (int grade = std::max(school.lowest, band.lowest); grade <= highest; ++grade) {
    key.instance = gradeInstance(grade);
    instances.push_back(
        {key, key.benchmark.empty() ? "Assessed each quarter" : expected[std::min(grade - band.lowest, 2)]});
  }
  return instances;
}

bool define(Sample& sample, const School& school) {
  bool written = true;
  const auto write = [&](SBKind kind, const std::vector<SBDefinition>& family) {
    if (written && !family.empty())
      written = SqlSucceeded(SqlWriteByParent_SB(sample.errors, kind, family.front().key, family));
  };
  const auto isTaught = [&](std::string_view area) { return school.lowest <= highestGrade || area == workHabits; };
  std::vector<SBDefinition> allAreas, groups;
  for (const Band& band : bands)
    if (band.lowest <= school.highest && band.highest >= school.lowest)
      groups.push_back({{.group = band.id}, band.name});
  write(SBKind::BenchmarkGroup, groups);
  for (const Area& area : areas) {
    if (!isTaught(area.id)) continue;
    allAreas.push_back({{area.id}, area.name});
    std::vector<SBDefinition> own, scale;
    for (const Standard& standard : curriculum)
      if (std::string_view(standard.area) == area.id) own.push_back({{area.id, standard.id}, standard.text});
    for (const Symbol& symbol : symbols)
      scale.push_back({.key = {.area = area.id, .symbol = symbol.id}, .text = symbol.name, .cutoff = symbol.cutoff});
    write(SBKind::Standard, own);
    write(SBKind::ResultDef, scale);
  }
  write(SBKind::SubjectArea, allAreas);
  for (const Standard& standard : curriculum) {
    write(SBKind::StandardInstance, instancesOf({standard.area, standard.id}, school, {"", "", 0, 12}));
    for (const Band& band : bands) {
      std::vector<SBDefinition> benchmarks;
      for (int n = 0; const char* text : standard.benchmarks[band.lowest > 0]) {
        const SBKey key = benchmarkKey(standard, band, n++);
        const std::vector<SBDefinition> instances = instancesOf(key, school, band);
        if (!instances.empty()) benchmarks.push_back({key, text});
        write(SBKind::BenchmarkInstance, instances);
      }
      write(SBKind::Benchmark, benchmarks);
    }
  }
  return written;
}

bool hasOnlyLastYears(const School& school) { return school.lowest == 6; }

bool defineLastYear(Sample& sample, const School& school) {
  const OtherTables lastYear(sample.order.year - 1, school.number);
  for (TableName* name : AllTableNames())
    if (std::string_view(name->base()).starts_with("SB_") && !SqlSucceeded(TableOf(*name)->create(sample.errors)))
      return false;
  return define(sample, school);
}

// Marked at the end of each quarter. Children improve.
void addResults(Sample& sample, int recordNumber, const std::string& teacher, std::vector<SBResult>& results) {
  Random& random = sample.random;
  const StudentsRow& student = sample.students[recordNumber];
  const Stay stay = sample.stays[recordNumber];
  const Band& band = *std::ranges::find_if(bands, [&](const Band& each) { return student.Grade <= each.highest; });
  const int ability = random.from(320, 460) + random.from(320, 460);  // tenths of a percent
  for (int quarter = 1; quarter <= 4; ++quarter) {
    const int day = static_cast<int>(sample.days.size()) * quarter / 4 - 1;
    if (day < stay.first || day > stay.last) continue;
    const auto mark = [&](SBKey key, const std::string& term) {
      const int percent = std::min(ability + 15 * quarter + random.from(-90, 90), 1000);
      key.instance = gradeInstance(student.Grade);
      SBResult result{.key = key,
                      .teacher = teacher,
                      .term = term,
                      .gradeLevel = student.Grade,
                      .year = static_cast<std::int16_t>(sample.order.year % 100),
                      .date = sample.days[day],
                      .stuRefNum = student.StuRefNum,
                      .calculated = std::ranges::find(areas, key.area.view(), &Area::id)->calculated,
                      .standard = key.benchmark.empty()};
      if (result.calculated)
        result.percent = static_cast<std::int16_t>(percent);
      else
        result.key.symbol =
            std::ranges::find_if(symbols, [&](const Symbol& s) { return s.cutoff * 10 <= percent; })->id;
      if ((percent > 950 || percent < 700) && random.percent(20))
        result.comment = percent > 950 ? random.of(praise) : random.of(advice);
      results.push_back(result);
    };
    for (const Standard& standard : curriculum) {
      if (student.Grade > highestGrade && std::string_view(standard.area) != workHabits) continue;
      const std::string term = Fmt("Q%d", quarter);
      mark({standard.area, standard.id}, term);
      for (const int n : {0, 1}) mark(benchmarkKey(standard, band, n), term);
    }
  }
}

bool addIncomingResults(Sample& sample, const School& school, const std::string& teacher) {
  const std::string statement =
      "INSERT INTO " + SqlName(names::IncomingStandardsAndBenchmarks) +
      " (Year,Building,TeacherNumber,TeacherName,StuRefNum,StudentRecordNumber,TermNumber,SubjectAreaID,StandardID,"
      "InstanceID,ResultID,GradeLevel,TwoDigitYear,Date,IsUsed,IsStandardResult) SELECT ?,DbBuildingNumber,Homeroom,?,"
      "StuRefNum,QELRecordNumber,?,?,'1',CONCAT('G',LPAD(Grade,3,'0')),2 + StuRefNum % 3,Grade,?,?,1,1 FROM " +
      SqlName(names::Students) + " WHERE IsInUse AND DbBuildingNumber=? AND Homeroom=1";
  const Value values[] = {Arg(sample.order.year),
                          Arg(decltype(IncomingRow::TeacherName)(teacher).view()),
                          Arg(Term::Qtr4),
                          Arg(workHabits),
                          Arg(sample.order.year % 100),
                          Arg_Date(sample.days.back()),
                          Arg(school.number)};
  return SqlSucceeded(SqlDefaultConnection.run(sample.errors, statement, values));
}

bool addDefinitionsAndResults(Sample& sample, const School& school, const std::vector<std::string>& teachers) {
  RegisterBuildingTables(school.number, sample.order.year);
  if (!define(sample, school)) return false;
  std::vector<SBResult> results;
  for (const int recordNumber : Sample_StudentsOf(sample, school)) {
    const StudentsRow& student = sample.students[recordNumber];
    if (student.Grade > std::end(bands)[-1].highest) continue;
    const bool advised = student.Homeroom >= 1 && student.Homeroom <= teachers.size();
    addResults(sample, recordNumber, advised ? teachers[student.Homeroom - 1] : "", results);
  }
  return SqlSucceeded(SqlInsertResults_SB(sample.errors, results));
}
}  // namespace

static bool addStandards(Sample& sample) {
  for (const School& school : sample.schools)
    if (hasOnlyLastYears(school) && !defineLastYear(sample, school)) return false;
  AllOrNothing writing;
  for (const School& school : sample.schools) {
    const std::vector<std::string> teachers = Sample_TeachersOf(sample, school);
    if (!hasOnlyLastYears(school) && !addDefinitionsAndResults(sample, school, teachers)) return false;
    if (!teachers.empty() && !addIncomingResults(sample, school, teachers.front())) return false;
  }
  return SqlSucceeded(writing.commit(sample.errors));
}

const SampleStep step{"standards", {"enrollment"}, addStandards};
