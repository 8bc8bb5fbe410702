#include "foodservice/accounts/student_lunch_window.h"

#include "../lunch_office.h"
#include "foodservice/accounts/cash_account_window.h"
#include "platform/dialogs.h"
#include "session/users.h"

using namespace LunchTransType;
using testing::_;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {
enum : ItemId {
  Done = 1,
  AllowCharges = 1001,
  Delete = 1061,
  PrintTrans,
  Save,
  Receipt,
  Notice,
  NewDeposit = 1067,
  Refund,
  New,
  Find = 1101,
  Date = 1101,
  Amount,
  CheckNumber,
  Cash = 2401,
  ToStudent = 2404,
  List = 2601,
  ReadOnly = 2702,
  Balance,
  Status,
  Economic,
  FamilyBalance
};

class LunchWindow : public LunchOffice {
 protected:
  LunchWindow() {
    TestDatabase_Make({&names::LunchPOSSettings, &names::LunchPOSAllowedAlaCartes, &names::SysInfo_LunchNoticeMsg});
    for (const int building : {0, 5}) {
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
    }
    enroll(TestStudent(1, "Adams"), 'P',
           {{.date = on(9, 11), .amount = -260, .type = 200, .status = 'P', .priceGroup = 1, .location = "Line"},
            {.date = on(9, 11), .amount = 500, .status = PaidCash},
            {.date = on(9, 11), .amount = 2000, .status = PaidByCheck, .check = "77"}});
    enroll(TestStudent(2, "Vang"), 'P', {{.date = on(9, 5), .amount = 1000, .type = Transfer}});
    addFamily(70, "Vang",
              {{.date = on(9, 1), .amount = 3000}, {.stuRef = 2, .date = on(9, 5), .amount = -1000, .type = Transfer}});
    link(2, {{70, LunchContactType}});
  }

  UiScript& deposit(const char* amount) { return ui.click(NewDeposit).type(Date, "9/20").type(Amount, amount); }
  UiScript& expectShown(ItemId item, std::string text) {
    return ui.check([=, this] { EXPECT_THAT(ui.rows(item), ElementsAre(text)); });
  }
};

TEST_F(LunchWindow, TakesDepositsAndRefunds) {
  ui.check([&] {
    EXPECT_THAT(ui.rows(List), ElementsAre(" | 09/11/2017 |  | Deposit   Check # 77 |  |  | $ 20.00 | $ 20.00",
                                           " | 09/11/2017 |  | Deposit   Cash |  |  | $ 5.00 | $ 25.00",
                                           " | 09/11/2017 | Line |  | Lunch | P | $ -2.60 | $ 22.40"));
  });
  ui.click(NewDeposit).click(OK).check([&] { EXPECT_FALSE(ui.enabled(Save)); });
  deposit("0").click(OK).answer("Please enter the amount.").type("200.00");
  ui.type(CheckNumber, "123456").click(OK).answer("longer than 5").type(CheckNumber, "12345").click(OK);
  deposit("200.01").click(OK).answer("is $200.01.", "No").type(Amount, "100000").click(OK);
  ui.answer("from 0.01 to 99999.99")
      .check([&] { EXPECT_EQ(ui.text(Amount), "100000"); })
      .type(Amount, "0.125")
      .click(Cash)
      .click(OK);
  ui.click(Refund).type(Date, "3/1/15").click(OK).answer("not valid for the current school year");
  ui.type(Date, "9/21").type(Amount, "10").click(OK).click(AllowCharges);
  expectShown(Balance, "$ 212.53").click(Save);
  deposit("1").click(OK).key("Alt+F").key("PgDown").answer("Save changes?", "No").click(Done);
  StudentLunchWin_Open();
  EXPECT_THAT(rowsOf(student(1)),
              ElementsAre(_, _, _, "09/20/17 0 K 200.00", "09/20/17 0 C 0.13", "09/21/17 0 K -10.00"));
  EXPECT_EQ(student(1).rows()[3].check, "12345");
  EXPECT_EQ(student(1).rows()[3].priceGroup, 1);
  EXPECT_EQ(student(1).record(), (StudentLunchRecord{'P', true, 21253}));

  const FixedClock nextMorning{{2017, 9, 21, 7}};
  ui.click(NewDeposit).check([&] { EXPECT_EQ(ui.text(Date), "09/21/17"); }).click(Cancel).click(Done);
  StudentLunchWin_Open();
}

TEST_F(LunchWindow, AfterADeletionTheArrowKeysGoOnFromThere) {
  ui.row(List, 2).key("Alt+L").answer("delete this", "Yes").key("Up").key("Alt+L").answer("delete this", "Yes");
  ui.click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_THAT(rowsOf(student(1)), ElementsAre(Not(HasSubstr(" D")), HasSubstr(" D"), HasSubstr(" D")));
}

TEST_F(LunchWindow, SavesBothSidesOfATransferOrNeither) {
  EditStudentPosition = 2;
  ui.row(List, 0).click(Delete).answer("delete this transaction?", "Yes");
  expectShown(FamilyBalance, "$ 30.00");
  deposit("5").click(OK).pick(Economic, 3);
  deposit("1").click(ToStudent).click(OK);
  ui.check([] {
    sqlFault = [](std::string_view text) {
      return text.starts_with("INSERT") && text.find("ContactLunch") != text.npos;
    };
  });
  ui.click(Save).answer("").check([&] {
    sqlFault = nullptr;
    otherDeskHolds(names::StudentLunch, "StuRefNum=2");  // no lock is held while the message is read
    EXPECT_THAT(rowsOf(student(2)), ElementsAre("09/05/17 1 - 10.00"));
  });
  ui.click(Done).answer("Save changes?", "Yes");
  StudentLunchWin_Open();
  EXPECT_THAT(rowsOf(student(2)), ElementsAre("09/05/17 1 - 10.00 D", "09/20/17 0 K 1.00"));
  EXPECT_THAT(rowsOf(family(70)), ElementsAre(_, "09/05/17 1 - -10.00 D", "09/20/17 0 K 5.00"));
  EXPECT_EQ(student(2).balance(), 100);
  GeneralStudentRow general;
  EXPECT_TRUE(ReadStudentRecord_GeneralData(2, general));
  EXPECT_EQ(general.MN_EconomicIndicator, 2);
}

TEST_F(LunchWindow, ATransferFromTheWrongFamilyGoesWhileThatIsTheLunchContact) {
  EditStudentPosition = 2;
  for (const bool isRight : {true, false}) {
    link(2, {{70, isRight ? PrimaryContactType : LunchContactType}});
    ui.row(List, 0).click(Delete).answer("delete this transaction?", "Yes");
    if (isRight)
      ui.answer("make the transfer's family the student's lunch contact");
    else
      ui.click(Save);
    ui.click(Done);
    StudentLunchWin_Open();
  }
  EXPECT_THAT(rowsOf(family(70)), ElementsAre(_, "09/05/17 1 - -10.00 D"));
}

TEST_F(LunchWindow, AFamilyThatAnotherDeskHoldsIsLeftAlone) {
  auto other = otherDeskHolds(names::Contacts, "FamRefNum=70");
  UserBuffer[0] = {"ANNA", "", 'U'};
  EXPECT_TRUE(SqlSucceeded(other->run(errors, "DO GET_LOCK(CONCAT(DATABASE(),' Contacts 70 ANNA'),0)")));
  const NoLockWait atOnce;
  EditStudentPosition = 2;
  ui.row(List, 0).click(Delete).answer("delete this", "Yes").click(Save);
  ui.answer("ANNA has the family lunch account of Vang, Jane open now.")
      .key("Alt+F")
      .key("PgUp")
      .answer("Save changes?", "No");
  ui.key("PgDown").check([] {
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." +
                     SqlName(names::ContactLunchTransactions) + " SET Amount=3500 WHERE Amount=3000");
  });
  for (int pause = 0; pause < 4; ++pause) ui.idle();
  expectShown(FamilyBalance, "$ 25.00");
  deposit("5").click(ToStudent).click(OK);
  deposit("7").click(OK).click(Save).answer("ANNA has the family lunch account of Vang").check([&] {
    other->run(errors, "DO RELEASE_ALL_LOCKS()");
    other.reset();
  });
  ui.click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_EQ(student(2).balance(), 1500);
  EXPECT_EQ(family(70).balance(), 3200);
  UserBuffer = {};
}

