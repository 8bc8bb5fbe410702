#pragma once
// What the user chooses for a run of report cards.
#include "session/terms.h"
#include "sql/tables/Sql_SysInfo.h"
#include "sql/tables/Sql_SysInfo_Grades.h"
#include "students/student_selection.h"

// Also of midterm reports and summary labels.
struct PeriodAndStudents {
  int markingSystem = 1, gradingPeriod = 1;
  StudentSelection students;

  static PeriodAndStudents remembered();  // always a grading period, whatever the preferences hold
  void remember() const;
  TermType term() const { return GradingPeriodToTermType(markingSystem, gradingPeriod); }
};

struct CardSwitches {
  bool cumGpa = true, termGpa = true, yearGpa = true, classRank = false, honorRoll = false;
  bool operator==(const CardSwitches&) const = default;
};

struct ReportCardOptions : PeriodAndStudents {
  CardSwitches shows;
  EndingDayNumbers endingDays{};
  ReportCardMessagesRec messages;

  static ReportCardOptions remembered();  // the period and the switches
  void remember() const;
};
