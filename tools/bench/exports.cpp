// The high school's files for other programs, from the command to the closing message.
#include <cstdlib>

#include "bench.h"
#include "exports/export_all_files.h"
#include "exports/library/library_export.h"
#include "high_school.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "sql/names.h"
#include "user.h"

namespace {
class Exporter : public BenchUser {
 public:
  Exporter() : BenchUser([] { Dlg_Front()->findChild<QPushButton*>()->click(); }) {}

 private:
  std::string System(std::string_view, std::string_view) override {
    return folder_.filePath(QString::number(++files_)).toStdString();
  }
  QTemporaryDir folder_;
  int files_ = 0;
};

void library() {
  const Exporter clerk;
  if (!ExportLibraryFiles()) std::exit(1);
}

void allFiles() {
  const Exporter clerk;
  ExportAllFiles();
}

void readSchool() {
  bareTables({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther, &names::Courses,
              &names::CourseSections, &names::ScheduleGrades, &names::ScheduleGradesOther, &names::PeriodAttendance,
              &names::AttCodes, &names::AttLastLocation});
  bareLoop("SELECT StuRefNum,DayNumber,AttendanceValue FROM " + SqlName(names::Attendance) +
           " WHERE AttendanceValue<>0");
}

void readLibrary() {
  readSchool();
  bareTables({&names::Marss});
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"exports: library", inHighSchool<library>, inHighSchool<readLibrary>});
  cases.push_back({"exports: Export All Files", inHighSchool<allFiles>, inHighSchool<readSchool>});
}
}  // namespace

const BenchCases announced{addCases};
