#include "foodservice/prior_year/import_statuses.h"

#include "../lunch_office.h"
#include "sql/other_tables.h"

using namespace LunchTransType;
using testing::ElementsAre;

namespace {
class LastYearsStatuses : public LunchOffice {
 protected:
  LastYearsStatuses() {
    {
      const OtherTables lastYear(2016, 5);
      TestDatabase_Make({&names::Students, &names::StudentLunch, &names::StudentLunchTransactions});
      const auto day = [](std::int16_t year, std::int16_t month) { return Date_RecordToSeconds({year, month, 1}); };
      enroll(TestStudent(1, "Adams"), 'F',
             {{.date = day(2016, 9), .type = ApprovedForReduced},
              {.date = day(2017, 1), .type = ApprovedForFree},
              {.date = day(2017, 2), .type = ApprovedForFree, .deleted = true},
              {.date = day(2017, 3), .type = StatusChange, .status = 'F'}});
      enroll(TestStudent(2, "Berg"), 'R', {{.date = day(2016, 10), .type = StatusChange, .status = 'R'}});
      enroll(TestStudent(3, "Cole"), 0);
      enroll(TestStudent(4, "Somebody else"), 'F');
      enroll(TestStudent(5, "Ekdahl"), 'P');
      enroll(TestStudent(6, "Falk"), 'F', {{.date = day(2016, 9), .type = ApprovedForFree}});
      enroll(TestStudent(7, "Somebody else"), 'F');
      enroll(TestStudent(8, "Somebody else"), 'F');
    }
    MemList_Set({});
    enroll(TestStudent(1, "Adams"), 'P', {{.date = on(9, 6), .amount = -260, .type = 200, .status = 'P'}});
    enroll(TestStudent(2, "Berg"), 'R');
    enroll(TestStudent(3, "Cole"), 'F');
    enroll(TestStudent(4, "Dahl"));
    enroll(TestStudent(5, "Ekdahl"), 'F', {{.date = on(9, 1), .type = ApprovedForFree}});
    enroll(TestStudent(6, "Falk"), 'P', {{.date = on(10, 16), .type = StatusChange, .status = 'P'}});
    enroll(TestStudent(7, "Gray"), 'R', {{.date = on(9, 1), .type = StatusChange, .status = 'R'}});
    enroll(TestStudent(8, "Hill"), 'P', {{.date = on(9, 1), .type = DeniedDueToEarnings}});
  }

  UiScript& begin() {
    ui.answer("Some Lunch Transactions have already been entered", "Yes");
    return ui.type(1101, "9/5").click(OK).answer("'09/05/17'", "Yes");
  }
};

TEST_F(LastYearsStatuses, HoldUpNoRegisterWhileTheUserIsAsked) {
  const auto register_ = otherDeskHolds(names::StudentLunch, "StuRefNum=1");
  ui.answer("Some Lunch Transactions have already been entered", "No");
  ImportFreeReducedFromPriorYear();
}

TEST_F(LastYearsStatuses, AreSoughtInAnotherDatabaseInADistrictsFirstYear) {
  EXPECT_TRUE(SqlSucceeded(SqlDefaultConnection.run(errors, "DROP TABLE 1617_Students")));
  ui.type(1101, TestDatabase_Login().dataSourceName.str()).type(1102, "root").click(OK);
  ui.answer("That database has no data for 2016-2017.");
  ImportFreeReducedFromPriorYear();
  EXPECT_FALSE(SqlSecondConnection);
}

TEST_F(LastYearsStatuses, AreNamedIfTheStudentHadAnotherName) {
  for (const auto& [right, students] :
       {std::pair{RightLevel::ReadOnly, "Dahl, Jo (Free)"}, {RightLevel::NoAccess, "1 student"}}) {
    SessionPrivileges.Sensitive = static_cast<std::uint8_t>(right);
    begin().answer(Fmt("different last year: %s.  If", students));
    ImportFreeReducedFromPriorYear();
  }
}

TEST_F(LastYearsStatuses, ComeOverOnceWithTheLatestApproval) {
  int balances = 0;
  sqlFault = [&](std::string_view text) {
    return text.starts_with("INSERT INTO `" + names::StudentLunch.text() + "` (`") && ++balances == 2;
  };
  begin().answer("Not all students were processed.").answer("updated for 2 of 3 students.");
  ImportFreeReducedFromPriorYear();
  sqlFault = {};
  EXPECT_THAT(rowsOf(student(3)), testing::IsEmpty());

  for (const char* summary : {"updated for 1 of 5", "updated for 0 of 5"}) {
    begin().answer(summary);
    ImportFreeReducedFromPriorYear();
  }
  EXPECT_THAT(rowsOf(student(1)), ElementsAre("01/01/17 11 - 0.00", "09/05/17 2 F 0.00", "09/06/17 202 F 0.00"));
  EXPECT_EQ(student(1).record(), (StudentLunchRecord{.LunchStatus = 'F'}));
  EXPECT_THAT(rowsOf(student(2)), ElementsAre("10/01/16 12 - 0.00"));
  EXPECT_THAT(rowsOf(student(3)), ElementsAre("09/05/17 2 P 0.00"));
  EXPECT_THAT(rowsOf(student(4)), testing::IsEmpty());
  EXPECT_EQ(student(5).record().LunchStatus, 'F');
  EXPECT_EQ(student(6).record().LunchStatus, 'P');
  EXPECT_THAT(rowsOf(student(6)), ElementsAre("10/16/17 2 P 0.00"));
}
}  // namespace
