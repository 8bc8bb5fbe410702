#pragma once
// What the user chooses for a run of report cards.
#include "grades/chosen_period.h"
#include "sql/tables/Sql_SysInfo.h"
#include "sql/tables/Sql_SysInfo_Grades.h"
#include "students/runs/student_selection.h"

// Also for midterm reports and summary labels.
struct PeriodAndStudents : ChosenPeriod {
  StudentSelection students{};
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
