// A school year with three students, from an empty database, through the menus only. The figures are worked out by
// hand. The clerk must be able to enter whatever a sample district would supply.
#include <gmock/gmock.h>

#include <fstream>

#include "foodservice/meal_prices.h"
#include "forms/form_items.h"
#include "platform/edit_list.h"
#include "platform/files.h"
#include "session/session.h"
#include "session/student_index.h"
#include "session/users.h"
#include "shell/shell.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "sql/tables/Sql_Templates.h"
#include "support/database.h"
#include "support/fixed_clock.h"
#include "support/ui_script.h"

using testing::AllOf;
using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
using enum Module;
constexpr int schoolDays = 100;
constexpr ItemId statusLines = 1201;

int currentSchoolYear() {
  const DateTimeFields today = Date_SecondsToRecord(Date_Now());
  return today.year - (today.month < 7);
}

class SchoolYear : public testing::Test {
 protected:
  void TearDown() override { ShellQuit(); }

  Seconds1904 dateOf(int day) const {  // this school has no weekends
    return Date_RecordToSeconds({static_cast<std::int16_t>(year), 9, static_cast<std::int16_t>(day)});
  }
  std::string typed(int day) const { return Date_ToText(dateOf(day)); }

  void tool(const std::string& arguments) {
    const std::string command = "printf 'Top\\nTop\\n' | \"$QEL_DISTRICT_TOOL\" " + arguments + " --data-source " +
                                source + " --settings '" + folder.string() + "' >/dev/null 2>&1";
    ASSERT_EQ(std::system(command.c_str()), 0) << arguments;
  }
  enum Place { District = 1, School };
  void logIn(Place place) {
    ShellQuit();
    ui.pick(2701, place).click(OK).type(1101, AdministratorName).type(1102, "Top").click(OK);
    ASSERT_TRUE(ShellStart({folder, TestDatabase_Login()}));
  }
  void choose(Module module, int command) {
    SwitchModuleMenuBar(module);
    ASSERT_TRUE(CommandAllowed(command)) << command;
    DoMenuCommand(command);
  }
  enum class Then { Ends, AsksAgain };
  std::string printed(Module module, int command, Then then = Then::Ends) {  // call with the script at the preview
    ui.printed.clear();
    ui.system("print", "all").click(OK);
    if (then == Then::AsksAgain) ui.click(Cancel);
    choose(module, command);
    std::string text;
    for (const auto& page : ui.printed)
      for (const std::string& row : page) text += row + "\n";
    return text;
  }

  void enterStudent(const char* first, const char* last, const char* sex, const char* grade) {
    constexpr ItemId panes = 2301, white = 1029;
    ui.key("Alt+N").type(1101, last).type(1102, first).type(1109, sex).type(1103, grade);
    ui.tab(panes, 8).click(white).tab(panes, 1);
  }

  void expectAnnsBalance() {  // 20.00 - 2.50 - 2 x 0.40
    ui.click(OK);
    EXPECT_THAT(printed(FoodService, 16005), AllOf(HasSubstr("16.70 | Adams, Ann"), HasSubstr("Total: | $ 16.70")));
  }

  void setUpTheSchool();
  void enrol();
  void schedule();
  void takeAttendance();
  void grade();
  void keepTranscripts();
  void serveLunch();
  void reportToTheState();
  void beginTheNextYear();

  const int year = currentSchoolYear();
  const std::string source = TestDatabase_Login().dataSourceName.str();
  const fs::path folder = fs::path(std::getenv("QEL_TEST_FOLDER")) / "school-year";
  FixedClock clock{Date_SecondsToRecord(dateOf(schoolDays))};
  const char* grades = "S1 | ENGLISH | A | 1.000\n";
  UiScript ui;
};

