#include "state/wisconsin/incidents/incident_report.h"

#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/codes/student_codes.h"
#include "state/wisconsin/incidents/removal_values.h"
#include "students/student_values.h"

namespace wisconsin {
namespace {
using Removal = RemovalRec_WI;

template <class Record>
struct Column {
  int at;  // on paper, in characters
  const char *upperTitle, *title, *filedTitle;
  std::string (*text)(const Record&);
  std::string (*filed)(const Record&) = text;
};

constexpr Column<IncidentRecord> incidentColumns[] = {
    {5, "", "Date", "Date", [](auto& i) { return Date_ToText(i.Date); }},
    {16, "", "Year", "Year", [](auto& i) { return std::to_string(i.Year); }},
    {25, "", "Primary Incident Type", "Primary Incident Type",
     [](auto& i) { return GetIncidentTypeText_WI(i.PrimaryIncidentType); }},
    {60, "", "Secondary Incident Type", "Secondary Incident Type",
     [](auto& i) { return GetIncidentTypeText_WI(i.SecondaryIncidentType); }}};

constexpr Column<Removal> removalColumns[] = {
    {9, "Start", "Date", "Removal Date", [](auto& r) { return Date_ToText(r.Date); }},
    {18, "Return", "Year", "Removal Year", returnYearOf},
    {25, "Days", "Remov", "Days Removed", [](auto& r) { return Num_DecimalText(r.LengthInDays, 1); }},
    {32, "Removal", "Type", "Removal Type", [](auto& r) { return GetRemovalTypeText_WI(r.Type); }},
    {64, "Ser", "Injury", "Serious Bodily Injury", flagOf<&Removal::IsInjuryIndicator>},
    {70, "Early", "Reint", "Early Reinstatement", flagOf<&Removal::IsEarlyReinstate>},
    {76, "Modif", "Term", "Modified Term", modifiedTermOf},
    {82, "Educ", "Serv", "Education Services Provided", flagOf<&Removal::IsEducationServedDuringExpulsion>},
    {88, "Return", "to Sch", "Return To School", flagOf<&Removal::IsReturnToSchool>},
    {95, "Engl", "Prof", "English Proficiency", englishLevelOf},
    {100, "Prim", "Disab", "Primary Disability", [](auto& r) { return r.PrimaryDisabilityID.str(); },
     [](auto& r) { return GetDisabilityDescriptionByCode(r.PrimaryDisabilityID); }}};

// The number, or its heading, goes before the first column.
template <class Record, std::size_t N>
ReportLine lineOf(const Column<Record> (&columns)[N], std::string number, Face face, const auto& textOf) {
  ReportLine line(std::move(number), columns[0].at - 2, Align::Right, face);
  for (const Column<Record>& column : columns) line.texts.push_back({textOf(column), column.at, Align::Left, face});
  return line;
}

void addIncident(Report& report, const IncidentRecord& incident, int number) {
  const auto title = [](auto& column) { return column.title; };
  report.line(lineOf(incidentColumns, "#", Bold, title));
  report.rule();
  report.line(lineOf(incidentColumns, num(number), Plain, [&](auto& column) { return column.text(incident); }));
  if (!incident.removals.empty()) {
    report.gap();
    report.line(lineOf(removalColumns, "", Bold, [](auto& column) { return column.upperTitle; }));
    report.line(lineOf(removalColumns, "#", Bold, title));
  }
  for (int n = 1; const Removal& removal : incident.removals)
    report.line(lineOf(removalColumns, num(n++), Plain, [&](auto& column) { return column.text(removal); }));
  report.rule();
  report.gap(2);
}

void ExportIncidents_WI(const std::vector<IncidentRecord>& incidents, const StudentSummaryRecord& student) {
  std::vector<ListColumn<IncidentRecord>> columns;
  for (const auto& column : incidentColumns) columns.push_back({.title = column.filedTitle, .text = column.filed});
  for (std::size_t n = 0; n < MaxRemovalsOfIncident; ++n)
    for (const auto& column : removalColumns)
      columns.push_back({.title = Fmt("%s %zu", column.filedTitle, n + 1), .text = [=](const IncidentRecord& incident) {
                           return n < incident.removals.size() ? column.filed(incident.removals[n]) : "";
                         }});
  WriteTextFile(Table_Of(columns, incidents), "Discipline_Incident_Export", "\r",
                {student.LastName.str(), student.FirstName.str()}, ErrorCreatingTextFile);
}
}  // namespace

void previewIncidents(const std::vector<IncidentRecord>& incidents, const StudentSummaryRecord& student) {
  const std::string title = "Discipline Incidents for " + FormatStudentName_LastFirst(student);
  Report report({.name = title, .textFile = [&] { ExportIncidents_WI(incidents, student); }});
  if (incidents.empty()) report.line("No incidents");
  for (int number = 1; const IncidentRecord& incident : incidents)
    report.together([&] { addIncident(report, incident, number++); });
  report.preview();
}
}  // namespace wisconsin
