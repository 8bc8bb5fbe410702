#include "students/student_history.h"

#include "reports/file_layout.h"
#include "session/session.h"
#include "students/student_values.h"

void PrintStudentHistory(const std::string& kind, const StudentSummaryRecord& student, const TableText& printed,
                         const TableText& filed, const PageSetup& setup) {
  const std::string title = kind + " History for " + FormatStudentName_LastFirst(student);
  const auto page = [&] {
    ReportPage_SetHeader([&] {
      for (const std::string& line : {ReportHeaderLine(), title}) {
        ReportText_At(PrintJob.textLeft, Align::Left, line);
        PrintJob.lineY += 2 * PrintJob.lineHeight;
      }
    });
    if (printed.rows == 0) ReportText_At(PrintJob.textLeft, Align::Left, "None");
    ReportTable_Run(printed);
  };
  if (PrintJob_Preview(page, {.setup = setup, .textFile = true}) == Printed::TextFile)
    WriteTextFile(filed, kind + "_History_Export", "\r", {student.LastName.str(), student.FirstName.str()});
}
