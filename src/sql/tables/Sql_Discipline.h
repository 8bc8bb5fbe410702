#pragma once
// A building's discipline records for the year, and the names of its violations and consequences.
#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "sql/connection.h"

struct DisciplineRec {
  std::int32_t RecordNum = 0;  // 0: not stored yet
  std::uint32_t StuRefNum = 0;
  std::int16_t ViolationCode = 0, ConsequenceCode1 = 0, ConsequenceCode2 = 0;  // 1-99; 0: none
  Seconds1904 DateAndTime = 0;
  FixedText<32> Locations, ReportingPerson;
  std::string Comment1, Comment2;
  bool operator==(const DisciplineRec&) const = default;
};

struct DisciplineQuery {
  std::uint32_t stuRefNum = 0;   // 0: every student
  Seconds1904 from = 0, to = 0;  // both included; 0: open
  bool byPerson = false;         // by ReportingPerson first, then by date
};
Rc SqlFetchAll_Discipline(SqlErrorList&, std::vector<DisciplineRec>&, const DisciplineQuery& = {});
Rc SqlFetchByRecordNum_Discipline(SqlErrorList&, DisciplineRec&, std::int32_t recordNum);  // deleted: 100
Rc SqlSaveRecord_Discipline(SqlErrorList&, DisciplineRec&);  // a new one gets its number; deleted by now: 100
Rc SqlDelete_Discipline(SqlErrorList&, std::int32_t recordNum);

using DisciplineCodeNames = std::array<FixedText<32>, 100>;  // by code, from 1; blank: not in use
Rc SqlFetchAll_Violations(SqlErrorList&, DisciplineCodeNames&, bool lock);
Rc SqlFetchAll_Consequences(SqlErrorList&, DisciplineCodeNames&, bool lock);
Rc SqlWriteAll_Violations(SqlErrorList&, const DisciplineCodeNames&);
Rc SqlWriteAll_Consequences(SqlErrorList&, const DisciplineCodeNames&);
