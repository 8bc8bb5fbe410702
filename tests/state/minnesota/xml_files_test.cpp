#include <gmock/gmock.h>

#include "marss_school.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "state/minnesota/early_education/registration_file.h"
#include "state/minnesota/early_education/registration_list.h"
#include "state/minnesota/mccc/mccc_commands.h"
#include "state/minnesota/xml_submission.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
constexpr ItemId issueRows = 2601;

// "A{ B=1 }" is <A>, <B>1</B> and </A>, each with a CR. "_" in a value is a blank.
std::string xml(const std::string& outline) {
  std::string text;
  std::vector<std::string> open;
  for (std::string word : Str_Split(outline, ' ')) {
    const std::string name = word.substr(0, word.find_first_of("={"));
    if (word == "}") {
      text += "</" + open.back() + ">\r";
      open.pop_back();
    } else if (word.ends_with('{')) {
      text += "<" + open.emplace_back(name) + ">\r";
    } else {
      std::ranges::replace(word, '_', ' ');
      text += "<" + name + ">" + word.substr(name.size() + 1) + "</" + name + ">\r";
    }
  }
  return text;
}

std::string submission(const std::string& root, const char* schema, int version, const std::string& rest) {
  return Fmt(R"(<%s xsi:noNamespaceSchemaLocation="%s" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">)"
             "\r<SchemaVersion>%d</SchemaVersion>\r\r",
             root.c_str(), schema, version) +
         xml("Header{ OrganizationID{ UnitNumber=0625 UnitType=01 } Year=2018 " + rest) + "</" + root + ">\r";
}

class Catalogue : public MarssSchool {
 protected:
  enum : std::int16_t { Art = 5, Biology, Choir, Drama, Empty };

  Catalogue() {
    Preferences = {};
    RegisterSysInfoTables(0, CurrentSchoolYear);
    TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
    RegisterSysInfoTables(5, CurrentSchoolYear);
    TeacherRoomTables staff;
    staff.TeacherNames[7] = "Lund";
    staff.TeacherNames[8] = "Moe";
    staff.TeacherDemographics[7].FileFolder = "123456";
    staff.RoomNames[2] = "Lab";
    staff.RoomNames[3] = "Hall";
    staff.RoomSites[2] = 42;
    staff.RoomSites[3] = 7;
    GradeValueTable grades;
    grades[2] = {"A ", 4, true, true};
    EXPECT_EQ(SqlWriteAll_SysInfo_Teachers(errors, staff) | SqlWriteAll_SysInfo_Rooms(errors, staff) |
                  SqlWriteAll_SysInfo_GradeValues(errors, grades),
              0);

    const auto course = [&](int number, const char* name, const char* code, int teacher,
                            int room) -> NewCoursesStruct& {
      EXPECT_EQ(SqlDefaultConnection.run(
                    errors, Fmt("INSERT INTO %s (CourseNum) VALUES (%d)", SqlName(names::Courses).c_str(), number)),
                0);
      courses[number] = {.StoredName = name,
                         .Weight = 2.f / 3,
                         .GradCreditVal = 4,
                         .IsTermGrade = true,
                         .CourseTermType = Term::Sem1,
                         .ScedCode = code};
      courses[number].Sections[0] = {true, 1, Term::Sem2, 3, 1, std::uint8_t(teacher), std::uint8_t(room)};
      courses[number].Sections[0].IsMarkingIndicator = true;
      return courses[number];
    };
    NewCoursesStruct& art = course(Art, "Art & <\xA7>", "02956", 7, 2);
    art.CourseLevel = 12;
    art.BlockLength = 1;
    art.AcademicYear = 5;
    art.CollegeCode = "123";
    art.CollegeCreditEarned = 3500;
    art.Sections[0].InstructionLanguage = 7;
    art.Sections[0].InstructionMinutesPerTerm = 4000;
    art.Sections[0].AdditionalTeacher2 = 8;
    art.Sections[0].IsTeacherOfRecord_AddTeach2 = true;
    course(Biology, "Biology", "03051", 0, 0).SequenceLimit = 2;
    course(Choir, "Choir", "", 7, 3);
    course(Empty, "Empty", "1", 7, 2);

    Pupil ann = pupil(1, "O'Brien Smith");
    ann.summary.SuffixName = "Jr.";
    ann.summary.MarssAlternateID = "062500000001";
    store(ann);
    StuSchedGradesRec takes;
    takes.slots[0] = {.course = Art, .section = 1, .first = {.term = 2}};
    takes.slots[1] = {.course = Biology, .section = 1};
    takes.slots[2] = {.course = Choir, .section = 1};
    EXPECT_EQ(SqlWriteStudent_ScheduleGrades(errors, 1, takes), 0);
  }

