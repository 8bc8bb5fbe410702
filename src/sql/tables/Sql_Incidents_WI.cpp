// Incidents are in one table, their removals in another.
#include <map>

#include "sql/tables/Sql_Removals.h"
#include "sql/tables/named_columns.h"

namespace {
struct IncidentRow : IncidentRecord {
  std::uint32_t StuRefNum = 0;
  std::int16_t IncidentID = 0;
};
constexpr auto incidentColumns =
    Numbered<IncidentRow>({COLUMN(StuRefNum, Sql::BigInt), COLUMN(IncidentID), COLUMN(Date, Sql::Date), COLUMN(Year),
                           COLUMN(PrimaryIncidentType), COLUMN(SecondaryIncidentType)});
const Table<IncidentRow> Incidents{names::Incidents_WI, incidentColumns, {1, 2}};

struct RemovalRow : RemovalRec_WI {
  std::uint32_t StuRefNum = 0;
  std::int16_t IncidentID = 0, RemovalID = 0;
};
constexpr auto removalColumns = Numbered<RemovalRow>(
    {COLUMN(StuRefNum, Sql::BigInt), COLUMN(IncidentID), COLUMN(RemovalID), COLUMN(Date, Sql::Date), COLUMN(Year),
     COLUMN(LengthInDays), COLUMN(Type), COLUMN(PrimaryDisabilityID), COLUMN(IsInjuryIndicator),
     COLUMN(IsEarlyReinstate), COLUMN(ModifiedTermCode), COLUMN(IsEducationServedDuringExpulsion),
     COLUMN(IsReturnToSchool), COLUMN(EnglishProfCode)});
const Table<RemovalRow> Removals{names::Removals_WI, removalColumns, {1, 2, 3}};

Rc read(SqlErrorList& e, ByStuRefNum<IncidentRecord>& students, const Cond& which, bool lock) {
  std::map<std::pair<std::uint32_t, std::int16_t>, IncidentRecord> incidents;  // by student and IncidentID
  Rc rc = Incidents.each(e, {.where = which, .lock = lock}, [&](const IncidentRow& r) {
    incidents[{r.StuRefNum, r.IncidentID}] = r;
  });
  if (!SqlSucceeded(rc)) return rc;
  rc = Removals.each(e, {.where = which, .order = "StuRefNum,IncidentID,RemovalID", .lock = lock},
                     [&](const RemovalRow& r) {
                       const auto incident = incidents.find({r.StuRefNum, r.IncidentID});
                       if (incident != incidents.end()) incident->second.removals.push_back(r);
                     });
  if (!SqlSucceeded(rc)) return rc;
  students.clear();
  for (auto& [key, incident] : incidents) students[key.first].push_back(std::move(incident));
  return rc;
}
}  // namespace

Rc SqlFetchStudent_Incidents_WI(SqlErrorList& e, std::vector<IncidentRecord>& incidents, std::uint32_t stuRefNum,
                                bool lock) {
  ByStuRefNum<IncidentRecord> found;
  const Rc rc = read(e, found, OfStudent(stuRefNum), lock);
  if (SqlSucceeded(rc)) incidents = std::move(found[stuRefNum]);
  return rc;
}

Rc SqlFetchAll_Incidents_WI(SqlErrorList& e, ByStuRefNum<IncidentRecord>& students) {
  return read(e, students, {}, false);
}

Rc SqlWriteStudent_Incidents_WI(SqlErrorList& e, std::uint32_t stuRefNum,
                                const std::vector<IncidentRecord>& incidents) {
  if (const Rc rc = RefuseNobody(e, stuRefNum); !SqlSucceeded(rc)) return rc;
  std::vector<IncidentRow> rows;
  std::vector<RemovalRow> removals;
  for (const IncidentRecord& incident : incidents) {
    rows.push_back({incident, stuRefNum, static_cast<std::int16_t>(rows.size() + 1)});
    for (std::int16_t n = 0; const RemovalRec_WI& removal : incident.removals)
      removals.push_back({removal, stuRefNum, rows.back().IncidentID, ++n});
  }
  AllOrNothing writing;
  Rc rc = Incidents.replace(e, OfStudent(stuRefNum), rows);
  if (SqlSucceeded(rc)) rc = Removals.replace(e, OfStudent(stuRefNum), removals);
  return SqlSucceeded(rc) ? writing.commit(e) : rc;
}
