#include "students/windows/seniors_without_date.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/student_index.h"
#include "students/student_values.h"

bool SeniorsWithoutGradDateDialog(std::span<const int> students, ContactSource& contacts) {
  constexpr int seniors = 12;
  std::vector<std::string> names;
  for (const int recordNumber : students) {
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    if (student.Grade == seniors && contacts.student(student.StuRefNum).GraduationDate == 0)
      names.push_back(FormatStudentName_LastFirstM(student));
  }
  if (names.empty()) return true;

  const DlgScope dialog(322);
  RowList<std::string> list(2601, {{"", 0, Align::Left, [](const std::string& name) { return name; }}});
  list.Show(std::move(names));
  return Win_Asks(dialog);
}
