#pragma once
// State reporting of discipline: a student's removals, at most 30 and one per day, and in Wisconsin incidents, at most
// 20 with up to four removals each.
#include "sql/tables/student_rows.h"

struct RemovalRecord {
  Seconds1904 Date = 0;
  char Type = 'E', Reason = 'N';
  std::int16_t LengthInDays = 10;  // tenths of a day
  char WeaponType = ' ';
  bool IsInjuryIndicator = false, IsEdServedDuringExpulsion = false, IsUnsafeChoice = false;
  std::int32_t ID = 0;  // number of the behavior incident; 0: none
  bool operator==(const RemovalRecord&) const = default;
};
constexpr std::size_t MaxRemovals = 30;

Rc SqlFetchOneStudent_Removals(SqlErrorList&, std::vector<RemovalRecord>&, std::uint32_t stuRefNum, bool lock);
Rc SqlFetchAll_Removals(SqlErrorList&, ByStuRefNum<RemovalRecord>&);
Rc SqlWriteStudent_Removals(SqlErrorList&, std::uint32_t stuRefNum, const std::vector<RemovalRecord>&);

struct RemovalRec_WI {
  Seconds1904 Date = 0;
  std::int16_t Year = 0;          // the school year, by its second calendar year, in which the student may return
  std::int16_t LengthInDays = 0;  // tenths of a day
  FixedText<2> Type;
  FixedText<4> PrimaryDisabilityID;
  bool IsInjuryIndicator = false, IsEarlyReinstate = false;
  std::uint8_t ModifiedTermCode = 0;
  bool IsEducationServedDuringExpulsion = false, IsReturnToSchool = false;
  std::uint8_t EnglishProfCode = 0;
  bool operator==(const RemovalRec_WI&) const = default;
};
struct IncidentRecord {
  Seconds1904 Date = 0;
  std::int16_t Year = 0;  // the school year, by its second calendar year
  FixedText<2> PrimaryIncidentType, SecondaryIncidentType;
  std::vector<RemovalRec_WI> removals;
  bool operator==(const IncidentRecord&) const = default;
};
constexpr std::size_t MaxIncidents = 20, MaxRemovalsOfIncident = 4;

Rc SqlFetchStudent_Incidents_WI(SqlErrorList&, std::vector<IncidentRecord>&, std::uint32_t stuRefNum, bool lock);
Rc SqlFetchAll_Incidents_WI(SqlErrorList&, ByStuRefNum<IncidentRecord>&);
Rc SqlWriteStudent_Incidents_WI(SqlErrorList&, std::uint32_t stuRefNum, const std::vector<IncidentRecord>&);
