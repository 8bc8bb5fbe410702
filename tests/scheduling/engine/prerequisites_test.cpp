#include "grades/transcripts/transcript_courses.h"
#include "platform/alerts.h"
#include "platform/files.h"
#include "scheduling/engine/scheduling_school.h"
#include "scheduling/prerequisites/catalog.h"
#include "scheduling/prerequisites/check.h"
#include "scheduling/prerequisites/check_reports.h"
#include "scheduling/prerequisites/edit_window.h"
#include "sql/tables/Sql_DefinitionTexts.h"

namespace {
using namespace scheduling;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
constexpr ItemId done = 1061, save = 1062, importButton = 1063, offered = 2601, required = 2602, year = 2701,
                 course = 2702;

class Prerequisites : public SchedulingSchool {
 protected:
  static constexpr std::uint8_t failing = 1;

  void SetUp() override {
    SchedulingSchool::SetUp();
    TestDatabase_Make({&names::Transcript_Students, &names::Transcript_Courses, &names::Transcript_Grades,
                       &names::Transcript_Base, &names::Transcript_Carnegie});
    ASSERT_TRUE(ReadGradeNames());
    for (const int year : {2016, 2017, 2018}) {
      std::vector<TranscriptCourse> courses;
      for (const int number : {algebra, art, band}) {
        courses.push_back(NewTranscriptCourse(number, year));
        courses.back().CourseName = number == band && year == 2016 ? "ORCHESTRA" : allCourses[number].CourseName;
        courses.back().CourseWeight = 1;
      }
      ASSERT_TRUE(WriteTranscriptCourses(courses) &&
                  WriteTranscriptGrades(TranscriptGradesOf(year, CurrentAdminInfo->GradeValues)));
    }
  }

  std::string exported(void (*command)()) {
    const fs::path file = fs::temp_directory_path() / "prerequisites.txt";
    ui.system("print", "text").system("file", file.string()).click(OK);
    command();
    std::string text;
    File_ReadAll(file, text);
    return text;
  }
};

TEST(PrerequisitesText, HasThreeHundredEntriesALineAndNumbersGroupsFromOne) {
  std::string empties;
  for (int n = 0; n < 299; ++n) empties += "\t0\t0";
  const std::string text = PrerequisitesText({{101, 2, {{54, 2017}}}, {101, 9, {{7, 2018}}}, {5, 4, {{1, 2016}}}});
  EXPECT_EQ(text, "101\t1\t54\t2017" + empties + "\r101\t2\t7\t2018" + empties + "\r5\t1\t1\t2016" + empties + "\r");
  EXPECT_EQ(ParsePrerequisitesText(text + "6\t1\t2")->back(), (PrerequisiteGroup{5, 1, {{1, 2016}}}));
  EXPECT_EQ(ParsePrerequisitesText(""), PrerequisiteSet());
  for (const char* damaged : {"6\t1\t2\t2017", "6\t1\r\r7\t1\r", "6\r"})
    EXPECT_FALSE(ParsePrerequisitesText(damaged)) << damaged;
}

TEST_F(Prerequisites, AreMetByTheTranscriptOrTheSchedule) {
  const TranscriptTables tables = TranscriptTables::load().value();
  const auto took = [](std::int16_t year, std::int16_t grade) {
    return std::vector<TranscriptLine>{{1, art, year, Term::Sem1, grade}};
  };
  const struct {
    const char* what;
    PrerequisiteSet groups;
    std::vector<TranscriptLine> lines;
    ScheduleSlot slot;
    bool forAStudent, inOverview;  // whether it is met
  } cases[] = {
      {"passed", {{band, 1, {{algebra, 2017}, {art, 2017}}}}, took(2017, B), {}, true, true},
      {"not graded yet", {{band, 1, {{art, 2017}}}}, took(2017, 0), {}, true, true},
      {"failed", {{band, 1, {{art, 2017}}}}, took(2017, failing), {}, false, false},
      {"another year", {{band, 1, {{art, 2018}}}}, took(2017, B), {}, false, false},
      {"one group of two", {{band, 1, {{art, 2017}}}, {band, 2, {{algebra, 2017}}}}, took(2017, B), {}, false, false},
      {"this year", {{band, 1, {{art, 2018}}}}, {}, {art, 1, 0, {.term = A}}, true, true},
      {"failing it", {{band, 1, {{art, 2018}}}}, {}, {art, 1, 0, {.term = failing}}, false, true},
      {"without a section", {{band, 1, {{art, 2018}}}}, {}, {art}, false, true},
      {"a year late", {{band, 1, {{art, 2017}}}}, {}, {art, 1}, false, true}};
  for (const auto& [what, groups, lines, slot, forAStudent, inOverview] : cases) {
    const StuSchedGradesRec schedule{.slots = {ScheduleSlot{band}, slot}};
    EXPECT_EQ(
        coursesLackingPrerequisites(groups, ScheduleMeets::ThisYearsUnlessFailed, schedule, tables, lines).empty(),
        forAStudent)
        << what;
    EXPECT_EQ(coursesLackingPrerequisites(groups, ScheduleMeets::AnyEntry, schedule, tables, lines).empty(), inOverview)
        << what;
  }
}

TEST_F(Prerequisites, ReportsAndTheirFiles) {
  ASSERT_TRUE(SavePrerequisites({{art, 1, {{algebra, 2017}, {77, 2000}}}, {algebra, 1, {{band, 2016}}}}));
  const std::uint32_t ref = StuRefNumOf(baker);
  ASSERT_TRUE(WriteTranscriptLines(ref, std::vector<TranscriptLine>{{ref, band, 2016, Term::Sem1, A}}));
  const auto ninthGrade = [&] { ui.click(2403).type(1101, "12").type(1102, "9").click(OK); };
  ninthGrade();
  EXPECT_EQ(exported(PrereqCheckForStudentsCommand),
            "Stu ID#\tName\tGrade\tCourse Number\tCourse Name\r101\tAdams, Jo\t9\t012\tALGEBRA I\r101\tAdams, "
            "Jo\t9\t020\tART\r");
  ninthGrade();
  EXPECT_EQ(exported(PrereqCheckOverviewCommand), "Stu ID#\tGrade\tName\r101\t9\tAdams, Jo\r");
  EXPECT_EQ(exported(RunPrerequisitesCatalog),
            "Course#\tCourse Name\tGroup#\tPrereq Course#\tPrereq Course Year\tPrereq Course Name\r"
            "12\tALGEBRA I\t1\t30\t15-16\tORCHESTRA\r20\tART\t1\t12\t16-17\tALGEBRA I\r20\tART\t1\t77\t99-00\t???\r");
  for (const auto command : {PrereqCheckForStudentsCommand, PrereqCheckOverviewCommand, RunPrerequisitesCatalog}) {
    if (command != RunPrerequisitesCatalog) ninthGrade();
    ui.system("print", "text").system("file", "/nowhere/file").click(OK);
    ui.answer("I/O Error.  Error creating TEXT file.");
    command();
  }
  ninthGrade();
  print();
  PrereqCheckForStudentsCommand();
  EXPECT_THAT(page(0, 2),
              ElementsAre(HasSubstr("Graduation Year 2021"), StartsWith("Insufficient"), "012  ALGEBRA I", "020  ART"));
}

TEST_F(Prerequisites, AreDraggedIntoGroupsAndSaved) {
  ui.stream("band Return", UiScript::OneByOne).dragRow(offered, 2, required).answer("prerequisite for itself");
  ui.dragRow(offered, 1, required).dragRow(offered, 1, required).answer("already assigned");
  ui.pick(year, "14-15").answer("No 14-15 Transcript Courses exist.").pick(year, "16-17");
  ui.dragRow(offered, 2, required, 1).row(offered, 0).key("Return").check([&] {
    EXPECT_THAT(ui.rows(required), ElementsAre("20 | ART | 17-18 | 1.000 | and", "12 | ALGEBRA I | 16-17 | 1.000 | or",
                                               "30 | BAND | 16-17 | 1.000 | ", HasSubstr("new group")));
  });
  ui.dragRow(required, 1, required, 0).dragRow(required, 2, offered);
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); }; });
  ui.click(done).answer("Save changes?", "Yes").answer("").check([] { sqlFault = {}; }).click(save);
  ui.row(required, 0).key("Del").pick(course, 1).answer("Save changes?", "No").click(done);
  EditPrerequisitesDialog();
  EXPECT_EQ(LoadPrerequisites(), (PrerequisiteSet{{band, 1, {{algebra, 2017}, {art, 2018}}}}));

  SessionPrivileges.Schedules = 2;
  ui.dragRow(offered, 1, required).answer("read-only").click(done);
  EditPrerequisitesDialog();
}