  std::string run(void (*command)(), std::vector<std::string>& issues) {
    EXPECT_EQ(SqlWriteAll_Courses(errors, courses) | SqlWriteAll_CourseSections(errors, courses), 0);
    ui.system("file", path("xml")).click(OK).check([&] { issues = ui.rows(issueRows); }).click(OK);
    command();
    return file("xml");
  }

  std::vector<NewCoursesStruct> courses = std::vector<NewCoursesStruct>(CourseCount);
  const std::string sites = "Sites{ SiteNumber=042 SiteNumber=007 } VendorName=QEL } ";
  const std::string student =
      "Student{ StateStudentId=062500000001 LastName=O&apos;BrienSmith FirstName=Jo Suffix=Jr "
      "Gender=F BirthDate=2003-03-07 } ";
};

TEST_F(Catalogue, ListsCoursesThatHaveACodeAndStudents) {
  EXPECT_EQ(SqlWriteAll_Courses(errors, courses) | SqlWriteAll_CourseSections(errors, courses), 0);
  ui.system("file", path("xml"));
  ExportMcccCourseFile();
  const std::string plain = "StandardAddressed=A GradRequirementIndicator=false EndOfCourseIndicator=false ";
  EXPECT_EQ(
      file("xml"),
      submission(
          "SERVSCourseSubmission", "DistrictCourseCatalogue_schema.xsd", 2,
          "} CourseRecords{ CourseRecord{ LocalCourseCode=5 LocalTitle=Art_&amp;_&lt;_&gt; SiteNumber=042 "
          "StateCourseCode=02956 CourseLevels{ CourseLevel=A CourseLevel=C CourseLevel=D } SequenceNumber=1 "
          "SequenceLimit=1 " +
              plain +
              "Colleges{ College{ CollegeCourseLevel=A CollegeCode=000123 "
              "CollegeCourseCredits=3.500 } } } CourseRecord{ LocalCourseCode=6 LocalTitle=Biology SiteNumber=042 "
              "StateCourseCode=03051 SequenceNumber=1 SequenceLimit=2 " +
              plain + "} }"));
}

TEST_F(Catalogue, ListsSectionsWithTheirStaffAndNamesWhatIsMissing) {
  std::vector<std::string> issues;
  ui.type(1101, "1000").click(OK).answer("Academic Year must be between 1 and 999").type(1101, "3");
  ui.click(OK).answer("Calendar must be between 1 and 999").type("4");
  EXPECT_EQ(
      run(ExportMcccStaffFile, issues),
      submission(
          "MCCCStaffSubmission", "DistrictStaffSection_schema.xsd", 2,
          sites +
              "CourseSectionRecords{ CourseSectionRecord{ SiteNumber=042 Term{ AcademicYearNumber=5 "
              "CalendarNumber=4 TermType=S TermNumber=2 } LocalCourseCode=5 SectionCode=005.01.S2 Periods{ "
              "PeriodNumber=3 PeriodNumber=4 } MarkingIndicator=true InstructionMethodType=CR "
              "InstructionLanguageType=007 InstructionMinutesPerTerm=4000 FixedPeriodIndicator=true StaffRecords{ "
              "StaffRecord{ FileFolderNumber=123456 TeacherOfRecordIndicator=false } "
              "StaffRecord{ FileFolderNumber= TeacherOfRecordIndicator=true } } } "
              "CourseSectionRecord{ SiteNumber=000 Term{ AcademicYearNumber=3 CalendarNumber=4 TermType=S "
              "TermNumber=2 } LocalCourseCode=6 SectionCode=006.01.S2 Periods{ PeriodNumber=3 } MarkingIndicator=true "
              "InstructionMethodType=CR InstructionMinutesPerTerm=0 FixedPeriodIndicator=true StaffRecords{ "
              "StaffRecord{ FileFolderNumber= TeacherOfRecordIndicator=false } } } }"));
  EXPECT_THAT(issues, ElementsAre("Course:006 Section:01 Term:S2 - no teacher assigned",
                                  "Course:006 Section:01 Term:S2 - no room assigned"));
  EXPECT_EQ(Preferences.McccCalendar, 4);
}

