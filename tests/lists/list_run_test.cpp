#include "list_school.h"
#include "session/admin_info.h"
#include "sql/other_tables.h"
#include "support/database.h"

namespace {
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using Listing = ListSchool;
constexpr int busNumber = 7, locker = 30, lunchStatus = 68, entryCode = 283, primaryRelation = 307, primaryName = 308,
              primaryCity = 310, emergencyRelation = 341;

TEST_F(Listing, TakesStudentsByStatusOrAsPicked) {
  add("Active");
  add("Inactive", [](StudentsRow& s) { s.IsMember = false; });
  add("Adult", [](StudentsRow& s) { s.Grade = AdultGrade; });
  add("Elsewhere", [](StudentsRow& s) { s.DbBuildingNumber = 12; });
  ListDefinition list = listOf({FieldId::StudentID});
  const Texts expected[] = {{"1001", "1002"}, {"1001"}, {"1002"}, {"1003"}, {"1003"}};
  for (int status = 1; const Texts& students : expected) {
    list.setActiveStatus(status++);
    EXPECT_EQ(rowsOf(list), students);
  }
  UiScript ui;
  ui.answer("There are no students with the requested criteria.");
  list.setActiveStatus(6);
  EXPECT_THAT(rowsOf(list), ElementsAre());

  list.setActiveStatus(2);
  list.selectMode = ListDefinition::Random;
  list.picked = {3, 2, 1, 999};
  ui.answer("1 of the 3 students that you picked");
  EXPECT_THAT(rowsOf(list), ElementsAre("1001", "1003")) << "the criteria still apply";
}

TEST_F(Listing, TakesWhomARangeMeans) {
  for (const auto& [firstName, lunch, bus] : {std::tuple("Al", 'F', 12), {"Kay", 'R', 0}, {"Lee", ' ', 0}}) {
    const std::uint32_t student = add("Moore", [&](StudentsRow& s) {
      s.FirstName = firstName;
      s.BusNumber = static_cast<std::int16_t>(bus);
    });
    written(SqlSave_StudentLunch(errors, student, {.LunchStatus = lunch}));
    link(student, {{1, "Mother", firstName}});
  }
  const std::tuple<int, Bounds, Texts> cases[] = {{FieldId::Name, {"moore, b", "Moore, K"}, {"1002"}},
                                                  {primaryName, {"kay, e", ""}, {"1002", "1003"}},
                                                  {lunchStatus, {"F", "R"}, {"1001", "1002"}},
                                                  {busNumber, {"", ""}, {"1002", "1003"}}};
  for (const auto& [field, bounds, students] : cases)
    EXPECT_EQ(rowsOf(listOf({FieldId::StudentID}, {{field, bounds}})), students) << field;
}

TEST_F(Listing, SortsByOneKeyAfterTheOther) {
  const struct {
    const char* name;
    std::uint8_t grade, group, month;
    std::int16_t year;
  } students[] = {
      {"d", 12, 0, 4, 2004}, {"E", 0, 0, 3, 2005}, {"c", 0, 6, 0, 2001}, {"B", 0, 1, 4, 2004}, {"a", 2, 0, 5, 2003}};
  for (const auto& made : students)
    add(made.name, [&](StudentsRow& s) {
      s.LockerNumber = made.name;
      s.Grade = made.grade;
      s.KindergartenGroup = made.group;
      s.BirthMonth = s.BirthDate = made.month;
      s.BirthYear = made.year;
    });
  const std::pair<std::vector<ListSortKey>, Texts> cases[] = {
      {{{FieldId::Name}}, {"a", "B", "c", "d", "E"}},
      {{{FieldId::Grade}}, {"B", "c", "E", "a", "d"}},
      {{{FieldId::BirthDate, true}, {FieldId::Name}}, {"c", "E", "B", "d", "a"}},
      {{{FieldId::BirthDate, false}}, {"c", "a", "d", "B", "E"}}};
  ListDefinition list = listOf({locker});
  for (const auto& [keys, order] : cases) {
    list.sortKeys = keys;
    EXPECT_EQ(rowsOf(list), order);
  }
}

TEST_F(Listing, AtADistrictLoginEachBuildingsCoursesGiveTheGpa) {
  addCourses();
  schedule(add("Berg"), {{12, 1}}, 4);
  schedule(add("Cole", [](StudentsRow& s) { s.DbBuildingNumber = 12; }), {{12, 1}}, 4);
  for (const int building : {0, 12}) {
    const OtherTables its(2017, building);
    TestDatabase_Make({&names::Courses, &names::CourseSections, &names::SysInfo_GradeValues, &names::SysInfo_Teachers,
                       &names::SysInfo_Rooms});
  }
  const TestDistrict whole(TestDistrict::District);
  {
    const OtherTables middleSchool(2017, 12);
    addCourses();
    GradeValueTable grades;
    grades[4] = {"B ", 3.5, true, true};
    written(SqlWriteAll_SysInfo_GradeValues(errors, grades));
  }
  const ListCriterion gpa{FieldId::Gpa, GpaCriterion{{.atLeast = 2}, 2, 1}};
  EXPECT_THAT(rowsOf(listOf({FieldId::Gpa}, {gpa})), ElementsAre("2.000", "3.500"));
}

TEST_F(Listing, AContactCriterionDropsRowsAndAStudentCountsOnce) {
  addCourses();
  const std::uint32_t berg = add("Berg"), cole = add("Cole"), dahl = add("Dahl");
  add("Engel");  // has no grades
  link(berg,
       {{1, "Mother", "Berg", "Ada"}, {1, "Father", "Berg", "Ely"}, {1, "Uncle", "Berg", "Ely"}, {3, "Aunt", "Ott"}});
  link(cole, {{1, "Gone", nullptr}, {1, "Mother", "Cole", "Ely"}, {3, "Moved", nullptr}});
  schedule(berg, {{12, 1}}, 4);
  schedule(cole, {{12, 1}, {30, 1}}, 6);
  schedule(dahl, {{30, 1}}, 5);
  const ListCriterion gpa{FieldId::Gpa, GpaCriterion{{.rule = ScoreRange::FromTo, .to = 4}, 2, 1}};
  ListDefinition list = listOf({primaryRelation, emergencyRelation, FieldId::Gpa}, {gpa});
  EXPECT_THAT(rowsOf(list), ElementsAre("Mother|Aunt|2.000", "Father|Aunt|2.000", "Uncle|Aunt|2.000",
                                        "Mother|Moved|4.000", "||3.000"));
  list.criteria.push_back({primaryCity, Bounds{"Ely", "Ely"}});
  EXPECT_THAT(pagesOf(list).at(0),
              Contains("GPA | Minimum: | 2.000 | Maximum: | 4.000 | Mean: | 3.000 | Median: | 3.000"));
  EXPECT_EQ(rowsOf(list).size(), 3u);

  list = listOf({primaryRelation}, {{primaryCity, Bounds{"Ely", "Ely"}}});
  list.selectMode = ListDefinition::Random;
  list.picked = {1, 2, 3};
  UiScript ui;
  ui.answer("1 of the 3 students that you picked don't meet").answer("The student that you picked doesn't meet");
  EXPECT_THAT(rowsOf(list), ElementsAre("Father", "Uncle", "Mother"));
  list.picked = {3};
  EXPECT_THAT(rowsOf(list), ElementsAre());

  const ListCriterion art{FieldId::CourseSection, CourseSectionSelection{.sections = {{30, 1}}}};
  EXPECT_THAT(rowsOf(listOf({FieldId::StudentID, FieldId::CourseSection}, {art})),
              ElementsAre("1002|30|ART|1|S1|3||", "1003|30|ART|1|S1|3||"));
}

TEST_F(Listing, CriteriaOnRecordsHoldInTheSameRecord) {
  StateSelector = Iowa;
  const std::uint32_t berg = add("Berg");
  add("Cole");
  written(SqlInsert_HealthHistory(
      errors, std::array<HealthHistoryRec, 3>{{{0, berg, 21, 0, "3", "301", date("9/5") + 50'000, "09", "first"},
                                               {0, berg, 21, 1, "2", "204", date("9/6"), "KG", "second"},
                                               {0, berg, 3, 1, "20", "25", date("9/5"), "09", "third"}}}));
  const auto comments = [&](const std::vector<ListCriterion>& criteria) {
    return rowsOf(listOf({FieldId::HealthComment}, criteria));
  };
  const ListCriterion flagged{FieldId::HealthFlagged, Bounds{"Y", ""}};
  EXPECT_THAT(comments({}), ElementsAre("first", "second", "third", ""));
  EXPECT_THAT(comments({{FieldId::HealthCategory, ChosenCode{21}}, flagged}), ElementsAre("second"));
  EXPECT_THAT(comments({{FieldId::HealthFieldB, Bounds{"asth", ""}}}), ElementsAre("first"));
  EXPECT_THAT(comments({{FieldId::HealthDate, Bounds{"09/01/2017", "09/05/2017"}}}), ElementsAre("first", "third"));

  written(SqlWriteStudent_EnrollmentHistoryV3(
      errors, berg,
      {{.EntryCode = 1, .ExitCode = 1, .EntryDate = date("9/5/17"), .ExitDate = date("12/1/17")},
       {.EntryCode = 2, .ExitCode = 2, .EntryDate = date("1/8/18"), .ExitDate = date("3/1/18")}}));
  EXPECT_THAT(rowsOf(listOf({FieldId::EntryDate}, {{entryCode, Bounds{"", ""}}})), ElementsAre("09/05/17", "01/08/18"));
  const std::pair<const char*, const char*> statuses[] = {{"08/01/17", "En 1 Enrolled"},
                                                          {"12/01/17", "En 1 Enrolled"},
                                                          {"12/15/17", "Ex 1 Transferred"},
                                                          {"01/08/18", "En 2 Open-Enrolled In"},
                                                          {"04/01/18", "Ex 2 Open-Enrolled Out"}};
  for (const auto& [day, status] : statuses)
    EXPECT_THAT(rowsOf(listOf({FieldId::EnrollmentStatus}, {{FieldId::EnrollmentStatus, Bounds{day, ""}}})),
                ElementsAre(status, testing::StartsWith("En ")));
}

TEST_F(Listing, CountsDaysAndPeriodsWhicheverDayIsNamedFirst) {
  for (const std::size_t days : {1u, 5u, 2u, 8u}) {
    AttendanceRec record;
    std::fill_n(record.AttendanceValue.begin(), days, ComposeAttDayCode({AbsE, AbsE}));
    record.AttendanceValue[10] = ComposeAttDayCode({AbsE, TdyU});
    written(SqlWriteStudent_Attendance(errors, add(Fmt("Days %zu", days).c_str()), record));
  }
  const auto absent = [&](int comparison, const char* howMany) {
    return listOf({FieldId::DaysAbsent}, {{FieldId::DaysAbsent, DaysCountCriterion{comparison, howMany, 10, 1}}});
  };
  EXPECT_THAT(rowsOf(absent(DaysCountCriterion::AtMost, "2")), ElementsAre("  1.0", "  2.0"));
  EXPECT_THAT(rowsOf(absent(DaysCountCriterion::AtLeast, "5")), ElementsAre("  5.0", "  8.0"));
  EXPECT_THAT(pagesOf(absent(DaysCountCriterion::AtLeast, "0")).at(0),
              Contains("Days Absent | Minimum: | 1.000 | Maximum: | 8.000 | Mean: | 4.000 | Median: | 3.500"));
  EXPECT_THAT(pagesOf(absent(DaysCountCriterion::AtLeast, "0")).at(0),
              Contains(testing::EndsWith("Day# 1 through day# 10")));  // the days have no dates
  const DaysCountCriterion unexcused{.howMany = "1", .excused = PeriodAttendanceCriterion::Unexcused};
  EXPECT_EQ(rowsOf(listOf({FieldId::TimesTardy}, {{FieldId::TimesTardy, unexcused}})), Texts(4, "  1"));

  PeriodAttendanceRow allDay{.StuRefNum = 701};
  std::fill_n(allDay.Attend.begin(), 8, PeriodMarked | PeriodAbsent | PeriodExcused);
  for (allDay.DayNum = 1; allDay.DayNum <= 2; ++allDay.DayNum)
    written(SqlWriteDay_PeriodAttendance(errors, static_cast<std::int16_t>(allDay.DayNum - 1), {&allDay, 1}));
  const ListDefinition periods = listOf(
      {FieldId::PeriodAbsences}, {{FieldId::PeriodAbsences, PeriodAttendanceCriterion{.FromDay = 10, .ToDay = 1}}});
  const Texts lines = linesOf(periods);
  EXPECT_THAT(lines.at(0), testing::EndsWith("PA_Abs_P7|PA_Abs_Tot|PA_Abs_Days"));
  EXPECT_EQ(lines.at(1), "2|2|2|2|2|2|2|2|  16|2.0");
  EXPECT_THAT(pagesOf(periods).at(0),
              testing::IsSupersetOf({"Period Attendance Absences: >=0.0 Excused; Period: All; All Reasons",
                                     ". | . | . | . | . | . | . | . | ."}));
}

TEST_F(Listing, TestColumnsShowAllTheBestOrTheLatest) {
  using Test = TestScoreCriterion;
  const std::uint32_t berg = add("Berg"), cole = add("Cole", [](StudentsRow&s) { s.Gender = 'M'; });
  for (const std::uint32_t student : {berg, cole}) written(SqlSetStudentGSY_Standards_Basic(errors, student, 2021));
  const auto score = [&](std::uint32_t student, const char* day, const char* points) {
    return TestScoreRec{student, date(day), true, "80100001", "9", points, 0, "a, b "};
  };
  written(SqlWriteStudent_TestScores(
      errors, berg, std::array{score(berg, "11/1", "15"), score(berg, "10/1", "15"), score(berg, "12/1", "12")}));
  written(SqlWriteStudent_TestScores(errors, cole, std::array{score(cole, "10/1", "9")}));
  written(SqlInsert_Standards_Basic(
      errors, std::array<StandardsBasicRow, 2>{
                  {{cole, 2, 'M', 1, date("10/2"), 420}, {cole, 3, 'M', 50, date("10/3"), 850, 8, 113}}}));
  const auto test = [&](const char* code, int which, double atLeast, const char* from = "9/1") {
    return ListCriterion{FieldId::TestScore,
                         Test{{.atLeast = atLeast}, code, 1, date(from), date("12/31"), 0, 12, which, true}};
  };
  const auto results = [&](const std::vector<ListCriterion>& tests) {
    return rowsOf(listOf(std::vector<int>(tests.size(), FieldId::TestScore), tests));
  };
  EXPECT_THAT(results({test("80100001", Test::All, 15)}), ElementsAre("15|  |10/01/17|a, b", "15|  |11/01/17|a, b"));
  EXPECT_THAT(results({test("80100001", Test::Best, 10), test("80100001", Test::MostRecent, 10)}),
              ElementsAre("15|  |10/01/17|a, b|12|  |12/01/17|a, b"));
  EXPECT_THAT(results({test("80100001", Test::Best, 10, "12/1"), test("80100001", Test::Best, 10)}),
              ElementsAre("12|  |12/01/17|a, b|15|  |10/01/17|a, b"))
      << "each column has its own days";
  EXPECT_THAT(
      results({test("99880001", Test::Best, 50), test("99880001", Test::All, 50), test("99990001", Test::All, 0)}),
      ElementsAre("42.0|PS|10/02/17|| ||||850|M |10/03/17|"));

  const auto pages = pagesOf(listOf({FieldId::TestScore}, {test("80100001", Test::All, 15)}));
  ASSERT_EQ(pages.size(), 2u);
  EXPECT_THAT(pages[0], Contains("9 | 2  / | 3 | 66.67 | 0  / | 1 | 0.00 | 2  / | 4 | 50.00"));
  EXPECT_THAT(pages[1], Contains("Date: 09/01/17-12/31/17, Grade: 0-12, Score: >=15.0, All Scores"));
}

TEST_F(Listing, ReadsInAFixedNumberOfStatementsOrNotAtAll) {
  link(add("Berg"), {{1, "Mother", "Berg"}});
  const ListChoices choices = ListChoices::load().value();
  const ListDefinition list = listOf({primaryCity, 68, FieldId::Activity, FieldId::CourseSection});
  int statements = 0;
  sqlFault = [&](std::string_view) { return ++statements < 0; };
  ASSERT_TRUE(ListRun::make(list, choices));
  const int few = std::exchange(statements, 0);
  sqlFault = {};
  for (int n = 0; n < 20; ++n) link(add("Cole"), {{1, "Mother", "Cole"}});
  sqlFault = [&](std::string_view) { return ++statements < 0; };
  ASSERT_TRUE(ListRun::make(list, choices));
  EXPECT_EQ(statements, few);

  for (const char* table : {"Contacts`", "StudentLunch`", "Activities_Student`", "ScheduleGrades`"}) {
    UiScript ui;
    ui.answer("rror");
    sqlFault = [&](std::string_view text) { return text.starts_with("SELECT") && text.find(table) != text.npos; };
    EXPECT_FALSE(ListRun::make(list, choices)) << table;
  }
  sqlFault = {};
}

using ListPages = ListSchool;

TEST_F(ListPages, BlocksRunDownwardsFirstUnderTheirHeadings) {
  for (int n = 0; n < 220; ++n) add("Berg");
  ListDefinition list = listOf({FieldId::StudentID, FieldId::Grade}, {{FieldId::Grade, Bounds{"K", "9"}}});
  list.sortKeys.push_back({FieldId::BirthDate, false});
  list.columns = 3;
  list.numberItems = true;
  const auto pages = pagesOf(list);
  ASSERT_EQ(pages.size(), 2u);
  const int lines = static_cast<int>(pages[0].size()) - 4;
  for (const Texts& page : pages)
    EXPECT_THAT(std::span(page).first(4),
                ElementsAre(HasSubstr("Student Lists"),
                            "Sort(s): | Name | Range(s): | Active Status: Include Active Students Only",
                            "Birth Date - yymmdd | Grade from KG to  9",
                            "# | Stu ID | Gr | # | Stu ID | Gr | # | Stu ID | Gr"));
  EXPECT_EQ(pages[0][4],
            Fmt("1 | 1001 | 9 | %d | %d | 9 | %d | %d | 9", lines + 1, lines + 1001, 2 * lines + 1, 2 * lines + 1001));
  EXPECT_EQ(pages[1][4], Fmt("%d | %d | 9", 3 * lines + 1, 3 * lines + 1001));
}

TEST_F(ListPages, AWideRowIsNeverDividedOrLost) {
  for (int n = 0; n < 30; ++n) link(add("Berg"), {}, {.Comments = std::string(250, 'W')});
  int students = 0;
  for (const Texts& page :
       pagesOf(listOf({FieldId::Name, FieldId::Comment, FieldId::FullName, 308, 313, FieldId::StudentID}))) {
    students += static_cast<int>(std::ranges::count(page, "Berg, Ann"));
    EXPECT_THAT(page.back(), testing::EndsWith(std::to_string(1000 + students)));
  }
  EXPECT_EQ(students, 30);
}
}  // namespace
