#include "state/minnesota/graduation/requirements.h"

#include "sql/tables/Sql_DefinitionTexts.h"
#include "state/minnesota/graduation/content_standards.h"
#include "state/minnesota/graduation/courses/course_standards_window.h"
#include "state/minnesota/graduation/graduating_school.h"
#include "state/minnesota/graduation/required/required_standards_window.h"

using namespace graduation;
using testing::ElementsAre;

namespace {
using RequiredStandards = GraduatingSchool;
using CoursesAndStandards = GraduatingSchool;

std::string storedLine(std::string beginning, int emptyPlaces) {
  while (emptyPlaces-- > 0) beginning += "\t000000";
  return beginning + "\r";
}
}  // namespace

TEST(Requirements, TheirText) {
  std::vector<std::size_t> sizes;
  for (const RequirementLine& line : BuildDefaultGSYRows()) sizes.push_back(line.standards.size());
  EXPECT_THAT(sizes, ElementsAre(2, 4, 12, 5, 14, 5, 6, 4, 6, 9));
  EXPECT_EQ(ParseGSYFileText(storedLine("4\t1\t1\t0404011", 19)), (Requirements{{4, 1, {"040401"}}}));
  EXPECT_EQ(ParseGSYFileText("no line end"), Requirements());
  EXPECT_EQ(ParseGSYFileText(storedLine("4\t1\t1\t040401", 18)), std::nullopt);
}

TEST(Requirements, AnEmptiedLineGoesAndThereIsNoFifth) {
  Requirements area{{4, 2, {"040402", "040403"}}, {4, 1, {"040401"}}, {4, 1, {"040404"}}, {4, 0, {"040405"}}};
  EXPECT_FALSE(MoveRequiredStandard(area, 0, 0, 4));
  EXPECT_TRUE(MoveRequiredStandard(area, 1, 0, 0));
  EXPECT_EQ(area, (Requirements{{4, 2, {"040401", "040402", "040403"}}, {4, 1, {"040404"}}, {4, 0, {"040405"}}}));
}

TEST(Requirements, ALineTakesNoMoreStandardsThanItsTextHasPlaces) {
  Requirements area{{4, 1, std::vector<StandardNumber>(19, "040401")}, {4, 1, {"040402", "040403"}}};
  EXPECT_TRUE(MoveRequiredStandard(area, 1, 0, 0));
  EXPECT_FALSE(MoveRequiredStandard(area, 1, 0, 0));
  EXPECT_EQ(ParseGSYFileText(GSYFileText(area)), area);
}

TEST_F(RequiredStandards, AreArrangedAndSavedAreaByArea) {
  constexpr ItemId list = 2702, year = 2703, area = 2704, firstLine = 2706, secondLine = 2707, total = 2501;
  ui.pick(firstLine, "2").dragRow(list, 0, list, 3).pick(secondLine, "1").check([&] {
    EXPECT_EQ(ui.text(total), "2");
  });
  ui.pick(area, 2).answer("Save changes?", "Cancel").pick(area, 2).answer("Save changes?", "Yes");
  ui.row(list, 0).key("Ctrl+Down").check([&] { EXPECT_TRUE(ui.visible(secondLine)); });
  ui.pick(year, "2019").answer("Save changes?", "No").check([&] { EXPECT_EQ(ui.text(total), "0"); }).click(OK);
  RequiredStandardsDialog();
  std::string text;
  ok(SqlFetch_GraduationRequirements(errors, 2018, text));
  EXPECT_THAT(text, testing::StartsWith(storedLine("1\t1\t1\t010402", 19) + storedLine("1\t2\t1\t010401", 19) +
                                        storedLine("2\t1\t0\t020401\t020402\t020403\t020404", 16)));
  EXPECT_EQ(ReadGSYFile(2019), Requirements());
}

TEST_F(CoursesAndStandards, KeepWhatAnotherDeskHasTicked) {
  constexpr ItemId standards = 2601, available = 2602, revert = 1061, printCourses = 1063;
  ui.row(available, 2).click(revert).row(available, 0);
  ui.check([&] {
    ok(SqlWriteStandard_Standards_Courses(errors, 2017, "010401", CourseNumbers{Algebra}));
    ok(SqlWriteStandard_Standards_Courses(errors, 2017, "020401", CourseNumbers{English}));
  });
  ui.row(standards, 1).click(printCourses);
  print().click(OK);
  CoursesStandardsWin_Open();
  EXPECT_THAT(page(0), ElementsAre("  Course offerings with associated Content Standards.", "1 | - ENGLISH",
                                   "010401 - Reading Complex Information", "020401 - Academic Writing", "2 | - ALGEBRA",
                                   "010401 - Reading Complex Information", "3 | - ART", "<no standards>"));
}

TEST_F(CoursesAndStandards, RefuseAThirtyFirstStandard) {
  for (const ContentStandard& standard : ContentStandardCatalog.subspan(1, 30))
    ok(SqlWriteStandard_Standards_Courses(errors, 2017, standard.number, CourseNumbers{English}));
  ui.row(2602, 0).answer("No more standards may be tied to this course.").click(OK);
  CoursesStandardsWin_Open();
}

TEST_F(RequiredStandards, StayOnScreenWhenTheyCannotBeSaved) {
  constexpr ItemId save = 1061, firstLine = 2706;
  ui.pick(firstLine, "1").check([] { sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); }; });
  ui.click(OK).answer("Save changes?", "Yes").answer("").check([] { sqlFault = {}; });
  ui.click(save).click(OK);
  RequiredStandardsDialog();
  EXPECT_EQ(ReadGSYFile(2018).value().at(0).required, 1);
}

TEST_F(RequiredStandards, AndTheirCoursesAreOnlyShownToAReader) {
  constexpr ItemId firstLine = 2706, available = 2602;
  SessionPrivileges.StateReporting = readOnly;
  ui.pick(firstLine, "1").answer("read-only privileges").click(OK);
  RequiredStandardsDialog();
  EXPECT_EQ(ReadGSYFile(2018), Requirements());
  ui.row(available, 0).answer("read-only privileges").click(OK);
  CoursesStandardsWin_Open();
  EXPECT_EQ(CourseStandards::load().value().countOf(English), 0);
}
