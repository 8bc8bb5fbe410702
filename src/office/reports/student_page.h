#pragma once
// Window: Print Student Data on paper. Each student starts on a new page.
#include <span>

#include "office/reports/student_sheet.h"

struct SheetParts {
  bool general = false, schedules = false, grades = false, midterms = false;
  bool courses() const { return schedules || grades; }
};

// A page procedure. First load the teachers, and for courses also the course table and the grade names.
void GeneralData_PrintPage(std::span<const StudentSheet>, const SheetParts&);
