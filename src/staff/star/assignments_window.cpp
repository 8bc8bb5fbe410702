#include "staff/star/assignments_window.h"

#include <algorithm>

#include "platform/lists.h"
#include "staff/assignment_courses.h"
#include "staff/star/record_editor.h"
#include "staff/star/staff_fields.h"
#include "students/windows/navigator.h"

namespace staff {
namespace {
constexpr int form = 190, noRow = -1;
constexpr ItemId findField = 1101, firstField = 1102, assignmentList = 2601;
constexpr ItemId nameLabel = 2501, socialSecurityLabel = 2502, fileFolderLabel = 2503, busyLabel = 2701;

struct Row : StaffAssignmentRec {
  int number = 0;
  std::string course = {};
};

const std::vector<ListColumn<Row>> columns{
    {"", 3, Align::Right, [](const Row& row) { return std::to_string(row.number); }},
    {"Assign Code", 12, Align::Left, [](const Row& row) { return Fmt("%06d", row.AssignCode); }},
    {"Pupils", 7, Align::Right, [](const Row& row) { return std::to_string(row.NumberOfPupils); }},
    {"(Course)", 0, Align::Left, &Row::course},
    {"(Period)", 9, Align::Right,
     [](const Row& row) { return row.FromCourseNum ? std::to_string(row.FromPeriodNum) : ""; }}};

class AssignmentsWindow {
 public:
  explicit AssignmentsWindow(std::vector<LicensedStaffRec> people)
      : people_(std::move(people)),
        navigator_({.count = [this] { return static_cast<int>(people_.size()); },
                    .leave = [this] { return editor_.leave() != Leaving::Stay; },
                    .preview = [this](int position) { showHead(people_[position - 1]); },
                    .show = [this](int) { return showPerson(); },
                    .key = [this](int position) { return StaffNameKey(people_[position - 1]); }},
                   position_, findField, ScrollBar) {
    List_SetNone(list_, "No assignments");
  }

  void run() {
    if (navigator_.Go(1) == Navigator::Close) return;
    Win_Show(dialog_);
    DlgItem_SelectText(findField);
    do {
      editor_.enableButtons();
      List_SelectRow(list_, shownRow_);
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    if (!editor_.accept(hit)) return Then::Stay;
    if (const Navigator::Did did = navigator_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (hit == OK) return editor_.leave({}) == Leaving::Stay ? Then::Stay : Then::Close;
    if (hit == SaveButton && editor_.save()) return showAndFocusList(editor_.record().Index);
    if (hit == AddButton && editor_.leave() != Leaving::Stay) return addNew();
    if (hit == DeleteButton) return remove();
    if (hit == assignmentList && list_.Selected() && List_FirstSelected(list_) != shownRow_) return goToSelected();
    return Then::Stay;
  }

  int person() const { return people_[position_ - 1].Index; }

  static void showHead(const LicensedStaffRec& person) {
    DlgItem_SetTextNoFocus(nameLabel, person.StaffLastName.str() + ", " + person.StaffFirstName.str() + " " +
                                          person.StaffMiddleName.str());
    DlgItem_SetTextNoFocus(socialSecurityLabel, person.SSN);
    DlgItem_SetTextNoFocus(fileFolderLabel, std::to_string(person.FileFolderNum));
  }

  bool showPerson() {
    std::optional<LicensedStaffRec> stored;
    if (!ReadStaffRecord(person(), stored)) return false;
    showHead(stored.value_or(LicensedStaffRec{}));
    DlgItem_Show(busyLabel, !stored);
    if (!stored) {
      Sound_Beep();
      for (const ItemId label : {nameLabel, fileFolderLabel}) DlgItem_SetTextNoFocus(label, "");
    }
    return showAssignments() == Then::Stay;
  }

  bool fillList(std::optional<StaffAssignmentRec> unsaved = {}) {
    auto assignments = ReadStaffAssignmentsOfStaff(person());
    if (!assignments) return false;
    if (unsaved) assignments->push_back(*unsaved);
    std::vector<Row> rows;
    for (const StaffAssignmentRec& assignment : *assignments)
      rows.push_back({assignment, static_cast<int>(rows.size()) + 1, courses_.nameOf(assignment)});
    list_.Show(std::move(rows));
    return true;
  }

  Then showAssignments(std::optional<int> wanted = {}) {  // otherwise the first
    editor_.showNothing();
    shownRow_ = noRow;
    if (!fillList()) return Then::Close;
    const std::vector<Row>& rows = list_.Rows();
    if (rows.empty()) return Then::Stay;
    const auto found = std::ranges::find_if(rows, [&](const Row& row) { return row.Index == wanted; });
    shownRow_ = found == rows.end() ? 0 : found->number - 1;
    return editor_.show(rows[shownRow_].Index) ? Then::Stay : Then::Close;
  }

  Then showAndFocusList(std::optional<int> wanted = {}) {  // the field or button that had the focus turns gray
    DlgItem_SelectText(assignmentList);
    return showAssignments(wanted);
  }

  Then goToSelected() {
    const int wanted = list_.Selected()->Index;
    const bool clicked = Dlg_Event().what != DlgEvent::KeyPress;
    if (editor_.leave() == Leaving::Stay) return Then::Stay;
    const Then then = showAssignments(wanted);
    DlgItem_SelectText(clicked ? firstField : assignmentList);
    return then;
  }

  Then remove() {
    const Row& row = list_.Rows()[shownRow_];
    const std::string what = Fmt("#%d, %06d (this assignment record)", row.number, row.AssignCode);
    return Alert_Question(Alert::Delete, {what}) == Answer::Yes && editor_.remove() ? showAndFocusList() : Then::Stay;
  }

  Then addNew() {
    editor_.showNew(NewAssignment(person()));
    if (!fillList(editor_.record())) return Then::Close;
    shownRow_ = static_cast<int>(list_.Rows().size()) - 1;
    DlgItem_SelectText(firstField);
    return Then::Stay;
  }

  DlgScope dialog_{form};
  RecordEditor<StaffAssignmentRec> editor_{AssignmentFields()};
  RowList<Row> list_{assignmentList, columns};
  AssignmentCourses courses_;
  std::vector<LicensedStaffRec> people_;
  int position_ = 1, shownRow_ = noRow;
  Navigator navigator_;
};
}  // namespace
}  // namespace staff

void OpenStaffAssignmentsWindow() {
  if (!MayRead(Right::StateReporting) || !LoadCourseData()) return;
  std::optional<std::vector<LicensedStaffRec>> people = ReadLicensedStaffList();
  if (!people) return;
  if (people->empty()) return WarningBox("No Lic Staff members.\n\nUse 'Edit Lic Staff' option.");
  staff::AssignmentsWindow(std::move(*people)).run();
}
