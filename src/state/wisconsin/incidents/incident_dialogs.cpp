#include "state/wisconsin/incidents/incident_dialogs.h"

#include <tuple>

#include "platform/ask_options.h"
#include "platform/days.h"
#include "session/codes/code_items.h"
#include "session/codes/student_codes.h"
#include "state/record_list.h"
#include "state/removal_length.h"
#include "state/wisconsin/incidents/incident_report.h"
#include "state/wisconsin/incidents/removal_values.h"

namespace wisconsin {
namespace {
using Removal = RemovalRec_WI;
constexpr ItemId dateItem = 1101;

template <class Record>
Field<Record> dateField() {
  return Field_Date(dateItem, &Record::Date, {.year = CurrentSchoolYear, .blank = false});
}

bool refuseDate() {
  DlgItem_Refuse(dateItem, "Enter a date.");
  return false;
}

// Offers two school years, stored as the calendar years in which they end.
template <class Record>
Field<Record> yearField(ItemId item, int firstEnds) {
  return Field_Choice(item, &Record::Year,
                      {Fmt("%d-%d", firstEnds - 1, firstEnds), Fmt("%d-%d", firstEnds, firstEnds + 1)}, firstEnds);
}

bool EditARemovalDialog_WI(Removal& record, Seconds1904 incidentDate) {
  constexpr ItemId reinstatementItem = 1002, servicesItem = 1004, returnedItem = 1005, typeItem = 2701, yearItem = 2702,
                   modifiedTermItem = 2705;
  const DlgScope dialog(525);
  Removal removal = record;
  const auto enable = [&] {
    for (const ItemId item : {reinstatementItem, servicesItem, yearItem, modifiedTermItem})
      DlgItem_Enable(item, isExpulsion(removal));
    DlgItem_Enable(returnedItem, mayReturnThisYear(removal));
  };
  const auto follow = [&](ItemId) {
    if (!isExpulsion(removal)) removal.IsEarlyReinstate = removal.IsEducationServedDuringExpulsion = false;
    if (!mayReturnThisYear(removal)) removal.IsReturnToSchool = false;
    DlgItem_SetCheck(reinstatementItem, removal.IsEarlyReinstate);
    DlgItem_SetCheck(servicesItem, removal.IsEducationServedDuringExpulsion);
    DlgItem_SetCheck(returnedItem, removal.IsReturnToSchool);
    enable();
  };
  const auto isComplete = [&] {
    if (!removal.Date) return refuseDate();
    if (removal.Type.empty()) {
      DlgItem_Refuse(typeItem, "Choose the type of the removal.");
      return false;
    }
    if (removal.Date >= Day_Start(incidentDate)) return true;
    DlgItem_Refuse(dateItem, "Removal Date must not be before Incident Date.");
    return false;
  };
  enable();
  if (!Dlg_AskOptions<Removal>(
          dialog,
          {dateField<Removal>(), Field_Code(typeItem, &Removal::Type, RemovalType_WI),
           Field_RemovalLength<Removal>(1102), yearField<Removal>(yearItem, CurrentSchoolYear + 1),
           Field_Code(modifiedTermItem, &Removal::ModifiedTermCode, RemovalModifiedTerm_WI),
           Field_Code(2703, &Removal::PrimaryDisabilityID, DisabilityCode),
           Field_Code(2704, &Removal::EnglishProfCode, EnglishProficiency_WI),
           Field_Check(1001, &Removal::IsInjuryIndicator), Field_Check(reinstatementItem, &Removal::IsEarlyReinstate),
           Field_Check(servicesItem, &Removal::IsEducationServedDuringExpulsion),
           Field_Check(returnedItem, &Removal::IsReturnToSchool)},
          removal, follow, isComplete))
    return false;
  record = removal;
  return true;
}

struct NumberedRemoval : Removal {
  int number;
};

std::string typeOf(const Removal& removal) {
  const std::string text = GetRemovalTypeText_WI(removal.Type);
  return text.empty() ? "??" : text;
}

const std::vector<ListColumn<NumberedRemoval>> removalColumns{
    {"#", 2, Align::Right, [](auto& r) { return std::to_string(r.number); }},
    {"Start\nDate", 9, Align::Left, [](auto& r) { return Date_ToText(r.Date); }},
    {"Return\nYear", 6, Align::Left, returnYearOf},
    {"Days\nRemoved", 8, Align::Right, [](auto& r) { return Num_DecimalText(r.LengthInDays, 1); }},
    {"Removal\nType", 32, Align::Left, typeOf},
    {"Modif\nTerm", 5, Align::Center, modifiedTermOf},
    {"Serious\nInjury", 7, Align::Center, flagOf<&Removal::IsInjuryIndicator>},
    {"Early\nReinst", 6, Align::Center, flagOf<&Removal::IsEarlyReinstate>},
    {"Educ\nServ", 5, Align::Center, flagOf<&Removal::IsEducationServedDuringExpulsion>},
    {"Return\nto Sch", 6, Align::Center, flagOf<&Removal::IsReturnToSchool>},
    {"Engl\nProf", 5, Align::Center, englishLevelOf},
    {"Prim\nDisab", 0, Align::Left, [](auto& r) { return GetDisabilityDescriptionByCode(r.PrimaryDisabilityID); }}};

void EditIncidentRemovalsDialog_WI(IncidentRecord& incident, const StudentSummaryRecord& student) {
  const RecordList<Removal, NumberedRemoval> list{
      .form = 524,
      .columns = removalColumns,
      .none = "No removals",
      .most = MaxRemovalsOfIncident,
      .tooMany = "A maximum of %d removals are allowed per incident.",
      .before = [](auto& a, auto& b) { return std::tie(a.Date, a.Type) < std::tie(b.Date, b.Type); },
      .fresh = {.Date = Date_Today(),
                .Year = static_cast<std::int16_t>(CurrentSchoolYear + 1),
                .LengthInDays = 10,
                .PrimaryDisabilityID = DisabilityCode().text(student.PrimaryDisability),
                .EnglishProfCode = student.LepPart},
      .dialog = [&](Removal& removal) { return EditARemovalDialog_WI(removal, incident.Date); },
      .toDelete = [](auto& removal) { return "the removal of " + Date_ToText(removal.Date); }};
  list.edit(incident.removals);
}
}  // namespace
}  // namespace wisconsin

