#include "foodservice/certification/certification_import.h"

#include <memory>

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/lunch_account.h"
#include "platform/files.h"
#include "platform/progress.h"
#include "reports/result_list.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "sql/locks.h"
#include "students/student_values.h"

namespace foodservice {
namespace {
constexpr std::size_t mostUnknownListed = 500;

class Import {
 public:
  explicit Import(const CertificationFormat& format) : format_(format) {}

  void run() {
    const std::optional<Seconds1904> from = LunchStatusChangeDateDialog();
    if (!from || !readFile() || !MemList_Follow()) return;
    findStudents();
    listUnknown();
    if (format_.hasCodesOfInterest) listCodesOfInterest();
    if (!ReadMealPrices(*prices_)) return;  // only now, after the user has read the lists
    certifyAll(*from);
    if (!inUse_.empty())
      showList("Not certified, because their lunch information was in use.  Import the file again later:",
               "Students not certified", inUse_);
    showList("Students directly certified as free:", "Students directly certified as free", certified_);
    showList("Summary of Direct Certification import:", "Summary",
             {Fmt("Number of records in the import file:  %d", file_.lines),
              Fmt("Number of unknown students in the import file:  %zu", unknown_.size()),
              Fmt("Number of lunch status change records created:  %zu", certified_.size()),
              Fmt("Number of lunch direct certification records created:  %zu", certified_.size())});
  }

 private:
  bool readFile() {
    const std::optional<fs::path> path = AskInputFile("Please open a Direct Certification file:");
    std::string text;
    if (!path || !File_ReportOSError(File_ReadText(*path, text))) return false;
    if (text.empty() && *format_.emptyFile) WarningBox(format_.emptyFile);
    file_ = readCertifications(std::move(text), format_);
    for (const std::string& refusal : file_.refusals) WarningBox(refusal);
    if (file_.failedLine)
      WarningBox(
          Fmt("There was a problem reading the direct certification file.\n\nLine %d of %s and all lines after it were "
              "left out.",
              file_.failedLine, Text_FromUtf8(path->filename().string()).c_str()));
    return file_.refusals.empty();
  }

  void findStudents() {
    Progress progress("Importing...", static_cast<int>(file_.records.size()));
    for (int n = 0; Certified & child : file_.records) {
      progress.Set(n++);
      const int found = findCertifiedStudent(child, format_);
      child.student = std::max(found, 0);
      if (!child.student)
        unknown_.push_back(format_.unknownLine(child) +
                           (found == SeveralStudents ? "   (several students match)" : ""));
    }
  }

  void listUnknown() const {
    std::vector<std::string> rows = unknown_;
    if (rows.size() >= mostUnknownListed) {
      rows.resize(mostUnknownListed);
      rows.back() = "At least 500 unknown students in this file.";
    }
    RunResultList({.title = format_.windowTitle,
                   .text = "Unable to find these students in this database:",
                   .printedTitle = format_.unknownTitle,
                   .rows = std::move(rows),
                   .none = "All Direct Certification records had a matching student in this database."});
  }

  void listCodesOfInterest() const {
    std::vector<std::string> rows;
    for (const Certified& child : file_.records)
      if (child.student && child.isOfInterest()) rows.push_back(format_.certifiedLine(child));
    showList("Students with codes of interest:", "Students with codes of interest", std::move(rows));
  }

  void showList(const char* text, const std::string& printed, std::vector<std::string> rows) const {
    RunResultList({.title = format_.windowTitle,
                   .text = text,
                   .printedTitle = "Import Direct Certification Data:   " + printed,
                   .rows = std::move(rows),
                   .none = "None."});
  }

  // Saves each separately, so that registers can keep selling.
  void certifyAll(Seconds1904 from) {
    Progress progress("Importing...", static_cast<int>(file_.records.size()));
    for (int n = 0; const Certified& child : file_.records) {
      progress.Set(n++);
      const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(child.student)];
      if (!child.student || !child.certifies() || BuildingIndexOfNumber(student.DbBuildingNumber) < 0) continue;
      SqlErrorList e;
      AllOrNothing certifying;
      const Rc locked =
          SqlLockRows(e, [&](SqlErrorList& errors) { return SqlLockRow_StudentLunch(errors, student.StuRefNum); });
      if (SqlSucceeded(locked)) {
        if (certify(student, from, certifying)) certified_.push_back(format_.certifiedLine(child));
      } else if (SqlStateToErrorCode(e) == SqlCode::Held) {
        inUse_.push_back(format_.certifiedLine(child) + "  " +
                         HeldText({names::StudentLunch, child.student, "the account"}) + ".");
      } else {
        return DisplaySqlError("An error occurred updating student Lunch Accounts.  Not all students were processed.",
                               e, SqlTextAlone);
      }
    }
  }

  bool certify(const StudentSummaryRecord& student, Seconds1904 from, AllOrNothing& certifying) const {
    std::optional<LunchAccount> account = LunchAccount::read(studentAccount(student));
    if (!account) return false;
    account->deleteFrom(LunchTransType::DirectCertification, from);
    account->apply({.letter = 'F', .from = from, .noteType = LunchTransType::DirectCertification, .noteDate = from},
                   *prices_);
    SqlErrorList e;
    if (saveAccounts(e, {&*account}) && SqlSucceeded(certifying.commit(e))) return true;
    DisplaySqlError("An error occurred updating student Lunch Accounts.  Not all students were processed.\n\n" +
                        FormatStudentName_LastFirst(student) + " has not been certified.",
                    e, SqlTextAlone);
    return false;
  }

  const CertificationFormat& format_;
  const std::unique_ptr<MealPricesRecord> prices_ = std::make_unique<MealPricesRecord>();
  CertificationFile file_;
  std::vector<std::string> unknown_, certified_, inUse_;  // lines of the lists
};
}  // namespace

void importCertifications(const CertificationFormat& format) { Import(format).run(); }

}  // namespace foodservice
