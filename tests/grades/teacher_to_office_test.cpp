#include "grades/teacher_to_office/teacher_to_office.h"

#include <thread>

#include "graded_school.h"
#include "grades/teacher_to_office/drop_files.h"
#include "platform/alerts.h"
#include "sql/tables/Sql_Incoming.h"

using testing::ElementsAre;

namespace {
class TeachersGrades : public GradedSchool {
 protected:
  TeachersGrades() {
    TestDatabase_Make({&names::IncomingGrades});
    StateSelector = Iowa;  // which has no high standards
  }
  ~TeachersGrades() override { StateSelector = Minnesota; }

  // What teacher 1 sends for Vang's Art, except in the `other` columns.
  void send(const std::string& other = "") {
    std::map<std::string, std::string> row{{"Year", "2017"},
                                           {"Building", "5"},
                                           {"TeacherNumber", "1"},
                                           {"StuRefNum", "1001"},
                                           {"StudentRecordNumber", "1"},
                                           {"CourseNumber", "3"},
                                           {"TermNumber", "2"},
                                           {"SectionID", "1"},
                                           {"FinalComment", "2"},
                                           {"Final_SubTermGrade1", "A-"},
                                           {"Final_TermGrade", "A"},
                                           {"Midterm_SubTermGrade2", "B"},
                                           {"IsStillInThisClass", "1"}};
    for (const std::string& pair : Str_Split(other, ' '))
      if (!pair.empty()) row[Str_Split(pair, '=')[0]] = Str_Split(pair, '=')[1];
    std::string values;
    for (const auto& [column, value] : row) Str_AppendTo(values, ",", column + "='" + value + "'");
    run("INSERT INTO " + SqlName(names::IncomingGrades) + " SET " + values);
  }
  Posted post(TermType term) {
    leftOut.clear();
    return TeacherToOffice_PostTeacherGrades(1, term, leftOut);
  }
  std::size_t rowsWaiting() {
    std::vector<IncomingGradeRow> rows;
    const AllOrNothing reading;
    ReadByTeacher_Incoming(errors, {2017, 5, 1}, rows);
    return rows.size();
  }