const std::vector<ListColumn<NumberedIncident>> IncidentColumns = {
    {"#", 3, Align::Right, [](const auto& i) { return std::to_string(i.number); }},
    {"Date", 10, Align::Left, [](const auto& i) { return Date_ToText(i.Date); }},
    {"Year", 6, Align::Left, [](const auto& i) { return Fmt("%04d", i.Year); }},
    {"Prim Incident", 30, Align::Left, [](const auto& i) { return GetIncidentTypeText_WI(i.PrimaryIncidentType); }},
    {"Sec Incident", 30, Align::Left, [](const auto& i) { return GetIncidentTypeText_WI(i.SecondaryIncidentType); }},
    {"Removals", 0, Align::Left, [](const auto& i) { return GetRemovalTypesText_WI(i); }}};

std::vector<NumberedIncident> NumberIncidents(const std::vector<IncidentRecord>& incidents) {
  std::vector<NumberedIncident> rows;
  for (const IncidentRecord& i : incidents) rows.push_back({i, static_cast<int>(rows.size()) + 1});
  return rows;
}

std::string IncidentToDelete(const IncidentRecord& incident) {
  return "the incident of " + Date_ToText(incident.Date) + (incident.removals.empty() ? "" : " and its removals");
}

IncidentRecord NewIncident() {
  return {Date_Today(), static_cast<std::int16_t>(CurrentSchoolYear + 1), wisconsin::NoIncidentType,
          wisconsin::NoIncidentType};
}

bool EditAnIncidentDialog(IncidentRecord& record, const StudentSummaryRecord& student) {
  using namespace wisconsin;
  constexpr ItemId editRemovalsItem = 1061, removalsItem = 2501;
  const DlgScope dialog(523);
  IncidentRecord incident = record;
  const auto editRemovals = [&](ItemId hit) {
    if (hit == editRemovalsItem && (incident.Date || refuseDate())) EditIncidentRemovalsDialog_WI(incident, student);
    DlgItem_SetText(removalsItem, GetRemovalTypesText_WI(incident));
  };
  const auto isComplete = [&] {
    if (!incident.Date) return refuseDate();
    if (std::ranges::any_of(incident.removals, [&](auto& r) { return r.Date < Day_Start(incident.Date); })) {
      DlgItem_Refuse(dateItem, "Incident Date must not be after Removal Date.");
      return false;
    }
    if (incident.PrimaryIncidentType != NoIncidentType) return true;
    WarningBox("No primary incident type has been specified.");
    return false;
  };
  editRemovals(0);
  if (!Dlg_AskOptions<IncidentRecord>(
          dialog,
          {dateField<IncidentRecord>(), Field_Code(2701, &IncidentRecord::PrimaryIncidentType, IncidentType_WI),
           Field_Code(2702, &IncidentRecord::SecondaryIncidentType, IncidentType_WI),
           yearField<IncidentRecord>(2703, CurrentSchoolYear)},
          incident, editRemovals, isComplete))
    return false;
  record = incident;
  return true;
}

bool EditIncidentsDialog_WI(std::vector<IncidentRecord>& incidents, const StudentSummaryRecord& student) {
  const RecordList<IncidentRecord, NumberedIncident> list{
      .form = 522,
      .columns = IncidentColumns,
      .none = "No incidents",
      .most = MaxIncidents,
      .tooMany = "A maximum of %d incidents are allowed per student.",
      .before =
          [](auto& a, auto& b) {
            return std::tie(a.Date, a.PrimaryIncidentType) < std::tie(b.Date, b.PrimaryIncidentType);
          },
      .fresh = NewIncident(),
      .dialog = [&](IncidentRecord& incident) { return EditAnIncidentDialog(incident, student); },
      .toDelete = IncidentToDelete,
      .print =
          [&](auto& rows) {
            wisconsin::previewIncidents({rows.begin(), rows.end()}, student);
          }};
  return list.edit(incidents);
}
