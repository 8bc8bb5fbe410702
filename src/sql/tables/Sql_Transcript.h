#pragma once
// A building's transcripts of all school years: the students' lines, and what the courses and grades of each year
// meant. Year is the calendar year in which the school year ends: 2018 for 2017-18.
#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/text.h"
#include "sql/errors.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

struct TranscriptLine {
  std::uint32_t StuRefNum = 0;
  std::int16_t CourseNum = 0, Year = 0;
  std::int16_t TermNumber = 0;   // a TermType
  std::int16_t GradeNumber = 0;  // 0: no grade yet
  // Whether it counts in the GPA and for the graduation credit requirements.
  bool IsStudentInGPA = false, IsStudentInGCR = false;
  bool IsTransferGrade = false;
  std::int16_t GradeLevel = 0;
  FixedText<2> Comment;
  FixedText<8> InstitutionProviding;
  bool operator==(const TranscriptLine&) const = default;
};
struct TranscriptLineQuery {  // fields that are not set match everything
  std::uint32_t stuRefNum = 0;
  int year = 0;
  std::optional<int> lowestGradeLevel, highestGradeLevel;
};
// Sorted by student and course, then in the order in which the lines were stored.
Rc SqlFetchLines_Transcript_Students(SqlErrorList&, const TranscriptLineQuery&, std::vector<TranscriptLine>&);
Rc SqlInsert_Transcript_Students(SqlErrorList&, std::span<const TranscriptLine>);
// Changes the grade of one stored line. Of several equal ones, only one changes.
Rc SqlUpdateGrade_Transcript_Students(SqlErrorList&, const TranscriptLine& stored, std::int16_t grade);
Rc SqlWriteStudent_Transcript_Students(SqlErrorList&, std::uint32_t stuRefNum, std::span<const TranscriptLine>);
// `lines` replace what these students had for the year, except transfer grades.
Rc SqlWriteStudentsYear_Transcript_Students(SqlErrorList&, std::span<const std::uint32_t> students, int year,
                                            std::span<const TranscriptLine> lines);
// Changes the course numbers in all lines of the year together, so that two courses can swap theirs.
Rc SqlRenumberCourses_Transcript_Students(SqlErrorList&, int year, const std::map<int, int>& numbers);

struct TranscriptCourse {
  std::int16_t CourseNum = 0, Year = 0;  // course numbers: 1 to 999
  FixedText<15> CourseName;
  double CourseWeight = 0;  // credits, divided among Divisor terms
  std::uint8_t Divisor = 0;
  bool IsCourseInGPA = false, IsCourseInGCR = false, IsCourseOnReportCard = false;
  std::uint8_t GradingScaleType = 0;  // 0 regular, 1 raised, 2 lowered
  // The state's codes: these eight are stored for years before 2010,
  std::uint8_t CourseArea = 0, CourseTitle = 0, NcesCourseLevel = 0, SequenceTerm = 0, SequenceYear = 0;
  std::uint8_t Subject1 = 0, Subject2 = 0, Subject3 = 0;
  // and these four from 2010 on.
  std::int32_t AvailableCreditAndSequence = 0;
  std::int16_t CourseDescription = 0;
  FixedText<1> SchoolingLevel, ScedCourseLevel;
  std::uint8_t CourseSite = 0, AccredProgArea = 0, CourseSite1 = 0, CourseSite2 = 0, CourseSite3 = 0;
  bool operator==(const TranscriptCourse&) const = default;
};
Rc SqlFetchByYear_Transcript_Courses(SqlErrorList&, int year, std::vector<TranscriptCourse>&);  // 0: all years
// If there is no row, clears the course and returns 100.
Rc SqlFetchByYearAndCourseNum_Transcript_Courses(SqlErrorList&, int year, int number, TranscriptCourse&);
Rc SqlSave_Transcript_Courses(SqlErrorList&, std::span<const TranscriptCourse>);

struct TranscriptGrade {
  std::int16_t Year = 0;
  std::int16_t GradeNumber = 0;   // n; n + 100 and n + 200: the same grade with its raised and its lowered value
  FixedText<2> GradeName = "  ";  // always two characters
  double GradeValue = 0;
  bool IsGradeInGPA = false, IsGradeInGCR = false;
  bool operator==(const TranscriptGrade&) const = default;
};
Rc SqlFetchByYear_Transcript_Grades(SqlErrorList&, int year, std::vector<TranscriptGrade>&);  // 0: all years
Rc SqlSave_Transcript_Grades(SqlErrorList&, std::span<const TranscriptGrade>);
// These rows as a building's grade values, and back. Grades without a row have no name, but count.
GradeValueTable TranscriptGradeValues(std::span<const TranscriptGrade> ofOneYear);
std::vector<TranscriptGrade> TranscriptGradesOf(int year, const GradeValueTable&);

// The text changes whenever the courses or grades of any year change.
Rc SqlFetchState_Transcript_Catalogues(SqlErrorList&, std::string&);

struct TranscriptBase {  // totals from before the first line
  std::uint32_t StuRefNum = 0;
  double CreditsEarned = 0, CreditsAttempted = 0, GradePoints = 0;
  FixedText<299> BaseComment, TransComment;
  bool operator==(const TranscriptBase&) const = default;
};
Rc SqlFetchAll_Transcript_Base(SqlErrorList&, std::vector<TranscriptBase>&);
Rc SqlSave_Transcript_Base(SqlErrorList&, const TranscriptBase&);  // an empty record removes the row

// The lines of these students, in the order in which they were stored, and their base records.
Rc SqlFetchStudents_Transcript(SqlErrorList&, std::span<const std::uint32_t> students,
                               const std::function<void(const TranscriptLine&)>&,
                               const std::function<void(const TranscriptBase&)>&);

struct TranscriptCarnegie {                // settings of the transcript exchange
  std::array<FixedText<1>, 5> RaceCode{};  // what the state calls ethnicity 1 to 5
  double CarnegieDivisor = 0;              // credits of a course that meets every day of the year; 0: unscaled
  bool operator==(const TranscriptCarnegie&) const = default;
};
Rc SqlFetchFirst_Transcript_Carnegie(SqlErrorList&, TranscriptCarnegie&);  // no row: left as it is
Rc SqlWriteAll_Transcript_Carnegie(SqlErrorList&, const TranscriptCarnegie&);