void SchoolYear::setUpTheSchool() {
  TestDatabase_Run("DROP DATABASE " + source);
  TestDatabase_Run("CREATE DATABASE " + source + " CHARACTER SET latin1");
  fs::remove_all(folder);
  tool(Fmt("create --empty --state 1 --buildings 1 --year %d", year));
  logIn(School);

  ui.row(2601, 0);
  for (int day = 1; day <= schoolDays; ++day) {
    std::string digits = typed(day);
    std::erase(digits, '/');
    ui.type(digits).key("Return");
  }
  ui.click(1062).click(OK);
  choose(Office, 601);  // Day Names

  ui.type(1105, "Lund, K").type(1106, "Lund").type(1107, "Kay");
  ui.click(1062).click(OK);
  choose(Office, 701);  // Teachers / Rooms

  for (int row = 1; const char* name : {"A", "B", "C"}) {
    ui.cell(2601, {row, 1}).type(name).key("Tab").type(std::to_string(5 - row)).key("Tab");
    ui.cell(2601, {row, 5}).cell(2601, {row, 6});
    ++row;
  }
  ui.click(1061).click(OK);
  choose(Grades, 1506);  // Edit Grade Values

  const auto course = [&](const char* name, const char* credits, std::initializer_list<const char*> periods) {
    ui.type(1101, name)
        .type(1102, credits)
        .pick(2705, "Semesters")
        .pick(2701, "9")
        .click(1001)
        .pick(2702, "9")
        .click(1003);
    ui.click(1062).row(2601, 1).click(OK);
    for (const char* period : periods)
      ui.click(1063).key("Space").choose("Sem1").key("Tab").key("Space").choose(period);
    ui.click(1061).key("PgDown");
  };
  ui.type(1104, "English Nine");
  course("ENGLISH", "1", {"1"});
  course("MATH", "0.5", {"1", "2"});
  ui.click(OK);
  choose(Scheduling, 1001);  // Edit Course Data
}

void SchoolYear::enrol() {
  constexpr ItemId save = 1062, done = 1064;
  enterStudent("Ann", "Adams", "F", "9");
  ui.type(1106, "0625000000001").click(save).click(1070);
  ui.type(1101, "Adams").type(1102, "Eve").click(1062).click(1061);
  ui.check([&] { EXPECT_THAT(ui.text(2503), HasSubstr("Eve Adams")); }).click(save);  // she is Ann's contact
  enterStudent("Bo", "Berg", "M", "9");
  ui.click(save);
  enterStudent("Cy", "Cole", "M", "9");
  ui.click(save).click(done);
  choose(Office, 309);  // Enter Student Data
}

void SchoolYear::schedule() {
  ui.row(2601, 0).row(2601, 1).pick(2701, "9").click(OK).answer("3 students in Grade 9", "Yes");
  ui.answer("Successfully loaded courses for 3 students.");
  choose(Scheduling, 801);  // Bulk Load Courses
  ui.type(1101, "9").type(1102, "9").click(OK).answer("The students are scheduled");
  choose(Scheduling, 807);  // Schedule Students
}

void SchoolYear::takeAttendance() {
  ui.cell(2601, {0, 0})
      .cell(2601, {0, 2})
      .type("Illness")
      .key("Return")
      .click(1064)
      .type(1104, "1")
      .type(1117, "2")
      .click(OK);
  ui.click(1062).click(OK).click(Cancel);
  choose(PeriodAttendance, 3902);  // Edit Reasons and Cutoffs

  ui.click(2402).type(1102, "3").click(OK).type(1101, "ad").key("Return").row(2603, 1).click(1061).click(Cancel);
  choose(PeriodAttendance, 3901);  // Ann is excused from every period of day 3
  ui.type(1101, "5").click(OK).type("be").key("Return").type("2").key("Return").key("Esc");
  choose(Office, 401);  // Bo is absent on day 5
  ui.type(1101, "co").type(1102, "10").click(OK);
  choose(Office, 416);  // Drop Student
  ui.type(1102, "co").type(1101, "21").click(OK);
  choose(Office, 418);  // Re-enter Student
  ui.type(1101, "1").type(1102, "100").click(OK);
  EXPECT_THAT(printed(Office, 503),  // By Student: tardy, absent, attended, nonmember
              AllOf(HasSubstr("Adams, Ann | 1 |  9 | . | . | . | 1.0 | .  | 1.0 | 99.0 | .  |"),
                    HasSubstr("Berg, Bo | 2 |  9 | . | . | . | .  | 1.0 | 1.0 | 99.0 | .  |"),
                    HasSubstr("Cole, Cy | 3 |  9 | . | . | . | .  | .  | .  | 90.0 | 10.0 |")));
}

