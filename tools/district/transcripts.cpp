// The earlier years of high school students, and the open year as far as it has been graded. The credits carried into
// their schedules agree with them.
#include <algorithm>
#include <cmath>
#include <set>

#include "grades/transcripts/open_year.h"
#include "grades/transcripts/transcript_totals.h"
#include "sample.h"
#include "session/course_table.h"
#include "sql/names.h"
#include "students/records/contacts.h"

namespace {
constexpr int FirstGraded = 6, Freshman = 9, EarlierYears = 3, Periods = 7;
constexpr int F = 2, C = 7, APlus = 14;

int courseNamed(std::string_view name) {  // 0: this small school does not offer it
  const auto found = std::ranges::find_if(allCourses, [&](const NewCoursesStruct& c) { return c.CourseName == name; });
  return found == allCourses.end() ? 0 : static_cast<int>(found - allCourses.begin());
}

// The years before the open one, leading up to what the student takes now.
class Career {
 public:
  Career(Random& random, const std::vector<CourseBlock>& blocks, const StudentsRow& student,
         const StuSchedGradesRec& schedule)
      : random_(random), blocks_(blocks), student_(student) {
    for (const ScheduleSlot& slot : schedule.slots) taken_.insert(slot.course);
    taken_.erase(0);
    usualGrade_ =
        schedule.attempted > 0 ? static_cast<int>(std::lround(schedule.gradePoints / schedule.attempted * 3)) + 1 : F;
    moved_ = random.percent(4);
    mathematics_ = stepIn(Mathematics, 3);
    spanish_ = stepIn(Spanish, random.percent(40) && student.Grade > 10 ? student.Grade - Freshman : 0);
  }

  std::vector<TranscriptLine> lines() {
    for (level_ = Freshman; level_ < student_.Grade; ++level_) {
      periods_ = 0;
      takeRequired();
      takeElectives();
    }
    return lines_;
  }

 private:
  static constexpr const char* Mathematics[] = {"ALGEBRA I", "GEOMETRY", "ALGEBRA II", "PRECALCULUS", "AP CALCULUS"};
  static constexpr const char* Spanish[] = {"SPANISH I", "SPANISH II", "SPANISH III"};

  int stepIn(std::span<const char* const> sequence, int otherwise) const {
    const auto now = std::ranges::find_if(sequence, [&](const char* name) { return has(name); });
    return now == sequence.end() ? otherwise : static_cast<int>(now - sequence.begin());
  }
  bool has(const char* name) const { return taken_.contains(courseNamed(name)); }

  void takeRequired() {
    const int yearsAgo = student_.Grade - level_;
    const std::string level = std::to_string(level_);
    take({courseNamed("ENGLISH " + level)});
    if (mathematics_ >= yearsAgo) take({courseNamed(Mathematics[mathematics_ - yearsAgo])});
    if (spanish_ >= yearsAgo) take({courseNamed(Spanish[spanish_ - yearsAgo])});
    take({courseNamed(std::array{"CIVICS", "US HISTORY", "WORLD HISTORY"}[level_ - Freshman])});
    if (level_ == 11 && has("CHEMISTRY"))
      take({courseNamed("ANATOMY"), courseNamed("ENVIRONMENT SCI")});
    else
      take({courseNamed(std::array{"PHYSICAL SCI", "BIOLOGY", "CHEMISTRY"}[level_ - Freshman])});
    take({courseNamed("PHY ED " + level), courseNamed("HEALTH " + level)});
  }

  // Musicians play every year; everything else is taken once.
  void takeElectives() {
    for (const char* ensemble : {"BAND", "CHOIR"})
      if (has(ensemble) && periods_ < Periods) take({courseNamed(ensemble)});
    for (int tries = 0; periods_ < Periods && tries < 200; ++tries) {
      const CourseBlock& block = random_.of(blocks_);
      if (!block.elective || block.classes.empty() || level_ < block.lowest || level_ > block.highest) continue;
      const int first = block.classes[0].sections[0].course, second = block.classes[0].sections[1].course;
      if (!taken_.contains(first) && !allCourses[static_cast<std::size_t>(first)].CourseName.view().starts_with("SPAN"))
        take({first, second});
    }
  }

