#pragma once
// One lunch account, read to be changed. Its balance moves with its rows, and both are saved together.
//
// Lock first, then read: a student's account by LockStudentLunchRecord, the cash accounts by that of number 0, a
// family's by ReadContact; in this order. The point of sale goes on adding rows meanwhile, so a save touches only what
// was changed here.
#include <initializer_list>
#include <optional>
#include <vector>

#include "foodservice/lunch_rows.h"
#include "foodservice/meal_prices.h"

struct AccountKey {
  enum Kind { Student, AdultCash, StudentCash, Family };
  Kind kind = Student;
  std::uint32_t ref = 0;  // StuRefNum or FamRefNum; of a cash account the building's number

  bool isCash() const { return kind == AdultCash || kind == StudentCash; }
  auto operator<=>(const AccountKey&) const = default;
};
inline AccountKey studentAccount(const StudentSummaryRecord& student) {
  return {AccountKey::Student, student.StuRefNum};
}
inline AccountKey familyAccount(std::uint32_t famRefNum) { return {AccountKey::Family, famRefNum}; }

struct LunchStatusChange {
  char letter;
  Seconds1904 from = 0;       // 0: the whole year
  bool statusRow = true;      // a Status Change is noted on that day
  std::int16_t noteType = 0;  // and a note of this LunchTransType; 0: none
  Seconds1904 noteDate = 0;
  int noteGroup = 0;
};

class LunchAccount {
 public:
  static std::optional<LunchAccount> read(AccountKey);  // none: the user has been told
  // Of rows that were read under the lock, as from a LunchLedger. Only a student's account has a record.
  LunchAccount(AccountKey = {}, std::span<const LunchRow> = {}, const StudentLunchRecord& = {});

  AccountKey key() const { return key_; }
  const std::vector<LunchRow>& rows() const { return rows_; }  // in the order of lists
  const StudentLunchRecord& record() const { return record_; }
  std::int32_t balance() const { return record_.Balance; }  // a student's is stored, and may differ from sum()
  std::int64_t sum() const { return balanceOf(rows_); }
  bool changed() const;
  std::optional<bool> isAsRead() const;  // in the database, since read(); none: the user knows why it can't be told
  // For windows, which hold no lock while they show it: what was changed here, put onto what is stored by now. False:
  // others have changed the same, or it has been stored already, by a save whose answer was lost.
  bool joinLatest(const LunchAccount& latest);
  bool readNumbers();                          // of its new rows, once it has been saved; false: the user has been told
  bool has(int type, Seconds1904 date) const;  // such a row, not deleted
  bool hasDepositOf(std::int32_t cents) const;
  bool hasMealsOfAStudent() const;  // not sold to an adult

  void add(LunchRow);  // it gets the account's number and, without a location, the user's name
  void addNote(std::int16_t type, Seconds1904 date, int group = 0);
  void setDeleted(std::size_t row, bool deleted);  // the row gets the user's name
  bool deleteFrom(int type, Seconds1904 date);     // all such rows from then on, under their old names. False: none
  void setNoCharges(bool noCharges) { record_.NoCharges = noCharges; }
  void takeSumAsBalance() { record_.Balance = static_cast<std::int32_t>(sum()); }
  // The new letter; meals since then at its prices; later status changes deleted. Answers how many purchases there
  // were.
  int apply(const LunchStatusChange&, const MealPricesRecord&);
  // Before such a change is saved: what the registers have sold since read() gets its price too. False: told.
  bool applyToNewSales(const LunchStatusChange&, const MealPricesRecord&);

 private:
  friend bool saveAccounts(SqlErrorList&, std::initializer_list<LunchAccount*>);
  static bool fetch(AccountKey, std::vector<LunchRow>&, StudentLunchRecord*);
  Rc write(SqlErrorList&) const;
  int reprice(char letter, Seconds1904 from, const MealPricesRecord&);

  AccountKey key_;
  std::vector<LunchRow> rows_, read_;  // now, and as read() found them
  StudentLunchRecord record_, stored_;
  bool saved_ = false;
};

// What was changed in them, all or nothing; in the open transaction, whose locks stay, also after a failure. Nobody is
// told. An account is saved once: its new rows don't know their numbers, so read it again to go on. Null is passed
// over.
bool saveAccounts(SqlErrorList&, std::initializer_list<LunchAccount*>);

// Before every command. The tables of rows are made when they are first needed. False: the user has been told.
bool EnsureLunchTables();
bool OpenFoodService();  // the same, for users who may read lunch data
bool MayChangeLunch();   // tells those who may not