void SchoolYear::grade() {
  enum { A = 1, B, C };
  constexpr int semesterGrade = 4;
  ui.click(2405).click(OK);
  for (int row = 0; const int grade : {A, B, C}) ui.cell(1301, {row++, semesterGrade}).row(2602, grade);
  ui.click(1061).pick(2701, "MATH - Per 2 - Sem 1");  // period 1 is taken by English
  for (int row = 0; const int grade : {B, A, C}) ui.cell(1301, {row++, semesterGrade}).row(2602, grade);
  ui.click(1061).click(OK);
  choose(Grades, 1303);  // List Entry

  ui.pick(2701, "9").click(2403).click(OK);
  EXPECT_THAT(printed(Grades, 1403),  // Class Rank. Ann: (4 x 1 + 3 x 0.5) / 1.5
              AllOf(ContainsRegex("Adams, Ann . 1/3 [^\n]* 3.667"), ContainsRegex("Berg, Bo . 2/3 [^\n]* 3.333"),
                    ContainsRegex("Cole, Cy . 3/3 [^\n]* 2.000")));

  const auto place = [&](std::string_view kind) -> UiScript& {
    const auto offered = FormChoices(Form(ReportCardForms));
    return ui.row(2601, static_cast<int>(std::ranges::find(offered, kind, &FormChoice::name) - offered.begin()))
        .key("Return");
  };
  place("<<Name (L,F)>>");
  place("<<Cum GPA>>");
  ui.click(1061).type(1101, "Card").click(OK).click(OK);
  choose(Grades, 1415);  // Design Report Card Forms
  ui.type(1102, "1").type(1103, "1").click(2409).type(1101, "45").click(2410).type(1101, "90").click(OK);
  EXPECT_EQ(printed(Grades, 1416), "Adams, Ann\n 3.667\n");  // Print Report Card Forms
}

void SchoolYear::keepTranscripts() {
  choose(Grades, 1801);  // Bring Up To Date
  ui.type(1101, "1").type(1102, "1").click(OK).click(2403).click(OK);
  EXPECT_THAT(printed(Grades, 1804), AllOf(HasSubstr(grades), HasSubstr("Cum: | 1.500 | 1.500 | 5.500 | 3.667")));

  const std::string graduation = std::to_string(year + 4);
  for (const std::string& ofClass : {std::to_string(year + 1), graduation})  // the seniors' come first
    ui.pick(2702, ofClass).click(1065).type(1101, "EN").type(1102, "English").click(OK).click(1061);
  ui.click(OK);
  choose(Grades, 1820);  // Edit Subject Areas
  ui.pick(2702, graduation).dragRow(2601, 0, 2602, 0);
  ui.cell(2602, {1, 3}).type(CellEditorOf(2602), "4").key("Return");
  ui.type(1102, "22").click(1062).click(1061);
  choose(Grades, 1821);  // Edit Graduation Credit Requirements
  ui.type(1101, "1").type(1102, "1").click(OK);
  EXPECT_THAT(printed(Grades, 1822),  // Credit Check Detail
              AllOf(HasSubstr("Required: 4.000 | Earned:  | 1.000 | Deficient: 3.000"),
                    HasSubstr("Required: 22.000 | Earned:  | 1.500 | Overall Credit Deficiency: | 20.500")));
}

void SchoolYear::serveLunch() {
  constexpr ItemId lunchPrices = 2604;
  logIn(District);
  ui.cell(lunchPrices, {PaidMeal, 1}).type("2.50").cell(lunchPrices, {ReducedMeal, 1}).type("0.40");
  ui.cell(lunchPrices, {ReducedMeal, 3}).type("2.83");  // the federal share
  ui.click(1061).click(OK);
  choose(FoodService, 15911);  // Edit Meal Prices
  logIn(School);
  ui.click(1067).type(1101, typed(1)).type(1102, "20").click(2401).click(OK).click(1063).click(OK);
  choose(FoodService, 15901);  // Edit Student Lunch Data

  SqlErrorList e;  // the point of sale sells Ann three lunches
  const std::uint32_t ann = StuRefNumOf(1);
  std::vector<LunchRow> sold;
  for (const int day : {7, 8, 9})
    sold.push_back(
        {.stuRef = ann, .date = dateOf(day), .amount = -250, .type = mealCode(LunchTime, PaidMeal), .status = 'P'});
  ASSERT_TRUE(SqlSucceeded(SqlSaveRows_StudentLunchTrans(e, sold)) &&
              SqlSucceeded(SqlSave_StudentLunch(e, ann, {'P', false, 1250})));

  ui.pick(2704, "Reduced Student").type(1101, typed(8)).click(OK).type(1101, typed(8)).click(OK);
  ui.answer("status is changed and 2 transactions are updated.");
  ui.click(1063).click(OK);
  choose(FoodService, 15901);
  ui.type(1103, typed(1)).type(1104, typed(30)).click(OK);
  EXPECT_THAT(printed(FoodService, 16008, Then::AsksAgain),  // Reimbursables
              AllOf(HasSubstr("Student Lunch | 1 | 2.50 |"), HasSubstr("Reduced Lunch | 2 | 0.80 | . | 5.66 | 6.46")));
  expectAnnsBalance();
}

