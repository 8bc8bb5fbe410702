#pragma once
// Food service accounts. The point-of-sale program adds rows to the same tables all day, even while a window shows
// them: reads take no locks, and a save touches only what it changed.
#include <cstdint>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "sql/connection.h"

struct StudentLunchRecord {
  char LunchStatus = 0;      // F free, R reduced, A adult; any other: paying
  bool NoCharges = false;    // the account may not be overdrawn
  std::int32_t Balance = 0;  // cents
  bool operator==(const StudentLunchRecord&) const = default;
};
Rc SqlFetchOne_StudentLunch(SqlErrorList&, StudentLunchRecord&, std::uint32_t stuRefNum,
                            bool lock);  // no row: success, empty record
Rc SqlFetchAll_StudentLunch(SqlErrorList&, std::unordered_map<std::uint32_t, StudentLunchRecord>&);
Rc SqlSave_StudentLunch(SqlErrorList&, std::uint32_t stuRefNum, const StudentLunchRecord&);
Rc SqlSaveAll_StudentLunch(SqlErrorList&, const std::unordered_map<std::uint32_t, StudentLunchRecord>&);
// Locks the account until the open transaction ends, even if the student has no row yet. Number 0: the cash accounts.
Rc SqlLockRow_StudentLunch(SqlErrorList&, std::uint32_t stuRefNum);
// Locks all accounts together, except those that somebody else holds.
Rc SqlLockFree_StudentLunch(SqlErrorList&, std::vector<std::uint32_t>& held);

// A row of a student, cash or family account.
struct LunchRow {
  std::uint32_t stuRef = 0, famRef = 0;  // a transfer has both
  Seconds1904 date = 0;
  std::int32_t sequence = 0;  // AutoSequenceID; 0: not stored yet
  std::int32_t amount = 0;    // cents
  std::int16_t type = 0;      // 0 deposit, 1 transfer, 2 to 12 and 20 notes, others: the item sold
  char status = 0;            // deposit: how it was paid; others: the buyer's status
  std::uint8_t priceGroup = 0, recordId = 0;
  bool used = true;      // false: the next save deletes the row
  bool deleted = false;  // crossed out by a user: shown, but not counted
  bool posProcessed = false, changed = false;
  FixedText<32> location;
  FixedText<10> check;
  std::string partner;  // of a student's transfer: "Last, First" of the family contact
  bool operator==(const LunchRow&) const = default;
};
// LunchRow::check of a returned purchase. If its price is 0, the amount has no sign that would show the return.
constexpr std::string_view GivenBack = "Returned";
enum class LunchRows { All, StatusNotes };  // StatusNotes: not deleted, types 2, 4 to 7 and 10 to 12
enum class CashAccount { Adult, Student };

Rc SqlFetchByStuRefNum_StudentLunchTrans(SqlErrorList&, std::vector<LunchRow>&, std::uint32_t stuRefNum);
Rc SqlFetchAll_StudentLunchTrans(SqlErrorList&, std::vector<LunchRow>&, LunchRows = LunchRows::All);
Rc SqlFetchByAccountType_CashAccounts(SqlErrorList&, std::vector<LunchRow>&, CashAccount, LunchRows = LunchRows::All);
Rc SqlFetchByFamRefNum_ContactLunchTrans(SqlErrorList&, std::vector<LunchRow>&, std::uint32_t famRefNum);
Rc SqlFetchAll_ContactLunchTrans(SqlErrorList&, std::vector<LunchRow>&);

// Stores rows without a sequence number, changes those marked as changed, deletes those no longer used, and leaves
// others alone. All or nothing. New rows get their numbers when they are read again.
Rc SqlSaveRows_StudentLunchTrans(SqlErrorList&, std::span<const LunchRow>);
Rc SqlSaveRows_CashAccounts(SqlErrorList&, std::span<const LunchRow>, CashAccount);
Rc SqlSaveRows_ContactLunchTrans(SqlErrorList&, std::span<const LunchRow>);

Rc SqlCountStudentTrans_StudentLunchTrans(SqlErrorList&, std::int32_t& count, std::uint32_t stuRefNum);  // not deleted
Rc SqlCountFamilyLunchTransactionsOfType(SqlErrorList&, std::int32_t& count, std::uint32_t famRefNum,
                                         std::int16_t type);
// Deletes a family's account in two steps, so that the caller can check in between. The second fails if a row was added
// since the first.
Rc SqlLockFamily_ContactLunchTrans(SqlErrorList&, std::int64_t& rows, std::uint32_t famRefNum);
Rc SqlDeleteFamily_ContactLunchTrans(SqlErrorList&, std::int64_t rowsLocked, std::uint32_t famRefNum);

struct LunchPrice {
  std::int16_t type = 0;  // the item
  std::uint8_t priceGroup = 0;
  std::int32_t cents = 0;
};
// Applies new prices to what students have bought since then, and adjusts their balances.
Rc SqlUpdatePricesByCriteria_StudentLunchTrans(SqlErrorList&, std::span<const LunchPrice>, Seconds1904 since,
                                               std::span<const std::uint32_t> studentsLeftOut = {});

// A family's balance is the sum of its own rows.
struct FamilyLunchAccount {
  std::uint32_t FamRefNum = 0;
  std::int32_t Balance = 0;  // cents
  bool operator==(const FamilyLunchAccount&) const = default;
};
Rc SqlFetchAll_ContactLunch(SqlErrorList&, std::vector<FamilyLunchAccount>&);  // of every family with an account
Rc SqlFetchOne_ContactLunch(SqlErrorList&, FamilyLunchAccount&, std::uint32_t famRefNum);  // no account: success, empty
Rc SqlCreateTable_FamilyLunchBalance_View(SqlErrorList&);  // the same for other programs, in dollars
