#include "state/minnesota/lists/marss_lists.h"

#include <gmock/gmock.h>

#include "lists/definition/settings_text.h"
#include "marss_school.h"
#include "state/minnesota/lists/list_output.h"
#include "state/minnesota/print/print_marss_data.h"

namespace {
using namespace marss;
using testing::HasSubstr;

int field(const char* name) { return listFieldNamed(name).value(); }

class MarssLists : public MarssSchool {
 protected:
  MarssLists() {
    Pupil smith = pupil(1, "Smith"), small = pupil(2, "SMALL", 0), olson = pupil(3, "Olson", 12),
          out = pupil(4, "Smit");
    smith.lines = {line(1, 20), line(21, 0, Grade21)};
    smith.lines[0].DaysAttended = 200;
    smith.lines[1].DaysAttended = 201;
    smith.lines[1].ResidentDistrictNumber = 11;
    smith.general.MN_EconomicIndicator = 2;
    small.lines[0].StateAidCategory = 42;
    small.summary.BirthYear = 2012;
    small.summary.BirthMonth = 1;
    olson.summary.BirthMonth = 0;
    out.summary.IsLeftOutOfStateReports = true;
    for (const Pupil& each : {smith, small, olson, out}) store(each);
  }
  UiScript& askForFile() { return ui.system("print", "text").system("file", path("list")).click(OK); }
};

TEST_F(MarssLists, RowsAreSelectedAndSorted) {
  const auto range = [](const char* name, const char* from, const char* to) {
    return std::array<ListRange, 2>{{{}, {field(name), from, to}}};
  };
  const ListSort byBirthday{ListFieldId::BirthDate}, byAge{ListFieldId::BirthDate, BirthOrder::YearFirst};
  const struct {
    MarssListOptions options;
    const char* rows;  // student and start day
  } cases[] = {{{}, "3:1 2:1 1:1"},
               {{.printed = {ListFieldId::Grade}}, "3:1 2:1 1:1 1:21"},
               {{.onlyMostRecent = true}, "3:1 2:1 1:21"},
               {{.ranges = range("Name", "Sm", "sm")}, "2:1 1:1"},
               {{.ranges = range("Name", "small, j", "smith, a")}, "2:1"},
               {{.ranges = range("Grade", "PS", "KG")}, "2:1"},
               {{.ranges = range("Grade", "", "")}, "3:1 2:1 1:1"},
               {{.ranges = range("Grade", "10", "12")}, "3:1"},
               {{.ranges = range("Attend Days", "10", "20")}, "1:1"},
               {{.ranges = range("Attend Days", "5", "")}, "1:1 1:21"},
               {{.ranges = range("Grade", "12", "10")}, "3:1"},
               {{.ranges = range("Stat Start Date", "", "20")}, "3:1 2:1 1:1"},
               {{.ranges = range("Birth Date", "", "")}, "3:1"},
               {{.ranges = range("Birth Date", "", "01/01/2020")}, "2:1 1:1"},
               {{.criterion = MarssListCriterion::Nonresidents, .ranges = range("Name", "A", "A")}, "1:21"},
               {{.criterion = MarssListCriterion::Random}, "2:1"},
               {{.sorts = {byBirthday}}, "3:1 2:1 1:1"},
               {{.sorts = {byAge}}, "3:1 1:1 2:1"}};
  const auto run = StudentRun::load(Rows::General | Rows::Contacts | Rows::Marss);
  for (const auto& c : cases) {
    std::string rows;
    for (const ListedLine& row : selectRows(*run, {c.options, {2, 4, 2}}))
      Str_AppendTo(rows, " ", Fmt("%d:%d", row.slot, row.line.StatusStartDate));
    EXPECT_EQ(rows, c.rows) << settingsText(c.options);
  }
}

TEST_F(MarssLists, AListIsCheckedSavedPrintedAndExported) {
  constexpr ItemId choices = 2601, select = 2703, from = 1101, to = 1102, numbered = 1001, mostRecent = 1002,
                   columns = 1105, save = 1062;
  ui.click(OK).answer("No fields were selected for printing.");
  ui.row(choices, field("Grade")).check([&] { EXPECT_TRUE(ui.enabled(mostRecent)); }).row(2602, 0);
  ui.row(choices, field("Name")).row(choices, field("Sex")).row(choices, field("Stat Start Date")).row(2602, 1);
  ui.click(numbered)
      .pick(select, "IEP")
      .check([&] { EXPECT_EQ(ui.text(from), "Y"); })
      .pick(select, "Stat Start Date")
      .type("300")
      .click(OK)
      .answer("Enter day numbers between 0 and 255.");
  ui.type(from, "99").type(to, "100").click(OK).answer("There are no students with the requested criteria.");
  ui.type(from, "21").check([&] { EXPECT_EQ(ui.text(columns), "1"); });
  ui.click(save).type("Late").click(OK).click(OK);
  printPreview();
  MarssDataListsCommand();
  EXPECT_THAT(printedText(),
              HasSubstr("Range(s): | Stat Start Date from Day # 21 Sun 09/17/17 to Day # 100 Tue 12/05/17 | Late\n"
                        "# | Name | Start Date\n1 | Smith, Jo | 21 |  09/17/17\n"));
  EXPECT_EQ(SettingsText_Fetch("Late"),
            "MARSS_Lists_Report_Settings_File\tV2.0\rSort1\tName\rSort2\tName\rSelect0\tRanges\r"
            "Select1\tStat Start Date\rFrom1\t21\rTo1\t100\rSelect2\tNone\rColumns\t1\rNumberItems\tT\rStatLnCheck\tF\r"
            "ListPick\tName\rListPick\tStat Start Date\r");

  ui.doubleClick(2601).click(OK);
  askForFile();
  MarssDataListsCommand();
  EXPECT_EQ(file("list"), "#\tLast Name\tFirst Name\tMiddle Name\tStart Date\r\n   1\tSmith\tJo\t\t21\r\n");
}

TEST_F(MarssLists, SettingsComeBackButForWhatTheUserMayNotSee) {
  const MarssListOptions saved{.printed = {ListFieldId::Economic, ListFieldId::Name},
                               .sorts = {{{ListFieldId::StudentID}, {ListFieldId::BirthDate, BirthOrder::YearFirst}}},
                               .criterion = MarssListCriterion::SpecialEducation,
                               .ranges = {{{ListFieldId::Economic, "1", "2"}}},  // not in use now, but kept
                               .onlyMostRecent = true};
  MarssListOptions read;
  EXPECT_TRUE(readSettingsText(settingsText(saved), read));
  EXPECT_EQ(read, saved);

  SessionPrivileges.Sensitive = static_cast<std::uint8_t>(RightLevel::NoAccess);
  read = {};
  ui.answer("Some items in this file are currently unavailable.");
  EXPECT_TRUE(readSettingsText(settingsText(saved), read));
  EXPECT_EQ(read.printed, std::vector<int>{ListFieldId::Name});
  EXPECT_EQ(settingsText(read), settingsText(saved)) << "saving it loses nothing";
}

TEST_F(MarssLists, PrintMarssDataShowsStudentsOrTheirLines) {
  constexpr ItemId statusData = 2402, nonresidents = 2404;
  ui.click(statusData).click(nonresidents).click(OK);
  askForFile();
  PrintMarssDataCommand();
  EXPECT_THAT(file("list"),
              testing::EndsWith("\tPrimary Disability\r1\tSmith, Jo  \t 21\t091717\t21\t0011\t01\t100\t00\t1\t00\t00"
                                "\t  0\t      \t20.1\t0\tN\t   0\tN\t0\t0.0\tN\t625\t1\t0\t00\r"));

  SessionPrivileges.Sensitive = static_cast<std::uint8_t>(RightLevel::NoAccess);
  ui.click(nonresidents).click(OK);
  askForFile();
  PrintMarssDataCommand();
  EXPECT_THAT(file("list"),
              testing::EndsWith("\tPSEO_Concurrent\r1\tSmith, Jo  \t9\t0625000000001\t\tN\tN\tN\tN\tN\tY\t5\t11\t\t"
                                "N\tN\t        \tN\r"));
}
}  // namespace