void SchoolYear::reportToTheState() {
  ui.pick(2701, "100").click(1062).click(1061).click(OK);
  choose(StateReporting, 3503);  // Edit School Data

  enum { InUse = 1, FirstDay, LastDay, AidCategory = 8 };
  ui.cell(statusLines, {0, AidCategory}).type("19").key("Tab").click(1061);
  ui.key("PgDown", 2).cell(statusLines, {0, LastDay}).type("10").key("Tab");
  ui.cell(statusLines, {1, InUse}).cell(statusLines, {1, FirstDay}).type("21").key("Tab").click(1061).click(OK);
  choose(StateReporting, 3504);  // Ann has an aid category of her own; Cy has two stays
  ui.answer("recalculate", "Yes").click(OK);
  choose(StateReporting, 3501);  // Calculate Attendance
  ui.system("file", (folder / "A").string()).system("file", (folder / "B").string()).click(Cancel);
  choose(StateReporting, 3602);  // End Of Year Files; what its check finds missing is not printed

  std::ifstream students(folder / "B");
  std::vector<std::string> stays;  // first day, last day, tenths of days attended, days as a member
  for (std::string line; std::getline(students, line);)
    stays.push_back(line.substr(52, 4) + "-" + line.substr(64, 4) + " " + line.substr(71, 5) + " " +
                    line.substr(76, 4));
  EXPECT_THAT(stays, ElementsAre("0901-1209 00990 0100", "0901-1209 00990 0100", "0901-0910 00100 0010",
                                 "0921-1209 00800 0080"));
}

void SchoolYear::beginTheNextYear() {
  const std::array lastYears{StuRefNumOf(1), StuRefNumOf(2), StuRefNumOf(3)};
  tool("add-year");
  std::string settings;
  ASSERT_EQ(File_ReadAll(folder / "District.ini", settings), noErr);
  const std::string key = "\nSchoolYear=";
  settings.replace(settings.find(key) + key.size(), 4, std::to_string(year + 1));
  ASSERT_EQ(File_Replace(folder / "District.ini", settings), noErr);
  tool("add-students");
  const FixedClock summer{{static_cast<std::int16_t>(year + 1), 8, 20}};
  logIn(School);

  enterStudent("Di", "Dahl", "F", "9");
  ui.click(1062).key("Home").click(1064);
  choose(Office, 309);  // the next windows begin with Ann
  EXPECT_EQ((std::array{StuRefNumOf(1), StuRefNumOf(2), StuRefNumOf(3)}), lastYears);
  EXPECT_EQ(MemoryList[1].Grade, 10);
  EXPECT_EQ(std::ranges::count(lastYears, StuRefNumOf(4)), 0) << "Di must not inherit anybody's transcript";

  // None of these asks for the SQL login: last year is in the same database.
  ui.type(1101, "8/20").click(OK).answer("The date you entered", "Yes").answer("updated for 3 of");
  ui.answer("0 of 0 contacts");
  choose(FoodService, 15915);  // Import Account Balances from Prior Year
  expectAnnsBalance();
  ui.answer("already been entered", "Yes").type(1101, "8/21").click(OK).answer("The date you entered", "Yes");
  ui.answer("updated for 1 of");
  choose(FoodService, 15916);  // Import Free and Reduced Status from Prior Year
  ui.check([&] { EXPECT_EQ(ui.text(2704), "Reduced Student"); }).click(OK);
  choose(FoodService, 15901);

  ui.answer("initial MARSS status line", "Yes").answer("updated for 1 of 3");
  choose(StateReporting, 3511);  // Update Status from Last EOY
  ui.check([&] { EXPECT_THAT(ui.rows(statusLines).at(0), HasSubstr("| 19 |")); }).click(OK);
  choose(StateReporting, 3504);

  ui.type(1106, "1").key("Return").check([&] { EXPECT_EQ(ui.text(1104), "English Nine"); }).click(OK);
  choose(Scheduling, 1001);  // Edit Course Data

  choose(Grades, 1801);  // Bring Up To Date
  ui.type(1101, "1").type(1102, "1").click(OK).click(OK);
  EXPECT_THAT(printed(Grades, 1804), AllOf(HasSubstr(grades), HasSubstr("Cum: | 1.500 | 1.500 | 5.500 | 3.667")));
}

TEST_F(SchoolYear, FromAnEmptyDatabaseIntoTheNextYear) {
  ASSERT_NO_FATAL_FAILURE(setUpTheSchool());
  enrol();
  schedule();
  takeAttendance();
  grade();
  keepTranscripts();
  serveLunch();
  reportToTheState();
  beginTheNextYear();
}
}  // namespace
