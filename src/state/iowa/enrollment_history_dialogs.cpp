#include "state/iowa/enrollment_history_dialogs.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/lists.h"
#include "session/codes/code_items.h"
#include "session/codes/entry_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/student_codes.h"
#include "state/iowa/iowa_enrollment_fields.h"
#include "state/iowa/student_history.h"

namespace {
using Stay = EnrollmentHistoryRecord;

// A stay as text

template <auto Member, const CodeTable& Table>
std::string code(const Stay& s) {
  return Table().text(s.*Member);
}
template <auto Member, const CodeTable& Table>
std::string described(const Stay& s) {
  return Table().desc(s.*Member);
}
template <auto Member>
std::string date(const Stay& s) {
  return Date_ToText(s.*Member);
}
template <auto Member>
std::string number(const Stay& s) {
  return std::to_string(s.*Member);
}
template <auto Member>
std::string location(const Stay& s) {
  return PadLocationCode_IA(s.*Member, 8);
}
template <auto Member>
std::string text(const Stay& s) {
  return (s.*Member).str();
}
std::string fte(const Stay& s) { return Num_DecimalText(s.FTE, 2); }
std::string exitCode(const Stay& s) { return WithdrawalCode().desc(s.ExitCode); }
std::string jrSrRule(const Stay& s) { return s.JrSrRule ? "Y" : "N"; }

constexpr auto entryCode = described<&Stay::EntryCode, EnrollmentCode>;
constexpr auto destination = described<&Stay::DestinationCode, DestinationCode_IA>;

struct Row : Stay {
  int place = 0;
};
std::string place(const Row& r) { return std::to_string(r.place); }

using Columns = std::vector<ListColumn<Row>>;
// clang-format off
const Columns listed{
    {"#", 2, Align::Right, place},
    {"Entry\nDate", 10, {}, date<&Stay::EntryDate>},
    {"Entry\nCode", 10, {}, entryCode},
    {"Entry\nType", 5, {}, text<&Stay::EntryType>},
    {"Res\nDist", 4, {}, number<&Stay::ResidentDistrict>},
    {"Res\nCnty", 3, {}, number<&Stay::ResidentCounty>},
    {"FTE", 4, {}, fte},
    {"Fstr\nCare", 2, {}, code<&Stay::FosterCare, FosterCare_IA>},
    {"Serv Prov\n/ Facility", 10, {}, text<&Stay::ServiceProviderOrFacility>},
    {"S/F\nType", 2, {}, code<&Stay::ServiceOrFacilityType, ServiceFacilityType_IA>},
    {"CPI\nDual", 2, {}, code<&Stay::CpiDualEnrollment, CPIDualEnrollment_IA>},
    {"Nonpub\nSch#", 10, {}, text<&Stay::NonPublicSchoolNumber>},
    {"Acct\nDist", 10, {}, location<&Stay::AccountableDistrict>},
    {"IEP\nLev", 2, {}, code<&Stay::IepLevel, LevelIToIII_IA>},
    {"JrSr\nRule", 2, {}, jrSrRule},
    {"Exit\nDate", 10, {}, date<&Stay::ExitDate>},
    {"Exit\nCode", 10, {}, exitCode},
    {"Dest\nCode", 9, {}, destination},
    {"Dest\nLoc", 10, {}, location<&Stay::DestinationLocation>},
    {"Rec Ed\nServices", 2, {}, code<&Stay::ReceivedEducationalService, ReceivingEdServices_IA>}};
const Columns printed{
    {"#", 3, Align::Right, place},
    {"Date", 8, {}, date<&Stay::EntryDate>, "Entry"},
    {"Code", 18, {}, entryCode, "Entry"},
    {"Type", 6, {}, text<&Stay::EntryType>, "Entry"},
    {"Dist", 5, {}, number<&Stay::ResidentDistrict>, "Resident"},
    {"Cty", 4, {}, number<&Stay::ResidentCounty>, "Resident"},
    {"FTE", 4, {}, fte},
    {"Fstr\nCare", 5, {}, code<&Stay::FosterCare, FosterCare_IA>},
    {"Service\nPr/Fac", 9, {}, text<&Stay::ServiceProviderOrFacility>},
    {"S/F\nType", 5, {}, code<&Stay::ServiceOrFacilityType, ServiceFacilityType_IA>},
    {"CPI\nDuEn", 5, {}, code<&Stay::CpiDualEnrollment, CPIDualEnrollment_IA>},
    {"Nonpublic\nSchool #", 9, {}, text<&Stay::NonPublicSchoolNumber>},
    {"Account\nDistrict", 9, {}, location<&Stay::AccountableDistrict>},
    {"Date", 8, {}, date<&Stay::ExitDate>, "Exit"},
    {"Code", 15, {}, exitCode, "Exit"},
    {"Code", 18, {}, destination, "Destination"},
    {"Loc", 9, {}, location<&Stay::DestinationLocation>, "Destination"},
    {"Rec\nSrv", 4, {}, code<&Stay::ReceivedEducationalService, ReceivingEdServices_IA>},
    {"IEP\nLev", 4, {}, code<&Stay::IepLevel, LevelIToIII_IA>},
    {"JR\nSR", 3, {}, jrSrRule}};
const Columns filed{
    {"Entry Date", 0, {}, date<&Stay::EntryDate>},
    {"Entry Code", 0, {}, entryCode},
    {"Resident District", 0, {}, number<&Stay::ResidentDistrict>},
    {"Resident County", 0, {}, number<&Stay::ResidentCounty>},
    {"FTE", 0, {}, fte},
    {"Foster Care", 0, {}, described<&Stay::FosterCare, FosterCare_IA>},
    {"Service Provider or Facility", 0, {}, text<&Stay::ServiceProviderOrFacility>},
    {"Service or Facility Type", 0, {}, described<&Stay::ServiceOrFacilityType, ServiceFacilityType_IA>},
    {"CPI Dual Enrollment", 0, {}, described<&Stay::CpiDualEnrollment, CPIDualEnrollment_IA>},
    {"Nonpublic School Number", 0, {}, text<&Stay::NonPublicSchoolNumber>},
    {"Accountable District", 0, {}, location<&Stay::AccountableDistrict>},
    {"Exit Date", 0, {}, date<&Stay::ExitDate>},
    {"Exit Code", 0, {}, exitCode},
    {"Destination Code", 0, {}, destination},
    {"Destination Location", 0, {}, location<&Stay::DestinationLocation>},
    {"ReceivedEducational Services", 0, {}, described<&Stay::ReceivedEducationalService, ReceivingEdServices_IA>}};
// clang-format on

// Editing one stay

constexpr ItemId entryDate = 1101, exitDate = 1102, destinationLocation = 1103, destinationCode = 2703,
                 receivingServices = 2710;

EnrollmentField dateField(ItemId item, Seconds1904 Stay::*member, bool blank) {
  return Field_Date(item, member, {.year = CurrentSchoolYear, .blank = blank});
}

// Students who are still here leave through Drop Students, not in this dialog.
std::string dropInstead(const char* purpose) {
  return Fmt(
      "Enrollment History records are automatically updated when a student is dropped, added, or re-entered.  "
      "Please use the Drop Students screen to %s",
      purpose);
}

// Refuses a date that attendance would change back the next time.
EnrollmentField entryDateField(Seconds1904 firstDay) {
  EnrollmentField field = dateField(entryDate, &Stay::EntryDate, false);
  if (!firstDay) return field;
  const auto isOtherDay = [=, take = field.take](Stay typed) { return take(typed) && typed.EntryDate != firstDay; };
  field.take = [=, take = field.take](Stay& stay) { return !isOtherDay({}) && take(stay); };
  field.why = [=, why = field.why] {
    return isOtherDay({})
               ? Fmt("In attendance, this student is a member from %s.  The enrollment must begin on that day.  "
                     "Please use the Add Student screen to change it.",
                     Date_ToText(firstDay).c_str())
               : why();
  };
  return Field_PutBack(field);
}

EnrollmentField exitDateField(const Stay& record) {
  EnrollmentField field = dateField(exitDate, &Stay::ExitDate, true);
  if (record.ExitDate) return field;
  field.take = [](Stay&) { return Str_RemoveBlanks(DlgItem_GetText(exitDate)).empty(); };
  field.why = [] { return dropInstead("establish an Exit Date."); };
  return Field_PutBack(field);
}

EnrollmentField exitCodeField(const Stay& record) {
  EnrollmentField field = Field_Code(2702, &Stay::ExitCode, WithdrawalCodeOrNone);
  field.take = [take = field.take, isOpen = record.ExitCode == 0](Stay& stay) {
    Stay chosen = stay;
    take(chosen);
    if (chosen == stay) return true;
    if (isOpen) return false;
    if (!NeedsReceivingEdServices_IA(chosen.ExitCode))
      chosen.ReceivedEducationalService = static_cast<std::uint8_t>(ReceivingEdServices_IA().standardCode());
    stay = chosen;
    return true;
  };
  field.refused = dropInstead("specify an Exit Code.");
  return Field_PutBack(field);
}

std::vector<EnrollmentField> fieldsOf(const Stay& record, Seconds1904 firstDay,
                                      const EnrollmentField& destinationField) {
  return {entryDateField(firstDay),
          Field_Code(2701, &Stay::EntryCode, EnrollmentCode),
          Field_Code(2712, &Stay::EntryType, EntryType_IA),
          Field_Number(1104, &Stay::ResidentDistrict, 0, 999'999'999),
          Field_ResidentCounty(1105),
          Field_Fte(1106),
          Field_Code(2708, &Stay::FosterCare, FosterCare_IA),
          Field_Facility(1107),
          Field_Code(2711, &Stay::ServiceOrFacilityType, ServiceFacilityType_IA),
          Field_Code(2709, &Stay::CpiDualEnrollment, CPIDualEnrollment_IA),
          Field_NonpublicSchool(1113),
          Field_AccountableDistrict(1112),
          exitDateField(record),
          exitCodeField(record),
          destinationField,
          Field_Destination(destinationLocation),
          Field_Code(receivingServices, &Stay::ReceivedEducationalService, ReceivingEdServices_IA)};
}

bool EditEnrollmentHistoryRecordDialog(Stay& record, Seconds1904 firstDay) {
  const DlgScope dialog(550);
  Stay stay = record;
  stay.AccountableDistrict = location<&Stay::AccountableDistrict>(record);
  const EnrollmentField destinationField = Field_Code(destinationCode, &Stay::DestinationCode, DestinationCode_IA);
  Fields<Stay> fields(fieldsOf(record, firstDay, destinationField));
  fields.Show(stay);
  DlgItem_SelectText(entryDate);
  for (;;) {
    DlgItem_Enable(receivingServices, NeedsReceivingEdServices_IA(stay.ExitCode));
    DlgItem_Enable(destinationLocation, NeedsDestinationLocation_IA(stay.DestinationCode));
    const ItemId hit = Dlg_Modal();
    const Stay before = stay;
    // A half-typed location is not checked yet: another destination may make it unnecessary.
    if (hit == destinationCode && DlgItem_GetText(destinationLocation) != stay.DestinationLocation.view())
      destinationField.take(stay);
    else if (!fields.Accept(hit, stay))
      continue;
    if (hit == Cancel) return false;
    if (hit == OK) {
      record = stay;
      return true;
    }
    if (stay.ExitCode != before.ExitCode) fields.Update(stay);
    if (stay.DestinationCode != before.DestinationCode && !NeedsDestinationLocation_IA(stay.DestinationCode)) {
      stay.DestinationLocation = "";
      fields.Replace(stay);
    }
  }
}

std::string toDelete(const Stay& stay) {
  return "the enrollment from " + Date_ToText(stay.EntryDate) +
         (stay.ExitDate ? " to " + Date_ToText(stay.ExitDate) : std::string());
}

std::vector<Row> rowsOf(const std::vector<Stay>& history) {
  std::vector<Row> rows;
  for (const Stay& stay : history) rows.push_back({stay, static_cast<int>(rows.size()) + 1});
  return rows;
}
}  // namespace