TEST_F(Prerequisites, OfDifferentCoursesAreSavedByTwoDesksAtOnce) {
  const PrerequisiteGroup theirs{art, 1, {{algebra, 2017}}};
  ui.stream("band Return", UiScript::OneByOne).dragRow(offered, 1, required);
  ui.check([&] { ASSERT_TRUE(SavePrerequisites({theirs})); }).click(save).click(done);
  EditPrerequisitesDialog();
  EXPECT_THAT(LoadPrerequisites().value(), ElementsAre(theirs, testing::Field(&PrerequisiteGroup::course, band)));
}

TEST_F(Prerequisites, AreImportedWhereTheCourseIsStillTheSame) {
  {
    const TableName::Switch lastYear(names::Prerequisites, names::Prerequisites.made(2016, LoggedInBuilding()));
    TestDatabase_Make({&names::Prerequisites});
    SqlUpdate_Prerequisites(
        e, PrerequisitesText(
               {{art, 1, {{band, 2016}}}, {art, 2, {{band, 2016}, {algebra, 2017}}}, {99, 1, {{art, 2017}}}}));
  }
  ui.click(importButton).answer("2017-2018 transcripts", "Yes").click(OK).check([&] {
    EXPECT_THAT(ui.rows(2601),
                ElementsAre("20 ART:  cannot import courses from prior year subgroup 1, had 1 in prior year.",
                            "20 ART prior year subgroup 2:  did not import Course: 30 ORCHESTRA from 15-16."));
  });
  ui.click(OK).check([&] { EXPECT_THAT(ui.rows(2601), testing::Each(testing::EndsWith(": 1"))); }).click(OK);
  ui.click(done).answer("Save changes?", "Yes");
  EditPrerequisitesDialog();
  EXPECT_EQ(LoadPrerequisites(), (PrerequisiteSet{{art, 1, {{algebra, 2018}}}}));
}

TEST_F(Prerequisites, ThatCannotBeReadAreNotTakenForNone) {
  ASSERT_TRUE(SavePrerequisites({{art, 1, {{band, 2016}}}}));
  SqlFault_EachStatement(
      [&] {
        ui.answer("");
        const std::optional<PrerequisiteSet> loaded = LoadPrerequisites();
        if (loaded) WarningBox("The script expects a message.");
        EXPECT_TRUE(!loaded || loaded->size() == 1);
        return loaded.has_value();
      },
      [](int) {});
}
}  // namespace
