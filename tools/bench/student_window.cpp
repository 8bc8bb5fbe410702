#include "students/student_window.h"

#include "bench.h"
#include "platform/qt/ui.h"
#include "session/rights.h"
#include "session/student_index.h"

namespace {
// Steps through students in Edit Student Data, and closes it.
struct Clerk : Driver {
  explicit Clerk(int students) : keys(students) { driver = this; }
  ~Clerk() override { driver = nullptr; }
  void Step() override {
    if (std::exchange(acted, !acted)) return Deliver();  // and the window is drawn
    if (keys-- <= 0) return Dlg_Front()->findChild<QPushButton*>("done_1064")->click();
    QKeyEvent pageDown(QEvent::KeyPress, Qt::Key_PageDown, Qt::NoModifier);
    QCoreApplication::sendEvent(Dlg_Front()->focusWidget(), &pageDown);
  }
  bool Idle() override { return false; }
  void Polled() override {}
  std::string System(std::string_view, std::string_view) override { return ""; }
  void Printed(const std::vector<Page>&) override {}
  void Beeped() override {}
  void Opened(std::string_view) override {}
  std::map<std::string, std::string>* Keyring() override { return nullptr; }

  int keys;
  bool acted = true;
};
void editStudents(int further) {
  SessionPrivileges.StudentGeneralData = SessionPrivileges.StateReporting = 1;
  EditStudentPosition = 1;
  const Clerk clerk(further);
  EditStudentData_Open(StudentWindow::Edit);
}

void students() {
  if (MemoryList.size() < 2) RefreshMemoryList();
}
}  // namespace

void Bench_StudentWindow(std::vector<BenchCase>& cases) {
  cases.push_back(
      {.name = "students: Edit Student Data opens and closes", .work = [] { editStudents(0); }, .before = students});
  cases.push_back({.name = "students: Edit Student Data, with 10 steps between",
                   .work = [] { editStudents(10); },
                   .before = students});
}
