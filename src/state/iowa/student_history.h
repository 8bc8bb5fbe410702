#pragma once
// Window: a student's "Removal" or "Enrollment" history on paper and in a text file.
#include <string>
#include <vector>

#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "students/student_values.h"

template <class Row>
struct StudentHistory {
  std::string kind;
  const std::vector<ListColumn<Row>>&printed, &filed;
  PageSetup setup = {};

  void preview(const StudentSummaryRecord& student, const std::vector<Row>& rows) const {
    const std::string title = kind + " History for " + FormatStudentName_LastFirst(student);
    const auto writeFile = [&] {
      WriteTextFile(Table_Of(filed, rows), kind + "_History_Export", "\r",
                    {student.LastName.str(), student.FirstName.str()}, ErrorCreatingTextFile);
    };
    TableReport<Row> report(printed, {.name = title, .setup = setup, .textFile = writeFile});
    report.add(rows);
    report.preview();
  }
};
