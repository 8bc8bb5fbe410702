// Window: the file of discipline incidents and the removals that followed them (IDL).
#include "session/codes/wisconsin_codes.h"
#include "state/wisconsin/files/wisconsin_file.h"
#include "state/wisconsin/incidents/removal_values.h"
#include "state/wisconsin/wisconsin_commands.h"
#include "students/records/record_repairs.h"

namespace wisconsin {
namespace {
constexpr Kind disciplineLoad{
    "IDL", SequenceNumber::WSN_Loc, "YED", "05", "Creating Discipline Load (IDL) file...", "ISL ", "IDL "};

struct Incident : Student {
  const IncidentRecord& incident;
};

template <FixedText<2> IncidentRecord::*Type>
std::string typeOf(const Incident& row) {  // an earlier year's incident had its types reported then
  return row.incident.*Type == NoIncidentType || row.incident.Year < springYear() ? "" : (row.incident.*Type).str();
}

using enum Pad;
constexpr FileField<Incident> incidentFields[] = {
    {1, 0, Cut, studentLine},
    {3, 0, Cut, [](auto& row) { return num(row.incident.Year); }},
    {4, 0, Cut, textOf<&Summary::GeneralStateID>},
    {5, 0, Cut, entryDateOf},
    {6, 0, Cut, [](auto& row) { return dateOr2004(row.incident.Date); }},
    {7, 0, Cut, typeOf<&IncidentRecord::PrimaryIncidentType>},
    {8, 0, Cut, typeOf<&IncidentRecord::SecondaryIncidentType>},
};
constexpr FileLayout<Incident> incidentLine{8, incidentFields};
static_assert(sound(incidentLine, Join::Quoted));

std::string schoolYearOf(const RemovalRec_WI& removal) {
  constexpr int july = 7;
  const DateTimeFields date = Date_SecondsToRecord(removal.Date);
  return num(date.year + (date.month >= july ? 1 : 0));
}

constexpr FileField<RemovalRec_WI> removalFields[] = {
    {1, 0, Cut, [](auto&) { return std::string("04"); }},
    {3, 0, Cut, schoolYearOf},
    {4, 0, Cut, [](auto& r) { return r.Type.str(); }},
    {5, 0, Cut, [](auto& r) { return longDate(r.Date); }},
    {6, 0, Cut, [](auto& r) { return yOrN(r.IsInjuryIndicator); }},
    {7, 0, Cut, [](auto& r) { return isExpulsion(r) ? yOrN(r.IsEarlyReinstate) : ""; }},
    {8, 0, Cut, returnYearOf},
    {9, 0, Cut, [](auto& r) { return isExpulsion(r) ? modifiedTermOf(r) : ""; }},
    {10, 0, Cut, [](auto& r) { return Str_TrimTrailing(r.PrimaryDisabilityID); }},
    {11, 0, Cut, englishLevelOf},
    {12, 0, Cut, [](auto& r) { return tenths(r.LengthInDays); }},
    {13, 0, Cut, [](auto& r) { return isExpulsion(r) ? yOrN(r.IsEducationServedDuringExpulsion) : ""; }},
    {14, 0, Cut, [](auto& r) { return mayReturnThisYear(r) ? yOrN(r.IsReturnToSchool) : ""; }},
};
constexpr FileLayout<RemovalRec_WI> removalLine{14, removalFields};
static_assert(sound(removalLine, Join::Quoted));
}  // namespace
}  // namespace wisconsin

void ExportISESDisciplineFile_WI() {
  using namespace wisconsin;
  const auto run = beginReport() ? loadStudents(Rows::General | Rows::Contacts) : std::nullopt;
  if (!run) return;
  ByStuRefNum<IncidentRecord> incidents;
  if (SqlErrorList e; !SqlSucceeded(SqlFetchAll_Incidents_WI(e, incidents)))
    return DisplaySqlError("An error occurred reading an Incidents record.", e);
  const std::vector<Student> students = reportedStudents(*run);
  StateFile file(disciplineLoad, students);
  for (const std::int32_t building : file.buildings()) {
    file.addBuilding(building, {"D", num(springYear())});
    for (const Student& s : studentsOf(building, students))
      for (IncidentRecord& incident : incidents[s.summary->StuRefNum]) {
        NormaliseIncident(incident);
        file.lines.add(incidentLine, {s, incident});
        for (const RemovalRec_WI& removal : incident.removals) file.lines.add(removalLine, removal);
      }
  }
  file.save();
}
