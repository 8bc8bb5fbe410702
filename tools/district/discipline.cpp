// Incidents with their consequences, and the removals that are reported to the state.
#include <map>

#include "sample.h"
#include "sql/tables/Sql_Discipline.h"
#include "sql/tables/Sql_Removals.h"

namespace {
enum Consequence : std::int16_t { Warning = 1, Parents, Detention, Privileges, Counselor, InSchool, OutOfSchool };
constexpr const char* consequences[] = {"Warning",
                                        "Parent Contact",
                                        "Detention",
                                        "Loss of Privileges",
                                        "Referral to Counselor",
                                        "In-School Suspension",
                                        "Out-of-School Suspension"};

struct Incident {
  std::int16_t violation;  // its index in the list below, from 1
  int lowest;              // grade
  const char *place, *comment;
  Consequence consequence;
  char reason = 'N';  // of a removal, as states code it
  const char* wisconsin = "SR";
};
constexpr const char* violations[] = {"Disruptive Behavior",
                                      "Fighting",
                                      "Excessive Tardiness",
                                      "Skipping Class",
                                      "Insubordination",
                                      "Bad Language",
                                      "Bullying",
                                      "Tobacco",
                                      "Property Damage",
                                      "Cell Phone",
                                      "Cheating",
                                      "Theft",
                                      "Bus Misconduct",
                                      "Alcohol/Drugs",
                                      "Weapon"};
// Common ones first.
constexpr Incident incidents[] = {
    {1, 0, "Classroom", "Kept talking after three reminders.", Detention},
    {10, 6, "Classroom", "Phone was taken away and kept in the office until the end of the day.", Warning},
    {1, 0, "Cafeteria", "Threw food. Helped to clean up.", Privileges},
    {5, 3, "Classroom", "Refused to do the assigned work.", Parents},
    {13, 0, "Bus", "Would not stay in the seat.", Parents},
    {6, 2, "Hallway", "Apologized to the teacher.", Detention},
    {3, 7, "Office", "Sixth tardy this quarter.", Detention},
    {2, 0, "Playground", "Pushed another student during a game.", Privileges, 'P'},
    {4, 7, "Classroom", "Was found in the parking lot.", InSchool, 'T'},
    {7, 2, "Playground", "Called another student names all week.", Counselor},
    {1, 6, "Classroom", "Left the room without permission and slammed the door.", InSchool, 'R'},
    {11, 5, "Classroom", "Copied the answers of a neighbor during the test.", Parents},
    {2, 6, "Hallway", "Both students threw punches. Nobody was hurt.", OutOfSchool, 'P', "AE"},
    {9, 4, "Restroom", "Broke a soap dispenser. The family pays for it.", InSchool, 'Y'},
    {12, 5, "Locker Room", "Took money from a jacket and gave it back.", InSchool, 'Y'},
    {8, 7, "Parking Lot", "Chewing tobacco.", InSchool, 'O'},
    {2, 7, "Locker Room", "One student needed ice and went home.", OutOfSchool, 'H', "AS"},
    {14, 8, "School Dance", "Smelled of alcohol. The parents came at once.", OutOfSchool, 'L', "AL"},
    {15, 5, "Locker", "Pocket knife, forgotten after a hunting trip.", OutOfSchool, 'W', "DW"}};

template <std::size_t N>
DisciplineCodeNames named(const char* const (&list)[N]) {
  DisciplineCodeNames names;
  for (std::size_t n = 0; n < N; ++n) names[n + 1] = list[n];
  return names;
}

struct Removal {
  const Incident* incident;
  std::int32_t record;
};

bool writeRemovals(Sample& sample, std::uint32_t student, const std::map<int, Removal>& byDay) {
  std::vector<RemovalRecord> removals;
  std::vector<IncidentRecord> wisconsin;
  const auto year = static_cast<std::int16_t>(sample.order.year + 1);
  for (const auto& [day, removal] : byDay) {
    const bool home = removal.incident->consequence == OutOfSchool;
    const auto length = static_cast<std::int16_t>(home ? sample.random.from(1, 5) * 10 : sample.random.from(1, 4) * 5);
    const Seconds1904 date = sample.days[static_cast<std::size_t>(day)];
    const char weapon = removal.incident->reason == 'W' ? 'K' : ' ';
    removals.push_back({.Date = date,
                        .Type = home ? 'S' : 'N',
                        .Reason = removal.incident->reason,
                        .LengthInDays = length,
                        .WeaponType = weapon,
                        .ID = removal.record});
    wisconsin.push_back({date,
                         year,
                         removal.incident->wisconsin,
                         "XX",
                         {{.Date = date,
                           .Year = year,
                           .LengthInDays = length,
                           .Type = home ? "OS" : "IS",
                           .PrimaryDisabilityID = "N   "}}});
  }
  return SqlSucceeded(sample.order.state == Wisconsin ? SqlWriteStudent_Incidents_WI(sample.errors, student, wisconsin)
                                                      : SqlWriteStudent_Removals(sample.errors, student, removals));
}

bool makeRecords(Sample& sample, int student, const std::vector<std::string>& teachers) {
  Random& random = sample.random;
  const StudentsRow& s = sample.students[static_cast<std::size_t>(student)];
  const Stay stay = sample.stays[static_cast<std::size_t>(student)];
  if (!random.percent(s.Grade < 6 ? 3 : s.Gender == 'M' ? 14 : 7)) return true;
  std::map<int, Removal> removals;
  for (int count = random.percent(60) ? 1 : random.from(2, 6); count > 0; --count) {
    const Incident& what = random.commonOf(incidents);
    if (what.lowest > s.Grade) continue;
    const int day = random.from(stay.first, stay.last);
    DisciplineRec record{.StuRefNum = s.StuRefNum,
                         .ViolationCode = what.violation,
                         .ConsequenceCode1 = what.consequence,
                         .DateAndTime = Sample_Time(sample, day, 8, 15),
                         .Locations = what.place,
                         .ReportingPerson = random.of(teachers),
                         .Comment1 = what.comment};
    if (what.consequence >= Detention && random.percent(50)) record.ConsequenceCode2 = Parents;
    if (!SqlSucceeded(SqlSaveRecord_Discipline(sample.errors, record))) return false;
    if (what.consequence >= InSchool) removals.insert({day, {&what, record.RecordNum}});
  }
  return removals.empty() || writeRemovals(sample, s.StuRefNum, removals);
}
}  // namespace

static bool addDiscipline(Sample& sample) {
  AllOrNothing writing;
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    if (!SqlSucceeded(SqlWriteAll_Violations(sample.errors, named(violations))) ||
        !SqlSucceeded(SqlWriteAll_Consequences(sample.errors, named(consequences))))
      return false;
    const std::vector<std::string> teachers = Sample_TeachersOf(sample, school);
    for (const int student : Sample_StudentsOf(sample, school))
      if (!makeRecords(sample, student, teachers)) return false;
  }
  return SqlSucceeded(writing.commit(sample.errors));
}

const SampleStep step{"discipline", {"enrollment"}, addDiscipline};