// Another user gives the student a new lunch contact.
TEST_F(LunchWindow, ADepositGoesToTheFamilyThatPaysByNow) {
  addFamily(71, "Vang");
  addFamily(72, "Young");
  const auto pays = [](int family) {
    const std::string database = TestDatabase_Login().dataSourceName.str() + ".";
    TestDatabase_Run(Fmt("UPDATE %s SET FamRefNum=%d", (database + SqlName(names::StuContactRef)).c_str(), family));
    TestDatabase_Run("DELETE FROM " + database + SqlName(names::Contacts) + " WHERE FamRefNum=70");
  };
  EditStudentPosition = 2;
  for (const int family : {71, 72})
    deposit("5").click(OK).check([=] { pays(family); }).click(Save).answer("could not be saved");
  deposit("7").click(OK).click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_EQ(student(2).balance(), 1000);
  EXPECT_TRUE(family(71).rows().empty());
  EXPECT_EQ(family(72).balance(), 700);
}

// Only a save locks the account. It adds the deposit to the balance of that moment.
TEST_F(LunchWindow, RegistersAndOtherDesksUseTheAccountWhileADepositIsTyped) {
  const auto sell = [&] {
    const auto register_ = otherDeskHolds(names::StudentLunch, "StuRefNum=1");
    EXPECT_TRUE(SqlSucceeded(
        register_->run(errors, "INSERT INTO " + SqlName(names::StudentLunchTransactions) +
                                   " (StuRefNum,TransactionDate,Amount,TransactionType,LunchStatus,PriceGroup) VALUES "
                                   "(1,'2017-09-20',-260,200,'P',1)")));
    EXPECT_TRUE(SqlSucceeded(register_->run(
        errors, "UPDATE " + SqlName(names::StudentLunch) + " SET Balance=Balance-2.60 WHERE StuRefNum=1")));
    EXPECT_TRUE(SqlSucceeded(register_->run(errors, "COMMIT")));
  };
  ui.check(sell).click(NewDeposit).type(Date, "9/20").type(Amount, "5").check(sell).click(OK).check(sell).click(Save);
  expectShown(Balance, "$ 19.60");

  const NoLockWait atOnce;
  std::unique_ptr<OtherDesk> other;
  deposit("7").click(OK).check([&] { other = otherDeskHolds(names::StudentLunch, "StuRefNum=1"); });
  ui.click(Save).answer("This student's account is being changed now.").check([&] { other.reset(); });
  ui.click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_EQ(student(1).rows().size(), 8u);
  EXPECT_EQ(student(1).balance(), 2660);
}

