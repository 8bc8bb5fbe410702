#include "foodservice/eligibility/eligibility_letter.h"

#include "../lunch_office.h"

using testing::HasSubstr;

namespace {
constexpr ItemId status = 2701, reasons = 1101, date = 1102, apply = 1062, printButton = 1, done = 2;

class Letter : public LunchOffice {
 protected:
  Letter() {
    addFamily(10, "Doe");
    StudentSummaryRecord elsewhere = TestStudent(1, "Young", 3);
    elsewhere.DbBuildingNumber = 12;
    enroll(elsewhere, 'R');
    enroll(TestStudent(2, "Old", 7), 'F');
    enroll(TestStudent(3, "Stepchild"), 'R');
    link(1, {{10, 1}});
    link(2, {{10, 1}});
    link(3, {{10, 2}});
  }

  std::string lastLetter() const {
    std::string text;
    for (const std::string& line : ui.printed.back()) Str_AppendTo(text, " ", Str_Trim(line));
    return text;
  }
};

TEST_F(Letter, SaysWhatBelongsToTheDecisionAndTheState) {
  const std::string official = "Dr. Margaret Hearing-Lindqvist, Superintendent of Schools";
  const struct {
    int state, decision;
    Lines says, omits;
  } cases[] = {
      {Minnesota,
       1,
       {"FREE meals, effective 03/01/18.", "Lunch | Breakfast Old, Jo | $0.00 | $0.00 If you", official},
       {"NOTE:", "Young"}},
      {Wisconsin, 2, {"Breakfast Young, Jo | $0.40 | $0.30 NOTE:", "FoodShare"}, {"Stepchild", "Food Assistance"}},
      {Iowa, 3, {"your income is higher", "TANF", "good health. If you", "the following official:"}, {"The cost"}},
      {Nebraska,
       4,
       {"following reasons: Not signed", "Jane Doe 1 Main St Town, IA  50001", "USDA is an equal"},
       {"The cost"}}};
  for (const auto& c : cases) {
    StateSelector = static_cast<std::int16_t>(c.state);
    ui.click(OK).pick(status, c.decision).type(date, "3/1");
    if (c.decision == 1) ui.type(1103, official);
    if (c.decision == 4) ui.type(reasons, "Not signed");
    ui.click(printButton);
    if (c.decision == 1) ui.answer("is signed by nobody", "No").type("Pat Signer").click(printButton);
    print().click(Cancel).check([&] { EXPECT_FALSE(ui.enabled(printButton)); }).click(done);
    EligibilityLetterDialog();
    for (const std::string& text : c.says) EXPECT_THAT(lastLetter(), HasSubstr(text));
    for (const std::string& text : c.omits) EXPECT_THAT(lastLetter(), testing::Not(HasSubstr(text)));
  }
  EXPECT_EQ(ui.printed.size(), 4u);
  EXPECT_EQ(Preferences.HearingName.str(), official);
}

TEST_F(Letter, AsksBeforeItApprovesMealsOfNobody) {
  SqlErrorList e;
  ASSERT_EQ(SqlDefaultConnection.run(e, "UPDATE " + SqlName(names::StudentLunch) + " SET LunchStatus='P'"), 0);
  ui.click(OK).pick(status, 2).type(1103, "Official").type(1107, "Signer").click(printButton);
  ui.answer("The letter lists no children, since none has reduced price meals yet.", "No").key("Return");
  ui.type("9/20").click(OK);  // when it was determined
  ui.answer("Jo Old's lunch status", "Yes").answer("has been changed").answer("Jo Young's", "No").click(printButton);
  print().click(Cancel).click(done);
  EligibilityLetterDialog();
  EXPECT_THAT(lastLetter(), HasSubstr("Breakfast Old, Jo | $0.40"));
}

TEST_F(Letter, GivesTheDependentsTheStatusFromTheStartOfTheDay) {
  ui.click(OK).pick(status, 3).click(apply).check([] {  // a register sells a meal in the meantime
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::StudentLunch) +
                     " SET Balance=Balance-3 WHERE StuRefNum=2");
  });
  ui.answer("Jo Old's lunch status to Full Price Meals, effective 09/20/17", "Yes");
  ui.answer("has been changed")
      .answer("Jo Young's", "No")
      .type(1104, std::string(31, '5'))
      .answer("limit text to 30 characters")
      .type(date, " ")
      .click(1001);
  ui.check([&] { EXPECT_FALSE(ui.enabled(apply)); }).click(done);
  EligibilityLetterDialog();
  EXPECT_TRUE(student(2).has(LunchTransType::StatusChange, on(9, 20)));
  EXPECT_EQ(student(2).balance(), -300);
  EXPECT_EQ(Preferences.HearingPhone.str(), std::string(30, '5'));
  EXPECT_EQ(student(1).record().LunchStatus, 'R');
}
}  // namespace
