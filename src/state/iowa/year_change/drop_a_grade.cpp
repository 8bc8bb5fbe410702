// Window: drops a whole grade that goes to school in another district, before the first day.
#include "platform/progress.h"
#include "session/codes/code_items.h"
#include "session/codes/entry_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/student_index.h"
#include "state/iowa/iowa_commands.h"
#include "state/reported_students.h"
#include "students/records/enrollment_changes.h"

namespace {
constexpr int form = 527, gradesMenu = 2200, wholeGradeSharing = 10;
constexpr ItemId locationItem = 1103, dayItem = 2501, exitItem = 2701, gradeItem = 2702, destinationItem = 2703;

struct DropAGradeRequest : EnrollmentHistoryRecord {
  int gradePosition = 1;  // the grade + 1
  bool operator==(const DropAGradeRequest&) const = default;
};

Field<DropAGradeRequest> locationField() {
  Field<DropAGradeRequest> field = Field_Text(locationItem, &DropAGradeRequest::DestinationLocation, 16);
  field.take = [](DropAGradeRequest& request) {
    const std::string typed = DlgItem_GetText(locationItem);
    const bool valid = typed.size() == 4 || typed.size() == 8;
    if (valid) request.DestinationLocation = typed;
    return valid || !NeedsDestinationLocation_IA(DestinationCode_IA().at(Combo_GetSelection(destinationItem)));
  };
  field.refused = "Please enter a valid school, college, AEA, state, or other valid destination location code.";
  return field;
}

std::vector<int> membersOfGrade(int grade) {
  std::vector<int> students = StuIndex_BuildForGrade(grade, true);
  std::erase_if(students, [](int recordNumber) { return !MemoryList[recordNumber].IsMember; });  // have already left
  return students;
}

bool isThereAnybody(const DropAGradeRequest& request) {  // false: the user has been told
  const int grade = request.gradePosition - 1;
  if (!RefreshMemoryList()) return false;
  if (!membersOfGrade(grade).empty()) return true;
  WarningBox(Fmt("This building has no students in grade %d.", grade));
  DlgItem_SelectText(gradeItem);
  return false;
}

bool DropAGradeDialog_IA(DropAGradeRequest& request, const std::string& firstDay) {
  const DlgScope dialog(form);
  DlgItem_SetText(dayItem, firstDay);
  Fields<DropAGradeRequest> fields(
      {Field_Popup(gradeItem, gradesMenu, &DropAGradeRequest::gradePosition),
       Field_Code(exitItem, &DropAGradeRequest::ExitCode, WithdrawalCodeOrNone),
       Field_Code(destinationItem, &DropAGradeRequest::DestinationCode, DestinationCode_IA), locationField()});
  fields.Show(request);
  DlgItem_Enable(locationItem, false);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (!fields.Accept(hit, request)) continue;
    if (hit == OK && isThereAnybody(request)) return true;
    const bool needsLocation = NeedsDestinationLocation_IA(request.DestinationCode);
    if (!needsLocation) {
      request.DestinationLocation = "";
      fields.Replace(request);
    }
    DlgItem_Enable(locationItem, needsLocation);
    DlgItem_Enable(OK, request.ExitCode == wholeGradeSharing);
  }
}

int dropAll(const std::vector<int>& students, const EnrollmentHistoryRecord& exit) {  // number of histories written
  Progress progress("Dropping students...", static_cast<int>(students.size()));
  int histories = 0;
  for (int done = 0; const int recordNumber : students) {
    progress.Set(done++);
    DropStudentRun({.recordNumber = recordNumber, .day = 0, .code = exit.ExitCode, .history = exit}, &histories);
  }
  return histories;
}
}  // namespace

void DropAGradeCommand_IA() {
  std::string firstDay;
  DropAGradeRequest request;
  request.ExitCode = wholeGradeSharing;
  if (!states::mayChangeStateData() || !FormatSchoolDay(firstDay, 1) || !DropAGradeDialog_IA(request, firstDay)) return;
  const int grade = request.gradePosition - 1;
  const std::vector<int> students = membersOfGrade(grade);
  const std::string question =
      Fmt("All %d students in grade %d leave on %s.  Their attendance will no longer count.\n\nDrop them?",
          static_cast<int>(students.size()), grade, firstDay.c_str());
  if (Alert_Question(Alert::YesNo, {question}) != Answer::Yes) return;
  if (const int histories = dropAll(students, request))
    WarningBox(Fmt("%d students in grade %d had an enrollment history record created for %s", histories, grade,
                   firstDay.c_str()));
}