TEST_F(LunchWindow, AfterALossItSavesWithWhatAnotherDeskHasDoneButNotTheSameTwice) {
  const auto lose = [](const char* table, const char* change) {
    return [=] {
      TestDatabase_KillConnection(SqlDefaultConnection);
      TestDatabase_Run(Fmt("UPDATE %s.`%s` SET %s", TestDatabase_Login().dataSourceName.c_str(), table, change));
    };
  };
  deposit("5").click(OK).check(lose("1718_StudentLunch", "IsAllowedCharges=0")).click(Save);
  expectShown(Balance, "$ 27.40").row(List, 0).click(Delete).answer("delete this", "Yes");
  ui.check(lose("1718_StudentLunchTransactions", "IsBeenDeleted=1 WHERE CheckNumber='77'")).click(Save);
  ui.answer("could not be saved").click(Cancel);  // the sum no longer equals the balance
  StudentLunchWin_Open();
  EXPECT_EQ(student(1).rows().size(), 4u);
  EXPECT_EQ(student(1).record(), (StudentLunchRecord{'P', true, 2740}));
}

// This student has no lunch record yet when the connection is lost.
TEST_F(LunchWindow, AfterAMereLossADepositIsSavedAsItWasTyped) {
  TestStudent_Store(TestStudent(3, "Young"));
  EditStudentPosition = 3;
  deposit("5").click(OK).check([] { TestDatabase_KillConnection(SqlDefaultConnection); }).click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_THAT(rowsOf(student(3)), ElementsAre("09/20/17 0 K 5.00"));
  EXPECT_EQ(student(3).balance(), 500);
}

