#pragma once
// A student's program facts in Nebraska: at most 20.
#include "sql/tables/student_rows.h"

struct ProgramFactRecord {
  std::int16_t Type = 0, Participation = 0, TechnicalSkills = 0;
  Seconds1904 BeginningDate = 0, EndingDate = 0;
  FixedText<11> SchoolCode;
  bool operator==(const ProgramFactRecord&) const = default;
};
constexpr std::size_t MaxProgramFacts = 20;

Rc SqlFetchStudent_ProgramFacts(SqlErrorList&, std::vector<ProgramFactRecord>&, std::uint32_t stuRefNum, bool lock);
Rc SqlFetchAll_ProgramFacts(SqlErrorList&, ByStuRefNum<ProgramFactRecord>&);
Rc SqlWriteStudent_ProgramFacts(SqlErrorList&, std::uint32_t stuRefNum, const std::vector<ProgramFactRecord>&);