  // One course all year, or one in each semester.
  void take(std::vector<int> courses) {
    if (courses.front() == 0 || courses.back() == 0) return;
    ++periods_;
    const int talent = random_.from(-1, 1);
    for (const auto& [course, term] : {std::pair{courses.front(), Term::Sem1}, {courses.back(), Term::Sem2}}) {
      taken_.insert(course);
      lines_.push_back(
          {.StuRefNum = student_.StuRefNum,
           .CourseNum = static_cast<std::int16_t>(course),
           .Year = static_cast<std::int16_t>(OpenTranscriptYear() - (student_.Grade - level_)),
           .TermNumber = term,
           .GradeNumber = static_cast<std::int16_t>(std::clamp(usualGrade_ + talent + random_.from(-1, 1), F, APlus)),
           .IsStudentInGPA = true,
           .IsStudentInGCR = true,
           .IsTransferGrade = moved_ && level_ == Freshman,
           .GradeLevel = static_cast<std::int16_t>(level_)});
    }
  }

  Random& random_;
  const std::vector<CourseBlock>& blocks_;
  const StudentsRow& student_;
  std::set<int> taken_;
  std::vector<TranscriptLine> lines_;
  int usualGrade_, mathematics_, spanish_;  // the last two: the open year's step in the sequence
  bool moved_;                              // came here after grade 9
  int level_ = 0, periods_ = 0;
};

// The same courses and grades in every year.
std::optional<TranscriptTables> addCatalogues(SqlErrorList& e) {
  GradeValueTable values;
  if (!SqlSucceeded(LoadFileIntoMem_SysInfo_GradeValues(e, values))) return {};
  std::vector<TranscriptCourse> courses;
  std::vector<TranscriptGrade> grades;
  for (int year = OpenTranscriptYear() - EarlierYears; year <= OpenTranscriptYear(); ++year) {
    for (TranscriptCourse course : TranscriptCoursesOfOpenYear({{}, {}})) {
      course.Year = static_cast<std::int16_t>(year);
      courses.push_back(course);
    }
    std::ranges::copy(TranscriptGradesOf(year, values), std::back_inserter(grades));
  }
  if (!SqlSucceeded(SqlSave_Transcript_Courses(e, courses)) || !SqlSucceeded(SqlSave_Transcript_Grades(e, grades)))
    return {};
  return TranscriptTables(courses, grades);
}

bool addLines(Sample& sample, const School& school, const TranscriptTables& tables, SchedGradesByStuRefNum& schedules) {
  std::vector<TranscriptLine> lines;
  for (const int number : Sample_StudentsOf(sample, school)) {
    const StudentsRow& student = sample.students[static_cast<std::size_t>(number)];
    if (student.Grade < FirstGraded || student.Grade > 12) continue;
    StuSchedGradesRec& schedule = schedules[student.StuRefNum];
    const StudentTranscript earlier{
        .lines = Career(sample.random, sample.courses[school.number].blocks, student, schedule).lines()};
    std::ranges::copy(earlier.lines, std::back_inserter(lines));
    std::ranges::copy(TranscriptLinesOfSchedule(student, schedule), std::back_inserter(lines));
    if (earlier.lines.empty()) continue;
    const GpaSums sums = carriedInSums(tables, earlier, student);
    schedule.earned = static_cast<float>(sums.earned);
    schedule.attempted = static_cast<float>(sums.attempted);
    schedule.gradePoints = static_cast<float>(sums.points);
    if (!SqlSucceeded(SqlSaveStudent_ScheduleGradesOther(sample.errors, student.StuRefNum, schedule))) return false;
  }
  return SqlSucceeded(SqlInsert_Transcript_Students(sample.errors, lines));
}

// Iowa's electronic transcripts name who sends them, count attendance up to the end of the year, and have
// a cumulative GPA only with the linker.
bool prepareExchange(Sample& sample) {
  SchoolDataRecord data;
  AdminInfoRow settings;
  ContactRecord sender;
  if (!SqlSucceeded(SqlFetchAll_SysInfo_AdminInfo(sample.errors, settings))) return false;
  settings.IsEnableTransCumLink = true;
  if (!SqlSucceeded(SqlLoadAll_SysInfo_SchoolData(sample.errors, data)) ||
      CreateContact(false, sender) == Access::Failed)
    return false;
  sender.FirstName = "Dana";
  sender.LastName = Sample_LastName(sample.random);
  sender.Phones[0] = {20, Fmt("%s-555-0100", sample.place.areaCode), "Registrar"};
  data.TranscriptContactRef = sender.FamRefNum;
  data.MaxGpa = 4;
  data.IsOptionalChecked.fill(true);
  if (data.YearCapture == 0) data.YearCapture = static_cast<std::uint8_t>(sample.days.size());
  return WriteContact(sender) && SqlSucceeded(SqlWriteAll_SysInfo_SchoolData(sample.errors, data)) &&
         SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(sample.errors, settings));
}
}  // namespace