TEST_F(LunchWindow, ADepositIsSavedOnceWhenTheAnswerIsLost) {
  const auto loseAnswer = [](bool isKept) {
    sqlFault = [isKept, isLost = false](std::string_view text) mutable {
      if (isLost || !text.starts_with("COMMIT")) return false;
      isLost = true;
      SqlErrorList e;
      for (const char* commits : {"SET SESSION autocommit=0", "SET SESSION autocommit=1"})
        if (isKept) SqlDefaultConnection.run(e, commits);
      TestDatabase_KillConnection(SqlDefaultConnection);
      return false;
    };
  };
  deposit("5").click(OK).check([=] { loseAnswer(true); }).click(Save).check([&] { EXPECT_FALSE(ui.enabled(Save)); });
  deposit("6").click(OK).check([=] { loseAnswer(false); }).click(Save).answer("connection to the server was lost");
  expectShown(Balance, "$ 33.40").click(Save).click(Done);
  StudentLunchWin_Open();
  sqlFault = nullptr;
  EXPECT_THAT(rowsOf(student(1)), ElementsAre(_, _, _, "09/20/17 0 K 6.00", "09/20/17 0 K 5.00"));
}

TEST_F(LunchWindow, AfterALongPauseADepositBeginsWithTheAccountAsItIs) {
  ui.check([] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::StudentLunch) +
                     " SET IsAllowedCharges=0");
  });
  for (int pause = 0; pause < 120; ++pause) ui.idle();
  deposit("5").click(OK).click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_EQ(student(1).rows().size(), 4u);
}

TEST_F(LunchWindow, ChangesTheStatusAndShowsItOnlyWithTheRight) {
  ui.pick(Status, "Free Student").click(OK).click(Cancel).check([&] {
    EXPECT_EQ(ui.text(Status), "Paying Student");
    EXPECT_EQ(DlgItem_WithFocus(), Find);  // a typed number chooses no status
  });
  ui.pick(Status, "Paying Adult").answer("Jo is a student", "No");
  ui.pick(Status, "Reduced Student").type(Date, "9/1").click(OK).type(Date, "9/2").click(OK);
  ui.answer("Jo Adams's status is changed and 1 transactions are updated.");
  ui.click(New).type(Date, "8/30").click(OK).click(Done).answer("Save changes?", "Yes");
  StudentLunchWin_Open();
  EXPECT_THAT(rowsOf(student(1)),
              ElementsAre("08/30/17 3 - 0.00", "09/01/17 2 R 0.00", "09/02/17 5 - 0.00", _, _, "09/11/17 201 R -0.40"));
  EXPECT_EQ(student(1).record(), (StudentLunchRecord{'R', false, 2460}));

  SessionPrivileges.Sensitive = Rights_AllAt(RightLevel::NoAccess).Sensitive;
  ui.check([&] {
    EXPECT_FALSE(ui.visible(Status) || ui.visible(Economic));
    EXPECT_THAT(ui.rows(List), ElementsAre(_, _, " | 09/11/2017 | Pat |  | Lunch |  | $ -0.40 | $ 24.60"));
  });
  ui.click(PrintTrans).type(Date, "8/1").click(OK);
  print().click(Done);
  StudentLunchWin_Open();
  EXPECT_THAT(allPrinted(), Contains("09/11/2017 | Pat | Lunch | $ -0.40 | $ 24.60"));
  EXPECT_THAT(allPrinted(), Not(Contains(HasSubstr("Reduced"))));
}

