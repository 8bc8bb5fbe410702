#include "bench.h"
#include "scheduling/edited_courses.h"
#include "scheduling/schedules/schedule_window.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "user.h"

namespace {
// Steps through students in Edit Schedules and Grades, and closes it.
void editSchedules(int further) {
  EditStudentPosition = 1;
  const BenchUser counsellor([&] {
    if (further-- <= 0) return Dlg_Front()->findChild<QPushButton*>("done_1063")->click();
    QKeyEvent pageDown(QEvent::KeyPress, Qt::Key_PageDown, Qt::NoModifier);
    QCoreApplication::sendEvent(Dlg_Front()->focusWidget(), &pageDown);
  });
  SchedGradesWin_Open();
}

void saveCourses() {
  scheduling::EditedCourses table;
  if (table.open()) table.save();
}

void logIn() {
  SessionPrivileges.Schedules = SessionPrivileges.Grades = 1;
  if (MemoryList.size() < 2) RefreshMemoryList();
}
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back(
      {.name = "schedules: Edit Schedules opens and closes", .work = [] { editSchedules(0); }, .before = logIn});
  cases.push_back(
      {.name = "schedules: Edit Schedules, with 10 steps between", .work = [] { editSchedules(10); }, .before = logIn});
  cases.push_back(
      {.name = "schedules: the course table is locked, read and saved", .work = saveCourses, .before = logIn});
}

const BenchCases announced{addCases};
