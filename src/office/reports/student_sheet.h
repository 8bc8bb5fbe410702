#pragma once
// What Print Student Data says about a student: the values on paper, and the columns of its text file.
#include <string>
#include <vector>

#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_Students.h"
#include "students/records/contacts.h"

struct StudentSheet {
  StudentSummaryRecord student;
  GeneralStudentRow general;
  StudentContactRef person;
  StuSchedGradesRec schedule;
  std::vector<FoundContact> contacts;
};

struct SheetValue {
  const char* heading;  // in the file; empty: only on paper
  std::string (*text)(const StudentSheet&);
  const char* label = "";  // on paper; empty: only in the file
  int row = 0, pair = 0;   // pair: of a label and its value, from 1 to 4
  int state = 0;           // 0: all
};
std::vector<SheetValue> SheetValues();  // of the open state, in the order of the file

std::vector<std::string> SheetHeadings(), SheetColumns(const StudentSheet&);