  std::vector<std::string> leftOut;
  const ScheduleSlot before{Art, 1, 0, {.subTerm = {C, C}}, {.subTerm = {D, D}}};
  const ScheduleSlot posted{Art, 1, 0, {.subTerm = {AMinus, C}, .term = A, .comment = {0, 0, 2}}, {.subTerm = {0, B}}};
  const int vang = enroll("Vang", 9, schedule({before, graded(Algebra, 0)}));
};

TEST_F(TeachersGrades, ARowIsPostedOrPassedOver) {
  ScheduleSlot firstQuarter = posted, noComment = posted, unknownGrade = posted;
  firstQuarter.first.term = unknownGrade.first.term = 0;
  firstQuarter.midterm.subTerm[1] = D;
  noComment.first.comment = {};
  const struct {
    const char* sent;
    TermType term;
    ScheduleSlot slot;
    Posted result = Posted::Yes;
    const char* leftOut = "";  // part of the message
  } cases[] = {
      {"", Term::Sem1, posted},
      {"", Term::Qtr1, firstQuarter, Posted::Partly},
      {"Final_TermGrade= Midterm_SubTermGrade2=D", Term::Qtr1, firstQuarter},  // has the other grade already
      {"", Term::Sem2, before, Posted::OtherPeriodsOnly},
      {"Final_SubTermGrade1= Final_TermGrade= Midterm_SubTermGrade2=", Term::Sem2, before,
       Posted::OtherPeriodsOnly},  // only a comment
      {"StudentRecordNumber=7", Term::Sem1, posted},
      {"StuRefNum=0", Term::Sem1, posted},
      {"StuRefNum=77", Term::Sem1, before, Posted::Yes, "A-, A, B for a deleted student in ART, section 1: not"},
      {"StuRefNum=0 StudentRecordNumber=-3", Term::Sem1, before, Posted::Yes, "for a deleted student"},
      {"StuRefNum=99", Term::Sem1, before, Posted::Yes, "section 1: not in this class"},  // but in another building's
      {"IsStillInThisClass=0", Term::Sem1, before},
      {"SectionID=2", Term::Sem1, before, Posted::Yes, "for Vang, Jo in ART, section 2: not in this class"},
      {"SectionID=2 Final_SubTermGrade1= Final_TermGrade= Midterm_SubTermGrade2=", Term::Sem1, before},  // no grade
      {"CourseNumber=700", Term::Sem1, before},
      {"TermNumber=99", Term::Sem1, before},
      {"FinalComment=258", Term::Sem1, noComment},
      {"Final_TermGrade=a", Term::Sem1, unknownGrade, Posted::Yes,
       "Left out: a for Vang, Jo in ART, section 1: no grade has this name."}};
  for (const auto& c : cases) {
    SqlWriteStudent_ScheduleGrades(errors, 1001, schedule({before}));
    run("DELETE FROM " + SqlName(names::IncomingGrades));
    send(c.sent);
    EXPECT_EQ(post(c.term), c.result) << c.sent;
    EXPECT_EQ(stored(vang).slots[0], c.slot) << c.sent << " in " << TermNames[c.term];
    EXPECT_EQ(rowsWaiting(), c.result != Posted::Yes) << c.sent;
    EXPECT_EQ(leftOut.size(), *c.leftOut ? 1 : 0) << c.sent;
    for (const std::string& text : leftOut) EXPECT_THAT(text, testing::HasSubstr(c.leftOut));
  }
}

TEST_F(TeachersGrades, OfAnotherPeriodWaitForItsTurn) {
  send("Final_TermGrade=B Midterm_SubTermGrade1=C");
  send("Midterm_SubTermGrade1=C");  // the teacher changed their mind
  Preferences.MarkingSystem = 1;
  ui.click(2404).click(1002).click(OK).answer("for 1 teacher.\n\nGrades from 1 teacher for another period are still");
  ui.check([&] {
    EXPECT_THAT(ui.rows(2601),
                ElementsAre("Processed 'Olson'.", "Grades from 'Olson' for another period are still waiting."));
  });
  ui.click(OK);
  TeacherToOfficeImport();

  run("UPDATE " + SqlName(names::ScheduleGrades) + Fmt(" SET SubTermA_1=%d", B));  // the office corrects it
  EXPECT_EQ(post(Term::Sem1), Posted::Yes);
  ScheduleSlot expected = posted;
  expected.first.subTerm[0] = B;
  expected.midterm.subTerm[0] = C;
  EXPECT_EQ(stored(vang).slots[0], expected);
  EXPECT_EQ(rowsWaiting(), 0);
}

TEST_F(TeachersGrades, ArePostedWholeOrStayWaiting) {
  const int adams = enroll("Adams", 9, schedule({before}));
  send();
  send("StuRefNum=1002");
  send("StuRefNum=1002 TermNumber=3 Final_SubTermGrade1=B");  // for the second semester
  SqlFault_EachStatement(
      [&] {
        ui.answer("");
        if (post(Term::Sem1) == Posted::Failed) return false;
        WarningBox("Posted.");  // takes the answer that no failure has used
        return true;
      },
      [&](int n) {
        EXPECT_EQ(stored(vang).slots[0], before) << n;
        EXPECT_EQ(stored(adams).slots[0], before) << n;
        EXPECT_EQ(rowsWaiting(), 3) << n;
      });
  EXPECT_EQ(stored(adams).slots[0], posted);
}

// While another user has the schedules locked, the teacher can send the same again, or a correction.
TEST_F(TeachersGrades, WhatOthersSaveMeanwhileStays) {
  Connection other, teacher;
  TestDatabase_Open(other);
  TestDatabase_Open(teacher);
  for (const char* sent : {"A", "B"}) {
    send();
    other.run(errors, "START TRANSACTION");
    other.run(errors, "UPDATE " + SqlName(names::ScheduleGrades) + " SET YearGrade=4");
    const std::jthread desk([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(200));
      SqlErrorList e;
      const std::string correction = Fmt(" SET Final_TermGrade='%s'", sent);
      EXPECT_EQ(teacher.run(e, "UPDATE " + SqlName(names::IncomingGrades) + correction), 0) << e.message;
      other.run(e, "COMMIT");
    });
    const bool isCorrected = std::string_view(sent) == "B";
    if (isCorrected) ui.answer("sent more in the meantime");
    EXPECT_EQ(post(Term::Sem1), isCorrected ? Posted::Failed : Posted::Yes);
    EXPECT_EQ(rowsWaiting(), isCorrected);
    EXPECT_EQ(stored(vang).slots[0].first.year, D);
    EXPECT_EQ(stored(vang).slots[0].first.term, A);
  }
}

