#include "office/contacts/contact_removal.h"

#include "platform/alerts.h"
#include "session/session.h"
#include "sql/ensure.h"
#include "sql/queries.h"
#include "students/records/contacts.h"
#include "students/records/lunch_records.h"

namespace {
constexpr std::int16_t transfer = 1;

// Not every district keeps lunch accounts.
bool succeeded(Rc rc, const SqlErrorList& e, const char* error) {
  if (SqlSucceeded(rc) || SqlStateToErrorCode(e) == SqlCode::NoSuchTable) return true;
  DisplaySqlError(error, e);
  return false;
}
}  // namespace

bool MayDeleteContact(std::uint32_t famRefNum, const std::string& called) {
  constexpr const char* unreadable = "Error reading a family's lunch account.";
  SqlErrorList e;
  std::int32_t transfers = 0;
  FamilyLunchAccount account;
  if (!succeeded(SqlCountFamilyLunchTransactionsOfType(e, transfers, famRefNum, transfer), e, unreadable)) return false;
  if (!succeeded(SqlFetchOne_ContactLunch(e, account, famRefNum), e, unreadable)) return false;
  if (transfers > 0)
    WarningBox("Unable to delete " + called + " because they have lunch transactions that must be preserved.");
  else if (account.Balance != 0)
    WarningBox("Unable to delete " + called + " because they have a balance in their family lunch account.");
  return transfers == 0 && account.Balance == 0;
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
      !MayDeleteContact(famRefNum, called) ||
      !succeeded(SqlDeleteFamily_ContactLunchTrans(e, rows, famRefNum), e, failure))
    return ContactDeletion::AccountFailed;
  const bool deleted = DeleteContact(famRefNum) && ReplaceContactOfStudents(famRefNum) &&
                       ReplaceTranscriptContact(famRefNum) &&
                       succeeded(deleting.commit(e), e, "An error occurred deleting a Contact record.");
  return deleted ? ContactDeletion::Done : ContactDeletion::ContactFailed;
}
