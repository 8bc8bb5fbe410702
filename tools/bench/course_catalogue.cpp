// Minnesota's student file for the course catalog, for the high school.
#include <cstdlib>

#include "bench.h"
#include "grades/gpa/gpa.h"
#include "high_school.h"
#include "sql/names.h"
#include "staff/teachers_rooms.h"
#include "state/minnesota/marss_values.h"
#include "state/minnesota/mccc/mccc_records.h"

namespace {
const fs::path file = fs::temp_directory_path() / "qel-bench-catalogue.xml";

void studentFile() {
  const auto run =
      LoadGradingTables() && LoadAllTeachersAndRooms() ? marss::loadCurrentStudents(Rows::Schedules) : std::nullopt;
  if (!run) std::exit(1);
  minnesota::IssueList issues({}, "");
  XmlFile xml = minnesota::mcccStudentFile(*run, {}, issues);
  minnesota::saveSubmission(file, xml);
  fs::remove(file);
}

void readSameRows() {
  bareTables(
      {&names::Courses, &names::CourseSections, &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Students});
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"minnesota: MCCC student file", inHighSchool<studentFile>, inHighSchool<readSameRows>});
}
}  // namespace

const BenchCases announced{addCases};
