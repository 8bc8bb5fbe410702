#include "forms/student_info/stu_info_page.h"

#include <gtest/gtest.h>

#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/health_fields.h"
#include "platform/print.h"
#include "session/admin_info.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "students/records/custom_fields.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"

namespace {
class StudentPage : public testing::Test {
 protected:
  void SetUp() override {
    StateSelector = Minnesota;
    SessionPrivileges.Sensitive = 2;
    TestDatabase_Open();
    TestDatabase_Make({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
                       &names::StudentLunch, &names::EnrollmentHistoryV3});
    add(1, "Ann", 9, {{5, 1}, {6, 1}, {7, 3}});
    add(2, "Bob", 11, {{5, 1}});
    add(3, "Cid", 9, {{5, 1}});
    add(4, "Dot", 98, {{5, 1}});
    for (const std::uint32_t ref : {5, 6, 7})
      ASSERT_EQ(SqlInsert_Contacts(e, ContactRecord{.FamRefNum = ref,
                                                    .FirstName = "Parent",
                                                    .LastName = std::to_string(ref),
                                                    .Address = "5 Elm St",
                                                    .City = "Ely",
                                                    .State = "MN",
                                                    .Zip = "55731"}),
                0);
    run = FormRun{StudentRun::load(Rows::General | Rows::Contacts | Rows::Lunch | Rows::Enrollment).value()};
  }
  void TearDown() override {
    MemList_Set({});
    SessionPrivileges = {};
    StateSelector = 0;
  }

  void add(int slot, const char* name, std::uint8_t grade,
           std::vector<std::pair<std::uint32_t, std::int16_t>> contacts) {
    StudentSummaryRecord s{.StudentID = 1000 + slot,
                           .StuRefNum = 700u + static_cast<std::uint32_t>(slot),
                           .LastName = "Lund",
                           .FirstName = name,
                           .LockerCombination = "1234",
                           .Grade = grade,
                           .IsInUse = true};
    ASSERT_EQ(SqlInsert_Students(e, s, slot), 0) << e.message;
    MemList_Put(slot, s);
    StudentContactRef links{.StuRefNum = s.StuRefNum, .EthnicityAsian = 2, .Password = "secret"};
    for (std::size_t n = 0; n < contacts.size(); ++n)
      links.Slots[n] = {.FamRefNum = contacts[n].first, .IsUsed = true, .RecordType = contacts[n].second};
    ASSERT_EQ(SqlSave_StudentContactRef(e, links), 0) << e.message;
  }
  std::vector<std::string> rows(const Form& form, const FormValues* values) {
    const auto pages = PrintJob_LayOut([&] { drawStudentForm(form, values); }).pages;
    return pages.empty() ? std::vector<std::string>{} : Page_Rows(pages[0]);
  }

  TestDistrict school;
  FixedClock clock{{.year = 2017, .month = 12, .day = 26}};
  SqlErrorList e;
  std::optional<FormRun> run;
};
using Rows_ = std::vector<std::string>;
}  // namespace

TEST_F(StudentPage, ValuesOfAStudent) {
  const CustomFieldSet customFields({{.CustomFieldNum = 12, .ColumnName = "Bus Stop", .Length = 4}},
                                    {{12, 701, "Corner"}});
  const FormValues ann{&*run, run->students.at(1), run->students.contacts().contacts()[0]};
  const std::tuple<int, const char*> cases[] = {
      {7, "1001"},
      {8, "Ann Lund"},
      {10, "Lund, Ann"},
      {14, "9"},
      {17, "12/34/"},
      {19, ""},
      {38, "Y"},
      {39, "N"},
      {51, "****"},
      {53, "Paid"},
      {5, "December 26, 2017"},
      {6, "2017-2018"},
      {62, "Corn"},
      {57, "Lund, Bob; Lund, Cid"},
  };
  Form form(StuInfoForms);
  form.customFields = &customFields;
  for (const auto& [kind, text] : cases) {
    form.items = {{.kind = kind, .rect = {36, 36, 400, 60}, .customField = 12}};
    EXPECT_EQ(rows(form, &ann), *text ? Rows_{text} : Rows_{}) << kind;
  }
}

TEST_F(StudentPage, ContactsFollowOneAnotherInTheirBox) {
  Form form(StuInfoForms);
  const auto part = [&](int type, const char* field, Rect at) {
    form.items.push_back({.kind = 3, .rect = at, .group = {1, type, field}});
  };
  part(0, "BOX", {36, 36, 400, 36 + 160});
  part(0, "TXT", {40, 40, 90, 55});
  form.items.back().text = "Name";
  part(0, "Name (All)", {100, 40, 300, 55});
  FormValues ann{&*run, run->students.at(1), *run->students.contacts().contact(6)};
  EXPECT_EQ(rows(form, &ann), (Rows_{"Name | Parent 5", "Name | Parent 6", "Name | Parent 7", "Name"}));
  EXPECT_TRUE(HasRoomForContacts(form, ann));
  form.items[0].rect.bottom -= 80;
  EXPECT_FALSE(HasRoomForContacts(form, ann));
  ann.recipientOnly = true;
  EXPECT_TRUE(HasRoomForContacts(form, ann));
  form.items[0].rect.bottom += 80;
  EXPECT_EQ(rows(form, &ann), (Rows_{"Name | Parent 6", "Name | Parent 7", "Name", "Name"}));
  EXPECT_EQ(rows(form, nullptr), (Rows_{"Name", "Name", "Name", "Name"})) << "a blank one";

  form.items.resize(1);
  part(9, "Name (Cont2)", {100, 40, 300, 55});
  EXPECT_EQ(rows(form, &ann), Rows_{"Parent 6"});
  ann.recipient = *run->students.contacts().contact(5);
  EXPECT_EQ(rows(form, &ann), Rows_{}) << "the other parent's";

  form.items = {{.kind = 4, .rect = {90, 600, 270, 651}}, {.kind = 7, .rect = {90, 36, 200, 50}}};
  EXPECT_EQ(rows(form, &ann), (Rows_{"1001", "Parent 5", "5 Elm St", "Ely, MN  55731"}));
  EXPECT_EQ(rows(form, nullptr), (Rows_{"Primary Contact Name", "Address", "City, State  Zip"}));
}

