#include "students/enrollment_history_dialogs.h"

#include <utility>

#include "platform/lists.h"
#include "session/codes/code_items.h"
#include "session/codes/entry_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/student_codes.h"
#include "students/iowa_enrollment_fields.h"
#include "students/student_history.h"

namespace {
using Stay = EnrollmentHistoryRecord;

// The stay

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
std::string exitCode(const Stay& s) { return WithdrawalCodeOrNone().desc(s.ExitCode); }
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
    {"#", 2, Align::Right, place},
    {"Entry\nDate", 9, {}, date<&Stay::EntryDate>},
    {"\nCode", 10, {}, entryCode},
    {"\nType", 5, {}, text<&Stay::EntryType>},
    {"Resident\nDist", 4, {}, number<&Stay::ResidentDistrict>},
    {"\nCty", 2, {}, number<&Stay::ResidentCounty>},
    {"\nFTE", 4, {}, fte},
    {"Fstr\nCare", 2, {}, code<&Stay::FosterCare, FosterCare_IA>},
    {"Service\nPr/Fac", 9, {}, text<&Stay::ServiceProviderOrFacility>},
    {"S/F\nType", 2, {}, code<&Stay::ServiceOrFacilityType, ServiceFacilityType_IA>},
    {"CPI\nDuEn", 2, {}, code<&Stay::CpiDualEnrollment, CPIDualEnrollment_IA>},
    {"Nonpublic\nSchool #", 9, {}, text<&Stay::NonPublicSchoolNumber>},
    {"Account\nDistrict", 9, {}, location<&Stay::AccountableDistrict>},
    {"Exit\nDate", 9, {}, date<&Stay::ExitDate>},
    {"\nCode", 10, {}, exitCode},
    {"Destination\nCode", 10, {}, destination},
    {"\nLoc", 9, {}, location<&Stay::DestinationLocation>},
    {"Rec\nSrv", 2, {}, code<&Stay::ReceivedEducationalService, ReceivingEdServices_IA>},
    {"IEP\nLev", 2, {}, code<&Stay::IepLevel, LevelIToIII_IA>},
    {"JR\nSR", 1, {}, jrSrRule}};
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

constexpr ItemId entryDate = 1101, destinationLocation = 1103, receivingServices = 2710;

EnrollmentField dateField(ItemId item, Seconds1904 Stay::*member, bool blank) {
  EnrollmentField field = Field_Date(item, member, {.year = 2000, .blank = blank, .rollOver = true});
  field.noStartAt = 1;
  return field;
}

std::vector<EnrollmentField> fields() {
  return {dateField(entryDate, &Stay::EntryDate, false),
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
          dateField(1102, &Stay::ExitDate, true),
          Field_Code(2702, &Stay::ExitCode, WithdrawalCodeOrNone),
          Field_Code(2703, &Stay::DestinationCode, DestinationCode_IA),
          Field_Destination(destinationLocation),
          Field_Code(receivingServices, &Stay::ReceivedEducationalService, ReceivingEdServices_IA)};
}

// A student who is still here leaves by being dropped. False: the user has been told, and the exit is gone again.
bool keepsOpen(Stay& stay, const Stay& before) {
  const char* asked = !before.ExitCode && stay.ExitCode   ? "specify an Exit Code."
                      : !before.ExitDate && stay.ExitDate ? "establish an Exit Date."
                                                          : nullptr;
  if (!asked) return true;
  if (!before.ExitCode) stay.ExitCode = 0;
  if (!before.ExitDate) stay.ExitDate = 0;
  WarningBox(
      Fmt("Enrollment History records are automatically updated when a student is dropped, added, or re-entered.  "
          "Please use the Drop Students screen to %s",
          asked));
  return false;
}

bool editStay(Stay& record) {
  const DlgScope dialog(550);
  Stay stay = record;
  Fields<Stay> table(fields());
  const auto show = [&] {
    table.Show(stay);
    DlgItem_Enable(receivingServices, NeedsReceivingEdServices_IA(stay.ExitCode));
    DlgItem_Enable(destinationLocation, NeedsDestinationLocation_IA(stay.DestinationCode));
  };
  show();
  DlgItem_SelectText(entryDate);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    const Stay before = stay;
    if (!table.Accept(hit, stay)) continue;
    if (hit == Cancel) return false;
    const bool kept = keepsOpen(stay, record);
    if (stay.ExitCode != before.ExitCode && !NeedsReceivingEdServices_IA(stay.ExitCode))
      stay.ReceivedEducationalService = static_cast<std::uint8_t>(ReceivingEdServices_IA().standardCode());
    if (stay.DestinationCode != before.DestinationCode && !NeedsDestinationLocation_IA(stay.DestinationCode))
      stay.DestinationLocation = "";
    if (!kept || !(stay == before)) show();
    if (kept && hit == OK) return record = stay, true;
  }
}

std::vector<Row> rowsOf(const std::vector<Stay>& history) {
  std::vector<Row> rows;
  for (const Stay& stay : history) rows.push_back({stay, static_cast<int>(rows.size()) + 1});
  return rows;
}
}  // namespace

bool EditEnrollmentHistoryDialog(std::vector<Stay>& history, const StudentSummaryRecord& student, int& code) {
  constexpr ItemId edit = 1062, remove = 1063, print = 1064, up = 1065, down = 1066;
  const DlgScope dialog(408);
  RowList<Row> list(2602, listed, {.doubleClick = edit});
  List_SetNone(list, "No enrollment history");
  list.Show(rowsOf(history));
  Win_Show(dialog);
  for (bool changed = false;;) {
    for (const ItemId ofRow : {edit, remove, up, down}) DlgItem_Enable(ofRow, list.Selected());
    const ItemId hit = Dlg_Modal();
    const int row = List_FirstSelected(list), last = static_cast<int>(history.size()) - 1;
    int next = -1;  // selected afterwards
    switch (hit) {
      case OK: return changed;
      case print:
        PrintStudentHistory("Enrollment", student, Table_Of(printed, list.Rows()), Table_Of(filed, list.Rows()),
                            {.landscape = true, .bodyPoints = 8});
        continue;
      case edit: {
        Stay& stay = history[static_cast<std::size_t>(row)];
        const int before = stay.EntryCode;
        if (!editStay(stay)) continue;
        if (row == 0 && stay.EntryCode != before) code = stay.EntryCode;
        break;
      }
      case remove: history.erase(history.begin() + row); break;
      case up:
      case down:
        next = hit == up ? row - 1 : row + 1;
        if (next < 0 || next > last) {
          Sound_Beep();
          continue;
        }
        std::swap(history[static_cast<std::size_t>(row)], history[static_cast<std::size_t>(next)]);
        break;
      default: continue;
    }
    changed = true;
    list.Show(rowsOf(history));
    List_SelectRow(list, next);
  }
}
