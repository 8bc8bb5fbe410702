#pragma once
// A building's discipline records: one per incident, with a violation and up to two consequences that the building
// names itself. If something fails, the user has been told.
#include <optional>
#include <string>
#include <vector>

#include "sql/tables/Sql_Discipline.h"

constexpr int LastDisciplineCode = 99;  // code 0 is none, and has no name

struct DisciplineCodeTables {
  DisciplineCodeNames violations, consequences;
};

// Switches the three tables to this building's. Missing tables are created.
bool SetDisciplineTableNames(std::int32_t building);
std::optional<DisciplineCodeTables> ReadViolationsAndConsequences();
// Call first in every command of the module: checks the rights, opens the building's tables and reads the code names.
std::optional<DisciplineCodeTables> OpenDiscipline();
inline constexpr const char* DisciplineNeedsBuilding = "Please log into a building to access Discipline.";

// Two days, both included, in any order. A 0 leaves that end open.
struct DisciplinePeriod {
  Seconds1904 from = 0, to = 0;
  bool operator==(const DisciplinePeriod&) const = default;

  bool isAll() const { return from == 0 && to == 0; }
  std::string daysText() const;                           // "10/01/17 to 10/20/17", in the order typed
  std::string includedText(std::string_view what) const;  // "Included: All Violations to date."
  DisciplineQuery query() const;
};

// Sorted by date, or by referring person first. Codes that are out of range read as 0.
std::optional<std::vector<DisciplineRec>> LoadDisciplineRecords(const DisciplineQuery&);

std::optional<DisciplineRec> ReadDisciplineRecord(std::int32_t recordNum);  // also none if it has been deleted
bool WriteDisciplineRecord(DisciplineRec&);                                 // a new one gets its number
bool DeleteDisciplineRecord(std::int32_t recordNum);

// "1:05 pm", "1pm" or "13:05" as seconds since midnight. Blank: 0; not a time, or ambiguous: none.
std::optional<int> DisciplineTime_Parse(std::string_view);
