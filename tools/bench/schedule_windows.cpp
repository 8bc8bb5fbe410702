#include <cstdlib>

#include "bench.h"
#include "high_school.h"
#include "platform/text.h"
#include "scheduling/course_draft.h"
#include "scheduling/schedules/schedule_window.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "user.h"

namespace {
// Steps through students in Edit Schedules and Grades, and closes it.
void editSchedules(int further) {
  EditStudentPosition = 0;
  const BenchUser counsellor([&] {
    if (further-- <= 0) return Dlg_Front()->findChild<QPushButton*>("done_1063")->click();
    QKeyEvent pageDown(QEvent::KeyPress, Qt::Key_PageDown, Qt::NoModifier);
    QCoreApplication::sendEvent(Dlg_Front()->focusWidget(), &pageDown);
  });
  SchedGradesWin_Open();
}

void saveCourses() {
  scheduling::CourseDraft table(scheduling::CourseTable());
  if (!table.open()) std::exit(1);
  table.now[1].Weight += 1;
  if (!table.save()) std::exit(1);
}

const TableName* const courseTables[] = {&names::Courses, &names::CourseSections};

// Locks and reads both tables, and writes every row back with one prepared statement each.
void plainlySaveCourses() {
  SqlErrorList e;
  AllOrNothing saving;
  for (const TableName* table : courseTables) {
    std::vector<Sql> types;
    std::string marks;
    SqlDefaultConnection.rows(e, "SHOW COLUMNS FROM " + SqlName(*table), {}, [&](std::span<const Value> column) {
      const std::string& type = column[1].s;
      types.push_back(type.find("int") != type.npos                             ? Sql::BigInt
                      : type.starts_with("float") || type.starts_with("double") ? Sql::Double
                                                                                : Sql::VarChar);
      Str_AppendTo(marks, ",", "?");
    });
    std::vector<std::vector<Value>> rows;
    SqlDefaultConnection.rows(e, "SELECT * FROM " + SqlName(*table) + " FOR UPDATE", {},
                              [&](std::span<const Value> row) { rows.emplace_back(row.begin(), row.end()); });
    SqlDefaultConnection.run(e, "DELETE FROM " + SqlName(*table));
    auto row = rows.begin();
    const auto next = [&](std::span<Value> values) {
      if (row == rows.end()) return false;
      std::ranges::move(*row++, values.begin());
      for (std::size_t n = 0; n < types.size(); ++n) values[n].type = types[n];
      return true;
    };
    const std::string insert = "INSERT INTO " + SqlName(*table) + " VALUES (" + marks + ")";
    if (!SqlSucceeded(SqlDefaultConnection.repeat(e, insert, types.size(), next))) std::exit(1);
  }
  saving.commit(e);
}

}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "schedules: Edit Schedules opens and closes", .work = [] { editSchedules(0); }});
  cases.push_back({.name = "schedules: Edit Schedules, with 10 steps between", .work = [] { editSchedules(10); }});
  cases.push_back({.name = "schedules: the course table is locked, read and saved",
                   .work = inHighSchool<saveCourses>,
                   .plain = inHighSchool<plainlySaveCourses>});
}

const BenchCases announced{addCases};