// Stays begin and end in Add, Drop and Re-enter Student.
bool EditEnrollmentHistoryDialog(std::vector<Stay>& edited, StudentSummaryRecord& student,
                                 const std::function<Seconds1904(const std::vector<Stay>&)>& firstDay) {
  constexpr ItemId stays = 2602, edit = 1062, remove = 1063, print = 1064, up = 1065, down = 1066, returnKey = 98;
  const DlgScope dialog(408);
  std::vector<Stay> history = edited;
  auto county = student.County;
  RowList<Row> list(stays, listed, {.doubleClick = edit});
  List_SetNone(list, "No enrollment history");
  Dlg_MapKey(Key::Return, returnKey, stays);
  const auto show = [&](int selected) {
    list.Show(rowsOf(history));
    List_SelectRow(list, selected);
    if (selected < 0) DlgItem_SelectText(stays);  // the button that had the focus turns gray
  };
  show(-1);
  for (bool changed = false;;) {
    for (const ItemId ofRow : {edit, remove, up, down}) DlgItem_Enable(ofRow, list.Selected());
    ItemId hit = Dlg_Modal();
    const int row = List_FirstSelected(list);
    if (hit == returnKey) hit = row < 0 ? OK : edit;
    if (hit == Cancel) {
      const Leaving leaving = AskSaveChanges(changed, [] { return true; });
      if (leaving == Leaving::Unsaved) return false;
      if (leaving == Leaving::Saved) hit = OK;
    }
    const int other = hit == up ? row - 1 : row + 1;
    const auto stay = history.begin() + std::max(row, 0);
    switch (hit) {
      case OK:
        edited = history;
        student.County = county;
        return changed;
      case print:
        StudentHistory<Row>{"Enrollment", printed, filed, {.landscape = true, .bodyPoints = 8}}.preview(student,
                                                                                                        list.Rows());
        break;
      case edit:
        if (EditEnrollmentHistoryRecordDialog(*stay, firstDay ? firstDay(history) : 0)) {
          if (stay + 1 == history.end()) county = stay->ResidentCounty;  // the last one has the current home
          changed = true;
        }
        show(-1);
        break;
      case remove:
        if (Alert_Question(Alert::Delete, {toDelete(*stay)}) != Answer::Yes) break;
        history.erase(stay);
        changed = true;
        show(-1);
        break;
      case up:
      case down:
        if (other < 0 || other >= std::ssize(history)) {
          Sound_Beep();
          break;
        }
        std::iter_swap(stay, history.begin() + other);
        changed = true;
        show(other);
        break;
    }
  }
}
