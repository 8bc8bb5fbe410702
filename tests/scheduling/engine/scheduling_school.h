#pragma once
// The high school of the editing tests, with schedules unlocked and courses that can be planned.
#include "scheduling/editing/school_fixture.h"
#include "session/admin_info.h"
#include "sql/names.h"
#include "support/fixed_clock.h"

class SchedulingSchool : public EditingFixture {
 protected:
  using Lines = std::vector<std::string>;
  static constexpr std::int16_t drama = 40, french = 50;

  void SetUp() override {
    EditingFixture::SetUp();
    dropTables("%Prerequisites");
    dropTables("%\\_180206\\_%");  // backups
    lockSchedules(ScheduleLock::None);
    Preferences = {};
  }
  void TearDown() override {
    EditingFixture::TearDown();
    Preferences = {};
  }

  void dropTables(const std::string& pattern) {
    Lines tables;
    other.rows(e, "SHOW TABLES LIKE '" + pattern + "'", {},
               [&](std::span<const Value> row) { tables.push_back(row[0].s); });
    for (const std::string& table : tables) otherUser("DROP TABLE " + SqlName(table));
  }
  void lockSchedules(ScheduleLock lock) {
    otherUser("DELETE FROM " + SqlName(names::Lock_Schedule));
    otherUser(Fmt("INSERT INTO %s (IsLocked) VALUES (%d)", SqlName(names::Lock_Schedule).c_str(), int(lock)));
  }

  // Each section is eligible for its own term and for periods 1 to 3.
  void offer(int number, const char* name, TermType family, std::vector<std::pair<TermType, int>> sections) {
    addCourse(number, name, family, std::move(sections));
    for (NewCoursesStruct& course : allCourses)
      for (CourseSectionRec& section : course.Sections) {
        section.EligibleTerms = section.IsInUse ? 1 << TermOrdinalInFamily(section.TermCode) : 0;
        section.EligiblePeriods = section.IsInUse ? 0b1110 : 0;
      }
    ASSERT_TRUE(WriteCourseData());
  }
  void moveTo(int student, int grade) {
    StudentSummaryRecord record = MemoryList[student];
    record.Grade = grade;
    ASSERT_TRUE(WriteStudentRecord_Summary(student, record));
  }
  bool schedulesAreFree() { return otherUser("SELECT 1 FROM `1718_ScheduleGrades` LOCK IN SHARE MODE NOWAIT"); }

  UiScript& print() { return ui.system("print", "all").click(OK); }
  Lines page(std::size_t n, int withoutLines = 1) const {
    return {ui.printed.at(n).begin() + withoutLines, ui.printed.at(n).end()};
  }

  FixedClock clock{{2018, 2, 6, 9}};
};
