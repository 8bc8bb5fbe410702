#include "attendance/reports/report_by_student.h"

#include "attendance_school.h"

using testing::ElementsAre;

namespace {
constexpr const char* Headings =
    "Name | Stu | Gr | Exc | Unx | Total | Exc | Unx | Total | Attend | Nomem | Cn | Rs | Tr | LL";

class ByStudent : public AttendanceSchool {
 protected:
  ByStudent() {
    StudentSummaryRecord vang = student("Vang", 3), adams = student("Adams-Featherstone", 9),
                         left = student("Left out", 9);
    vang.County = 27;
    adams.FirstName = "Josephine";
    adams.Homeroom = 4;
    left.IsLeftOutOfAttendance = 1;
    enroll(vang, {{1, NonmemberDay}, {2, 0x1E}, {3, 0x04}, {4, 0x48}, {5, 0x06}}, {.AttCodes = {214}});
    enroll(adams);
    enroll(left);
    specialDay(5, 3, NoSchool);
  }

  Lines names() const {
    Lines found;
    for (const std::string& line : ui.printed.back())
      if (line.find(", Jo") != std::string::npos) found.push_back(line.substr(0, line.find_first_of("-,")));
    return found;
  }
};

TEST_F(ByStudent, PrintsEverybodysFigures) {
  ui.type(1101, "10").type(1102, "1").type(1103, "9").type(1104, "3").click(OK);
  print();
  RunReportByStudent();
  EXPECT_THAT(
      page(0),
      ElementsAre("Day # 1  Tue 09/05/17  through day # 10  Thu 09/14/17        Grade 3 through grade 9",
                  "Tardy | Absent", Headings,
                  "Adams-Featherstone, Josephine | 102 |  9 | . | . | . | .  | .  | .  | 10.0 | .  | 0 | 0 | 0 |  0",
                  "Vang, Jo | 101 |  3 | . | 1 | 1 | 0.5 | 1.0 | 1.5 | 6.5 | 1.0 | 27 | 0 | 0 | 14"));
}

TEST_F(ByStudent, GivesEachAdvisorAPageAlsoWithoutStudentsInTheCodes) {
  ui.type(1102, "300").click(2403).answer("\"300\"").type("255").click(2403).click(1001).type("20").click(OK);
  print();
  RunReportByStudent();
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_EQ(page(0)[1], "County codes 20 through 99    Resident codes 0 through 9    Transport codes 0 through 9");
  EXPECT_THAT(page(0).back(), testing::StartsWith("Vang"));
  EXPECT_EQ(page(1)[2], "Advisor : 4 ");
  EXPECT_EQ(page(1).back(), Headings);

  ui.type(1103, "12").click(OK).answer("Everyone present for this range of days.");
  RunReportByStudent();

  StateSelector = Nebraska;
  ui.click(1001).type("20").click(OK);
  print();
  RunReportByStudent();
  EXPECT_THAT(ui.printed.back()[2], testing::StartsWith("County codes 20 through 100 "));
}

TEST_F(ByStudent, ChecksAgainstTheThreshold) {
  constexpr ItemId absence = 2401, tardiness = 2402, excused = 2403, unexcused = 2404, both = 2405;
  const struct {
    ItemId kind, excuse;
    const char *comparison, *threshold, *label;
    Lines listed;
  } cases[] = {{absence, both, ">=", "1.5", "absences", {"Vang"}},
               {absence, both, ">=", "1.6", "absences", {}},
               {absence, excused, "<=", ".5", "excused absence", {"Adams", "Vang"}},
               {tardiness, unexcused, ">=", "1", "unexcused tardy", {"Vang"}},
               {tardiness, unexcused, "<=", "", "unexcused tardies", {"Adams"}}};
  for (const auto& c : cases) {
    ui.type(1101, c.threshold).click(c.kind).click(c.excuse).pick(2701, c.comparison);
    ui.check([&] { EXPECT_EQ(ui.text(2501), c.label); }).click(OK);
    print();
    RunAbsentTardyCheck();
    EXPECT_EQ(names(), c.listed) << c.threshold;
  }
  EXPECT_EQ(page(4)[1], "<= 0.0 Unexcused Tardies");

  ui.click(1001).click(OK);
  print();
  RunAbsentTardyCheck();
  EXPECT_THAT(names(), ElementsAre("Vang", "Adams"));
}

TEST_F(ByStudent, IsWrittenWithoutOrWithFamilies) {
  givePrimaryContacts(1, {{1, "Mrs.", "Mai", "Vang", "1 Elm", "Ely", "MN", "55731"}, {2, "", "Tou", "Vang"}});
  const std::string titles =
                        "Name\tStu #\tGrade\tExc Tdy\tUnx Tdy\tTot Tdy\tExc Abs\tUnx Abs\tTot "
                        "Abs\tAttend\tNonmem\tCounty\tRes\tTrans\tLast Loc",
                    adams = "Adams-Featherstone, Jo\t      102\t 9\t0\t0\t0\t0\t0\t0\t 10.0\t0\t 0\t 0\t 0\t 0",
                    vang = "Vang, Jo\t      101\t 3\t0\t  1\t  1\t  0.5\t  1.0\t  1.5\t  6.5\t  1.0\t27\t 0\t 0\t14";
  const auto fileIn = [&](ItemId format) {
    ui.type(1102, "10").click(OK);
    askForFile().click(format).click(OK);
    RunReportByStudent();
    return written();
  };
  EXPECT_EQ(fileIn(2401), titles + "\r" + adams + "\r" + vang + "\r");
  EXPECT_EQ(fileIn(2402), titles + "\tFam Last Name\tFam First Name\tAddress\tCSZ\r" + adams + "\t\t\t\t  \r" + vang +
                              "\tVang\tMrs. Mai\t1 Elm\tEly, MN  55731\r" + vang + "\tVang\tTou\t\t  \r");
}
}  // namespace
