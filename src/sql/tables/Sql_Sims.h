#pragma once
// South Dakota's state reporting: when a student's status started and ended, and the days in between.
#include <optional>

#include "sql/save_lock.h"
#include "sql/tables/student_rows.h"

struct SimsRow {
  std::int16_t PercentEnrolled = 0;                     // 998 and 999: left out of the membership calculation
  std::int16_t MembershipDays = 0, DaysAttended = 0;    // tenths of a day
  std::int16_t StatusStartDate = 0, StatusEndDate = 0;  // school days; no end: 0
  std::uint8_t Quasigrade = 0;                          // 0-6: KA, KB, KC, KD, EC, HK, KG; 7-18: grades 1 to 12
  std::uint8_t StatusEndCode = 0;
  bool operator==(const SimsRow&) const = default;
};

// Merges value by value, since calculations write some of them while somebody types others.
SimsRow JoinSimsRows(const SimsRow& latest, const SimsRow& stored, const SimsRow& now, Overlap& both);
Rc SqlFetchByStuRefNum_Sims(SqlErrorList&, std::optional<SimsRow>&, std::uint32_t stuRefNum, bool lock);
Rc SqlFetchAll_Sims(SqlErrorList&, std::unordered_map<std::uint32_t, SimsRow>&);
Rc SqlWriteStudents_Sims(SqlErrorList&, const std::unordered_map<std::uint32_t, SimsRow>&);  // all of them or none
Rc SqlWriteStudent_Sims(SqlErrorList&, std::uint32_t stuRefNum, const std::optional<SimsRow>&);
