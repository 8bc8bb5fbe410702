#include "scheduling/student_forms/form_sheets.h"

#include <algorithm>

#include "reports/unreached.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/contact_kinds.h"
#include "students/records/student_records.h"
#include "students/student_values.h"

namespace scheduling {
namespace {
struct Sheet {  // inches, from the paper's corner
  double paperHeight, formHeight;
  int forms = 1;
  double top = 0, left = 0.25;
  int points = 9;
};
constexpr double Letter = 11, LetterMargin = 0.25;

Sheet sheetOf(FormSize size) {
  switch (size) {
    case FormSize::Short: return {3.5, 3.5};
    case FormSize::Half: return {5.5, 5.5};
    case FormSize::ReferenceCard: return {5, 5};
    case FormSize::TwoUp: return {Letter, 5.5, 2, 0.51, 0.44};
    case FormSize::FileCard: return {Letter, 3.5, 3, 0.25, 0.44};
    case FormSize::Letter:
    case FormSize::LetterWithAddress: break;
  }
  return {Letter, 10, 1, LetterMargin, 0.25, 11};
}

void drawForms(const Sheet& sheet, const std::vector<FormStudent>& students, const DrawForm& draw) {
  int drawn = 0;
  for (const FormStudent& student : students)
    for (const ContactRecord& contact : student.contacts) {
      const int row = drawn % sheet.forms;
      if (drawn++ > 0 && row == 0) ReportLine_Next();
      const int top = PrintJob.pageRect.top + inches(row * sheet.formHeight);
      PrintJob.lineY = top + inches(sheet.top) + PrintJob.ascent;
      draw(student, contact,
           {.left = PrintJob.pageRect.left + PrintJob.leftMargin + inches(sheet.left),
            .bottom = std::min(top + inches(sheet.formHeight), PrintJob.pageHeight)});
    }
}

FormStudent formStudent(int recordNumber, const StuSchedGradesRec& schedule, ContactSource& source) {
  const StudentSummaryRecord& student = MemoryList[recordNumber];
  return {student, schedule, source.student(student.StuRefNum).EmailAddress.str(),
          AddresseesOf(source, student.StuRefNum)};
}

// Printing one student's schedule does not wait for the whole district's.
std::optional<std::vector<FormStudent>> loadOne(int recordNumber) {
  StuSchedGradesRec schedule;
  if (ReadStudentRecord_ScheduleGrades(recordNumber, false, schedule) == Access::Failed) return {};
  SqlErrorList errors;
  SqlContacts contacts(errors);
  std::vector<FormStudent> students{formStudent(recordNumber, schedule, contacts)};
  if (errors.state.empty()) return students;
  DisplaySqlError("Error reading Contact data.", errors);
  return {};
}
}  // namespace

std::optional<std::vector<FormStudent>> loadFormStudents(std::span<const int> recordNumbers) {
  if (recordNumbers.size() == 1) return loadOne(recordNumbers.front());
  const auto run = StudentRun::load(Rows::Sections | Rows::Contacts);
  if (!run) return {};
  std::vector<FormStudent> students;
  students.reserve(recordNumbers.size());
  for (const int recordNumber : recordNumbers)
    students.push_back(formStudent(recordNumber, *run->at(recordNumber).grades, run->contacts()));
  return students;
}

Printed previewForms(std::string_view title, FormSize size, const std::vector<FormStudent>& students,
                     const DrawForm& draw) {
  const Sheet sheet = sheetOf(size);
  const PageSetup setup{.height = sheet.paperHeight,
                        .margin = sheet.paperHeight == Letter ? LetterMargin : 0,
                        .narrow = true,
                        .bodyPoints = sheet.points};
  const Printed printed =
      PrintJob_Preview([&] { drawForms(sheet, students, draw); }, {.setup = setup, .textFile = true, .title = title});
  if (size != FormSize::LetterWithAddress) return printed;
  std::vector<Addressee> addressees;
  for (const FormStudent& student : students)
    for (const ContactRecord& contact : student.contacts) addressees.push_back({&student.summary, contact});
  PreviewUnreached(printed, title, addressees);
  return printed;
}

int inches(double length) { return static_cast<int>(length * PrintJob.pixelsPerInchY); }

std::string shortDateToday() {
  const std::string date = TodayDateText();
  return date.substr(0, 3) + date.substr(date.find(' '));
}

std::string lockerItem(const StudentSummaryRecord& student) {
  return Str_Trim(student.LockerNumber).empty() ? "" : "Locker - " + student.LockerNumber.str();
}

std::string combinationItem(const StudentSummaryRecord& student) {
  return student.LockerCombination.view() > "000000" ? "Comb - " + LockerCombinationText(student) : "";
}

std::string homePhoneItem(const ContactRecord& contact) {
  const std::string phone = GetContactPhoneOfKind(contact, HomePhone);
  return phone.starts_with("000/000-0000") ? "" : phone;
}
}  // namespace scheduling
