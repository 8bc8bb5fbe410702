#pragma once
// One lunch account, read for changes. Its balance moves with its rows, and both are saved together.
//
// Lock in this order: a student's account (LockStudentLunchRecord), the cash accounts (the same with number 0), a
// family's (ReadContact). Then read. The point of sale keeps adding rows, so a save writes only what was changed here.
#include <initializer_list>
#include <optional>
#include <vector>

#include "foodservice/lunch_rows.h"
#include "foodservice/meal_prices.h"

struct AccountKey {
  enum Kind { Student, AdultCash, StudentCash, Family };
  Kind kind = Student;
  std::uint32_t ref = 0;  // StuRefNum or FamRefNum; for a cash account, the building's number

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
  bool statusRow = true;      // add a Status Change row on that day
  std::int16_t noteType = 0;  // also add a note of this LunchTransType; 0: none
  Seconds1904 noteDate = 0;
  int noteGroup = 0;
};

class LunchAccount {
 public:
  static std::optional<LunchAccount> read(AccountKey);  // none: the user has been told
  // Takes rows that were read under the lock, such as a LunchLedger's. Only a student's account has a record.
  LunchAccount(AccountKey = {}, std::span<const LunchRow> = {}, const StudentLunchRecord& = {});

  AccountKey key() const { return key_; }
  const std::vector<LunchRow>& rows() const { return rows_; }  // sorted by lunchRowBefore
  const StudentLunchRecord& record() const { return record_; }
  std::int32_t balance() const { return record_.Balance; }  // a student's is stored, and may differ from sum()
  std::int64_t sum() const { return balanceOf(rows_); }
  bool changed() const;
  std::optional<bool> isAsRead() const;  // true: unchanged in the database since read(); none: the user has been told
  // For windows, which hold no lock while they show it: applies the changes made here to the latest stored account.
  // False: others have changed the same, or a save whose answer was lost has already stored these changes.
  bool joinLatest(const LunchAccount& latest);
  bool readNumbers();                          // for its new rows, after a save; false: the user has been told
  bool has(int type, Seconds1904 date) const;  // such a row, not deleted
  bool hasDepositOf(std::int32_t cents) const;
  bool hasMealsOfAStudent() const;  // not sold to an adult

  void add(LunchRow);  // sets the account's number and, if the location is empty, the user's name
  void addNote(std::int16_t type, Seconds1904 date, int group = 0);
  void setDeleted(std::size_t row, bool deleted);  // the row gets the user's name
  bool deleteFrom(int type, Seconds1904 date);     // all such rows from that day on; their user names stay. False: none
  void setNoCharges(bool noCharges) { record_.NoCharges = noCharges; }
  void takeSumAsBalance() { record_.Balance = static_cast<std::int32_t>(sum()); }
  // Sets the new letter. From that date on, reprices meals and deletes status changes. Returns the number of purchases.
  int apply(const LunchStatusChange&, const MealPricesRecord&);
  // Call before saving such a change: also reprices what was sold since read(). False: the user knows.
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

// Saves what was changed in the accounts, all or nothing, inside the open transaction. Its locks stay, even after a
// failure. Shows no message. Save an account only once: its new rows don't know their numbers, so read it again to go
// on. Skips null.
bool saveAccounts(SqlErrorList&, std::initializer_list<LunchAccount*>);

// Call before every command: creates the tables of rows when they are first needed. False: the user has been told.
bool EnsureLunchTables();
bool OpenFoodService();  // the same, for users who may read lunch data
bool MayChangeLunch();   // tells users who may not
