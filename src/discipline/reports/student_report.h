#pragma once
// Window: the Discipline Student Report: chosen students' records, one page per student, or as a text or HTML file.
#include "discipline/discipline_records.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Students.h"

void RunDisciplineStudentReport();

namespace discipline {
// Read once, for the paper and both files.
struct StudentReport {
  struct Student {
    StudentSummaryRecord summary;
    std::string gradeText;
    std::vector<ContactRecord> contacts;
    std::vector<DisciplineRec> records;  // at least one
  };
  DisciplineCodeTables codes;
  DisciplinePeriod period;
  bool comments = false;
  std::vector<Student> students = {};
};
}  // namespace discipline
