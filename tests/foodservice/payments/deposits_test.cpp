#include "../lunch_office.h"
#include "foodservice/payments/deposit_posting.h"
#include "foodservice/payments/import_deposits.h"

using namespace foodservice;
using testing::ElementsAre;
using testing::StartsWith;

namespace {
std::string revTrak(const std::string& key, const std::string& amount = "25.00", const std::string& date = "9/11/2017",
                    const std::string& name = "Payer") {
  std::string line = "1," + date + ",3,4,5," + name + "," + amount;
  for (int field = 8; field <= 26; ++field) line += "," + std::to_string(field);
  return line + "," + key;
}

std::string summaryOf(const std::string& file, PaymentService service = PaymentService::RevTrak) {
  std::string text;
  for (const Deposit& d : readDeposits(file, depositFormatOf(service)).deposits)
    Str_AppendTo(text, "; ",
                 Fmt("%c%u %d %s %s", d.isFamily ? 'F' : 'S', d.refNum, d.cents, Date_ToText(d.date, true).c_str(),
                     d.name.c_str()));
  return text;
}

TEST(DepositFiles, ReadEachFieldOrLeaveItEmpty) {
  const TestDistrict district;
  const std::pair<std::string, const char*> cases[] = {
      {revTrak("F1234"), "F1234 2500 09/11/2017 Payer"},
      {revTrak("X5678", "$25.00", "3/15"), "S5678 2500 03/15/2018 Payer"},
      {revTrak("\"S5678\"", "\"1,250.00\"", "3/15/18 10:15 AM", "\"Doe, Jane\""), "S5678 125000 03/15/2018 Doe, Jane"},
      {revTrak("S05678", "12.5", "3/15/1990", "\"\""), "S0 1250  "},
      {revTrak("F12x4", "-2.109", "2/30/18"), "F0 -210  Payer"},
      {revTrak("F4294968530", "abc"), "F0 0 09/11/2017 Payer"},
      {revTrak("\"S56", "5550100"), "S0 0 09/11/2017 Payer"},
      {revTrak("S1,55731", "25.00", "9/11/17", ""), "S0 800 09/11/2017 25.00"},  // an empty field shifts the others
      {'"' + revTrak("S7") + '"', "S7 2500 09/11/2017 Payer"},
      {revTrak("S"), ""}};
  for (const auto& [line, read] : cases) EXPECT_EQ(summaryOf(line + "\n"), read) << line;

  for (const std::string end : {"\r", "\n", "\r\n"})
    for (const std::string& last : {end, std::string()})
      EXPECT_EQ(summaryOf("9/11/17,x,3,Family,12,34,Doe,Jane" + end + end + "9/12/17,x,4,Student,12,34" + last,
                          PaymentService::RSchoolToday),
                "F12 300 09/11/2017 Doe, Jane; S34 400 09/12/2017 ");
  // No dollar goes to the student who has the family's number.
  EXPECT_EQ(summaryOf("9/11/17,x,1,250.00,F,12,34\n", PaymentService::RSchoolToday), "S0 100 09/11/2017 34");
}

class Deposits : public LunchOffice {
 protected:
  Deposits() {
    enroll(TestStudent(5, "Adams"), 'P', {{.date = on(9, 5), .amount = 1000, .status = 'C'}});
    enroll(TestStudent(56, "Cole", 3));
    addFamily(7, "Berg");
    addFamily(71, "Dahl");
  }

  Lines import(const std::string& text) {  // the report's deposit lines
    ui.printed.clear();
    openFile(text);
    print();
    ImportPaymentDeposits(PaymentService::RevTrak);
    Lines lines = allPrinted();
    std::erase_if(lines, [](const std::string& line) { return line.find("| $") == line.npos; });
    return lines;
  }

  std::vector<std::int64_t> balances() const {
    for (const int n : {5, 56}) EXPECT_EQ(student(n).balance(), student(n).sum());
    return {student(5).balance(), student(56).balance(), family(7).balance(), family(71).balance()};
  }

