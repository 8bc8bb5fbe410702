#include "reports/unreached.h"

#include "reports/table_report.h"
#include "session/student_index.h"
#include "students/student_values.h"

void PreviewUnreached(Printed printed, std::string_view mailing, std::span<const Addressee> addressees) {
  if (printed != Printed::Yes) return;
  TableReport<Addressee> report(
      {{"Stu #", 9, Align::Right, [](const Addressee& row) { return std::to_string(row.student->StudentID); }},
       {"Student Name", 28, Align::Left,
        [](const Addressee& row) { return FormatStudentName_LastFirst(*row.student); }},
       {"Gr", 3, Align::Right, [](const Addressee& row) { return GradeLevelText(*row.student); }},
       {"Contact", 28, Align::Left, [](const Addressee& row) { return FormatContactName(row.contact); }},
       {"Problem", 28, Align::Left, [](const Addressee& row) { return std::string(WhyUnreached(row.contact)); }}},
      {.name = "Families Not Reached", .titles = {std::string(mailing) + ": these have no address to go to."}});
  bool any = false;
  for (const Addressee& row : addressees)
    if (!WhyUnreached(row.contact).empty()) {
      report.add(row);
      any = true;
    }
  if (any) report.preview();
}
