// Every schedule and every class list of the high school, from the command to the preview.
#include <cstdlib>

#include "bench.h"
#include "high_school.h"
#include "scheduling/class_lists/class_lists.h"
#include "scheduling/report_options.h"
#include "scheduling/student_forms/student_schedules.h"
#include "scheduling/study_halls.h"
#include "session/admin_info.h"
#include "sql/names.h"
#include "user.h"

namespace {
using namespace scheduling;
constexpr int Semesters = 2, WholeYear = 3;

void load() {
  if (!ReadAdminInfo_AllBuildings() || !loadCoursesAndTeachers()) std::exit(1);
}

void schedules() {
  load();
  if (!ReadStudyData()) std::exit(1);
  FormOptions options{.term = {.term = WholeYear}, .size = FormSize::TwoUp};
  options.students.by = PickBy::All;
  const BenchUser clerk(closePreview);
  PrintStudentSchedules(options);
}

void classLists() {
  load();
  const BenchUser clerk(closePreview);
  PrintClassLists({.MarkingSystem = Semesters, .GradingPeriod = WholeYear});
}

void readSchedules() { bareTables({&names::ScheduleGrades, &names::ScheduleGradesOther}); }

void readSchedulesAndContacts() {
  readSchedules();
  bareTables({&names::Contacts, &names::StuContactRef, &names::StuContactRefOther});
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"schedule reports: all schedules", inHighSchool<schedules>, readSchedulesAndContacts});
  cases.push_back({"schedule reports: all class lists", inHighSchool<classLists>, readSchedules});
}
}  // namespace

const BenchCases announced{addCases};
