#include "office/maintenance/mass_change_dialog.h"

#include "office/maintenance/mass_change.h"
#include "office/student_data/entry_date_warning.h"
#include "platform/fields.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/named_students.h"
#include "students/records/student_records.h"

namespace {
constexpr ItemId valueItem = 1101;
constexpr int everyGrade = -1, lastGrade = 12, longestText = 255;

struct MassChangeRequest {
  int field = 0;  // among MassChangeFields
  std::string text;
  int grade = everyGrade;
  MassChange::Values values = MassChange::KeepStored;
  bool operator==(const MassChangeRequest&) const = default;
};

Fields<MassChangeRequest> dialogFields(const std::vector<MassChangeField>& offered) {
  std::vector<std::string> names, grades{"All"};
  for (const MassChangeField& field : offered) names.emplace_back(field.name);
  for (int grade = 0; grade <= lastGrade; ++grade) grades.push_back(std::to_string(grade));
  return Fields<MassChangeRequest>(
      {Field_Choice(2702, &MassChangeRequest::field, names, 0),
       Field_Text(valueItem, &MassChangeRequest::text, longestText),
       Field_Choice(2701, &MassChangeRequest::grade, grades, everyGrade),
       Field_Choice(2703, &MassChangeRequest::values, {"don't change it.", "overwrite it."})});
}

void propose(const MassChangeField& field, MassChangeRequest& request) {
  const std::string_view column = field.column;
  request.text = field.proposed;
  if (column == "GraduationDate") request.grade = lastGrade;
  if (column == "EntryDateSchool") WarnOfEntryDates();
}

// The value for the field; none: canceled.
std::optional<Value> MassChangeFieldsDialog(const std::vector<MassChangeField>& offered, MassChangeRequest& request) {
  const DlgScope dialog(339);
  Fields<MassChangeRequest> fields = dialogFields(offered);
  fields.Show(request);
  DlgItem_SelectText(valueItem);
  Win_Show(dialog);
  for (;;) {
    const int before = request.field;
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (!fields.Accept(hit, request) || (hit != OK && request.field == before)) continue;
    const MassChangeField& field = offered[static_cast<std::size_t>(request.field)];
    if (hit != OK)
      propose(field, request);
    else if (const auto value = field.valueOf(request.text))
      return value;
    else
      DlgItem_Refuse(valueItem, field.refused);
    fields.Replace(request);
    DlgItem_SelectText(valueItem);
  }
}

bool refresh() {
  if (!RefreshMemoryList()) QuitFlag = true;
  return !QuitFlag;
}
// Locks the students to count them, and again to change them, so that nobody waits for the user's answer.
void MassChange_Run(const MassChangeField& field, const Value& value, const MassChangeRequest& request) {
  const std::string grades = request.grade == everyGrade ? "All Grades" : Fmt("Grade %d", request.grade);
  for (int confirmed = -1; refresh();) {
    std::optional<AllOrNothing> changing(std::in_place);
    SqlErrorList e;
    MassChange change(field, value, request.values);
    Rc rc = change.select(e, request.grade == everyGrade ? AllGrades : request.grade);
    const bool applies = SqlSucceeded(rc) && change.students() == confirmed;
    if (applies) rc = change.apply(e);
    const bool isKept = applies && SqlSucceeded(rc) && changing->keep();
    changing.reset();
    if (!SqlSucceeded(rc))
      return WarningBox("An error occurred changing the students.  Nobody was changed.\n\n" + e.message);

    const std::string what =
        Fmt("%s to %s for %d students in %s.", field.plural, request.text.c_str(), change.students(), grades.c_str());
    if (isKept && change.heldByOthers().empty())
      DoneBox("Changed " + what);
    else if (isKept)
      WarningBox("Changed " + what + OthersAreEditing + NamesOfStudents(change.heldByOthers()));
    if (applies) return;
    if (Alert_Question(Alert::ChangeMany, {"change " + what}) != Answer::Yes) return;
    confirmed = change.students();
  }
}
}  // namespace

void MassChangeFieldsCommand() {
  const std::vector<MassChangeField> offered = MassChangeFields();
  MassChangeRequest request{.text = offered.front().proposed};
  while (const std::optional<Value> value = QuitFlag ? std::nullopt : MassChangeFieldsDialog(offered, request))
    MassChange_Run(offered[static_cast<std::size_t>(request.field)], *value, request);
  refresh();
}