TEST_F(Catalogue, GivesEachKindOfCourseItsOwnStudentRecord) {
  const auto scheduled = [&](const char* site, int year, int course, const std::string& mark) {
    return Fmt("ScheduledStudentRecord{ SiteNumber=%s Term{ AcademicYearNumber=%d CalendarNumber=4 TermType=S "
               "TermNumber=2 } "
               "LocalCourseCode=%d SectionCode=00%d.01.S2 ",
               site, year, course, course) +
           student + "StudentMarks{ ScheduledStudentMark{ " + mark + " } } } ";
  };
  const std::string mark = "FileFolderNumber=123456 LocalMarkEarned=A LocalCreditsEarned=0.666",
                    unscheduled = student + "StudentMarks{ UnscheduledStudentMark{ " + mark + " } } } ",
                    collegeMark = "DirectPayStudentRecord{ " + student + "StudentMarks{ CollegeMark{ ";
  const std::string byRecordType[] = {scheduled("042", 5, Art, mark + " CollegeCreditsEarned=3.500") +
                                          scheduled("000", 3, Biology, "LocalMarkEarned= LocalCreditsEarned=0.000"),
                                      "ProjectStudentRecord{ SiteNumber=042 StateCourseCode=02956 " + unscheduled,
                                      "IndStudyStudentRecord{ SiteNumber=042 LocalCourseCode=5 " + unscheduled,
                                      collegeMark + "CollegeCode=123 CollegeCreditsEarned=3.500 } } } " + collegeMark +
                                          "CollegeCreditsEarned=0.000 } } } "};
  courses[Art].CourseLevel = 4;
  Preferences.McccAcademicYear = 3;
  Preferences.McccCalendar = 4;
  for (std::uint8_t type = 0; const std::string& records : byRecordType) {
    courses[Art].RecordType = courses[Biology].RecordType = type;
    std::vector<std::string> issues;
    EXPECT_EQ(run(ExportMcccStudentFile, issues), submission("MCCCStudentSubmission", "DistrictStudent_schema.xsd", 2,
                                                             sites + "StudentSectionRecords{ " + records + "}"));
    if (type++ > 0) continue;
    EXPECT_THAT(issues,
                ElementsAre("Student:O'Brien Smith, Jo  - invalid MARSS ID", HasSubstr("no teacher file folder"),
                            HasSubstr("no site number"), HasSubstr("Course:006 Section:01 Term:S2 - no mark")));
  }
}

TEST(IssueList, EndsAfterAHundred) {
  minnesota::IssueList issues({.title = "Issues"}, "More.");
  for (int n = 1; n <= 150; ++n) issues.add(std::to_string(n));
  UiScript ui;
  ui.check([&] {
      ASSERT_EQ(ui.rows(issueRows).size(), 101u);
      EXPECT_EQ(ui.rows(issueRows)[99] + ui.rows(issueRows)[100], "100More.");
    }).click(OK);
  issues.show();
}

using EarlyEducation = MarssSchool;

