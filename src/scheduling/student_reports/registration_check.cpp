#include "scheduling/student_reports/registration_check.h"

#include "reports/table_report.h"
#include "scheduling/report_options.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
struct RegistrationCheckOptions : GradeRange {
  StudentSort SortBy = StudentSort::Name;
  int MinCredits = 6'000;  // thousandths
  bool operator==(const RegistrationCheckOptions&) const = default;
};

bool RegistrationCheckDialog(RegistrationCheckOptions& options) {
  using Options = RegistrationCheckOptions;
  const DlgScope dialog(117);
  return Dlg_AskOptions<Options>(
      dialog,
      {fromGrade(), toGrade(),
       Field_Decimal(1103, &Options::MinCredits, 3, {0, 999'999}, "Enter a number of credits, such as 6 or 5.5."),
       Field_Radio(2401, 2, &Options::SortBy)},
      options);
}

struct Row {
  const StudentSummaryRecord& student;
  double credits;
};
// clang-format off
const std::vector<ListColumn<Row>> columns{
    {"Student", 26, Align::Left,  [](const Row& row) { return FormatStudentName_LastFirst(row.student); }},
    {"Grade",    5, Align::Right, [](const Row& row) { return GradeCodeText(row.student.Grade); }},
    {"Credits",  9, Align::Right, [](const Row& row) { return Fmt("%1.3f", row.credits); }}};
// clang-format on

void RegistrationCheckReport(const RegistrationCheckOptions& options) {
  const auto run = StudentRun::load(Rows::Schedules);
  if (!run) return;
  const std::vector<RunStudent> students = studentsOfGrades(*run, options, options.SortBy);
  if (students.empty()) return;
  const std::string title =
      options.MinCredits == 1'000
          ? "  Students listed below are registered for fewer than 1 credit for the year."
          : Fmt("  Students listed below are registered for fewer than %1.3f credits for the year.",
                options.MinCredits / 1000.0);
  TableReport<Row> report(
      columns,
      {.name = "Registration Check", .titles = {title}, .none = "Every student in these grades has enough credits."});
  for (const RunStudent& student : students)
    if (const double credits = sumOf(registeredCredits(*student.grades)); credits < options.MinCredits / 1000.0)
      report.add({*student.summary, credits});
  report.preview();
}
}  // namespace
}  // namespace scheduling

void RegistrationCheckCommand() {
  scheduling::RegistrationCheckOptions options;
  if (MayRead(Right::Schedules) && RegistrationCheckDialog(options) && LoadForCourseReport())
    RegistrationCheckReport(options);
}