TEST_F(TeachersGrades, ThatComeDuringThePostingAreNotLost) {
  Connection teacher;
  TestDatabase_Open(teacher);
  send();
  for (std::size_t rows = 1; const char* statement : {"DELETE", "INSERT"}) {
    sqlFault = [&, sent = false](std::string_view text) mutable {
      if (!text.starts_with(statement) || std::exchange(sent, true)) return false;
      teacher.run(errors,
                  "INSERT INTO " + SqlName(names::IncomingGrades) + " SET Year=2017,Building=5,TeacherNumber=1");
      return false;
    };
    ui.answer("sent more in the meantime");
    EXPECT_EQ(post(Term::Qtr1), Posted::Failed) << statement;
    sqlFault = nullptr;
    EXPECT_EQ(stored(vang).slots[0], before);
    EXPECT_EQ(rowsWaiting(), ++rows);
  }
}

TEST_F(TeachersGrades, AFailureForOneTeacherLeavesTheOthersPosted) {
  send();
  send("TeacherNumber=2 CourseNumber=2");
  sqlFault = [failed = false](std::string_view text) mutable {
    return text.starts_with("DELETE") && !std::exchange(failed, true);
  };
  ui.click(2404).click(1002).click(OK).answer("").answer("processed for 1 teacher(s) and NOT processed for 1");
  ui.check([&] {
    EXPECT_THAT(ui.rows(2601), ElementsAre("Processed 'Berg'.", "Did not process some information for 'Olson'."));
  });
  ui.click(OK);
  TeacherToOfficeImport();
  sqlFault = nullptr;
  EXPECT_EQ(stored(vang).slots[0], before);
  EXPECT_EQ(stored(vang).slots[1].first.term, A);
}

TEST_F(TeachersGrades, AreNotPostedWithoutTheRight) {
  send();
  SessionPrivileges = {};
  SessionPrivileges.Grades = 2;
  ui.click(OK).answer("Read-Only access").click(2404).click(OK).answer("Read-Only access");
  ui.answer("privileges to update Standards and Benchmarks.");
  TeacherToOfficeImport();
  EXPECT_EQ(rowsWaiting(), 1);
}

TEST_F(TeachersGrades, DropFilesAreThoseOfTheOpenBuilding) {
  const fs::path folder = fs::temp_directory_path() / "grades drop folder";
  fs::create_directories(folder / "005folder.pgr");
  for (const char* name : {"005smith.pgr", "005berg.PGR", "012smith.pgr", "005smithpgr"})
    File_Replace(folder / name, "");
  ui.system("folder", folder.string());
  EXPECT_THAT(CollectGradesDropFiles("pgr").value(), ElementsAre(folder / "005berg.PGR", folder / "005smith.pgr"));
  fs::remove_all(folder);
}
}  // namespace