static bool addTranscripts(Sample& sample) {
  SchedGradesByStuRefNum schedules;
  if (!SqlSucceeded(LoadFileIntoMem_ScheduleGrades(sample.errors, schedules))) return false;
  for (const School& school : sample.schools) {
    if (school.highest < FirstGraded) continue;
    RegisterSysInfoTables(school.number, sample.order.year);
    RegisterBuildingTables(school.number, sample.order.year);
    if (!LoadCourseData() || (sample.order.state == Iowa && school.highest >= Freshman && !prepareExchange(sample)))
      return false;
    AllOrNothing writing;
    const std::optional<TranscriptTables> tables = addCatalogues(sample.errors);
    if (!tables || !addLines(sample, school, *tables, schedules) || !SqlSucceeded(writing.commit(sample.errors)))
      return false;
  }
  return true;
}

// The freshmen's grade 8 from last year is in the school that they came from, for the high school to import. It counts
// neither for their GPA nor for graduation.
static bool addEighthGrade(Sample& sample) {
  constexpr int Level = Freshman - 1;
  constexpr const char* semesters[][2] = {{"ENGLISH 8", "ENGLISH 8"},
                                          {"PRE-ALGEBRA", "PRE-ALGEBRA"},
                                          {"PHYSICAL SCI 8", "PHYSICAL SCI 8"},
                                          {"GEOGRAPHY", "GEOGRAPHY"},
                                          {"PHY ED 8", "HEALTH 8"}};
  const auto lower = std::ranges::find(sample.schools, Level, &School::highest);
  if (lower == sample.schools.end()) return true;
  RegisterSysInfoTables(lower->number, sample.order.year);
  RegisterBuildingTables(lower->number, sample.order.year);
  if (!LoadCourseData()) return false;
  std::vector<TranscriptLine> lines;
  for (const StudentsRow& student : sample.students) {
    if (student.Grade != Freshman) continue;
    const int usualGrade = sample.random.from(C, APlus - 1);
    for (const auto& [first, second] : semesters)
      for (const auto& [name, term] : {std::pair{first, Term::Sem1}, {second, Term::Sem2}})
        if (const int course = courseNamed(name))
          lines.push_back({.StuRefNum = student.StuRefNum,
                           .CourseNum = static_cast<std::int16_t>(course),
                           .Year = static_cast<std::int16_t>(OpenTranscriptYear() - 1),
                           .TermNumber = term,
                           .GradeNumber = static_cast<std::int16_t>(usualGrade + sample.random.from(-1, 1)),
                           .IsStudentInGPA = false,
                           .IsStudentInGCR = false,
                           .GradeLevel = Level});
  }
  return SqlSucceeded(SqlInsert_Transcript_Students(sample.errors, lines));
}

const SampleStep step{"transcripts", {"schedules"}, addTranscripts};
const SampleStep eighthGradeStep{"grade 8 transcripts", {"transcripts"}, addEighthGrade};
