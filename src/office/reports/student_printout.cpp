#include "office/reports/student_printout.h"

#include <algorithm>

#include "grades/vocabulary/grade_values.h"
#include "office/reports/student_page.h"
#include "platform/fields.h"
#include "platform/print.h"
#include "platform/private_file.h"
#include "reports/file_layout.h"
#include "session/course_table.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/records/student_records.h"
#include "students/runs/student_run.h"

namespace {
struct Options {
  int data = 1, who = 1;
  bool operator==(const Options&) const = default;
};
constexpr int AllStudents = 2;

bool PrintStudentDataOptionsDialog(Options& options) {
  const DlgScope dialog(216);
  Fields<Options> fields({Field_Radio(2401, 3, &Options::data), Field_Radio(2404, 2, &Options::who)});
  fields.Show(options);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (fields.Accept(hit, options) && (hit == OK || hit == Cancel)) return hit == OK;
  }
}

SheetParts partsOf(StudentData data, bool midterms) {  // as far as the user may see them
  const bool courses = data != StudentData::General;
  return {.general = data != StudentData::Schedule && MayRead(Right::StudentGeneralData),
          .schedules = courses && MayRead(Right::Schedules),
          .grades = courses && MayRead(Right::Grades),
          .midterms = midterms};
}

// Reading

using Sheets = std::vector<StudentSheet>;  // none: the user has been told

Sheets readOne(int recordNumber, const SheetParts& parts) {
  StudentSheet sheet{.student = MemoryList[static_cast<std::size_t>(recordNumber)]};
  if (parts.general) {
    if (!ReadStudentRecord_GeneralData(recordNumber, sheet.general)) return {};
    SqlErrorList e;
    SqlContacts contacts(e);
    sheet.person = contacts.student(sheet.student.StuRefNum);
    sheet.contacts = contactsOf(contacts, sheet.student.StuRefNum);
    if (!e.state.empty()) {
      DisplaySqlError("An error occurred reading Contacts data.", e);
      return Sheets{};
    }
  }
  if (parts.courses() && ReadStudentRecord_ScheduleGrades(recordNumber, false, sheet.schedule) == Access::Failed)
    return {};
  return {std::move(sheet)};
}

Sheets readAll(const SheetParts& parts) {
  const auto run = StudentRun::load((parts.general ? Rows::General | Rows::Contacts : 0u) |
                                    (parts.courses() ? Rows::Schedules : 0u));
  if (!run) return {};
  std::vector<RunStudent> students = run->students(Who::All);
  std::erase_if(students, [](const RunStudent& s) { return !IsActiveStudentInBuilding(*s.summary); });
  std::ranges::sort(students, CompareStudents_Name, &RunStudent::slot);
  Sheets sheets;
  sheets.reserve(students.size());
  for (const RunStudent& s : students)
    sheets.push_back(
        {*s.summary, *s.general, *s.contacts, *s.grades, contactsOf(run->contacts(), s.summary->StuRefNum)});
  return sheets;
}

// The text file

void GeneralData_ExportStudent(const Sheets& sheets) {
  const PrivateFiles privately;
  const auto file = sheets.empty() ? std::nullopt : AskOutputFile("Student Data", "Save Text file as:");
  if (!file) return;
  FileWriter writer(Join::TabAfterEach, "\r");
  writer.add(SheetHeadings());
  for (const StudentSheet& sheet : sheets) writer.add(SheetColumns(sheet));
  const OSErrorCode result = File_Replace(*file, writer.text());
  if (result == diskFull || result == ioErr)
    WarningBox(
        Fmt("IO Error. Error writing file. %s", result == diskFull ? "The disk is full." : "The disk has failed."));
  else if (result != noErr)
    WarningBox("Error creating TEXT file.");
}
}  // namespace

void GeneralData_PrintStudent(int recordNumber, StudentData proposed, bool midterms) {
  Options options{.data = static_cast<int>(proposed)};
  if (!PrintStudentDataOptionsDialog(options)) return;
  const SheetParts parts = partsOf(static_cast<StudentData>(options.data), midterms);
  if (!parts.general && !parts.courses()) return WarningBox("You do not have access to this data.");
  if (parts.courses() && Login_IsDistrictLevel())  // each building has its own courses and grades
    return WarningBox("Please log into a building to print schedule data.");
  if (!LoadForReport() || (parts.courses() && (!ReadGradeNames() || !LoadCourseData()))) return;
  const auto read = [&](const SheetParts& of) {
    return options.who == AllStudents ? readAll(of) : readOne(recordNumber, of);
  };
  const Sheets sheets = read(parts);
  if (sheets.empty()) return;
  const auto page = [&] { GeneralData_PrintPage(sheets, parts); };
  const bool mayExport = MayRead(Right::StudentGeneralData);
  if (PrintJob_Preview(page, {.textFile = mayExport}) != Printed::TextFile || !mayExport) return;
  if (parts.general)
    GeneralData_ExportStudent(sheets);
  else  // the file always has the general data, whatever was printed
    GeneralData_ExportStudent(read({.general = true}));
}
