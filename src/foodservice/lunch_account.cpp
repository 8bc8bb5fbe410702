#include "foodservice/lunch_account.h"

#include <algorithm>

#include "foodservice/lunch_ledger.h"
#include "platform/alerts.h"
#include "session/ensure_tables.h"
#include "session/rights.h"
#include "sql/save_lock.h"

using namespace LunchTransType;

bool LunchAccount::fetch(AccountKey key, std::vector<LunchRow>& rows, StudentLunchRecord* record) {
  SqlErrorList e;
  const Rc rc = key.isCash()                     ? SqlFetchRowsOfCashAccount(e, rows, key)
                : key.kind == AccountKey::Family ? SqlFetchByFamRefNum_ContactLunchTrans(e, rows, key.ref)
                                                 : SqlFetchByStuRefNum_StudentLunchTrans(e, rows, key.ref);
  if (!SqlSucceededOrTold(rc, e, "Error reading lunch transactions.")) return false;
  if (!record || key.kind != AccountKey::Student) return true;
  return SqlSucceededOrTold(SqlFetchOne_StudentLunch(e, *record, key.ref, false), e,
                            "There was a problem accessing some student data in the STU_LUNCH file.", SqlTextAlone);
}

std::optional<LunchAccount> LunchAccount::read(AccountKey key) {
  const OneMoment together;  // for readers without a lock
  std::vector<LunchRow> rows;
  StudentLunchRecord record;
  if (!fetch(key, rows, &record)) return {};
  LunchAccount account(key, rows, record);
  account.read_ = account.rows_;
  return account;
}

std::optional<bool> LunchAccount::isAsRead() const {
  std::vector<LunchRow> rows;
  StudentLunchRecord record;
  if (!fetch(key_, rows, &record)) return {};
  const LunchAccount now(key_, rows, record);
  return now.rows_ == read_ && now.stored_ == stored_;
}

bool LunchAccount::readNumbers() {
  std::vector<LunchRow> rows;
  if (!fetch(key_, rows, nullptr)) return false;
  *this = LunchAccount(key_, rows, record_);
  read_ = rows_;
  return true;
}

bool LunchAccount::joinLatest(const LunchAccount& latest) {
  LunchAccount joined = latest;
  const auto isSame = [](LunchRow a, const LunchRow& b) {
    a.posProcessed = b.posProcessed;  // a register may have processed it
    return a == b;
  };
  const auto find = [](auto& rows, const LunchRow& row) {
    return std::ranges::find(rows, row.sequence, &LunchRow::sequence);
  };
  for (const LunchRow& mine : rows_) {
    if (!mine.changed) continue;
    if (mine.sequence == 0) {
      const auto isMine = [&](LunchRow theirs) {
        const bool isNew = find(read_, theirs) == read_.end();
        theirs.sequence = 0;
        theirs.changed = true;
        return isNew && isSame(theirs, mine);
      };
      if (std::ranges::any_of(latest.rows_, isMine)) return false;
      joined.rows_.push_back(mine);
      continue;
    }
    const auto theirs = find(joined.rows_, mine), known = find(read_, mine);
    if (theirs == joined.rows_.end() || known == read_.end() || !isSame(*theirs, *known)) return false;
    *theirs = mine;
  }
  Overlap both;
  StudentLunchRecord& record = joined.record_;
  record.LunchStatus = JoinValue(record.LunchStatus, stored_.LunchStatus, record_.LunchStatus, both);
  record.NoCharges = JoinValue(record.NoCharges, stored_.NoCharges, record_.NoCharges, both);
  record.Balance += record_.Balance - stored_.Balance;
  if (both.found) return false;
  const bool tookSum = record_.Balance - sum() != stored_.Balance - balanceOf(read_);
  if (tookSum) joined.takeSumAsBalance();  // another user may have corrected it, too
  std::ranges::stable_sort(joined.rows_, lunchRowBefore);
  *this = std::move(joined);
  return true;
}

LunchAccount::LunchAccount(AccountKey key, std::span<const LunchRow> rows, const StudentLunchRecord& record)
    : key_(key), rows_(rows.begin(), rows.end()), record_(record) {
  std::erase_if(rows_, [](const LunchRow& row) { return !row.used; });
  std::ranges::sort(rows_, lunchRowBefore);
  if (key.kind != AccountKey::Student) takeSumAsBalance();
  stored_ = record_;
}

bool LunchAccount::changed() const { return record_ != stored_ || std::ranges::any_of(rows_, &LunchRow::changed); }

bool LunchAccount::has(int type, Seconds1904 date) const {
  return std::ranges::any_of(rows_,
                             [&](const LunchRow& row) { return !row.deleted && row.type == type && row.date == date; });
}

bool LunchAccount::hasDepositOf(std::int32_t cents) const {
  return std::ranges::any_of(
      rows_, [&](const LunchRow& row) { return !row.deleted && row.type == Deposit && row.amount == cents; });
}

bool LunchAccount::hasMealsOfAStudent() const {
  return std::ranges::any_of(rows_, [](const LunchRow& row) {
    const std::optional<SoldItem> item = soldItem(row.type);
    return !row.deleted && item && item->kind == SoldItem::Meal && row.status != 'A';
  });
}

