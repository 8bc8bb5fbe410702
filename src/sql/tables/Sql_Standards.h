#pragma once
// What Minnesota requires for graduation: test results, high standards with a narrative, the courses that teach them,
// and the year whose requirements apply to a student.
#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/errors.h"

struct StandardsBasicRow {
  std::uint32_t StuRefNum = 0;
  std::uint8_t RecordType = 0;  // 2 BST or GRAD, 3 MCA
  char BasicTest = 0;
  std::uint8_t BasicResult = 0;  // a result code; in MCA rows the percentile
  Seconds1904 TestDate = 0;
  std::int16_t TestScore = 0;                  // tenths; in MCA rows whole points
  std::int16_t GradeLevel = 0, ProfLevel = 0;  // stored in MCA rows only
  FixedText<20> TestName;
  FixedText<40> Comment;
  bool operator==(const StandardsBasicRow&) const = default;
};
Rc SqlFetchAll_Standards_Basic(SqlErrorList&, std::vector<StandardsBasicRow>&);
Rc SqlFetchByStuRefNum_Standards_Basic(SqlErrorList&, std::uint32_t stuRefNum, std::vector<StandardsBasicRow>&);
Rc SqlInsert_Standards_Basic(SqlErrorList&, std::span<const StandardsBasicRow>);
// Replaces a student's rows of one type.
Rc SqlWriteRecordType_Standards_Basic(SqlErrorList&, std::uint32_t stuRefNum, int recordType,
                                      std::span<const StandardsBasicRow>);
// Changes the student's result with the same test, name and day. If there is none: 100.
Rc SqlUpdate_Standards_Basic(SqlErrorList&, const StandardsBasicRow&);

struct StandardsHighRow {
  std::uint32_t StuRefNum = 0;
  FixedText<6> HighStandardNum;
  std::uint8_t Result = 0;
  Seconds1904 TestDate = 0;
  std::int16_t CourseNum = 0;
  FixedText<20> CourseName, Teacher;
  FixedText<40> Comment;
  char Status = 0, TechRequirement = 0;
  std::int16_t CourseYear = 0;
  bool operator==(const StandardsHighRow&) const = default;
};
Rc SqlFetchAll_Standards_High(SqlErrorList&, std::vector<StandardsHighRow>&);
Rc SqlFetchAll_Standards_High(SqlErrorList&,
                              std::unordered_map<std::uint32_t, std::vector<StandardsHighRow>>& ofStudent);
Rc SqlFetchStudents_Standards_High(SqlErrorList&, std::span<const std::int64_t> stuRefNums,
                                   std::unordered_map<std::uint32_t, std::vector<StandardsHighRow>>& ofStudent);
// Sorted by the standards' numbers.
Rc SqlFetchByStuRefNum_Standards_High(SqlErrorList&, std::uint32_t stuRefNum, std::vector<StandardsHighRow>&);
Rc SqlInsert_Standards_High(SqlErrorList&, std::span<const StandardsHighRow>);
Rc SqlWriteStudent_Standards_High(SqlErrorList&, std::uint32_t stuRefNum, std::span<const StandardsHighRow>);
Rc SqlDeleteByStuRefNumAndHighStandardNum_Standards_High(SqlErrorList&, std::uint32_t stuRefNum,
                                                         std::string_view standard, int result);

struct StandardsNarrativeRec {
  std::uint32_t StuRefNum = 0;
  FixedText<300> Narrative;
  bool operator==(const StandardsNarrativeRec&) const = default;
};
Rc SqlFetchAll_Standards_Narratives(SqlErrorList&, std::vector<StandardsNarrativeRec>&);
// A student without a narrative has no row: reading clears the record, and writing an empty text removes the row.
Rc SqlFetchByStuRefNum_Standards_Narratives(SqlErrorList&, std::uint32_t stuRefNum, StandardsNarrativeRec&);
Rc SqlWriteStudent_Standards_Narratives(SqlErrorList&, const StandardsNarrativeRec&);

struct StandardOfCourse {
  std::int16_t CourseNum = 0;
  FixedText<6> Standard;
  bool operator==(const StandardOfCourse&) const = default;
};
// For the school year that begins in `year`. Sorted by course, then standard.
Rc SqlFetchStandard_Standards_Courses(SqlErrorList&, int year, std::string_view standard, std::vector<std::int16_t>&,
                                      bool lock = false);
Rc SqlFetchByTheYear_Standards_Courses(SqlErrorList&, int year, std::vector<StandardOfCourse>&);
// Replaces the courses of one standard.
Rc SqlWriteStandard_Standards_Courses(SqlErrorList&, int year, std::string_view standard,
                                      std::span<const std::int16_t> courses);

// The graduation standard year, kept with the open year's students. 0: none.
Rc SqlGetStudentGSY_Standards_Basic(SqlErrorList&, std::uint32_t stuRefNum, std::int16_t& year);
Rc SqlSetStudentGSY_Standards_Basic(SqlErrorList&, std::uint32_t stuRefNum, int year);
// Only for those of these students who have none.
Rc SqlSetMissingGSY_Standards_Basic(SqlErrorList&, std::span<const std::int64_t> stuRefNums, int year);
Rc SqlFetchAllGSY_Standards_Basic(SqlErrorList&, std::unordered_map<std::uint32_t, std::int16_t>& yearOfStudent);