TEST_F(EarlyEducation, IsEnteredSortedAndPrinted) {
  constexpr ItemId add = 1061, print = 1064, list = 2602, date = 1101;
  EarlyEducationBlock records(1, {.RegistrationDate = Date_RecordToSeconds({2018, 5, 1})});
  ui.click(add)
      .type(date, "3//4")
      .click(OK)
      .answer("Enter a date")
      .type(date, "2/14/18")
      .pick(2702, "Private Preschool")
      .pick(2705, 3);
  ui.click(1004)
      .click(1010)
      .type(1108, "Berg")
      .type(1110, "3/4")
      .key("Tab")
      .answer("Enter a date")
      .type("3/4/95")
      .type(1111, "$48,500")
      .pick(2710, "Mother")
      .click(OK);
  ui.click(add).click(Cancel).check([&] { EXPECT_EQ(ui.rows(list).size(), 2u); }).click(print);
  printPreview().click(OK);
  EXPECT_TRUE(EarlyEducationDialog(records, TestStudent(1, "Berg")));
  EXPECT_THAT(printedText(), HasSubstr("EE | 02/14/18 | Private | 1 | N | N | N | P2,PF,T1\nReg Person 2: Berg, "));
  EXPECT_EQ(records.at(0).RegisteringPerson2.DateOfBirth, Date_RecordToSeconds({1995, 3, 4}));
  EXPECT_EQ(records[0].RegisteringPerson2.HouseholdIncome, "48500");
  EXPECT_EQ(records[0].RegisteringPerson1, RegisteringPerson{});

  records.resize(MaxEarlyEducation);
  ui.click(add).answer("A maximum of 6 Early Education records").click(OK);
  EarlyEducationDialog(records, TestStudent(1, "Berg"));
}

TEST_F(EarlyEducation, FilesOneKindOfRecord) {
  TestDatabase_Make({&names::EarlyEducation});
  store(pupil(1, "St. John", 0));
  EarlyEducationRecord record{.RegistrationDate = Date_RecordToSeconds({2017, 9, 5}),
                              .ProgramName = 5,
                              .CountOfClasses = 9,
                              .FundingSource = 2,
                              .ParentFee = true,
                              .CommunityScholarship = true,
                              .McKinneyVentoHomeless = true};
  record.RegisteringPerson1 = {.LastName = "Van Der Berg",
                               .FirstName = "Al",
                               .RegisteringPersonType = 2,
                               .HouseholdIncome = "<9",
                               .NoOfPeopleInHousehold = 3};
  record.RegisteringPerson2.FirstName = "Nobody";
  EarlyEducationRecord scholarship = record;
  scholarship.RecordKind = 1;
  EXPECT_EQ(SqlWriteStudent_EarlyEducation(errors, 1, {record, scholarship}), 0);

  const struct {
    const char *type, *isScholarship, *ofStudent, *funding, *issue;
  } cases[] = {{"EE", "0", "Migrant=0 PrimaryLanguage=011 McKinneyVentoHomeless=1 ImmunizationsUptoDate=0",
                "FundingSources{", "invalid fee status"},
               {"EES", "1", "PrimaryLanguage=011 ImmunizationsUptoDate=0 CountyOfResidence=",
                "FeeStatus=04 FundingSources{ FundingSource=P2", "invalid county of residence"}};
  for (const auto& c : cases) {
    ui.pick(2701, c.type).system("file", path("xml")).click(OK).check([&] {
      EXPECT_THAT(ui.rows(issueRows), ElementsAre(HasSubstr(c.type), "Number of students with this record type: 1", "",
                                                  std::string("Student:StJohn, Jo  - ") + c.issue));
    });
    ui.click(OK);
    ExportEarlyEducationFile();
    EXPECT_EQ(
        file("xml"),
        submission("EEStudentProgramRegistration", "EE_Student_Program_Registration.xsd", 1,
                   Fmt("IsScholarship=%s RegistrationType=EE } StudentProgramRegistrationRecords{ "
                       "StudentProgramRegistrationRecord{ Student{ StateStudentId=0625000000001 LastName=StJohn "
                       "FirstName=Jo Gender=F DateOfBirth=2003-03-07 EthnicityHispanic=0 Race{ EthnicityIndian=0 "
                       "EthnicityAsian=0 EthnicityBlack=0 EthnicityPacificIslander=0 EthnicityWhite=1 } %s } "
                       "RegistrationRecord{ ProgramName=200 RegistrationDate=2017-09-05 CountOfClasses=10 %s "
                       "FundingSource=01 FundingSource=12 } ChildSpecialNeedsFlag=0 RegisteringPersons{ "
                       "RegisteringPerson{ LastName=VanDerBerg FirstName=Al RegisteringPersonType=1727 "
                       "EducationBackground=0000 EmploymentStatus=00 HouseholdIncome=&lt;9 NoOfPeopleInHousehold=3 "
                       "ClassRoomVolunteerType=00 } } } } }",
                       c.isScholarship, c.ofStudent, c.funding)));
  }
}
}  // namespace
