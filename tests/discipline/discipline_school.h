#pragma once
// A building with the students Adams (101) and Baker (102), three violations and two consequences.
#include <gmock/gmock.h>

#include "discipline/discipline_records.h"
#include "session/built_in_menus.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/ui_script.h"

class DisciplineSchool : public testing::Test {
 protected:
  static constexpr std::uint32_t adams = 1, baker = 2;
  static constexpr std::uint8_t makeChanges = 1, readOnly = 2, noAccess = 3;

  DisciplineSchool() {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Open(otherDesk);
    TestDatabase_Make({&names::Discipline, &names::Violations, &names::Consequences, &names::Removals, &names::Students,
                       &names::Contacts, &names::StuContactRef, &names::StuContactRefOther});
    MemList_Set({});
    for (const char* name : {"Adams", "Baker"}) enroll(name);
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_Violations(errors, {"", "Tardy", "Fight", "Drugs/Alcohol"})));
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_Consequences(errors, {"", "Warning", "Detention"})));
    SessionPrivileges.Discipline = makeChanges;
  }
  ~DisciplineSchool() override { EXPECT_FALSE(SqlDefaultConnection.inTransaction); }

  void enroll(const char* lastName) {
    StudentSummaryRecord student = TestStudent(++enrolled_, lastName);
    student.StudentID += 100;
    TestStudent_Store(student);
  }

  static Seconds1904 october(std::int16_t day, std::int16_t hour = 0) {
    return Date_RecordToSeconds({.year = 2017, .month = 10, .day = day, .hour = hour});
  }
  void note(DisciplineRec record) { EXPECT_TRUE(WriteDisciplineRecord(record)); }
  static std::vector<DisciplineRec> stored() { return LoadDisciplineRecords({}).value(); }
  void otherDeskRuns(const std::string& statement) {
    EXPECT_TRUE(SqlSucceeded(otherDesk.run(errors, statement))) << errors.message;
  }

  const TestDistrict district;
  Connection otherDesk;
  SqlErrorList errors;
  UiScript ui;

 private:
  int enrolled_ = 0;
};
