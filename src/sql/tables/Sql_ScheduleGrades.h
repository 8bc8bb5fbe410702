#pragma once
// The open year's schedules and grades: up to 60 courses per student, each with two sets of grades.
#include <array>
#include <cstdint>
#include <unordered_map>

#include "sql/errors.h"

struct GradeSet {  // grade numbers, but comment numbers in comment[]; 0: none
  std::array<std::uint8_t, 4> subTerm{};
  std::uint8_t exam = 0, term = 0, year = 0;
  std::array<std::uint8_t, 4> comment{};
  bool operator==(const GradeSet&) const = default;
};

struct ScheduleSlot {
  std::int16_t course = 0;  // 0: an empty slot
  std::uint8_t section = 0;
  std::uint8_t sectionLock = 0;  // 0: none; 'c': locked into the section; otherwise locked to this TermType
  GradeSet first, midterm;       // columns SubTermA_1, Exam, TermGrade ...; SubTermB_1, ExamSet2, TermGradeSet2 ...
  bool operator==(const ScheduleSlot&) const = default;
};

struct StuSchedGradesRec {
  std::array<ScheduleSlot, 60> slots{};
  float earned = 0, attempted = 0, gradePoints = 0;  // carried in from earlier years
  std::int16_t prevNumRaisedGrades = 0;
  bool operator==(const StuSchedGradesRec&) const = default;
};

// One student's record, sorted by course number. With a lock, nobody else can change it until the transaction ends.
Rc SqlFetchOneStudent_ScheduleGrades(SqlErrorList&, StuSchedGradesRec&, std::int16_t lock, std::uint32_t stuRefNum);
Rc SqlLockStudent_ScheduleGrades(SqlErrorList&, std::uint32_t stuRefNum);
// Replaces the student's rows with the slots that have a course.
Rc SqlWriteStudent_ScheduleGrades(SqlErrorList&, std::uint32_t stuRefNum, const StuSchedGradesRec&);
// Saves the same record's totals.
Rc SqlSaveStudent_ScheduleGradesOther(SqlErrorList&, std::uint32_t stuRefNum, const StuSchedGradesRec&);

// All students', in two statements; every course is in the slot that it was saved from.
enum class ScheduleColumns { All, Tally };  // Tally: only courses, sections, locks and totals
using SchedGradesByStuRefNum = std::unordered_map<std::uint32_t, StuSchedGradesRec>;  // only students who have rows
Rc SqlInsertStudents_ScheduleGrades(SqlErrorList&, const SchedGradesByStuRefNum&);    // who have no rows yet
Rc LoadFileIntoMem_ScheduleGrades(SqlErrorList&, SchedGradesByStuRefNum&, ScheduleColumns = ScheduleColumns::All);