// Since the window was opened, prices have changed and a register has sold a lunch.
TEST_F(LunchWindow, AStatusIsChangedAtTheLatestPricesForAllThatIsSold) {
  ui.check([&] {
    const std::string database = TestDatabase_Login().dataSourceName.str() + ".";
    TestDatabase_Run("UPDATE " + database + SqlName(names::MealPrices_MealDefs) + " SET StuCost=50 WHERE StuCost=40");
    TestDatabase_Run("INSERT INTO " + database + SqlName(names::StudentLunchTransactions) +
                     " (StuRefNum,TransactionDate,Amount,TransactionType,LunchStatus,PriceGroup) VALUES "
                     "(1,'2017-09-20',-260,200,'P',1)");
  });
  ui.pick(Status, "Reduced Student").type(Date, "9/1").click(OK).type(Date, "9/2").click(OK);
  ui.answer("1 transactions are updated.").click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_THAT(rowsOf(student(1)), testing::IsSupersetOf({"09/11/17 201 R -0.50", "09/20/17 201 R -0.50"}));
  EXPECT_EQ(student(1).balance(), 2400 + 260);
}

TEST_F(LunchWindow, MoneyComesInWhileTheRegistrarHasTheStudentOpen) {
  auto other = otherDeskHolds(names::Students, "StuRefNum=1");
  deposit("5")
      .click(OK)
      .click(Save)
      .pick(Economic, 3)
      .click(Save)
      .answer("This student's data is being changed")
      .check([&] {
        EXPECT_EQ(student(1).rows().size(), 4u);
        other.reset();
      });
  ui.click(Save).click(Done);
  StudentLunchWin_Open();
  GeneralStudentRow general;
  EXPECT_TRUE(ReadStudentRecord_GeneralData(1, general));
  EXPECT_EQ(general.MN_EconomicIndicator, 2);
}

TEST_F(LunchWindow, WhatIsSoldMeanwhileIsShown) {
  ui.key("PgDown").check([&] {
    const std::string database = TestDatabase_Login().dataSourceName.str() + ".";
    TestDatabase_Run("INSERT INTO " + database + SqlName(names::StudentLunchTransactions) +
                     " (StuRefNum,TransactionDate,Amount,TransactionType,LunchStatus,PriceGroup) VALUES "
                     "(2,'2017-09-20',-260,200,'P',1)");
    TestDatabase_Run("UPDATE " + database + SqlName(names::StudentLunch) + " SET Balance=7.40 WHERE StuRefNum=2");
    TestDatabase_Run("INSERT INTO " + database + SqlName(names::ContactLunchTransactions) +
                     " (FamRefNum,TransactionDate,Amount,IsUsed) VALUES (70,'2017-09-20',500,1)");
  });
  for (int pause = 0; pause < 4; ++pause) ui.idle();
  expectShown(Balance, "$ 7.40");
  expectShown(FamilyBalance, "$ 25.00").click(AllowCharges).click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_TRUE(student(2).record().NoCharges);
}

