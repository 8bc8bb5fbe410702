#include "office/enrollment/add_student_dialog.h"

#include "session/codes/code_items.h"
#include "session/codes/entry_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/student_codes.h"
#include "state/iowa/iowa_enrollment_fields.h"
#include "students/district_defaults.h"
#include "students/student_picker.h"

namespace {
constexpr ItemId find = 1102, list = 2601, dayNumber = 1101, dayText = 2501, residentDistrict = 1103;

struct Entry : EnrollmentHistoryRecord {
  std::int16_t code = 0;
  bool operator==(const Entry&) const = default;
};

Fields<Entry> fieldsOfState() {
  using History = EnrollmentHistoryRecord;
  std::vector<Field<Entry>> elsewhere{Field_Code(2701, &Entry::code, EntryCodeOfNewStudents)};
  std::vector<Field<Entry>> iowa{Field_Code(2702, &History::EntryCode, EnrollmentCode),
                                 Field_Code(2712, &History::EntryType, EntryType_IA),
                                 Field_Number(residentDistrict, &History::ResidentDistrict, 0, 99999),
                                 Field_ResidentCounty(1104),
                                 Field_Fte(1105),
                                 Field_Code(2707, &History::FosterCare, FosterCare_IA),
                                 Field_Facility(1106),
                                 Field_Code(2708, &History::ServiceOrFacilityType, ServiceFacilityType_IA),
                                 Field_Code(2709, &History::CpiDualEnrollment, CPIDualEnrollment_IA),
                                 Field_NonpublicSchool(1110),
                                 Field_AccountableDistrict(1111)};
  for (const Field<Entry>& other : StateSelector == Iowa ? elsewhere : iowa) DlgItem_Hide(other.item);
  return Fields<Entry>(StateSelector == Iowa ? std::move(iowa) : std::move(elsewhere));
}

Entry proposed(const EnrollmentRequest& request) {
  Entry entry;
  entry.code = static_cast<std::int16_t>(request.code);
  entry.EntryCode = static_cast<std::uint8_t>(AdjustEntryCodeForBuilding(1));
  entry.EntryType = request.history.EntryType;
  entry.FTE = 100;
  entry.FosterCare = static_cast<std::uint8_t>(FosterCare_IA().at(1));
  entry.CpiDualEnrollment = static_cast<std::uint8_t>(CPIDualEnrollment_IA().standardCode());
  entry.ServiceOrFacilityType = static_cast<std::uint8_t>(ServiceFacilityType_IA().standardCode());
  return entry;
}

void AddStudent_SetResidentDefaults(Entry& entry) {
  entry.ResidentDistrict = StudentDataRuleValue();
  entry.ResidentCounty = 0;
}

// Only Iowa records an entry on the first day: elsewhere such a student has simply been there from the start.
void showDay(const SchoolCalendar& calendar, bool hasStudent) {
  const int day = DlgItem_GetNumber(dayNumber);
  const bool isDay = day >= 1 && day <= SchoolDayCount;
  DlgItem_SetText(dayText, isDay ? calendar.text(day, 3) : "");
  DlgItem_Enable(OK, hasStudent && isDay && (day > 1 || StateSelector == Iowa));
}

bool hasDate(const SchoolCalendar& calendar, int day) {
  if (calendar.date(day)) return true;
  WarningBox(
      "The Day Name was not defined for the day number you specified. Please edit Day Names from the Days menu of the "
      "Attendance module before Adding a Student.");
  DlgItem_SelectText(dayNumber);
  return false;
}
}  // namespace

bool AddStudentDialog(EnrollmentRequest& request) {
  SqlErrorList e;
  const auto calendar = SchoolCalendar::load(e);
  if (!calendar) {
    DisplaySqlError("An error occurred reading a day name.", e);
    return false;
  }
  const DlgScope dialog(141);
  CellList students = StudentPicker_Fill(list, find);
  List_SetNone(students, "No students");
  List_SelectRow(students, 0);
  Fields<Entry> fields = fieldsOfState();
  Entry entry = proposed(request);
  AddStudent_SetResidentDefaults(entry);
  fields.Show(entry);
  showDay(*calendar, false);
  Win_Show(dialog);
  DlgItem_SelectText(find);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (!fields.Accept(hit, entry)) continue;
    if (hit == list) {
      DlgItem_SetTextNoFocus(find, "");
      if (List_FirstSelected(students) < 0) List_SelectRow(students, 0);
    }
    if (hit == list || StudentPicker_TypeAhead(students, find, hit)) {
      AddStudent_SetResidentDefaults(entry);
      fields.Update(entry);
    }
    const int student = StudentPicker_Selected(students), day = DlgItem_GetNumber(dayNumber);
    showDay(*calendar, student != 0);
    if (hit != OK || !hasDate(*calendar, day)) continue;
    request = {student, day, entry.code, entry};
    return true;
  }
}

void AddStudentCommand() {
  EnrollmentRequest request{.code = EntryCodeOfNewStudents().standardCode()};
  if (AddStudentDialog(request)) AddStudentRun(request);
}
