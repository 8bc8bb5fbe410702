#include "grades/transcripts/credit_check/credit_check.h"
#include "grades/transcripts/credit_check/detail_report.h"
#include "grades/transcripts/credit_check/overview_report.h"
#include "grades/transcripts/requirements/credits_window.h"
#include "grades/transcripts/requirements/subject_areas_window.h"
#include "platform/edit_list.h"
#include "support/other_editor.h"
#include "transcript_school.h"

using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {
constexpr ItemId year = 2702, courses = 2601, groups = 2602, groupCredits = CellEditorOf(groups), areaTotal = 1101,
                 gradTotal = 1102, transcriptYear = 2701, area = 2704, done = 1061, save = 1062, importCourses = 1063;

class Requirements : public TranscriptSchool {
 protected:
  Requirements() {
    SessionPrivileges.StudentGeneralData = 2;
    TestDatabase_Make({&names::Lock_CreditReqsFile});
    EXPECT_TRUE(SqlSucceeded(SqlCreateTable_LockTables(errors, names::Lock_CreditReqsFile)));
    run("DROP TABLE IF EXISTS 1617_CreditRequirements, 1718_CreditRequirements, 1819_CreditRequirements");
    const TranscriptCourse thisYear[] = {course(2018, English, "ENGLISH", 1, 2), course(2018, Algebra, "ALGEBRA", 0.5),
                                         course(2018, Art, "DRAWING", 1, 3)};
    EXPECT_TRUE(WriteTranscriptCourses(thisYear));
    EXPECT_TRUE(WriteTranscriptGrades(TranscriptGradesOf(2018, CurrentAdminInfo->GradeValues)));
  }
  static GraduationRequirements stored(int gradYear = 2018) { return LoadGradCredReqs(gradYear).value(); }

  const GraduationRequirements ofJuniors{
      2019,
      4000,
      {{"EN", "English", 2000, {{{{English, 2017}, {English, 2018}}, 2000}}},
       {"MA", "Mathematics", 1500, {{{{Algebra, 2016}}, 500}, {{{Calculus, 2017}}, 1000}}}}};
};

TEST(RequirementsText, HasALineOf606FieldsForEachGroup) {
  std::string line = "MA\tMathematics\t22.000\t3.000\t1\t2.000\t120\t2018";
  for (int n = 0; n < 598; ++n) line += "\t0";
  const GraduationRequirements requirements{2018, 22000, {{"MA", "Mathematics", 3000, {{{{120, 2018}}, 2000}}}}};
  EXPECT_EQ(GradCredReqText(requirements), line + "\r");
  EXPECT_EQ(ParseGradCredReqText(2018, line + "\r"), requirements);
  EXPECT_EQ(ParseGradCredReqText(2018, line + "\rma\tm\t1\t1\t1\t1\r" + line + "\r")->areas.at(0).groups.size(), 2u);
  EXPECT_FALSE(ParseGradCredReqText(2018, line + "\rMA\tMathematics\t22.000\t3.000\t2\r"));
}

TEST_F(Requirements, ThatCannotBeReadAreNotTakenForNone) {
  ASSERT_TRUE(SaveGradCredReqs(ofJuniors));
  failEachStatement([] { return LoadGradCredReqs(2019).has_value(); }, [] {});
  failEachStatement([] { return SaveGradCredReqs({2019}); }, [&] { EXPECT_EQ(stored(2019), ofJuniors); });
}

TEST_F(Requirements, SubjectAreasAreImportedRenamedAddedAndDeleted) {
  constexpr ItemId areas = 2601, saveAreas = 1061, print = 1062, erase = 1063, edit = 1064, add = 1065, import = 1066;
  ASSERT_TRUE(SaveGradCredReqs({2017, 4000, ofJuniors.areas}));
  ui.click(import).click(OK).row(areas, 1).click(edit).type(1101, "EN").click(OK).answer("already in use");
  ui.type(1101, "AL").click(OK).click(add).type(1101, "en ").type(1102, "Other").click(OK);
  ui.pick(year, "2019").answer("Save changes?", "Cancel").row(areas, 1).click(erase).answer("Subject Area", "Yes");
  ui.click(saveAreas).click(print);
  this->print().click(OK);
  EditSubjectAreas();
  EXPECT_EQ(stored(), (GraduationRequirements{2018, 0, {{"AL", "Mathematics", 0, {{}, {}}}, {"en", "Other"}}}));
  EXPECT_THAT(page(0), ElementsAre("Subject Area Definitions for Graduation Year 2018", "ID | Subject Area",
                                   "AL | Mathematics", "en | Other"));
}

TEST_F(Requirements, CoursesAreDraggedIntoGroups) {
  ASSERT_TRUE(SaveGradCredReqs({2018, 0, {{"A", "First"}, {"B", "Second", 0, {{{{Art, 2018}}}}}}}));
  ui.dragRow(courses, 0, groups, 0).dragRow(courses, 1, groups, 0).answer("already assigned");
  ui.dragRow(courses, 2, groups, 2).pick(transcriptYear, "14-15").answer("No 14-15 Transcript Courses exist.");
  ui.pick(transcriptYear, "16-17").row(groups, 0).row(courses, 1).key("Return").doubleClick(courses, 2);
  ui.dragRow(groups, 1, groups, 5).dragRow(groups, 1, done);  // Art into the second group, Calculus out
  ui.cell(groups, {1, 3}).type(groupCredits, "-1").key("Return").answer("a number of credits");
  ui.type(groupCredits, "1.5").click(save);
  ui.answer("greater than or equal").type(areaTotal, "2").click(save).answer("less than or equal");
  ui.type(gradTotal, "22").pick(area, "Second").answer("Save changes?", "Yes");
  ui.doubleClick(groups, 0).pick(year, "2019").answer("Save changes?", "No").answer("not yet been defined");
  ui.click(done);
  EditGradCreditRequirements();
  EXPECT_EQ(stored(), (GraduationRequirements{
                          2018,
                          22000,
                          {{"A", "First", 2000, {{{{Algebra, 2018}}, 1500}, {{{Art, 2017}, {English, 2018}}, 0}}},
                           {"B", "Second", 0, {{{{Art, 2018}}}}}}}));
}

TEST_F(Requirements, OfAnEarlierClassMoveOnByTheYearsBetween) {
  ASSERT_TRUE(SaveGradCredReqs({2017,
                                9000,
                                {{"A", "Arts", 3000, {{{{Art, 2017}, {Art, 2016}}, 1000}, {{{English, 2017}}, 2000}}},
                                 {"Z", "Gone", 0, {{{{Algebra, 2017}}}}}}}));
  ASSERT_TRUE(SaveGradCredReqs({2018, 0, {{"A", "Arts"}}}));
  ui.click(importCourses).answer("2017-2018 (and 2018-2019 if possible)", "Yes").click(OK).check([&] {
    EXPECT_THAT(ui.rows(2601), ElementsAre("Arts prior year subgroup 1:  did not import Course: 3 ART from 16-17."));
  });
  ui.click(OK).click(OK).click(done).answer("Save changes?", "Yes");
  EditGradCreditRequirements();
  EXPECT_EQ(stored(), (GraduationRequirements{
                          2018, 9000, {{"A", "Arts", 3000, {{{{Art, 2017}}, 1000}, {{{English, 2018}}, 2000}}}}}));
}

TEST_F(Requirements, CanBeChangedWhenSomebodyElseHasLeftThem) {
  ASSERT_TRUE(SaveGradCredReqs({2018, 0, {{"A", "First"}}}));
  OtherEditor somebodyElse(names::CreditRequirements);
  ui.dragRow(courses, 0, groups, 0).answer("has it open").check([&] {
    EXPECT_FALSE(ui.enabled(save));
    somebodyElse.leave();
  });
  ui.dragRow(courses, 0, groups, 0).click(save).click(done);
  EditGradCreditRequirements();
  EXPECT_EQ(stored().areas[0].groups[0].courses.size(), 1u);
}

TEST_F(Requirements, ThatAnotherProgramHasLockedAreSavedWhenItHasEnded) {
  ASSERT_TRUE(SaveGradCredReqs({2018, 0, {{"A", "First"}}}));
  Locks_SetHolder(5, 2017, "ANNA");
  ASSERT_TRUE(LockTable(names::Lock_CreditReqsFile));
  Connection other;
  TestDatabase_Open(other);
  other.run(errors, "DO GET_LOCK(CONCAT(DATABASE(),' Lock_CreditReqsFile is held'),0)");
  ui.dragRow(courses, 0, groups, 0).click(save).answer("User ANNA").check([&] {
    EXPECT_TRUE(stored().areas[0].groups[0].courses.empty() && ui.enabled(save));
    TestDatabase_Close(other);
  });
  ui.click(save).click(done);
  EditGradCreditRequirements();
  EXPECT_EQ(stored().areas[0].groups[0].courses.size(), 1u);
  Locks_SetHolder(0, 0, "");
}

TEST_F(Requirements, TheDetailShowsEveryLineWhereItCounts) {
  ASSERT_TRUE(SaveGradCredReqs(ofJuniors));
  TranscriptLine withoutCredit = line(2016, Term::Sem1, English, A);
  withoutCredit.IsStudentInGCR = false;
  record(enroll("Adams", 11, {}),
         {line(2017, Term::Sem1, English, A), line(2017, Term::Sem2, English, F), line(2018, Term::Sem1, English, 0),
          line(2016, Term::Sem1, Algebra, B), line(2017, Term::Sem1, Algebra, C), withoutCredit},
         {.CreditsEarned = 1});
  enroll("Senior", 12, {});
  ui.click(2403).type(1101, "12").type(1102, "9").click(OK).answer("not yet set for their grade");
  print();
  CreditCheckDetailCommand();
  ASSERT_EQ(ui.printed.size(), 1u);
  EXPECT_THAT(page(0),
              ElementsAreArray(Lines{"Name | Adams, Jo   | Student # 101 | Grade 11 | Graduation Year 2019",
                                     "Completed | Pending",
                                     "English",
                                     "Year | Course | Term | Grade | Credit | Year | Course | Term | Credit",
                                     "16-17 | 1 | ENGLISH | S1 | A  | 0.500 | 17-18 | 1 | ENGLISH | S1 | 0.500",
                                     "Required: 2.000 | Earned:  | 0.500 | Deficient: 1.500 | Pending:  | 0.500",
                                     "Mathematics 1",
                                     "Year | Course | Term | Grade | Credit",
                                     "15-16 | 2 | ALGEBRA | S1 | B  | 0.500",
                                     "Required: 0.500 | Earned:  | 0.500",
                                     "Mathematics 2",
                                     "Required: 1.000 | Earned:  | 0.000 | Deficient: 1.000",
                                     "Mathematics Summary",
                                     "Required: 1.500 | Earned:  | 0.500 | Deficient: 1.000",
                                     "Elective Credit",
                                     "Year | Course | Term | Grade | Credit",
                                     "16-17 | 2 | ALGEBRA | S1 | C  | 0.500",
                                     "Earned:  | 0.500 | Pending:  | 0.000",
                                     "Base Values",
                                     "Earned:  | 1.000",
                                     "Non-Credit",
                                     "Year | Course | Term | Grade",
                                     "16-17 | 1 | ENGLISH | S2 | F ",
                                     "Overall Credit Summary",
                                     "Required: 4.000 | Earned:  | 2.500 | Overall Credit Deficiency: | 1.500",
                                     "Subject Area Credit Deficiencies: | 2.500",
                                     "Total Credits Pending:  | 0.500"}));
}

TEST_F(Requirements, TheDetailAddsDeficienciesUpBeforeItRoundsThem) {
  ASSERT_TRUE(SaveGradCredReqs(
      {2019, 0, {{"A", "Arts", 1000, {{{{Art, 2018}}, 1000}}}, {"D", "Design", 1000, {{{{Art, 2018}}, 1000}}}}}));
  const int student = enroll("Adams", 11, {});
  record(student, {line(2018, Term::Tri1, Art, A)});
  print();
  CreditCheckDetail_Run({&student, 1});
  EXPECT_THAT(page(0), testing::Contains("Subject Area Credit Deficiencies: | 1.333"));  // two thirds, twice
}

TEST_F(Requirements, BothReportsTellOfTranscriptsThatHaveOtherGradesThanTheSchedules) {
  ASSERT_TRUE(SaveGradCredReqs(ofJuniors));
  const int student = enroll("Adams", 11, schedule({graded(Art, F)}));
  record(student, {line(2018, Term::Sem1, Art, A)});
  ui.answer("than the schedules, for example that of Adams, Jo.");
  print();
  CreditCheckDetail_Run({&student, 1});
  ui.answer("than the schedules, for example that of Adams, Jo.");
  print();
  CreditCheckOverview_Run({.gradYear = 2019});
}

TEST_F(Requirements, TheOverviewNamesWhoFallsShort) {
  ASSERT_TRUE(SaveGradCredReqs({2019, 3500, {{"AR", "Art", 3000, {{{{Art, 2018}}, 3000}}}}}));
  const std::vector thirds(9, line(2018, Term::Tri1, Art, A));
  std::vector oneWaiting = thirds, oneFailed = thirds;
  oneWaiting[0].GradeNumber = 0;
  oneFailed[0].GradeNumber = F;
  record(enroll("Met", 11, {}), thirds, {.CreditsEarned = 0.5});
  record(enroll("Waiting", 11, {}), oneWaiting, {.CreditsEarned = 1});
  record(enroll("Failed", 11, {}), oneFailed);
  enroll("Left", 11, {}, [](StudentsRow& student) { student.IsMember = false; });
  for (const bool assumePass : {true, false}) {
    ui.pick(2701, "2019");
    if (!assumePass) ui.click(1001);
    ui.click(OK);
    print();
    CreditCheckOverviewCommand();
  }
  EXPECT_THAT(page(0), ElementsAre("Graduation Year 2019", "Subject Area | Deficient", "Art | 1", "Art: Deficient",
                                   "Failed, Jo", "Overall Credits | 1", "Overall Credits: Deficient", "Failed, Jo"));
  EXPECT_THAT(page(1),
              ElementsAre("Graduation Year 2019", "Subject Area | Deficient | Potentially Deficient", "Art | 1 | 1",
                          "Art: Deficient", "Failed, Jo", "Art: Potentially Deficient", "Waiting, Jo",
                          "Overall Credits | 1 | 0", "Overall Credits: Deficient", "Failed, Jo"));
}
}  // namespace
