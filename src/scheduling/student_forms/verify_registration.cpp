#include "scheduling/student_forms/verify_registration.h"

#include "reports/file_layout.h"
#include "scheduling/report_options.h"
#include "scheduling/student_forms/form_options.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
constexpr std::size_t CourseRows = 14, CourseColumns = 3;

// The texts to the right of the courses, one for each row.
std::array<std::string, CourseRows> particulars(const StudentSummaryRecord& student, const ContactRecord& contact) {
  return {Str_Trim(FormatCityStateZip(contact)),
          homePhoneItem(contact),
          "",
          Fmt("Gr - %2s", GradeLevelText(student).c_str()),
          "Sex - " + letter(student.Gender, ' '),
          student.BusNumber ? Fmt("Bus - %d", student.BusNumber) : "",
          lockerItem(student),
          combinationItem(student),
          "Birth - " + BirthDateText(student),
          student.Homeroom ? "Adv - " + AdvisorText(student) : ""};
}

void drawForm(const FormStudent& student, const ContactRecord& contact, FormPlace place) {
  const int gap = PrintJob.charWidth, left = place.left + gap;
  const int right = std::min(place.left + inches(8), PrintJob.pageWidth), block = right - 30 * gap;
  const int columnWidth = (block - left) / static_cast<int>(CourseColumns);
  const auto endLineWith = [&](std::string_view text) {
    if (!text.empty()) ReportText_At(block, Align::Left, Text_TruncateToWidth(right - block, text));
    PrintJob.lineY += PrintJob.lineHeight;
  };

  PrintJob.lineY += PrintJob.lineHeight;
  const std::string header = Fmt("%-28s  %-23s  %d-%d", DistrictNameText.c_str(), BuildingNameText.c_str(),
                                 CurrentSchoolYear, CurrentSchoolYear + 1);
  ReportText_At(left, Align::Left, Text_TruncateToWidth(block - 13 * gap - left, header, true));
  ReportText_At(block - gap, Align::Right, Fmt("# %d", student.summary.StudentID));
  Text_SetFace(Bold);
  endLineWith(FormatStudentName_LastFirst(student.summary));
  Text_SetFace(Plain);

  const std::vector<Registered> courses = registeredCredits(student.schedule);
  const double credits = sumOf(courses);
  ReportText_At(left, Align::Left, shortDateToday());
  ReportText_At(
      block - 5 * gap, Align::Right,
      Fmt("Registered for: %1.3f credits.     Total : %1.3f credits", credits, student.schedule.earned + credits));
  endLineWith(FormatContactName(contact));
  Text_SetFace(Bold);
  for (std::size_t column = 0; column * CourseRows < std::min(courses.size(), CourseRows * CourseColumns); ++column) {
    const int x = left + static_cast<int>(column) * columnWidth;
    ReportText_At(x, Align::Left, "Course");
    ReportText_At(x + columnWidth - 2 * gap, Align::Right, "Credit");
  }
  Text_SetFace(Plain);
  endLineWith(contact.Address);

  const auto items = particulars(student.summary, contact);
  for (std::size_t row = 0; row < CourseRows; ++row) {
    int x = left;
    for (std::size_t n = row; n < std::min(courses.size(), CourseRows * CourseColumns); n += CourseRows) {
      const int creditEnd = x + columnWidth - 2 * gap;
      ReportText_At(x, Align::Left,
                    Text_TruncateToWidth(creditEnd - x - 5 * gap, allCourses[courses[n].course].CourseName));
      ReportText_At(creditEnd, Align::Right, Fmt("%1.3f", courses[n].credit));
      x += columnWidth;
    }
    endLineWith(items[row]);
  }
}

void ExportVerifyRegistration(const std::vector<FormStudent>& students) {
  struct Request {
    int studentID, course;
  };
  const std::vector<ListColumn<Request>> columns{{"Stu ID", 0, {}, [](const Request& r) { return num(r.studentID); }},
                                                 {"Course", 0, {}, [](const Request& r) { return num(r.course); }}};
  std::vector<Request> requests;
  for (const FormStudent& student : students)
    for (const ScheduleSlot& slot : takenSlots(student.schedule))
      requests.push_back({student.summary.StudentID, slot.course});
  WriteTextFile(columns, requests, "Verify_Registration", "\r", IoErrorCreatingTextFile);
}
}  // namespace
}  // namespace scheduling

void VerifyRegistrationCommand() {
  using namespace scheduling;
  if (!MayRead(Right::Schedules)) return;
  const auto options = VerifyRegistrationFormsDialog();
  if (!options || !LoadForCourseReport()) return;
  const std::vector<int> chosen = SelectStudents(options->students);
  if (chosen.empty()) return;
  const auto students = loadFormStudents(chosen);
  if (students && previewForms("Verify Registration", options->size, *students, drawForm) == Printed::TextFile)
    ExportVerifyRegistration(*students);
}
