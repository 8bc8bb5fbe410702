#include "grades/transcripts/area_query/course_area_query.h"
#include "grades/transcripts/official/print_transcripts.h"
#include "session/right_names.h"
#include "sql/tables/Sql_Activities.h"
#include "sql/tables/Sql_HealthHistory.h"
#include "sql/tables/Sql_Standards.h"
#include "sql/tables/Sql_TestScores.h"
#include "students/records/contacts.h"
#include "students/records/grad_standards.h"
#include "transcript_school.h"
// After our headers, which have members named "slots".
#include <QXmlStreamReader>

using namespace testing;

namespace {
class Official : public TranscriptSchool {
 protected:
  static constexpr ItemId byGrade = 2403, from = 1101, to = 1102, records = 2701, firstSemester = 2402;
  static constexpr const char* others =
      "have different courses or grades for 17-18 than the schedules, for example that of Adams, Jo.";

  Official() {
    SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
    TestDatabase_Make({&names::TestScores, &names::Immunizations});
    DistrictStreetText = "100 School St";
    DistrictCityLine = "Pine Lake, MN 55731";
    BuildingNameText = "High School";
    enroll("Adams", 11, schedule({graded(Art, A)}, 1, 4), [](StudentsRow& student) {
      student.SocialSecurityNumber = "123456789";
      student.MarssAlternateID = "0625000000101";
      student.GeneralStateID = "777";
      student.BirthYear = 2001;
      student.BirthMonth = 3;
      student.BirthDate = 5;
    });
    enroll("Berg", 10, {});
    record(1, {transferred(line(2016, Term::Sem1, Art, Pass)), line(2017, Term::Sem1, Calculus, B),
               line(2017, Term::Sem2, English, F)});
  }

