#include "foodservice/eligibility/missing_applications.h"

#include <algorithm>
#include <memory>
#include <ranges>

#include "foodservice/accounts/account_dialogs.h"
#include "foodservice/eligibility/free_and_reduced.h"
#include "foodservice/status/contact_status.h"
#include "platform/lists.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/lunch_records.h"
#include "students/student_values.h"

namespace {
using namespace foodservice;

constexpr ItemId listItem = 2601, printButton = 1061, changeButton = 1062, selectAllButton = 1063;

struct Row {
  int recordNumber;
  char status;
  const StudentSummaryRecord& student() const { return MemoryList[static_cast<std::size_t>(recordNumber)]; }
};

const std::vector<ListColumn<Row>> columns{
    {"#", 10, Align::Right, [](const Row& row) { return std::to_string(row.student().StudentID); }},
    {"Grade", 6, Align::Right, [](const Row& row) { return GradeCodeText(row.student().Grade); }},
    {"Name", 36, Align::Left, [](const Row& row) { return FormatStudentName_LastFirstM(row.student()); }},
    {"Status", 0, Align::Left, [](const Row& row) {
       return row.status == 'F' ? "Free" : row.status == 'R' ? "Reduced" : "Changed to Paying";
     }}};

std::vector<Row> withoutApproval(const FreeAndReduced& all) {
  using namespace LunchTransType;
  const auto approved = [&](AccountKey account) {
    return all.has(account, {ApprovedForFree, ApprovedForReduced, DirectCertification});
  };
  std::vector<Row> rows;
  for (const RunStudent& student : all.students) {
    const std::uint32_t family = LunchContactOf(*student.contacts);
    if (!(family && approved(familyAccount(family))) && !approved(studentAccount(*student.summary)) &&
        BuildingIndexOfNumber(student.summary->DbBuildingNumber) >= 0)
      rows.push_back({student.slot, student.lunch->LunchStatus});
  }
  return rows;
}

void print(const std::vector<Row>& rows) {
  TableReport<Row> report(columns, {.name = "Missing Application Check",
                                    .titles = {"  Free/Reduced Students without an Approved Application:"}});
  report.add(rows);
  report.print();
}

void tellSettled(const std::vector<Row>& students) {
  constexpr std::size_t mostNamed = 10;
  if (students.empty()) return;
  std::string text =
      "Another user has approved an application or changed the status since the list was made.  These students "
      "stay as they are:\n";
  for (const Row& row : students | std::views::take(mostNamed))
    text += "\n" + FormatStudentName_LastFirst(row.student());
  if (students.size() > mostNamed) text += Fmt("\nand %zu others", students.size() - mostNamed);
  WarningBox(text);
}

void ChangeSelectedToPaying(RowList<Row>& list) {
  const auto prices = std::make_unique<MealPricesRecord>();
  if (!MayChangeLunchStatus()) return;
  if (!ReadMealPrices(*prices))
    return WarningBox("An error occurred reading Meal Price information.  Please try again.");
  const std::vector<int> selected = List_SelectedRows(list);
  const std::optional<Seconds1904> from = StatusChangeEffectiveDateDialog({.title = "Status Change Effective Date"});
  if (!from) return;
  const std::string question = Fmt("Do you want to change the selected student%s to %s, effective %s?",
                                   selected.size() > 1 ? "s" : "", "Full Price Meals", Date_ToText(*from).c_str());
  if (Alert_Question(Alert::YesNo, {question}) != Answer::Yes) return;

  const std::optional<FreeAndReduced> latest = FreeAndReduced::load();
  if (!latest) return;
  const std::vector<Row> stillWithout = withoutApproval(*latest);
  std::vector<Row> rows = list.Rows(), settled;  // by another user, while the list was shown
  {
    Progress progress("Changing lunch statuses...", static_cast<int>(selected.size()), true);
    for (int done = 0; const int n : selected) {
      if (!progress.Set(done++)) break;
      Row& row = rows[static_cast<std::size_t>(n)];
      if (row.status == 'P') continue;
      if (!std::ranges::count(stillWithout, row.recordNumber, &Row::recordNumber))
        settled.push_back(row);
      else if (ChangeStudentLunchStatus(row.recordNumber, {.letter = 'P', .from = *from}, *prices))
        row.status = 'P';
    }
  }
  std::erase_if(rows,
                [&](const Row& row) { return std::ranges::count(settled, row.recordNumber, &Row::recordNumber) > 0; });
  list.Show(std::move(rows));
  tellSettled(settled);
}
}  // namespace

void MissingApplicationCheck() {
  const std::optional<FreeAndReduced> all = FreeAndReduced::load();
  if (!all) return;
  std::vector<Row> rows = withoutApproval(*all);
  const char* none = "No students are without an approved application.";
  if (rows.empty()) WarningBox(none);

  const DlgScope dialog(528);
  RowList<Row> list(listItem, columns);
  List_AllowMore(list);
  List_SetNone(list, none);
  Dlg_MapKey(Key::Ctrl + 'A', selectAllButton);
  for (const ItemId button : {printButton, selectAllButton}) DlgItem_Enable(button, !rows.empty());
  DlgItem_Enable(changeButton, false);
  list.Show(std::move(rows));
  Win_Show(dialog);
  for (ItemId hit = Dlg_Modal(); hit != OK; hit = Dlg_Modal()) {
    if (hit == printButton) print(list.Rows());
    if (hit == changeButton) ChangeSelectedToPaying(list);
    for (int row = 0; hit == selectAllButton && row < List_CountRows(list); ++row) List_SetSelect(list, row, true);
    DlgItem_Enable(changeButton, List_FirstSelected(list) >= 0);
  }
}
