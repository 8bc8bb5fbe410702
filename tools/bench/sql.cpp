#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>

#include "bench.h"
#include "sql/connection.h"
#include "sql/table.h"
#include "sql/tables/Sql_Attendance.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_Students.h"
#include "sql/tables/Sql_TestScores.h"

namespace {
void must(Rc rc, const SqlErrorList& e) {
  if (SqlSucceeded(rc)) return;
  std::fprintf(stderr, "%s: %s\n", e.text.c_str(), e.message.c_str());
  std::exit(1);
}

// A separate table for cases that need more rows than the sample has, or change them. The district's rows stay as they
// are. The table goes when the program ends.
class Scratch {
 public:
  explicit Scratch(TableName& name) : name_(name), copy_("bench_" + name.text()) {
    run("DROP TABLE IF EXISTS " + SqlName(copy_));
    run("CREATE TABLE " + SqlName(copy_) + " LIKE " + SqlName(name));
  }
  ~Scratch() { run("DROP TABLE " + SqlName(copy_)); }
  Scratch(const Scratch&) = delete;
  Scratch& operator=(const Scratch&) = delete;

  TableName::Switch use() const { return {name_, copy_}; }
  const std::string& copy() const { return copy_; }
  static void run(const std::string& text) {
    SqlErrorList e;
    must(SqlDefaultConnection.run(e, text), e);
  }

 private:
  TableName& name_;
  std::string copy_;
};

constexpr std::uint32_t someStudent = 5000;

const Scratch& schedules() {
  static const Scratch made(names::ScheduleGrades);
  static const bool filled = [] {
    Scratch::run("INSERT INTO " + SqlName(made.copy()) +
                 " (StuRefNum,RecordNum,Courses,Sections,TermGrade,SubTermA_1) SELECT s.seq,r.seq,100+r.seq,1,12,12 "
                 "FROM seq_1_to_10000 s,seq_1_to_60 r");
    return true;
  }();
  static_cast<void>(filled);
  return made;
}

void readSchedules(ScheduleColumns which) {
  const auto there = schedules().use();
  SqlErrorList e;
  SchedGradesByStuRefNum students;
  must(LoadFileIntoMem_ScheduleGrades(e, students, which), e);
}

// One student among the others, with as many rows of everything as there can be.
class FullStudent {
 public:
  FullStudent() {
    const auto a = attendance_.use(), h = history_.use(), t = scores_.use(), r = removals_.use(), m = marss_.use();
    SqlErrorList e;
    AttendanceRec attendance;
    attendance.AttendanceValue.fill(12);
    must(SqlWriteStudent_Attendance(e, someStudent, attendance), e);
    must(SqlWriteStudent_EnrollmentHistoryV3(e, someStudent, std::vector<EnrollmentHistoryRecord>(20)), e);
    must(SqlWriteStudent_TestScores(e, someStudent, std::vector(100, TestScoreRec{.IsUsed = true})), e);
    std::vector<RemovalRecord> removals(20);
    for (Seconds1904 day = 3'600'000'000; RemovalRecord & removal : removals) removal.Date = day += 86'400;
    must(SqlWriteStudent_Removals(e, someStudent, removals), e);
    must(SqlWriteStudent_Marss(e, someStudent, std::vector<MarssStatusLine>(14)), e);
  }
  void read() const {
    const auto s = schedules().use(), a = attendance_.use(), h = history_.use(), t = scores_.use(), r = removals_.use(),
               m = marss_.use();
    SqlErrorList e;
    StudentSummaryRecord summary;
    GeneralStudentRow general;
    StudentContactRef links;
    ContactRecord contact;
    bool found = false;
    must(SqlFetchOneStudent_Students(e, summary, someStudent, false), e);
    must(SqlFetchOneStudent_MoreStudents(e, general, someStudent, false), e);
    must(SqlFetchStudent_StuContactRef(e, links, summary.StuRefNum, found, false), e);
    for (std::uint32_t n = 1; n <= links.Slots.size(); ++n) must(SqlFetchByFamRefNum_Contacts(e, contact, n, false), e);
    StuSchedGradesRec grades;
    AttendanceRec attendance;
    std::vector<EnrollmentHistoryRecord> history;
    std::vector<TestScoreRec> scores;
    std::vector<RemovalRecord> removals;
    std::vector<MarssStatusLine> lines;
    must(SqlFetchOneStudent_ScheduleGrades(e, grades, 0, someStudent), e);
    must(SqlFetchOneStudentAttendance(e, attendance, 0, someStudent), e);
    must(SqlFetchByStuRefNum_EnrollmentHistoryV3(e, history, someStudent, false), e);
    must(SqlFetchByStuRefNum_TestScores(e, someStudent, scores), e);
    must(SqlFetchOneStudent_Removals(e, removals, someStudent, false), e);
    must(SqlFetchByStuRefNum_Marss(e, lines, someStudent, false), e);
  }

 private:
  Scratch attendance_{names::Attendance}, history_{names::EnrollmentHistoryV3}, scores_{names::TestScores},
      removals_{names::Removals}, marss_{names::Marss};
};
const FullStudent& fullStudent() {
  static const FullStudent made;
  return made;
}

// Replaces a teacher's former results with those that the grade book has sent.
void replaceTeachersRows() {
  static const Scratch made(names::IncomingStandardsAndBenchmarks);
  static const TableCore& table = *TableOf(names::IncomingStandardsAndBenchmarks);
  static const std::vector<TableCore::Values> rows = [] {
    const std::size_t columns =
        static_cast<std::size_t>(std::ranges::count_if(table.columns(), [](auto& c) { return c.id != 0; }));
    return std::vector(1000, TableCore::Values(columns, {.i = 12, .s = "A-12"}));
  }();
  const auto there = made.use();
  SqlErrorList e;
  AllOrNothing writing;
  must(table.remove(e, table.eq(table.id("TeacherNumber"), Arg(12))), e);
  must(table.insertValues(e, rows), e);
  must(writing.commit(e), e);
}
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({.name = "sql: the summary of all students",
                   .work =
                       [] {
                         SqlErrorList e;
                         std::vector<StudentSummaryRecord> students;
                         must(LoadAllStudentSummaries(e, students), e);
                       },
                   .plain =
                       [] {
                         std::string columns;  // the 52 that a summary has
                         for (const auto& c : StudentsTable.columns())
                           if (std::string_view(c.name) == "ResidentDistrict")
                             break;
                           else
                             columns += std::string(columns.empty() ? "`" : ",`") + c.name + "`";
                         bareLoop("SELECT " + columns + " FROM `" + StudentsTable.name() + "`");
                       }});
  cases.push_back({.name = "sql: 600,000 rows of schedules and grades",
                   .work = [] { readSchedules(ScheduleColumns::All); },
                   .plain = [] { bareLoop("SELECT * FROM " + SqlName(schedules().copy())); },
                   .before = schedules});
  cases.push_back({.name = "sql: 600,000 rows of schedules",
                   .work = [] { readSchedules(ScheduleColumns::Tally); },
                   .plain =
                       [] {
                         bareLoop("SELECT StuRefNum,RecordNum,SectionLock,Courses,Sections FROM " +
                                  SqlName(schedules().copy()));
                       },
                   .before = schedules});
  cases.push_back({.name = "sql: all of one student", .work = [] { fullStudent().read(); }, .before = fullStudent});
  cases.push_back({.name = "sql: a teacher's 1,000 rows replaced", .work = replaceTeachersRows});
}

const BenchCases announced{addCases};