  UiScript& chooseJuniors() { return ui.click(byGrade).type(from, "11").type(to, "11"); }
  UiScript& confirm() { return ui.click(OK).click(firstSemester).click(OK).answer(others); }
  void addScore(Seconds1904 date) {
    Preferences.TestCodeSelections[0] = {0, 1, "80100201"};
    const TestScoreRec scores[] = {{1001, date, true, "80100201", "11", "28"},
                                   {1001, date, true, "80100204", "11", "9"}};
    ASSERT_TRUE(SqlSucceeded(SqlWriteStudent_TestScores(errors, 1001, scores)));
  }
};

TEST_F(Official, APageHasTheStudentTheYearsTheRankAndTheSignature) {
  giveParents(1, {"Eve", "Sam"});
  chooseJuniors().click(1007);
  confirm();
  print();
  PrintTranscriptsCommand();
  ASSERT_EQ(ui.printed.size(), 2U);
  EXPECT_THAT(ui.printed[0],
              ElementsAre("Pine Lake", "High School", "100 School St | January 22, 2018", "Pine Lake, MN 55731",
                          "Name - Adams, Jo | Address - 1 Elm St",
                          "Birth - 03/05/2001 | Social Security # - 123-45-6789 | Ely, MN  55731",
                          "MARSS # - 0625000000101", "Transcript", "Year | Term | Course | Grade | Credit | Cm | Tr",
                          "2015-2016", "15-16 | S1 | ART | P | 0.500 | Tr", "Tr = Transfer Credit",
                          "Cred Earned | Cred Att | Grade Pts | GPA", "Year: | 0.500 | 0.000 | 0.000 | ----",
                          "Cum: | 0.500 | 0.000 | 0.000 | ----", "2016-2017", "16-17 | S1 | CALCULUS | B | 1.000",
                          "16-17 | S2 | ENGLISH | F", "Cred Earned | Cred Att | Grade Pts | GPA",
                          "Year: | 1.000 | 1.500 | 4.000 | 2.667", "Cum: | 1.500 | 1.500 | 4.000 | 2.667", "Class Rank",
                          "End of Sem 1 Rank - 1/1  (50%)", "Graduation date | Official signature"));
}

TEST_F(Official, WhoHasLeftIsChosenByName) {
  constexpr ItemId byNumber = 2401, students = 2601;
  enroll("Kelly", 12, {}, [](StudentsRow& student) { student.IsMember = false; });
  ui.click(byNumber)
      .type(from, "kelly, madison")
      .click(OK)
      .answer("Enter a student number.  To find a name, choose Random.");
  ui.type(from, "999").click(OK).answer("No student who can be chosen here has the student number 999.");
  ui.type(from, "103").click(OK).answer("Sequential leaves out Kelly, Jo.  Choose Random, or double-click");
  ui.doubleClick(students, 2).click(OK).click(firstSemester).click(OK).answer("Please use 'Bring 17-18 Up To Date'");
  print();
  PrintTranscriptsCommand();
  ASSERT_EQ(ui.printed.size(), 1U);
  EXPECT_THAT(page(0), Contains(HasSubstr("Name - Kelly, Jo")));
}

TEST_F(Official, ALongTranscriptGoesOnInTheNextColumnAndPageAndLosesNothing) {
  record(1, std::vector(150, line(2017, Term::Sem1, Art, A)), {0, 1, 1, 4, std::string(290, 'x') + " the end"});
  chooseJuniors();
  confirm();
  print();
  PrintTranscriptsCommand();
  ASSERT_EQ(ui.printed.size(), 2U);
  std::ptrdiff_t lines = 0;
  for (const Lines& rows : ui.printed)
    for (const std::string& row : rows) lines += std::ranges::count(Str_Split(row, '|'), " ART ");
  EXPECT_EQ(lines, 150);
  EXPECT_THAT(page(0), AllOf(Contains(HasSubstr("end")), Not(Contains(HasSubstr("Official signature")))));
  EXPECT_THAT(page(1), IsSupersetOf({"Name - Adams, Jo | Address - ", "Graduation date | Official signature"}));
  EXPECT_THAT((Lines{page(0).back(), page(1).back()}), ElementsAre("Page 1 of 2", "Page 2 of 2"));
}

TEST_F(Official, CoursesAndScoresThatCannotPrintYetAreToldAndNoRankHasNoHeading) {
  ui.click(byGrade).type(from, "10").type(to, "10").click(1002).click(OK).click(firstSemester).click(OK);
  ui.answer("Please use 'Bring 17-18 Up To Date'").answer("No test scores will be included");
  print();
  PrintTranscriptsCommand();
  ASSERT_EQ(ui.printed.size(), 1U);
  EXPECT_THAT(page(0), Not(Contains("Class Rank")));
}

TEST_F(Official, TheCutoffLeavesOutEarlierLinesUnlessTheyCount) {
  TranscriptLine uncounted = line(2016, Term::Sem1, Algebra, A);
  uncounted.IsStudentInGPA = uncounted.IsStudentInGCR = false;
  record(1, {uncounted, line(2016, Term::Sem1, Art, A), line(2017, Term::Sem1, English, A)});
  const auto printedCourses = [&] {
    ui.printed.clear();
    confirm();
    print();
    PrintTranscriptsCommand();
    std::string names = Fmt("%zu:", ui.printed.size());
    for (const char* name : {" ALGEBRA", " ART", " ENGLISH"})
      if (testing::Value(ui.printed.back(), Contains(HasSubstr(name)))) names += name;
    return names;
  };
  ui.click(byGrade).type(from, "11").type(to, "10").pick(records, 4).type(1101, "10").click(OK);
  EXPECT_EQ(printedCourses(), "2: ART ENGLISH");
  ui.click(byGrade).type(from, "11").type(to, "10").pick(records, "Beginning with grade 10");
  EXPECT_EQ(printedCourses(), "1: ENGLISH");
}

TEST_F(Official, FurtherSectionsAreThoseAskedForAndAllowed) {
  const Seconds1904 april = Date_RecordToSeconds({2017, 4, 12});
  addScore(0);
  const auto bst = [&](char subject, const char* code) {
    return StandardsBasicRow{1001, BstRecord, subject, static_cast<std::uint8_t>(*TextToBstResult(code)), april};
  };
  const StandardsBasicRow results[] = {
      bst('R', "XS"),
      bst('R', "PT"),
      bst('W', "XS"),
      {1001, McaRecord, 'M', 80, april, 1155, 11, static_cast<std::int16_t>(*TextToMcaLevel("M")), "MCA-III"}};
  TestDatabase_Make({&names::Activities_DefsMain, &names::Activities_DefsRef, &names::Activities_YearSpecificDefs,
                     &names::Activities_Commendations, &names::Activities_Student});
  ASSERT_TRUE(SqlSucceeded(SqlInsert_Standards_Basic(errors, results)) &&
              SqlSucceeded(SqlInsert_Immunizations(errors, {{{1001, "Polio", 2, april}}})) &&
              SqlSucceeded(SqlSave_Activities_Defs(errors, {"CH", "Chess", {"CAP"}})) &&
              SqlSucceeded(SqlWriteAll_Activities_Commendations(errors, {{{"CAP", "Captain"}}})) &&
              SqlSucceeded(SqlWriteStudent_Activities_Student(errors, 1001, {{{1001, 2016, "CH", "10", {"CAP"}}}})));
  chooseJuniors();
  for (const ItemId box : {1001, 1002, 1003, 1004, 1005, 1006}) ui.click(box);
  confirm();
  print();
  PrintTranscriptsCommand();
  EXPECT_THAT(page(0),
              IsSupersetOf({"Score: 28 | Grade: 11", "Reading | - Pass | PT", "Math | - Pass", "Writing | - Not Pass",
                            "M | 11 | MCA-III | 04/12/17 | 1155 | 80 | M", "Chess | 10 | Captain"}));
  EXPECT_THAT(page(0), Not(Contains(HasSubstr("Score: 9"))));
  EXPECT_EQ(page(1).back(), "Polio | 2 | 04/12/2017");

  SessionPrivileges.Health = SessionPrivileges.Activities = 0;
  ui.printed.clear();
  chooseJuniors();
  confirm();
  print();
  PrintTranscriptsCommand();
  ASSERT_EQ(ui.printed.size(), 1U);
  EXPECT_THAT(page(0), Not(Contains("Activities")));
}

TEST_F(Official, TextFiles) {
  addScore(Date_RecordToSeconds({2017, 4, 12}));
  chooseJuniors().click(1002);
  confirm().system("print", "text").system("file", file.string()).system("file", "").click(OK);
  PrintTranscriptsCommand();
  EXPECT_THAT(written(),
              ElementsAre("First Name\tLast Name\tMiddle Name\tStudent Number\tBirth date\tSSN\tGrade Level\t"
                          "Year\tTerm\tCourse\tArea or SCED\tGrade\tCreditEarn\tComment",
                          "Jo\tAdams\t\t101\t 3/05/2001\t\t9\t15-16\tS1\tART\t\tP \t0.500\t",
                          "Jo\tAdams\t\t101\t 3/05/2001\t\t10\t16-17\tS1\tCALCULUS\t\tB \t1.000\t",
                          "Jo\tAdams\t\t101\t 3/05/2001\t\t10\t16-17\tS2\tENGLISH\t\tF \t0.000\t"));
  chooseJuniors().click(1007);
  confirm().system("print", "text").system("file", "").system("file", file.string()).click(OK);
  PrintTranscriptsCommand();
  EXPECT_THAT(
      written(),
      ElementsAre("Name\tStudent Number\tBirth date\tSSN\tTest Number\tTest Name\tDate\tScore\tGrade\tComment",
                  MatchesRegex("Adams, Jo  \t101\t 3/05/2001\t123456789\t80100201\t.*English.*\t04/12/17\t28\t11\t")));
  SessionPrivileges.StudentGeneralData = 3;  // the SSN option is remembered as on
  chooseJuniors().check([&] { EXPECT_FALSE(ui.enabled(1007)); });
  confirm().system("print", "text").system("file", "").system("file", file.string()).click(OK);
  PrintTranscriptsCommand();
  EXPECT_THAT(written(), Contains(HasSubstr("\t 3/05/2001\t\t80100201\t")));
}

class Electronic : public Official {
 protected:
  Electronic() {
    StateSelector = Iowa;
    StateDistrictNumberText = "0123";
    StateSchoolNumberText = "045";
    TestDatabase_Make(
        {&names::SysInfo_SchoolData, &names::EnrollmentHistoryV3, &names::StudentLunch, &names::HealthHistory});
    DayNames days{};
    for (std::int16_t day = 0; day < 3; ++day)
      days[day] = Date_RecordToSeconds({2017, 9, static_cast<std::int16_t>(5 + day)});
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_DayNames(errors, days)));
    giveParents(1, {"Bob&Sue"});
    school.YearCapture = 3;
    school.TranscriptContactRef = 10;
    school.MaxGpa = 5;
    fs::remove(file);
  }

  UiScript& start() {
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_SchoolData(errors, school)));
    return ui.click(1063).click(firstSemester).click(OK).answer(others);
  }
  UiScript& confirmDay() { return start().system("file", file.string()).answer("Day # 3 Thu 09/07/17.", "Yes"); }
  // "TermInfoData/SchoolYear=2018", in the file's order; the last two names of each path.
  Lines elements() const {
    std::string text;
    EXPECT_EQ(File_ReadAll(file, text), noErr);
    Lines found;
    QStringList path;
    QXmlStreamReader reader(QByteArray::fromStdString(text));
    while (!reader.atEnd()) {
      reader.readNext();
      if (reader.isStartElement()) path << reader.qualifiedName().toString();
      if (reader.isEndElement()) path.removeLast();
      if (reader.isCharacters() && !reader.isWhitespace())
        found.push_back((path.last(2).join('/') + '=' + reader.text().trimmed().toString()).toStdString());
    }
    EXPECT_FALSE(reader.hasError()) << reader.errorString().toStdString();
    return found;
  }

  SchoolDataRecord school;
};

