#pragma once
// A district's food service in 2017-18 with two pricing groups, grades 0 to 5 and 6 to 12, and a user with all rights.
#include <gmock/gmock.h>

#include <memory>

#include "foodservice/lunch_ledger.h"
#include "platform/files.h"
#include "session/admin_info.h"
#include "session/built_in_menus.h"
#include "session/preferences.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/queries.h"
#include "support/database.h"
#include "support/district.h"
#include "support/fixed_clock.h"
#include "support/students.h"
#include "support/told_faults.h"

class LunchOffice : public testing::Test {
 protected:
  using Lines = std::vector<std::string>;

  explicit LunchOffice(TestDistrict::Login login = TestDistrict::HighSchool) : district(login) {
    BuildPopupMenus();
    TestDatabase_Open();
    TestDatabase_Make({&names::Students, &names::StudentLunch, &names::StudentLunchTransactions,
                       &names::ContactLunchTransactions, &names::MealPrices_MealDefs, &names::MealPrices_AlaCarteDefs,
                       &names::MealPrices_PricingGroups, &names::Contacts, &names::StuContactRef,
                       &names::StuContactRefOther});
    for (const int building : {5, 12}) {
      const TableName::Switch there(names::CashAccounts, names::CashAccounts.made(2017, building));
      TestDatabase_Make({&names::CashAccounts});
    }
    prices->PricingGroups = {{0, 5}, {6, 12}};
    for (const int group : {0, 1}) {
      prices->Meals[group][Breakfast] = {{{"Breakfast", 150}, {"Reduced Breakfast", 30}, {"Free Breakfast", 0, 3310}}};
      prices->Meals[group][LunchTime] = {{{"Lunch", 260, 1250, 3700},
                                          {"Reduced Lunch", 40},
                                          {"Free Lunch", 0, 0, 33100},
                                          {"Milk", 45},
                                          {"Adult Lunch", 370}}};
      prices->AlaCarte[group][LunchTime][2] = {"Pizza", 175};
    }
    EXPECT_TRUE(WriteMealPrices(*prices));
    MemList_Set({});
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    LoginUserName = "Pat";
    StateSelector = Minnesota;
    DistrictNumber = CurrentPricingGroupIndex = 0;
    Preferences = {};
  }
  ~LunchOffice() override {
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
    MemList_Set({});
    SessionPrivileges = {};
    StateSelector = Minnesota;
  }

  static Seconds1904 on(std::int16_t month, std::int16_t day) {
    return Date_RecordToSeconds({static_cast<std::int16_t>(month < 7 ? 2018 : 2017), month, day});
  }

  // The balance is the sum of the rows.
  void enroll(const StudentSummaryRecord& student, char status = 'P', std::vector<LunchRow> rows = {}) {
    if (const auto stranger = TestStranger(student)) enroll(*stranger, status, rows);
    TestStudent_Store(student);
    for (LunchRow& row : rows) row.stuRef = student.StuRefNum;
    const StudentLunchRecord record{.LunchStatus = status, .Balance = static_cast<std::int32_t>(balanceOf(rows))};
    EXPECT_TRUE(SqlSucceeded(SqlSaveRows_StudentLunchTrans(errors, rows)));
    EXPECT_TRUE(SqlSucceeded(SqlSave_StudentLunch(errors, student.StuRefNum, record)));
  }

  void addFamily(std::uint32_t famRefNum, const char* lastName, std::vector<LunchRow> rows = {}) {
    const ContactRecord contact{famRefNum, "",      "Jane",    lastName, "1 Main St",         "Town",
                                "IA",      "50001", "j@x.org", "pw",     {{{10, "555-0100"}}}};
    for (LunchRow& row : rows) row.famRef = famRefNum;
    EXPECT_TRUE(SqlSucceeded(SqlInsert_Contacts(errors, contact)));
    EXPECT_TRUE(SqlSucceeded(SqlSaveRows_ContactLunchTrans(errors, rows)));
  }

  void link(std::uint32_t stuRefNum, std::initializer_list<std::pair<std::uint32_t, std::int16_t>> familiesAndTypes) {
    StudentContactRef links{.StuRefNum = stuRefNum, .Password = "0815"};
    for (int slot = 0; const auto& [family, type] : familiesAndTypes)
      links.Slots[slot++] = {family, true, true, true, type};
    EXPECT_TRUE(SqlSucceeded(SqlSave_StudentContactRef(errors, links)));
  }

  static LunchAccount student(std::uint32_t stuRefNum) {
    return LunchAccount::read({AccountKey::Student, stuRefNum}).value();
  }
  static LunchAccount family(std::uint32_t famRefNum) { return LunchAccount::read(familyAccount(famRefNum)).value(); }

  static Lines rowsOf(const LunchAccount& account) {  // "09/11/17 200 P -2.60"; deleted ones end in " D"
    Lines lines;
    for (const LunchRow& row : account.rows())
      lines.push_back(Fmt("%s %d %c %s%s", Date_ToText(row.date).c_str(), row.type, row.status ? row.status : '-',
                          moneyText(row.amount).c_str(), row.deleted ? " D" : ""));
    return lines;
  }

  // Another user, who locks the rows until the connection ends.
  struct OtherDesk : Connection {
    ~OtherDesk() {  // otherwise the server frees the rows a moment after the connection closes
      SqlErrorList e;
      run(e, "ROLLBACK");
    }
  };
  std::unique_ptr<OtherDesk> otherDeskHolds(const TableName& table, const std::string& where) {
    auto other = std::make_unique<OtherDesk>();
    TestDatabase_Open(*other);
    EXPECT_TRUE(SqlSucceeded(other->run(errors, "START TRANSACTION")));
    EXPECT_TRUE(SqlSucceeded(other->rows(
        errors, "SELECT * FROM " + SqlName(table) + " WHERE " + where + " LOCK IN SHARE MODE", {}, [](auto) {})));
    return other;
  }

  void failEachStatement(const std::function<bool()>& operation, const std::function<void(int n)>& check) {
    SqlFault_EachStatementTold(ui, operation, check);
  }

  UiScript& print() { return ui.system("print", "all").click(OK); }  // in the preview
  UiScript& chooseFile() { return ui.system("file", file.string()); }
  UiScript& openFile(std::string_view bytes) {
    EXPECT_EQ(File_Replace(file, bytes), noErr);
    return chooseFile();
  }
  std::string written() const {
    std::string text;
    EXPECT_EQ(File_ReadAll(file, text), noErr);
    return text;
  }
  Lines allPrinted() const {
    Lines lines;
    for (const Lines& page : ui.printed) lines.insert(lines.end(), page.begin(), page.end());
    return lines;
  }

  const TestDistrict district;
  const FixedClock clock{{2017, 9, 20, 14, 5, 9}};
  const fs::path file = fs::path(std::getenv("QEL_TEST_FOLDER")) / "lunch office.txt";
  const std::unique_ptr<MealPricesRecord> prices = std::make_unique<MealPricesRecord>();
  SqlErrorList errors;
  UiScript ui;
};
