#pragma once
// A building's activities, special commendations and the students' records of them, for all years.
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "sql/connection.h"

struct ActivityDef {
  FixedText<4> ActivityID;
  FixedText<35> ActivityName;
  std::vector<FixedText<3>> CommendationIDs;  // those that belong to it
  bool operator==(const ActivityDef&) const = default;
};
struct ActivityYearDef {  // an activity that is active in a school year
  FixedText<4> ActivityID;
  FixedText<40> Advisor;
  std::int16_t SchoolYear = 0;  // its first calendar year
  Seconds1904 PhysicalDate = 0, ParentPermDate = 0;
  bool operator==(const ActivityYearDef&) const = default;
};
struct CommendationDef {
  FixedText<3> CommendationID;
  FixedText<35> CommendationName;
  bool operator==(const CommendationDef&) const = default;
};
struct StudentActivityRec {
  std::uint32_t StuRefNum = 0;
  std::int16_t Year = 0;  // like SchoolYear
  FixedText<4> ActivityID;
  FixedText<2> Grade;
  std::vector<FixedText<3>> CommendationIDs;
  FixedText<50> Comment;
  bool operator==(const StudentActivityRec&) const = default;
};

Rc SqlFetchAll_Activities_Defs(SqlErrorList&, std::vector<ActivityDef>&);
Rc SqlWriteAll_Activities_Defs(SqlErrorList&, std::span<const ActivityDef>);  // deleted ones keep their commendations
Rc SqlSave_Activities_Defs(SqlErrorList&, const ActivityDef&);                // one of them

Rc SqlFetchAll_Activities_YearSpecificDefs(SqlErrorList&, std::vector<ActivityYearDef>&);
Rc SqlWriteYear_Activities_YearSpecificDefs(SqlErrorList&, std::int16_t schoolYear, std::span<const ActivityYearDef>);

Rc SqlFetchAll_Activities_Commendations(SqlErrorList&, std::vector<CommendationDef>&);
Rc SqlWriteAll_Activities_Commendations(SqlErrorList&, std::span<const CommendationDef>);

// The students' records, by student, latest year first. IDs that differ in case are different.
Rc SqlFetchAll_Activities_Student(SqlErrorList&, std::vector<StudentActivityRec>&);
Rc SqlFetchByStuRefNum_Activities_Student(SqlErrorList&, std::vector<StudentActivityRec>&, std::uint32_t stuRefNum);
Rc SqlFetchByActivityIDAndYear_Activities_Student(SqlErrorList&, std::vector<StudentActivityRec>&,
                                                  std::string_view activity, std::int16_t year);
Rc SqlWriteStudent_Activities_Student(SqlErrorList&, std::uint32_t stuRefNum, std::span<const StudentActivityRec>);
Rc SqlWriteRoster_Activities_Student(SqlErrorList&, std::string_view activity, std::int16_t year,
                                     std::span<const StudentActivityRec>);