void LunchAccount::add(LunchRow row) {
  if (key_.kind == AccountKey::Student) row.stuRef = key_.ref;
  if (key_.kind == AccountKey::Family) row.famRef = key_.ref;
  if (row.location.empty()) row.location = LoginUserName;
  row.check = row.type == Deposit && row.status == PaidByCheck ? row.check.view().substr(0, CheckNumberLength) : "";
  row.sequence = 0;
  row.changed = true;
  record_.Balance += static_cast<std::int32_t>(balanceOf({&row, 1}));
  rows_.insert(std::ranges::upper_bound(rows_, row, lunchRowBefore), row);
}

void LunchAccount::addNote(std::int16_t type, Seconds1904 date, int group) {
  add({.date = date, .type = type, .priceGroup = static_cast<std::uint8_t>(group)});
}

void LunchAccount::setDeleted(std::size_t at, bool deleted) {
  LunchRow& row = rows_.at(at);
  if (row.deleted == deleted) return;
  if (IsMoneyTransaction(row.type)) record_.Balance += deleted ? -row.amount : row.amount;
  row.deleted = deleted;
  row.location = LoginUserName;
  row.changed = true;
}

bool LunchAccount::deleteFrom(int type, Seconds1904 date) {
  bool any = false;
  for (LunchRow& row : rows_) {
    if (row.deleted || row.type != type || row.date < date) continue;
    record_.Balance -= static_cast<std::int32_t>(balanceOf({&row, 1}));
    row.deleted = row.changed = any = true;
  }
  return any;
}

int LunchAccount::reprice(char letter, Seconds1904 from, const MealPricesRecord& prices) {
  int purchases = 0;
  for (LunchRow& row : rows_) {
    if (row.deleted || row.date < from || !IsPurchaseTransaction(row.type)) continue;
    if (IsStatusPricedMealCode(row.type)) {
      row.type = MealCodeForStatus(row.type, letter);
      const std::int32_t price = GetStatusMealPrice(row.type, row.priceGroup, prices);
      if (row.amount > 0) row.check = GivenBack;
      const std::int32_t amount = row.check == GivenBack ? price : -price;
      record_.Balance += amount - row.amount;
      row.amount = amount;
    }
    row.status = letter;
    row.location = LoginUserName;
    row.changed = true;
    ++purchases;
  }
  std::ranges::stable_sort(rows_, lunchRowBefore);
  return purchases;
}

int LunchAccount::apply(const LunchStatusChange& change, const MealPricesRecord& prices) {
  record_.LunchStatus = change.letter;
  const int purchases = reprice(change.letter, change.from, prices);
  deleteFrom(StatusChange, change.from);
  if (change.statusRow) add({.date = change.from, .type = StatusChange, .status = change.letter});
  if (change.noteType) addNote(change.noteType, change.noteDate, change.noteGroup);
  return purchases;
}

bool LunchAccount::applyToNewSales(const LunchStatusChange& change, const MealPricesRecord& prices) {
  SqlErrorList e;
  std::vector<LunchRow> latest;
  if (!SqlSucceededOrTold(SqlFetchByStuRefNum_StudentLunchTrans(e, latest, key_.ref), e,
                          "Error reading lunch transactions."))
    return false;
  const auto isKnown = [&](const LunchRow& row) {
    return std::ranges::count(rows_, row.sequence, &LunchRow::sequence);
  };
  std::ranges::copy_if(latest, std::back_inserter(rows_), [&](const LunchRow& row) {
    return row.used && IsPurchaseTransaction(row.type) && !isKnown(row);
  });
  reprice(change.letter, change.from, prices);
  return true;
}

Rc LunchAccount::write(SqlErrorList& e) const {
  if (saved_) {
    AddProgramErrorToErrorList(e, "This lunch account has been saved already. Please open it again.");
    return -1;
  }
  if (key_.isCash()) return SqlSaveRowsOfCashAccount(e, rows_, key_);
  if (key_.kind == AccountKey::Family) return SqlSaveRows_ContactLunchTrans(e, rows_);
  const Rc rc = SqlSaveRows_StudentLunchTrans(e, rows_);
  return SqlSucceeded(rc) && record_ != stored_ ? SqlSave_StudentLunch(e, key_.ref, record_) : rc;
}

bool saveAccounts(SqlErrorList& e, std::initializer_list<LunchAccount*> accounts) {
  std::vector<LunchAccount*> changed;
  std::ranges::copy_if(accounts, std::back_inserter(changed),
                       [](auto* account) { return account && account->changed(); });
  if (changed.empty()) return true;
  AllOrNothing writing;
  for (const LunchAccount* account : changed)
    if (!SqlSucceeded(account->write(e))) return false;
  if (!SqlSucceeded(writing.commit(e))) return false;
  for (LunchAccount* account : changed) account->saved_ = true;
  return true;
}

bool EnsureLunchTables() {
  return SqlEnsureTableExists(names::StudentLunchTransactions) && SqlEnsureTableExists(names::ContactLunchTransactions);
}

bool OpenFoodService() { return MayRead(Right::Lunch) && EnsureLunchTables(); }

bool MayChangeLunch() {
  if (MayChange(Right::Lunch)) return true;
  WarningBox(
      "Your user account does not have Make Change access to Lunch information.  See FILE->WHO AM I for more "
      "information.");
  return false;
}
