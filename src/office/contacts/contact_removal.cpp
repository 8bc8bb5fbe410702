#include "office/contacts/contact_removal.h"

#include <algorithm>

#include "foodservice/lunch_rows.h"
#include "platform/alerts.h"
#include "session/session.h"
#include "sql/ensure.h"
#include "sql/other_tables.h"
#include "sql/queries.h"
#include "students/records/contacts.h"
#include "students/records/lunch_records.h"

namespace {
constexpr const char* unreadable = "Error reading a family's lunch account.";

// Not every district keeps lunch accounts.
bool succeeded(Rc rc, const SqlErrorList& e, const char* error) {
  if (SqlSucceeded(rc) || SqlStateToErrorCode(e) == SqlCode::NoSuchTable) return true;
  DisplaySqlError(error, e);
  return false;
}

// This year's account. False: the user has been told why not.
bool mayDeleteAccount(std::uint32_t famRefNum, const std::string& called) {
  SqlErrorList e;
  std::int32_t transfers = 0;
  FamilyLunchAccount account;
  if (!succeeded(SqlCountFamilyLunchTransactionsOfType(e, transfers, famRefNum, LunchTransType::Transfer), e,
                 unreadable))
    return false;
  if (!succeeded(SqlFetchOne_ContactLunch(e, account, famRefNum), e, unreadable)) return false;
  if (transfers > 0)
    WarningBox("Unable to delete " + called + " because they have lunch transactions that must be preserved.");
  else if (account.Balance != 0)
    WarningBox("Unable to delete " + called + " because they have a balance in their family lunch account.");
  return transfers == 0 && account.Balance == 0;
}
}  // namespace

bool MayDeleteContact(std::uint32_t famRefNum, const std::string& called) {
  if (!mayDeleteAccount(famRefNum, called)) return false;
  // The import from the prior year brings a balance over as a deposit, but only to contacts that are still there.
  SqlErrorList e;
  std::vector<LunchRow> rows;
  if (!succeeded(SqlFetchByFamRefNum_ContactLunchTrans(e, rows, famRefNum), e, unreadable)) return false;
  const auto isDeposit = [](const LunchRow& row) { return row.type == LunchTransType::Deposit && !row.deleted; };
  if (std::ranges::any_of(rows, isDeposit)) return true;
  FamilyLunchAccount lastYear;
  Rc rc = 0;
  {
    const OtherTables before(CurrentSchoolYear - 1, 0);
    rc = SqlFetchOne_ContactLunch(e, lastYear, famRefNum);
  }
  if (!succeeded(rc, e, unreadable)) return false;
  if (lastYear.Balance != 0)
    WarningBox("Unable to delete " + called +
               " because last year's balance in their family lunch account has not been carried over.  Once last "
               "year's last meals are entered, choose Food Service > Data > Import Account Balances from Prior Year, "
               "then settle the balance.");
  return lastYear.Balance == 0;
}

bool ReplaceTranscriptContact(std::uint32_t famRefNum, std::uint32_t by) {
  if (StateSelector != Iowa) return true;
  constexpr const char* failure = "Error saving SYSINFO School data.";
  SqlErrorList e;
  AllOrNothing replacing;
  for (int index = 0; index < BuildingCount; ++index) {
    const std::string table = names::SysInfo_SchoolData.made(CurrentSchoolYear, BuildingNumberAt(index));
    bool exists = false;  // a building that has just been added may have none yet
    Rc rc = SqlFindTable(e, table, exists);
    if (exists)
      rc = SqlExecDefault(e, "UPDATE " + SqlName(table) + " SET TranscriptContactRef=? WHERE TranscriptContactRef=?",
                          std::array{Arg(by), Arg(famRefNum)});
    if (!succeeded(rc, e, failure)) return false;
  }
  return succeeded(replacing.commit(e), e, failure);
}

ContactDeletion DeleteContactWithLunchAccount(std::uint32_t famRefNum, const std::string& called) {
  SqlErrorList e;
  AllOrNothing deleting;
  constexpr const char* failure = "Error deleting family lunch transactions.";
  std::int64_t rows = 0;
  if (!succeeded(SqlLockFamily_ContactLunchTrans(e, rows, famRefNum), e, failure) ||
      !mayDeleteAccount(famRefNum, called) ||
      !succeeded(SqlDeleteFamily_ContactLunchTrans(e, rows, famRefNum), e, failure))
    return ContactDeletion::AccountFailed;
  const bool deleted = DeleteContact(famRefNum) && ReplaceContactOfStudents(famRefNum) &&
                       ReplaceTranscriptContact(famRefNum) &&
                       succeeded(deleting.commit(e), e, "An error occurred deleting a Contact record.");
  return deleted ? ContactDeletion::Done : ContactDeletion::ContactFailed;
}
