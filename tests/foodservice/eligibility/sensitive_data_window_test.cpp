#include "foodservice/eligibility/sensitive_data_window.h"

#include "../lunch_office.h"

using testing::ElementsAre;

namespace {
constexpr ItemId history = 2601, status = 2703, economic = 2704, deleteButton = 1061, printButton = 1062, save = 1063,
                 done = 1;

class SensitiveData : public LunchOffice {
 protected:
  SensitiveData() {
    addFamily(10, "Doe");
    enroll(TestStudent(1, "Adams"), 'P',
           {{.date = on(9, 5), .type = 2, .status = 'P', .location = "Kim"},
            {.date = on(9, 30), .amount = -260, .type = 200, .status = 'P'},
            {.date = on(10, 1), .amount = -260, .type = 200, .status = 'P'}});
    link(1, {{10, 7}});
  }
};

TEST_F(SensitiveData, ChangesTheStatusAlsoForAUserWithoutLunchRights) {
  SessionPrivileges.Lunch = static_cast<std::uint8_t>(RightLevel::NoAccess);
  ui.pick(status, "Free Student").type(1101, "10/1/16").click(OK).answer("not valid for the current school year");
  ui.type(1101, "10/1").click(OK).answer("status is changed and 1 transactions are updated.").pick(economic, 3);
  ui.row(history, 0).click(deleteButton).answer("delete this transaction?", "Yes").answer("Please confirm");
  ui.row(history, 0).check([&] { EXPECT_FALSE(ui.enabled(deleteButton)); }).click(save).click(printButton);
  print().click(done);
  SensitiveDataWin_Open();
  EXPECT_THAT(Lines(ui.printed.at(0).begin() + 1, ui.printed[0].end()),
              ElementsAre("Student #: 1 | Name: Adams, Jo | Grade: 9", "Lunch Contact: Doe, Jane",
                          "Date | User | Status Change", "D | 09/05/2017 | Pat | Status Change to Paying Student",
                          "10/01/2017 | Pat | Status Change to Free Student"));
  EXPECT_EQ(student(1).record(), (StudentLunchRecord{.LunchStatus = 'F', .Balance = -260}));
  GeneralStudentRow general;
  EXPECT_TRUE(ReadStudentRecord_GeneralData(1, general));
  EXPECT_EQ(general.MN_EconomicIndicator, 2);
}

TEST_F(SensitiveData, IsOnlyShownToReaders) {
  SessionPrivileges.Sensitive = static_cast<std::uint8_t>(RightLevel::ReadOnly);
  StateSelector = Iowa;
  ui.pick(status, 2).answer("Make Change access to student sensitive data").row(history, 0).check([&] {
    EXPECT_EQ(ui.text(status), "Paying Student");
    EXPECT_FALSE(ui.enabled(deleteButton) || ui.visible(economic));
  });
  ui.click(done);
  SensitiveDataWin_Open();
  SessionPrivileges.Sensitive = static_cast<std::uint8_t>(RightLevel::NoAccess);
  SensitiveDataWin_Open();
}
}  // namespace
