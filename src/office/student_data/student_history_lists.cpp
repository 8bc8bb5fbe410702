#include "office/student_data/student_history_lists.h"

#include "session/codes/nebraska_codes.h"
#include "session/codes/wisconsin_codes.h"

namespace {
constexpr int TechnicalSkills = 1, SchoolCode = 4;  // groups of ProgramFactType_NE
constexpr int FactWithEnd = 401;
}  // namespace

std::vector<NumberedIncident> NumberIncidents(const std::vector<IncidentRecord>& incidents) {
  std::vector<NumberedIncident> rows;
  for (const IncidentRecord& i : incidents) rows.push_back({i, static_cast<int>(rows.size()) + 1});
  return rows;
}

const std::vector<ListColumn<NumberedIncident>> IncidentColumns = {
    {"#", 3, Align::Right, [](const auto& i) { return std::to_string(i.number); }},
    {"Date", 10, Align::Left, [](const auto& i) { return Date_ToText(i.Date); }},
    {"Year", 6, Align::Left, [](const auto& i) { return Fmt("%04d", i.Year); }},
    {"Prim Incident", 30, Align::Left, [](const auto& i) { return GetIncidentTypeText_WI(i.PrimaryIncidentType); }},
    {"Sec Incident", 30, Align::Left, [](const auto& i) { return GetIncidentTypeText_WI(i.SecondaryIncidentType); }},
    {"Removals", 0, Align::Left, [](const auto& i) { return GetRemovalTypesText_WI(i); }}};

const std::vector<ListColumn<ProgramFactRecord>> ProgramFactColumns = {
    {"Programs Fact Record Type", 34, Align::Left, [](const auto& f) { return ProgramFactType_NE().desc(f.Type); }},
    {"Date", 10, Align::Left, [](const auto& f) { return Date_ToText(f.BeginningDate); }},
    {"Date", 10, Align::Left, [](const auto& f) { return f.Type == FactWithEnd ? Date_ToText(f.EndingDate) : ""; }},
    {"Participation", 14, Align::Left,
     [](const auto& f) { return ProgramFactParticipation_NE().label(f.Participation); }},
    {"Miscelaneous", 0, Align::Left, [](const auto& f) {
       const int group = ProgramFactType_NE().group(f.Type);
       return group == TechnicalSkills ? TechnicalSkills_NE().desc(f.TechnicalSkills)
              : group == SchoolCode    ? f.SchoolCode.str()
                                       : std::string();
     }}};
