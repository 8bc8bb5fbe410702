#pragma once
// The rows of all accounts, each row once, for reports and imports. Also tells who shares a family's account.
#include <map>

#include "foodservice/lunch_account.h"
#include "students/records/contacts.h"

class LunchLedger {
 public:
  enum : unsigned {
    Students = 1,  // of the whole district
    Cash = 2,      // of the open buildings
    Families = 4,
    Everything = 7,
    StatusNotes = 8  // limits the students' rows to undeleted status changes and determinations
  };
  // Reads the rows as of one moment, in a few statements. Read whatever must agree with them in the same OneMoment.
  // With an `end`, the students' rows are only those from `start` to `end`. None: the user has been told.
  static std::optional<LunchLedger> load(unsigned parts = Everything, Seconds1904 start = 0, Seconds1904 end = 0);

  std::span<const LunchRow> of(AccountKey) const;  // sorted by lunchRowBefore, deleted rows too
  std::span<const LunchRow> of(const StudentSummaryRecord& student) const { return of(studentAccount(student)); }
  std::vector<std::uint32_t> families() const;  // that have rows, ascending

 private:
  std::map<AccountKey, std::vector<LunchRow>> accounts_;
};

// Record numbers of students in the open buildings, ascending; includes adults and inactive students.
std::vector<int> StudentsWithAccounts();
std::vector<AccountKey> OpenCashAccounts();  // of the open buildings; the adults' accounts first
std::string CashAccountName(AccountKey);     // "Cash Adult"
// Use the table of the key's building, whichever building is open.
Rc SqlFetchRowsOfCashAccount(SqlErrorList&, std::vector<LunchRow>&, AccountKey);
Rc SqlSaveRowsOfCashAccount(SqlErrorList&, std::span<const LunchRow>, AccountKey);

// Whether the year has any row of a student, or of a family. None: the user has been told.
std::optional<bool> StudentLunchTransExistThisYear(), FamilyLunchTransExistThisYear();

constexpr int PrimaryContactType = 1, LunchContactType = 7;
std::uint32_t FindContactOfType(const StudentContactRef&, int type);  // the first in use; 0: none
std::uint32_t LunchContactOf(const StudentContactRef&);               // the family whose account pays; 0: none
// Record numbers of students in all buildings who have this contact as this type: highest grade first, then by name.
std::vector<int> StudentsOfContact(ContactSource&, std::uint32_t famRefNum, int type);
std::optional<bool> FamilyLunchAccountsInUse();  // in the open building; none: the user has been told
// For reports that can't divide a family's money among buildings. `report`: "the Balance Sheet". False: the user knows.
bool MayReportOnAccounts(std::string_view report);
