// Class rank, honor roll and the posting of all teachers' grades, in the high school.
#include <cstdio>
#include <cstdlib>

#include "bench.h"
#include "grades/gpa/gpa.h"
#include "grades/honor_roll/honor_roll.h"
#include "grades/rank/class_rank_report.h"
#include "grades/teacher_to_office/teacher_to_office.h"
#include "high_school.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/connection.h"
#include "students/runs/student_run.h"
#include "user.h"

namespace {
void run(const std::string& statement) {
  SqlErrorList e;
  if (SqlSucceeded(SqlDefaultConnection.run(e, statement))) return;
  std::fprintf(stderr, "%s: %s\n", e.text.c_str(), e.message.c_str());
  std::exit(1);
}

void rank() {
  const BenchUser clerk(closePreview);
  if (LoadGradingTables()) ClassRankReport(Term::Sem1, 12);
}

void honorRoll() {
  const std::optional<StudentRun> students = StudentRun::load(Rows::General | Rows::Schedules);
  if (!students || !LoadGradingTables() || !BuildHonorRollTable(*students, Term::Sem1)) std::exit(1);
}

void readSchedules() {
  bareTables({&names::Courses, &names::CourseSections, &names::ScheduleGrades, &names::ScheduleGradesOther});
}
void readSchedulesAndStudents() {
  readSchedules();
  bareTables({&names::Students});
}

// Sends a grade for every class of the second semester, another one each time.
void sendGrades() {
  static int round = 0;
  const std::string incoming = SqlName(names::IncomingGrades);
  run("DELETE FROM " + incoming);
  run("INSERT INTO " + incoming +
      " (Year,Building,TeacherNumber,StuRefNum,CourseNumber,TermNumber,SectionID,Final_SubTermGrade1,"
      "IsStillInThisClass) " +
      Fmt("SELECT %d,DbBuildingNumber,Teacher,StuRefNum,CourseNum,TermCode,SectionID,'%c',1 FROM ", CurrentSchoolYear,
          "ABC"[round++ % 3]) +
      SqlName(names::Students) + " JOIN " + SqlName(names::ScheduleGrades) + " USING (StuRefNum) JOIN " +
      SqlName(names::CourseSections) +
      Fmt(" ON CourseNum=Courses AND SectionID=Sections WHERE DbBuildingNumber=%d AND TermCode=%d", LoggedInBuilding(),
          Term::Sem2));
}

void post() {
  const auto ofTeacher = [](int teacher, std::vector<std::string>& leftOut) {
    return TeacherToOffice_PostTeacherGrades(teacher, Term::Qtr3, leftOut);
  };
  if (!LoadGradingTables() || RunTeacherToOffice({{names::IncomingGrades, ofTeacher}}).processed.none()) std::exit(1);
}

// One transaction per teacher reads the sent rows and the students' own, and writes one row for each sent.
void postPlainly() {
  const std::string schedules = SqlName(names::ScheduleGrades);
  SqlErrorList e;
  for (int teacher = 0; teacher < 100; ++teacher) {
    const std::string sent =
        " FROM " + SqlName(names::IncomingGrades) +
        Fmt(" WHERE Year=%d AND Building=%d AND TeacherNumber=%d", CurrentSchoolYear, LoggedInBuilding(), teacher);
    run("START TRANSACTION");
    std::vector<std::array<std::int64_t, 4>> rows;
    std::string students = "0";
    SqlDefaultConnection.rows(e, "SELECT ASCII(Final_SubTermGrade1)-60,StuRefNum,CourseNumber,SectionID" + sent, {},
                              [&](std::span<const Value> row) {
                                rows.push_back({row[0].i, row[1].i, row[2].i, row[3].i});
                                students += "," + std::to_string(row[1].i);
                              });
    bareLoop("SELECT * FROM " + schedules + " WHERE StuRefNum IN (" + students + ") FOR UPDATE");
    SqlDefaultConnection.repeat(
        e, "UPDATE " + schedules + " SET SubTermA_1=? WHERE StuRefNum=? AND Courses=? AND Sections=?", 4,
        [&](std::span<Value> values) {
          if (rows.empty()) return false;
          for (std::size_t n = 0; n < values.size(); ++n) values[n] = Arg(rows.back()[n]);
          rows.pop_back();
          return true;
        });
    run("DELETE" + sent);
    run("COMMIT");
  }
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"grades: Class Rank", inHighSchool<rank>, inHighSchool<readSchedules>});
  cases.push_back({"grades: the honor roll", inHighSchool<honorRoll>, inHighSchool<readSchedulesAndStudents>});
  cases.push_back({"grades: posting all teachers' grades", inHighSchool<post>, inHighSchool<postPlainly>,
                   inHighSchool<sendGrades>});
}
}  // namespace

const BenchCases announced{addCases};