TEST_F(Electronic, ARecordIsWellFormedWhateverItsTextsHold) {
  run("UPDATE " + SqlName(names::Contacts) + " SET Address='5th & Main <rear>', LastName='M\xFCller\x01\"'");
  TranscriptCourse design = course(2009, 700, "Art & Design", 1, 2);
  design.CourseArea = 10;
  design.CourseTitle = 5;
  design.NcesCourseLevel = design.Subject3 = 3;
  design.SequenceTerm = design.Subject1 = 1;
  design.Subject2 = 2;
  ASSERT_TRUE(WriteTranscriptCourses({&design, 1}));
  record(1, {line(2009, Term::Year, 700, 0), line(2017, Term::Sem1, Calculus, B)});
  school.IsOptionalChecked.fill(true);
  linkTranscripts();
  chooseJuniors();
  confirmDay();
  PrintTranscriptsCommand();
  EXPECT_THAT(written()[1], StartsWith("<StudentRecordExchangeData xmlns:xsi="));
  EXPECT_THAT(elements(), IsSupersetOf({"StudentDemographicRecord/ReportingDate=2018-01-22",
                                        "StudentPersonalData/SSN=123456789",
                                        "DemographicsData/BirthDate=2001-03-05",
                                        "Street/Line1=5th & Main <rear>",
                                        "Name/LastName=Müller \"",
                                        "Name/FirstName=BobandSue",
                                        "SchoolInfoData/StateProvinceId=01230045",
                                        "TermSpan/Code=0827",
                                        "TermSpan/Code=0828",
                                        "SchoolCourseInfoData/NationalCourseCode=1005305010123",
                                        "SchoolCourseInfoData/CourseTitle=Art and Design",
                                        "SchoolInfoData/LocalId=01230000",
                                        "GradeLevelWhenTaken/Code=02",
                                        "MarkData/Letter=B",
                                        "MarkingPeriod/CourseCreditsAttempted=0.500",
                                        "MarkingPeriod/CourseCreditsEarned=0.000",
                                        "itc:CourseExtensions/itc:CourseOrigination=Local District Code",
                                        "AcademicPerformanceSummary/CumulativeGPA=3.33",  // a B, and this year's A
                                        "itc:AcademicPerformanceSummaryExtensions/itc:CumulativeSummary=Yes",
                                        "itc:AcademicPerformanceSummaryExtensions/itc:CumulativeWeightedGPA=4.00",
                                        "itc:AcademicPerformanceSummaryExtensions/itc:WeightedClassRank=1",
                                        "itc:AcademicPerformanceSummaryExtensions/itc:RAIAdjustedGPA=3.20",
                                        "itc:StudentAcademicRecordExtensions/itc:DaysEnrolled=3"}));
}

