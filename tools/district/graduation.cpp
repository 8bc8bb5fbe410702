// Minnesota's graduation standards: the year of each class, what it must achieve, the courses that teach it, what the
// students have achieved so far, and results that teachers have just sent.
#include "sample.h"
#include "sql/names.h"
#include "sql/tables/Sql_DefinitionTexts.h"
#include "state/minnesota/graduation/content_standards.h"
#include "state/minnesota/graduation/requirements.h"
#include "students/records/grad_standards.h"

namespace {
using namespace graduation;
constexpr int firstGradeWithYear = 8, firstHighGrade = 9, lastGrade = 12, middleLevel = 2;

// A course whose name contains the word teaches the standard.
constexpr std::pair<const char*, const char*> taught[] = {
    {"ENGLISH", "010401"}, {"ENGLISH", "020401"},  {"SPEECH", "020403"},  {"BAND", "030402"},   {"CHOIR", "030402"},
    {"ART", "030404"},     {"GEOMETRY", "040405"}, {"ALGEBRA", "040403"}, {"STAT", "040401"},   {"HIST", "050403"},
    {"BIO", "060401"},     {"CHEM", "060402"},     {"PHYSICS", "060404"}, {"CIVICS", "070401"}, {"GOV", "070401"},
    {"US HIST", "070406"}, {"PHY ED", "080401"},   {"HEALTH", "080402"},  {"ECON", "090401"},   {"ACCOUNT", "090405"},
    {"SPANISH", "100406"}, {"GERMAN", "100403"},   {"FRENCH", "100402"}};

bool run(Sample& sample, const std::string& statement, const std::vector<Value>& values) {
  return SqlSucceeded(SqlDefaultConnection.run(sample.errors, statement, values));
}

Seconds1904 springOf(const Sample& sample, int yearsAgo, std::int16_t month) {
  return Date_RecordToSeconds({static_cast<std::int16_t>(sample.order.year + 1 - yearsAgo), month, 15});
}

bool addYears(Sample& sample) {
  return run(sample, "UPDATE " + SqlName(names::Students) + " SET GradStandardYear=?-Grade WHERE Grade BETWEEN ? AND ?",
             {Arg(sample.order.year + lastGrade + 1), Arg(firstGradeWithYear), Arg(lastGrade)});
}

bool addRequirements(Sample& sample) {
  Requirements lines;
  for (const RequirementLine& all : BuildDefaultGSYRows()) {
    Requirements area{all};
    if (all.area == 2 || all.area == 7) MoveRequiredStandard(area, 0, 0, 1);  // for everybody: writing, citizenship
    for (RequirementLine& line : area) line.required = line.area == LearningAreas ? 0 : line.area == 4 ? 2 : 1;
    lines.insert(lines.end(), area.begin(), area.end());
  }
  for (int grade = firstGradeWithYear; grade <= lastGrade; ++grade)
    if (!SqlSucceeded(SqlSave_GraduationRequirements(sample.errors, sample.order.year + lastGrade + 1 - grade,
                                                     GSYFileText(lines))))
      return false;
  return true;
}

bool addCourseStandards(Sample& sample) {
  for (const auto& [word, standard] : taught)
    if (!run(sample,
             "INSERT IGNORE INTO " + SqlName(names::Standards_Courses) +
                 " (TheYear,CourseNum,Standard) SELECT ?,CourseNum,? FROM " + SqlName(names::Courses) +
                 " WHERE CourseName LIKE ?",
             {Arg(std::to_string(sample.order.year)), Arg(standard), Arg(Fmt("%%%s%%", word))}))
      return false;
  return true;
}

bool addIncomingResults(Sample& sample, const School& school) {
  constexpr int teachers = 3;
  return run(
      sample,
      "INSERT INTO " + SqlName(names::IncomingStandardsMN) +
          " (Year,Building,TeacherNumber,StuRefNum,StudentRecordNumber,CourseNumber,TermNumber,SectionID,"
          "HighStandardNumber,Result,Date,Comment,Status,TechRequirement) SELECT ?,DbBuildingNumber,Teacher,StuRefNum,"
          "QELRecordNumber,CourseNum,TermCode,SectionID,Standard,2 + StuRefNum % 3,?,'','R',' ' FROM " +
          SqlName(names::Students) + " JOIN " + SqlName(names::ScheduleGrades) + " USING (StuRefNum) JOIN " +
          SqlName(names::CourseSections) + " ON CourseNum=Courses AND SectionID=Sections JOIN " +
          SqlName(names::Standards_Courses) + " USING (CourseNum) WHERE DbBuildingNumber=? AND Teacher<=?",
      {Arg(sample.order.year), Arg_Date(sample.days[sample.days.size() / 3]), Arg(school.number), Arg(teachers)});
}

// Writing is tested in grade 9, reading in 10 and mathematics in 11. Students who fail try again in the fall. Some try
// then for the first time.
void addTests(Sample& sample, const StudentsRow& student, std::vector<StandardsBasicRow>& rows) {
  for (const auto& [subject, grade] : {std::pair('W', 9), {'R', 10}, {'M', 11}}) {
    const int passing = subject == 'W' ? 30 : 500;
    const auto take = [&, subject = subject](Seconds1904 date, int percentPassing) {
      const bool passed = sample.random.percent(percentPassing);
      const int tenths = passing + passing / 30 * (passed ? sample.random.from(0, 12) : -sample.random.from(1, 8));
      rows.push_back({student.StuRefNum, BstRecord, subject, passed ? BasicResult::PS : BasicResult::XS, date,
                      static_cast<std::int16_t>(tenths), 0, 0, "GRAD"});
      return passed;
    };
    const bool inFall = student.Grade > grade ? !take(springOf(sample, student.Grade - grade, 4), 70)
                                              : student.Grade >= firstHighGrade && sample.random.percent(40);
    if (inFall) take(sample.days[sample.days.size() / 5], 50);
  }
}

void addStandards(Sample& sample, const StudentsRow& student, const std::vector<std::string>& teachers,
                  HighRows& rows) {
  const auto add = [&](const char* standard, const char* course, int yearsAgo) {
    constexpr const char* results[] = {"2", "3", "3", "3", "3", "4", "4", "1", "ATT", "IND"};
    const std::string teacher = teachers[sample.random.from(0, static_cast<int>(teachers.size()) - 1)];
    rows.push_back({.StuRefNum = student.StuRefNum,
                    .HighStandardNum = standard,
                    .Result = static_cast<std::uint8_t>(*HighResultOfText(results[sample.random.from(0, 9)])),
                    .TestDate = yearsAgo ? springOf(sample, yearsAgo, 5) : sample.days[sample.days.size() / 4],
                    .CourseName = course,
                    .Teacher = *course ? teacher : "",
                    .Status = 'R',
                    .TechRequirement = sample.random.percent(20) ? 'Y' : ' '});
  };
  const int yearsThere = student.Grade - firstHighGrade;
  if (yearsThere >= 0)
    for (const auto& [course, standard] : taught)
      if (sample.random.percent(15 + 20 * yearsThere)) add(standard, course, sample.random.from(0, yearsThere));
  if (student.Grade == firstGradeWithYear)
    for (const ContentStandard& standard : ContentStandardCatalog)
      if (IsStandardOfLevel(standard.number, middleLevel) && sample.random.percent(20)) add(standard.number, "", 1);
}

bool addResults(Sample& sample, const School& school) {
  const std::vector<std::string> teachers = Sample_TeachersOf(sample, school);
  std::vector<StandardsBasicRow> tests;
  HighRows standards;
  for (const int recordNumber : Sample_StudentsOf(sample, school)) {
    const StudentsRow& student = sample.students[static_cast<std::size_t>(recordNumber)];
    if (student.Grade > lastGrade) continue;
    addTests(sample, student, tests);
    addStandards(sample, student, teachers, standards);
    const StandardsNarrativeRec narrative{student.StuRefNum, "Presented a senior project to the school board."};
    if (student.Grade == lastGrade && sample.random.percent(10) &&
        !SqlSucceeded(SqlWriteStudent_Standards_Narratives(sample.errors, narrative)))
      return false;
  }
  return SqlSucceeded(SqlInsert_Standards_Basic(sample.errors, tests)) &&
         SqlSucceeded(SqlInsert_Standards_High(sample.errors, standards));
}
}  // namespace

static bool addGraduationStandards(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    if (!addResults(sample, school)) return false;
    if (school.highest >= firstHighGrade && !(addCourseStandards(sample) && addIncomingResults(sample, school)))
      return false;
  }
  return addYears(sample) && addRequirements(sample);
}

const SampleStep step{"graduation standards", {"schedules"}, addGraduationStandards};