TEST_F(LunchWindow, MendsABalanceAndAnAdultsMeals) {
  enroll(TestStudent(3, "Teacher", AdultGrade), 'P', {{.date = on(9, 11), .amount = -40, .type = 201, .status = 'R'}});
  EXPECT_TRUE(SqlSucceeded(SqlSave_StudentLunch(errors, 3, {.Balance = 999})));
  StudentGradeChoice = AdultGrade;
  ui.click(OK).answer("changed to Paying Adult and 1 transactions").check([&] {
    EXPECT_FALSE(ui.visible(Status));
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." + SqlName(names::StudentLunch) +
                     " SET Balance=-0.40 WHERE StuRefNum=3");  // another user has corrected it, too
  });
  ui.click(Save).click(Done);
  StudentLunchWin_Open();
  EXPECT_EQ(student(3).record(), (StudentLunchRecord{'A', false, -370}));
  EXPECT_EQ(StudentGradeChoice, AllGrades);
}

TEST_F(LunchWindow, PrintsAReceiptAndANotice) {
  ui.row(List, 2).check([&] { EXPECT_FALSE(ui.enabled(Receipt)); }).row(List, 0).click(Receipt);
  print().click(Notice).type(1101, "Please pay.").click(1061).type(1101, "Only today.").click(OK);
  print().check([] { EXPECT_EQ(DlgItem_WithFocus(), Find); });  // ready for the next number
  ui.key("PgDown").click(Notice).answer("Edit Family Lunch screen").click(Done);
  StudentLunchWin_Open();
  EXPECT_THAT(ui.printed[0], Contains("Amount of: | $ | 20.00 | Check # 77"));
  EXPECT_THAT(ui.printed[1], testing::IsSupersetOf({"Dear parent or guardian of Jo Adams", "Only today."}));
  EXPECT_THAT(ui.printed[1], Contains(HasSubstr("Balance: $ 22.40")));
  LunchNoticeMessage stored;
  EXPECT_TRUE(SqlSucceeded(SqlFetchAll_SysInfo_LunchNoticeMsg(errors, stored)));
  EXPECT_EQ(stored, "Please pay.");
}

TEST_F(LunchWindow, ANoticeOfAnotherDeskIsNotReplacedUnasked) {
  constexpr ItemId save = 1061;
  ui.click(Notice).type(1101, "Please pay.").click(save).check([] {
    TestDatabase_KillConnection(SqlDefaultConnection);
    TestDatabase_Run("UPDATE " + TestDatabase_Login().dataSourceName.str() + "." +
                     SqlName(names::SysInfo_LunchNoticeMsg) + " SET LunchNoticeMessage='By Friday'");
  });
  ui.type(1101, "Today.").click(save).answer("changed the text of the notices", "No").click(Cancel).click(Done);
  StudentLunchWin_Open();
  LunchNoticeMessage stored;
  EXPECT_TRUE(SqlSucceeded(SqlFetchAll_SysInfo_LunchNoticeMsg(errors, stored)));
  EXPECT_EQ(stored, "By Friday");
}

TEST_F(LunchWindow, ACashAccountKeepsWhatIsSoldMeanwhile) {
  const AccountKey adults{AccountKey::AdultCash, 5};
  const LunchRow sale{.date = on(9, 11), .amount = -300, .type = 204};
  EXPECT_TRUE(SqlSucceeded(SqlSaveRowsOfCashAccount(errors, {&sale, 1}, adults)));
  ui.row(List, 0).click(Delete).answer("delete this", "Yes");
  expectShown(Balance, "$ 0.00").check([&] {
    EXPECT_EQ(ui.title(), "High School - Adult Cash Account");
    Connection pointOfSale;
    TestDatabase_Open(pointOfSale);
    EXPECT_TRUE(SqlSucceeded(pointOfSale.run(errors, "INSERT INTO " + SqlName(names::CashAccounts) +
                                                         " (AccountType,TransactionDate,Amount,IsUsed,TransactionType) "
                                                         "VALUES ('Adult','2017-09-20',-370,1,204)")));
  });
  ui.click(Save);
  expectShown(Balance, "$ -3.70").click(Done);
  EditAdultCashAccount();
  EXPECT_THAT(rowsOf(LunchAccount::read(adults).value()), ElementsAre("09/11/17 204 - -3.00 D", _));
}
}  // namespace
