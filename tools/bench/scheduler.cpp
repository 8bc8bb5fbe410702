// Scheduling the sample's high school, Conflict Analysis there, and just the search in a school made to be hard.
#include <cstdlib>
#include <set>

#include "../../tests/scheduling/engine/made_school.h"
#include "../../tests/scheduling/engine/plain_search.h"
#include "bench.h"
#include "high_school.h"
#include "scheduling/conflicts/course_conflicts.h"
#include "scheduling/engine/schedule_runs.h"
#include "scheduling/schedule_rows.h"
#include "sql/locks.h"

namespace {
using namespace scheduling;
using namespace std::chrono_literals;

void need(bool done) {
  if (!done) std::exit(1);
}

std::vector<StudentSlots> asFound;  // the high school's schedules, which other cases need as they were

void replaceSchedules(const std::vector<StudentSlots>& students) {
  SqlErrorList e;
  need(SqlSucceeded(SqlReplaceStudents_ScheduleGrades(e, students)));
}

void takeSectionsAway() {
  need(ReadAdminInfo_AllBuildings());
  if (asFound.empty())
    for (const auto run = StudentRun::load(Rows::Schedules); const RunStudent& student : members(run.value()))
      asFound.push_back({student.summary->StuRefNum, FilledSlots(*student.grades)});
  std::vector<StudentSlots> requests = asFound;
  for (StudentSlots& student : requests)
    for (ScheduleSlot& slot : student.slots) slot = {.course = slot.course};
  replaceSchedules(requests);
}

void scheduleAll() {
  LockedSchedules schedules;
  const std::optional<StudentRun> students = schedules.read();
  need(students && LoadCourseData());
  const PrerequisiteSet prerequisites = LoadPrerequisites().value();
  const SchedulingRun run{schedules, *students, prerequisites, EntireYear, {.samePeriod = true}, 1};
  need(ScheduleIntoClasses(run, 0, LastGrade, false).isComplete);
}

// Reads what a run reads, and replaces the school's rows with one prepared statement.
void plainlyRewrite() {
  bareTables({&names::Students, &names::Courses, &names::CourseSections, &names::ScheduleGradesOther});
  std::set<std::int64_t> ours;
  std::string list;
  for (const StudentSlots& student : asFound) {
    ours.insert(student.stuRefNum);
    Str_AppendTo(list, ",", std::to_string(student.stuRefNum));
  }
  SqlErrorList e;
  AllOrNothing rewriting;
  const std::string table = SqlName(names::ScheduleGrades);
  std::vector<std::vector<std::int64_t>> rows;
  SqlDefaultConnection.rows(e, "SELECT * FROM " + table + " FOR UPDATE", {}, [&](std::span<const Value> row) {
    if (!ours.contains(row[0].i)) return;
    for (rows.emplace_back(); const Value& value : row) rows.back().push_back(value.i);
  });
  SqlDefaultConnection.run(e, "DELETE FROM " + table + " WHERE StuRefNum IN (" + list + ")");
  std::string marks;
  for (std::size_t n = 0; n < rows.at(0).size(); ++n) Str_AppendTo(marks, ",", "?");
  auto row = rows.begin();
  const auto next = [&](std::span<Value> values) {
    if (row == rows.end()) return false;
    for (std::size_t n = 0; n < values.size(); ++n) values[n].i = (*row)[n];
    ++row;
    return true;
  };
  need(SqlSucceeded(
      SqlDefaultConnection.repeat(e, "INSERT INTO " + table + " VALUES (" + marks + ")", rows[0].size(), next)));
  rewriting.commit(e);
}

void analyseAllCourses() {
  const auto run = LoadCourseData() ? StudentRun::load(Rows::Schedules) : std::nullopt;
  need(!CourseConflicts(members(run.value()), EntireYear)
            .atMost(1'000'000, BuildCourseSortIndex(CourseOrder::Number))
            .empty());
}

void readCoursesAndSchedules() {
  bareTables({&names::Courses, &names::CourseSections, &names::ScheduleGrades, &names::ScheduleGradesOther});
}

void addSampleCases(std::vector<BenchCase>& cases) {
  cases.push_back({"scheduler: Conflict Analysis of all courses", inHighSchool<analyseAllCourses>,
                   inHighSchool<readCoursesAndSchedules>});
  cases.push_back({.name = "scheduler: the high school, from requests to stored schedules",
                   .work = inHighSchool<scheduleAll>,
                   .plain = inHighSchool<plainlyRewrite>,
                   .before = inHighSchool<takeSectionsAway>,
                   .after = [] { replaceSchedules(asFound); }});
}

// 300 students whose requests fill eight periods, from courses with 1 to 15 sections.
void placeMadeSchool(int oneIn,
                     const std::function<Placed(const StudentRequests&, const SectionMasks&, Ties)>& placeOne) {
  const auto [periods, days] = std::pair(LastPeriodNumber, CycleDayCount);
  MadeSchool school({.courses = 140, .mostSections = 15, .periods = 8}, 1);
  const SectionMasks masks(EntireYear);
  for (int n = 0; n < 300; ++n) {
    StudentRequests student = buildRequests(school.fullDays(), masks);
    school.shuffleChoices(student);
    if (n % oneIn == 0) need(!placeOne(student, masks, n % 2 == 0 ? Ties::Ascending : Ties::Descending).timedOut);
  }
  LastPeriodNumber = periods;
  CycleDayCount = days;
}

void addSearchCase(std::vector<BenchCase>& cases) {
  static constexpr RunRules rules{.samePeriod = true};
  static constexpr int PlainOneIn = 25;  // the plain search would take three minutes for all students
  const auto ours = [](const StudentRequests& student, const SectionMasks& masks, Ties ties) {
    Patience patience([end = PlainSearch::Clock::now() + 60s] { return PlainSearch::Clock::now() < end; });
    return place(student, masks, rules, ties, patience);
  };
  const auto plain = [](const StudentRequests& student, const SectionMasks& masks, Ties ties) {
    return PlainSearch(masks, rules, 500ms).place(student, ties);
  };
  cases.push_back({.name = "scheduler: the search alone; the plain one reckoned from 12 students",
                   .work = [=] { placeMadeSchool(1, ours); },
                   .plain = [=] { placeMadeSchool(PlainOneIn, plain); },
                   .plainTimes = PlainOneIn});
}

const BenchCases withoutDistrict{addSearchCase, BenchNeeds::Nothing};
}  // namespace

const BenchCases announced{addSampleCases};