TEST_F(StudentPage, HealthEntriesAreJoined) {
  const auto on = [](std::int16_t year) { return Date_RecordToSeconds({year, 3, 5}); };
  std::vector<HealthHistoryRec> entries = {{1, 701, 8, 0, "", "", on(2015)},
                                           {2, 701, 21, 0, "2", "204", 0, "", "Peanuts"},
                                           {3, 702, 21, 0, "3", "301"},
                                           {4, 701, 8, 0, "", "", on(2017)},
                                           {5, 701, 21, 0, "255", "9999", 0, "", "Faints"},
                                           {6, 701, 22, 0, "8", "", 0, "", "In the office"},
                                           {7, 701, 22, 0, "255", "", 0, "", "Drops"},
                                           {8, 701, 15, 0, "", "", on(2016), "", "Call 911"}};
  entries.insert(entries.end(), 6, {9, 701, 19, 0, "", "", 0, "", std::string(50, 'x')});
  run->health = HealthHistory(entries);
  const FormValues ann{&*run, run->students.at(1)};
  Form form(StuInfoForms);
  for (const auto& [kind, text] : {std::pair(132, "03/05/2017"),
                                   {133, ""},
                                   {134, "Allergy Food Peanuts; Other Faints"},
                                   {136, "03/05/2016 Call 911"},
                                   {137, "Epinephrine In the office; Drops"}}) {
    form.items = {{.kind = kind, .rect = {36, 36, 400, 60}}};
    EXPECT_EQ(rows(form, &ann), *text ? Rows_{text} : Rows_{}) << kind;
  }
  EXPECT_EQ(forms::HealthField_Insurance(ann).substr(248), "xx...");
}

TEST_F(StudentPage, MissedClassesAreCountedAndListed) {
  LastPeriodNumber = 3;
  constexpr std::uint8_t tardy = PeriodMarked, ill = PeriodMarked | PeriodAbsent | PeriodExcused;
  run->marks = PeriodMarks({{10, 701, {0, ill, tardy, ill}, {0, 1, 12, 1}},
                            {11, 701, {0, ill}, {0, 2}},
                            {12, 701, {ill}, {1}},
                            {20, 701, {0, 0, ill}, {0, 0, 1}},
                            {21, 701, {0, ill}, {0, 1}}});
  DayNames days{};
  days[9] = Date_RecordToSeconds({2017, 9, 18}), days[11] = Date_RecordToSeconds({2017, 9, 20});
  run->calendar = SchoolCalendar(days);
  CurrentAdminInfo->ReasonTexts[1] = "Illness", CurrentAdminInfo->ReasonTexts[12] = "Overslept";

  Form form(StuInfoForms);
  form.items = {{.kind = 138, .rect = {36, 36, 468, 147}}, {.kind = 141, .rect = {36, 300, 468, 394}}};
  PeriodAttendanceCriterion asked{.FromDay = 20, .ToDay = 10, .Reasons = {}};
  asked.Reasons[1] = asked.Reasons[12] = true;
  forms::SetCriterion(form.items[0], asked);
  run->criteria = forms::CriteriaOf(form, 1);
  const FormValues ann{&*run, run->students.at(1)}, bob{&*run, run->students.at(2)};
  EXPECT_EQ(
      rows(form, &ann),
      (Rows_{"Period Attendance Summary:  Absent Excused  Day 10 - 20  Reason(s): 1,12", "0 | 1 | 2 | 3 | Tot | Days",
             "1 | 1 | 1 | 1 | 4 | 1.0", "Period Attendance Detail", "0 | 1 | 2 | 3 | Day | Date",
             ". | AE  1 | TU 12 | AE  1 | 10 | Mon 09/18/17", "AE  1 | . | . | . | 12 | Wed 09/20/17",
             "Additional records cannot be displayed in the space provided.", "1 |  Illness | 12 |  Overslept"}));
  EXPECT_EQ(rows(form, &bob)[2], ". | . | . | . | .");
  EXPECT_EQ(rows(form, nullptr), Rows_{});

  FormItem halfDays{.kind = 142};
  forms::SetCriterion(halfDays, asked);
  EXPECT_EQ(halfDays.summary[SummaryReasons], std::string(100, '0')) << "they have no reasons";
}
