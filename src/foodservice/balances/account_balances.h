#pragma once
// Which accounts are low. A student who has a lunch contact counts with that family.
#include "foodservice/lunch_ledger.h"
#include "sql/tables/lunch_sales.h"

// The district's limit, in cents, whichever building is open. If a call fails, the user has been told.
std::optional<std::int32_t> ReadLowBalanceLimit();
bool WriteLowBalanceLimit(std::int32_t cents);

namespace foodservice {
struct BalanceChoice {
  enum { Days = 1, Balances, AllAccounts, Nonzero };
  int selectBy = Days;
  int days = 0;  // within which the money will run out
  std::int32_t minimum = 0, reducedMinimum = 0;
  bool operator==(const BalanceChoice&) const = default;
};

struct BalanceAccount {
  const ContactRecord* family;  // null: the account of one student
  std::int64_t balance;         // the family's own, or the student's
  std::vector<int> students;    // record numbers, the highest grade first; a family may have none left
};
bool byAccountName(const BalanceAccount&, const BalanceAccount&);

// What a student is likely to spend in so many days, judging by the purchases so far.
std::int64_t ProjectedLunchNeed(const LunchPurchases&, int days, std::int32_t priceOfOneLunch);

class AccountBalances {
 public:
  static std::optional<AccountBalances> load(const BalanceChoice&);  // none: the user has been told

  // The chosen accounts of these students, by name. None: a family's contact is missing, and the user has been told.
  // With `unused`, also families with money or debts whose account no student uses anymore.
  std::optional<std::vector<BalanceAccount>> select(std::span<const int> students, bool unused = false);

  const StudentLunchRecord& record(int student) const { return records_[student]; }
  bool isAdult(int student) const;
  LoadedContacts& contacts() { return contacts_; }

 private:
  bool isChosen(const BalanceAccount&, bool ofFamily) const;
  std::int64_t wanted(int student) const;  // what the account should hold
  std::int32_t lowest() const;

  BalanceChoice choice_;
  MealPricesRecord prices_;
  LoadedContacts contacts_;
  std::vector<StudentLunchRecord> records_;
  std::unordered_map<std::uint32_t, std::int32_t> families_;
  std::unordered_map<std::uint32_t, LunchPurchases> purchases_;
};
}  // namespace foodservice