  const std::string three = revTrak("S5") + "\r\n" + revTrak("F71", "40") + "\r\n" + revTrak("S56", "1.10") + "\r\n";
};

TEST_F(Deposits, AreBookedOnceAlsoWhenAFamilyWasHeldAtFirst) {
  auto other = otherDeskHolds(names::Contacts, "FamRefNum=71");
  EXPECT_THAT(import(three), ElementsAre("*Locked | 09/11/17 | Jane Dahl | Payer | $ 40.00 | 2",
                                         "Updated | 09/11/17 | Adams, Jo | Payer | $ 25.00 | 1",
                                         "Updated | 09/11/17 | Cole, Jo | Payer | $ 1.10 | 3"));
  EXPECT_THAT(balances(), ElementsAre(3500, 110, 0, 0));
  other.reset();

  EXPECT_THAT(import(three + revTrak("F71", "40") + "\r\n"),
              ElementsAre("*Duplicate | 09/11/17 | Adams, Jo | Payer | $ 25.00 | 1",
                          "*Duplicate | 09/11/17 | Cole, Jo | Payer | $ 1.10 | 3",
                          "*Duplicate | 09/11/17 | Jane Dahl | Payer | $ 40.00 | 4",
                          "Updated | 09/11/17 | Jane Dahl | Payer | $ 40.00 | 2"));
  EXPECT_THAT(balances(), ElementsAre(3500, 110, 0, 4000));
  const LunchRow ofStudent = student(5).rows().back(), ofFamily = family(71).rows().back();
  EXPECT_EQ(std::tuple(ofStudent.status, ofStudent.priceGroup, ofStudent.location.str(), ofStudent.check.str()),
            std::tuple('C', 1, "RevT", "RevT"));
  EXPECT_EQ(FormatLunchPaymentKind(ofFamily), "Check # RevT");
}

// Such as one that saves an account, or imports the same file.
TEST_F(Deposits, WaitForAccountsThatAnotherDeskHolds) {
  auto other = otherDeskHolds(names::StudentLunch, "1=1");
  EXPECT_THAT(import(three), ElementsAre(StartsWith("*Locked | 09/11/17 | Adams, Jo"),
                                         StartsWith("*Locked | 09/11/17 | Cole, Jo"), StartsWith("Updated")));
  EXPECT_THAT(balances(), ElementsAre(1000, 0, 0, 4000));
  other.reset();
  EXPECT_THAT(import(three), ElementsAre(StartsWith("*Duplicate"), StartsWith("Updated"), StartsWith("Updated")));
  EXPECT_THAT(balances(), ElementsAre(3500, 110, 0, 4000));
}

TEST_F(Deposits, ThatAreNotBookedAreListed) {
  StudentSummaryRecord elsewhere = TestStudent(8, "Other");
  elsewhere.DbBuildingNumber = 12;
  enroll(elsewhere);
  ui.system("file", file.string()).answer("Date contains an inappropriate year.");
  print();
  ASSERT_EQ(File_Replace(file, revTrak("S8") + "\n" + revTrak("F99") + "\n1,2,3\n" + revTrak("S5", "$0.00") + "\n" +
                                   revTrak("S56", "3", "3/15/1990") + "\n"),
            noErr);
  ImportPaymentDeposits(PaymentService::RevTrak);
  EXPECT_THAT(allPrinted(),
              testing::IsSupersetOf({"Transactions Processed : 4", "Lines Skipped (too few fields) : 1   (line 3)",
                                     "*Other | 09/11/17 | Payer | Payer | $ 25.00 | 1",
                                     "*Error | Cole, Jo | Payer | $ 3.00 | 5",
                                     "*Error | 09/11/17 | Adams, Jo | Payer | $ 0.00 | 4",
                                     "*Locked | 09/11/17 | Payer | Payer | $ 25.00 | 2", "Status Definitions:"}));
  EXPECT_THAT(balances(), ElementsAre(1000, 0, 0, 0));

  openFile("no file of deposits").answer("Unexpected line endings.");
  ImportPaymentDeposits(PaymentService::RevTrak);
  MemList_Put(90, {});
  std::string many;
  for (std::size_t n = 1; n <= MemoryList.size(); ++n) many += revTrak("S5", std::to_string(n)) + "\n";
  ui.printed.clear();
  openFile(many).answer("Please split the file");
  print();
  ImportPaymentDeposits(PaymentService::RevTrak);
  ASSERT_EQ(ui.printed.size(), 2u);
  for (const Lines& page : ui.printed) EXPECT_EQ(page.end()[-5], "Status Definitions:");
  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  ui.answer("You don't have the necessary privileges");
  ImportPaymentDeposits(PaymentService::RevTrak);
  EXPECT_THAT(balances(), ElementsAre(1000, 0, 0, 0));
}

// F71 cut short is F7, and S56 is S5: both exist.
TEST_F(Deposits, OfAFileCutAnywhereReachNoOtherAccountAndNoneTwice) {
  const DepositFormat& format = depositFormatOf(PaymentService::RevTrak);
  for (std::size_t size = 0; size <= three.size(); ++size) {
    DepositFile cut = readDeposits(three.substr(0, size), format);
    findAccounts(cut.deposits);
    PostPaymentDeposits(cut.deposits, format);
  }
  EXPECT_THAT(balances(), ElementsAre(3500, 110, 0, 4000));
}

TEST_F(Deposits, AreUpdatedOnlyWhenStored) {
  const DepositFormat& format = depositFormatOf(PaymentService::RevTrak);
  std::vector<Deposit> deposits;
  const auto updated = [&] { return std::ranges::count(deposits, Deposit::Status::Updated, &Deposit::status); };
  failEachStatement(
      [&] {
        deposits = readDeposits(three, format).deposits;
        findAccounts(deposits);
        PostPaymentDeposits(deposits, format);
        return updated() == 3;
      },
      [&](int n) {
        EXPECT_EQ(updated(), 0) << n;
        EXPECT_FALSE(SqlDefaultConnection.inTransaction) << n;
        EXPECT_THAT(balances(), ElementsAre(1000, 0, 0, 0)) << n;
      });
  EXPECT_THAT(balances(), ElementsAre(3500, 110, 0, 4000));
}
}  // namespace
