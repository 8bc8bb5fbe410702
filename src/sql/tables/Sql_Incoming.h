#pragma once
// What teachers' grade books have sent to the office: grades, results for standards and benchmarks, and Minnesota's
// high standards. The office reads a teacher's rows in a transaction, posts them, and removes them in the same one.
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/errors.h"
#include "sql/names.h"

struct IncomingTeacherKey {
  std::int16_t Year = 0, Building = 0, TeacherNumber = 0;  // Year: when the school year begins
  bool operator==(const IncomingTeacherKey&) const = default;
};

struct IncomingRow : IncomingTeacherKey {  // written by other programs: numbers may be anything
  FixedText<16> TeacherName;
  std::uint32_t StuRefNum = 0;
  std::int16_t StudentRecordNumber = 0, TermNumber = 0, SectionID = 0;
  bool operator==(const IncomingRow&) const = default;
};

struct IncomingGradeRow : IncomingRow {
  std::int16_t CourseNumber = 0, MidtermComment = 0, FinalComment = 0;
  std::array<FixedText<2>, 6> Midterm{}, Final{};  // grade names: three sub-terms, exam, term, year
  bool IsStillInThisClass = false;
  bool operator==(const IncomingGradeRow&) const = default;
};

struct IncomingSBResultRow : IncomingRow {
  FixedText<5> SubjectAreaID, StandardID, BenchmarkGroupID, BenchmarkID, InstanceID, ResultID;
  FixedText<50> Comment;
  FixedText<2> Term;
  std::int16_t ResultPercent = 0, GradeLevel = 0, TwoDigitYear = 0;
  Seconds1904 Date = 0;
  bool IsCalculated = false, IsUsed = false, IsStandardResult = false;
  std::int16_t RedundantPeriod = 0, VrdIndex = 0;
};

struct IncomingHighStandardRow : IncomingRow {
  std::int16_t CourseNumber = 0, RedundantPeriod = 0, VrdIndex = 0;
  FixedText<6> HighStandardNumber;
  std::uint8_t Result = 0;
  Seconds1904 Date = 0;
  FixedText<40> Comment;
  char Status = 0, TechRequirement = 0;
};

// `table`: names::IncomingGrades, names::IncomingStandardsAndBenchmarks or names::IncomingStandardsMN.
Rc SqlCountTeachers_Incoming(SqlErrorList&, const TableName& table, int year, int building, std::int32_t& teachers);
// Reads a teacher's rows, locked until the transaction ends. Grades stay unlocked: more can arrive during the wait for
// schedules.
Rc ReadByTeacher_Incoming(SqlErrorList&, const IncomingTeacherKey&, std::vector<IncomingGradeRow>&);
Rc ReadByTeacher_Incoming(SqlErrorList&, const IncomingTeacherKey&, std::vector<IncomingSBResultRow>&);
Rc ReadByTeacher_Incoming(SqlErrorList&, const IncomingTeacherKey&, std::vector<IncomingHighStandardRow>&);
// Removes them. If more have arrived since they were read, it fails and all stay for the next time.
Rc SqlDeleteTeacher_Incoming(SqlErrorList&, const TableName& table, const IncomingTeacherKey&, std::size_t rowsRead);
// The same, but fails also if they have changed. `waiting` takes their place, in this order and ahead of all that the
// teacher sends later.
Rc SqlReplaceTeacher_IncomingGrades(SqlErrorList&, const IncomingTeacherKey&, const std::vector<IncomingGradeRow>& read,
                                    std::span<const IncomingGradeRow> waiting);
