#include "../lunch_office.h"
#include "foodservice/eligibility/free_and_reduced.h"
#include "foodservice/eligibility/missing_applications.h"
#include "foodservice/eligibility/random_accounts.h"

using namespace LunchTransType;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
TEST(RandomSample, HasItsSizeAndItsOrder) {
  const std::pair<int, int> sizes[] = {{0, 0},  {1, 1},   {33, 1},  {34, 2},  {67, 2},
                                       {68, 3}, {100, 3}, {101, 4}, {200, 6}, {201, 7}};
  for (const auto& [accounts, drawn] : sizes) EXPECT_EQ(foodservice::SampleCountFor(accounts), drawn) << accounts;

  const FixedClock clock(Date_SecondsToRecord(0xD5000001));  // seeded with 1, it draws 16838, 5758, 10113
  const AccountKey a = familyAccount(1), b{AccountKey::Student, 1}, c = familyAccount(3);
  EXPECT_EQ(foodservice::ShuffleSampleAccounts({a, b, a, c}), (std::vector{b, c, a}));
}

class ApplicationChecks : public LunchOffice {
 protected:
  ApplicationChecks() {
    addFamily(10, "Approved", {{.type = ApprovedForReduced}});
    addFamily(20, "Struck", {{.type = ApprovedForFree, .deleted = true}, {.type = DeclinedHawki, .deleted = true}});
    enroll(TestStudent(1, "Eng"), 'R');
    enroll(TestStudent(2, "Eng"), 'R');
    enroll(TestStudent(3, "Dahl"), 'F', {{.date = on(9, 11), .type = 202, .status = 'F'}});
    enroll(TestStudent(4, "Cole"), 'F', {{.type = DirectCertification}});
    enroll(TestStudent(5, "Berg"), 'R', {{.type = ApprovedForReducedLastYear}});
    enroll(TestStudent(6, "Adult", AdultGrade), 'F');
    enroll(TestStudent(7, "Paying"));
    link(1, {{20, 1}, {10, 7}});
    link(2, {{10, 7}});
    link(3, {{20, 7}});
    link(5, {{30, 1}});
  }
};

TEST_F(ApplicationChecks, StudentsWithoutApprovalCanBeChangedToPaying) {
  constexpr ItemId list = 2601, printButton = 1061, change = 1062;
  const auto other = otherDeskHolds(names::StudentLunch, "StuRefNum=5");
  const NoLockWait atOnce;
  ui.check([&] { EXPECT_FALSE(ui.enabled(change)); }).key("Ctrl+A").click(change).type(1101, "9/5").click(OK);
  ui.answer("selected students to Full Price Meals, effective 09/05/17?", "Yes")
      .answer("Jo Berg's lunch information is being changed");
  ui.system("print", "all").click(printButton).click(OK);
  MissingApplicationCheck();
  EXPECT_THAT(Lines(ui.printed.at(0).begin() + 3, ui.printed[0].end()),
              ElementsAre("5 | 9 | Berg, Jo | Reduced", "3 | 9 | Dahl, Jo | Changed to Paying"));
  EXPECT_THAT(rowsOf(student(3)), ElementsAre("09/05/17 2 P 0.00", "09/11/17 200 P -2.60"));
  EXPECT_EQ(student(3).record(), (StudentLunchRecord{.LunchStatus = 'P', .Balance = -260}));

  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  ui.row(list, 0).click(change).answer("Make Change access to Sensitive data").click(OK);
  MissingApplicationCheck();
}

TEST_F(ApplicationChecks, WhomAnotherDeskApprovesMeanwhileStaysFree) {
  constexpr ItemId list = 2601, change = 1062;
  ui.row(list, 1).check([&] {
    const LunchRow approval{.stuRef = 3, .date = on(9, 20), .type = ApprovedForFree};
    EXPECT_TRUE(SqlSucceeded(SqlSaveRows_StudentLunchTrans(errors, {&approval, 1})));
  });
  ui.click(change).type(1101, "9/5").click(OK).answer("to Full Price Meals", "Yes").answer("Dahl, Jo").check([&] {
    EXPECT_THAT(ui.rows(list), ElementsAre(HasSubstr("Berg, Jo")));
  });
  ui.click(OK);
  MissingApplicationCheck();
  EXPECT_EQ(student(3).record().LunchStatus, 'F');
}

TEST_F(ApplicationChecks, TheSampleAndIowasFileCountAFamilyOnce) {
  print();
  RandomFreeReducedSample();
  EXPECT_THAT(ui.printed.at(0), Contains(HasSubstr("Random 3% (1) of 3 Free/Reduced accounts")));

  chooseFile();
  print();
  HawkiInsuranceRequests();
  EXPECT_EQ(written(), "Jane\tApproved\t1 Main St\t\tTown\tIA\t50001\t\r");
  EXPECT_THAT(ui.printed.at(1), Contains(HasSubstr("hawk-i Insurance Requests (1) of 2 eligible")));
  EXPECT_THAT(ui.printed.at(1), Contains("Family | Jane Approved"));
}
}  // namespace
