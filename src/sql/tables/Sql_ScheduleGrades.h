#pragma once
// The open year's schedules and grades: up to 60 courses a student, each with two sets of grades.
#include <array>
#include <cstdint>
#include <unordered_map>

#include "sql/errors.h"

struct GradeSet {  // grade numbers, and of comment[] comment numbers; 0: none
  std::array<std::uint8_t, 4> subTerm{};
  std::uint8_t exam = 0, term = 0, year = 0;
  std::array<std::uint8_t, 4> comment{};
  bool operator==(const GradeSet&) const = default;
};

struct ScheduleSlot {
  std::int16_t course = 0;  // 0: an empty slot
  std::uint8_t section = 0;
  std::uint8_t sectionLock = 0;  // 0: none; 'c': into the section; else the TermType to which the request is locked
  GradeSet first, midterm;       // columns SubTermA_1, Exam, TermGrade ...; SubTermB_1, ExamSet2, TermGradeSet2 ...
  bool operator==(const ScheduleSlot&) const = default;
};

struct StuSchedGradesRec {
  std::array<ScheduleSlot, 60> slots{};
  float earned = 0, attempted = 0, gradePoints = 0;  // carried in from earlier years
  std::int16_t prevNumRaisedGrades = 0;
  bool operator==(const StuSchedGradesRec&) const = default;
};

// One student's record, with the courses by their numbers. With a lock it is the caller's until his transaction ends.
Rc SqlFetchOneStudent_ScheduleGrades(SqlErrorList&, StuSchedGradesRec&, std::int16_t lock, std::uint32_t stuRefNum);
Rc SqlLockStudent_ScheduleGrades(SqlErrorList&, std::uint32_t stuRefNum);
// Replaces the student's rows by the slots that have a course.
Rc SqlWriteStudent_ScheduleGrades(SqlErrorList&, std::uint32_t stuRefNum, const StuSchedGradesRec&);
// The totals of the same record.
Rc SqlSaveStudent_ScheduleGradesOther(SqlErrorList&, std::uint32_t stuRefNum, const StuSchedGradesRec&);

// Everybody's, in two statements; every course in the slot that it was saved from.
enum class ScheduleColumns { All, Tally };  // Tally: courses, sections, locks and totals alone
using SchedGradesByStuRefNum = std::unordered_map<std::uint32_t, StuSchedGradesRec>;  // without those who have no rows
Rc SqlInsertStudents_ScheduleGrades(SqlErrorList&, const SchedGradesByStuRefNum&);    // who have no rows yet
Rc LoadFileIntoMem_ScheduleGrades(SqlErrorList&, SchedGradesByStuRefNum&, ScheduleColumns = ScheduleColumns::All);
