#include "office/student_data/student_window.h"

#include "bench.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "user.h"

namespace {
// Steps through students in Edit Student Data, and closes it.
void editStudents(int further) {
  EditStudentPosition = 0;
  const BenchUser clerk([&] {
    if (further-- <= 0) return Dlg_Front()->findChild<QPushButton*>("done_1064")->click();
    QKeyEvent pageDown(QEvent::KeyPress, Qt::Key_PageDown, Qt::NoModifier);
    QCoreApplication::sendEvent(Dlg_Front()->focusWidget(), &pageDown);
  });
  EditStudentData_Open(StudentWindow::Edit);
}

}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "students: Edit Student Data opens and closes", .work = [] { editStudents(0); }});
  cases.push_back({.name = "students: Edit Student Data, with 10 steps between", .work = [] { editStudents(10); }});
}

const BenchCases announced{addCases};