TEST_F(Electronic, SeveralStudentsAreAListWithoutWhatIsOptional) {
  record(2, {}, {.CreditsEarned = 1});
  ui.click(byGrade).type(from, "10").type(to, "11");
  confirmDay().answer("The student Jo Berg has transcript base values").answer("GPA from transcripts is 0.00");
  PrintTranscriptsCommand();
  EXPECT_THAT(
      written()[1],
      StartsWith("<StudentRecordExchangeDataList xmlns=\"http://www.sifinfo.org/infrastructure/2.x\" xmlns:itc="));
  EXPECT_THAT(elements(), AllOf(Contains(EndsWith("CumulativeSummary=No")), Not(Contains(HasSubstr("SSN"))),
                                Not(Contains(HasSubstr("Days")))));
}

TEST_F(Electronic, ARefusedRunLeavesNoFile) {
  school.YearCapture = 9;
  chooseJuniors();
  start().answer("Please edit the End of Year date");
  PrintTranscriptsCommand();
  school.TranscriptContactRef = 0;
  chooseJuniors();
  start().answer("Please specify a Sending Building Contact");
  PrintTranscriptsCommand();
  EXPECT_FALSE(fs::exists(file));
}

TEST_F(Official, TheCourseAreaQueryCountsEarnedAndPendingCreditsOfOneArea) {
  std::vector courses{course(2009, 1, "LATIN", 3), course(2009, 2, "GREEK", 2, 2), course(2009, 3, "ART", 1)};
  courses[0].CourseArea = courses[1].CourseArea = 12;
  ASSERT_TRUE(WriteTranscriptCourses(courses) &&
              WriteTranscriptGrades(TranscriptGradesOf(2009, CurrentAdminInfo->GradeValues)));
  const auto taken = [](std::int16_t course, std::int16_t grade, std::int16_t level = 9) {
    return TranscriptLine{0, course, 2009, Term::Sem1, grade, true, true, false, level};
  };
  record(1, {taken(1, A), taken(2, 0), taken(2, F), taken(3, A)});
  record(2, {taken(1, A), taken(2, A, 8)});
  ui.pick(2701, 12).click(OK).answer("No transcript records detected").answer("Some courses from the 08-09 year");
  print().click(Cancel);
  CourseAreaQueryCommand();
  EXPECT_THAT(page(0),
              ElementsAre("Credit Cutoff: 4.0 | Course Area: Foreign Language and Literature", _,
                          "11 | Adams, Jo | 4.000 | 08-09 | LATIN | 9 | 3.000", "08-09 | GREEK | 9 | 1.000 | (pending)",
                          "08-09 | ART | 9 | 1.000", "1 Total Student(s)"));

  record(1, {line(2017, Term::Sem1, Art, A)});
  ui.click(OK).answer("No transcript records detected").answer("can be assigned only in years before 09-10");
  print().click(Cancel);
  CourseAreaQueryCommand();
}
}  // namespace
