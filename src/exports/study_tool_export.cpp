#include "exports/study_tool_export.h"

#include "exports/export_files.h"
#include "exports/school_classes.h"
#include "platform/alerts.h"
#include "platform/private_file.h"
#include "session/admin_info.h"
#include "session/course_table.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace exports {
namespace {
struct Row {
  const RunStudent* student = nullptr;
  SchoolClass schoolClass = {};
  int teacher = 0;
};

std::string studentID(const Row& r) {
  return StateSelector == Iowa ? r.student->summary->GeneralStateID.str() : num(r.student->summary->StuRefNum);
}
std::string schoolID(const Row&) { return Fmt("%04d", LoggedInBuilding()); }
std::string teacherID(const Row& r) { return schoolID(r) + Fmt("%02d", r.teacher); }
std::string classID(const Row& r) {
  return schoolID(r) + Fmt("-%03d%02d", r.schoolClass.course, r.schoolClass.section);
}
std::string className(const Row& r) {
  const auto [course, section] = r.schoolClass;
  return Fmt("%s - %s - P%d", allCourses[course].CourseName.c_str(),
             TermShortNames[GetSectionTermCode(course, section)], GetSectionPeriod(course, section).value_or(0));
}
std::string nothing(const Row&) { return ""; }
const TeacherLogin& loginOf(const Row& r) { return CurrentAdminInfo->TeacherLogins[r.teacher]; }

using enum Pad;
constexpr FileField<Row> studentFields[] = {
    {1, 0, Cut, studentID, "StudentID"},
    {2, 0, Quote, [](const Row& r) { return r.student->summary->FirstName.str(); }, "FirstName"},
    {3, 0, Quote, [](const Row& r) { return r.student->summary->LastName.str(); }, "LastName"},
    {4, 0, Quote, [](const Row& r) { return r.student->contacts->Username.str(); }, "LoginName"},
    {5, 0, Quote, [](const Row& r) { return r.student->contacts->Password.str(); }, "Password"},
    {6, 0, Quote, [](const Row& r) { return r.student->contacts->EmailAddress.str(); }, "Email"},
    {7, 0, Cut, [](const Row& r) { return BirthDateText(*r.student->summary); }, "DateOfBirth"}};
constexpr FileField<Row> schoolFields[] = {{1, 0, Cut, schoolID, "SchoolID"},
                                           {2, 0, Quote, [](const Row&) { return DistrictNameText; }, "SchoolName"}};
constexpr FileField<Row> teacherFields[] = {
    {1, 0, Cut, teacherID, "TeacherID"},
    {2, 0, Quote, nothing, "FirstName"},
    {3, 0, Quote, [](const Row& r) { return CurrentAdminInfo->TeacherNames[r.teacher].str(); }, "LastName"},
    {4, 0, Quote, [](const Row& r) { return loginOf(r).Username.str(); }, "LoginName"},
    {5, 0, Quote, [](const Row& r) { return loginOf(r).Password.str(); }, "Password"},
    {6, 0, Quote, [](const Row& r) { return CurrentAdminInfo->TeacherEmails[r.teacher].str(); }, "Email"}};
constexpr FileField<Row> noTeacherFields[] = {
    {1, 0, Cut, teacherID}, {2, 0, Quote, nothing}, {3, 0, Cut, [](const Row&) { return std::string("No Teacher"); }},
    {4, 0, Quote, nothing}, {5, 0, Quote, nothing}, {6, 0, Quote, nothing}};
constexpr FileField<Row> classFields[] = {{1, 0, Cut, classID, "ClassID"}, {2, 0, Quote, className, "ClassName"}};
constexpr FileField<Row> classTeacherFields[] = {{1, 0, Cut, teacherID, "TeacherID"}, {2, 0, Cut, classID, "ClassID"}};
constexpr FileField<Row> classStudentFields[] = {{1, 0, Cut, studentID, "StudentID"}, {2, 0, Cut, classID, "ClassID"}};
constexpr FileField<Row> schoolClassFields[] = {{1, 0, Cut, schoolID, "SchoolID"}, {2, 0, Cut, classID, "ClassID"}};

using Columns = std::span<const FileField<Row>>;
FileLayout<Row> layoutOf(Columns columns) { return {static_cast<int>(columns.size()), columns}; }

FileWriter headedBy(Columns columns) {
  FileWriter file(Join::Comma);
  file.add(headerOf(layoutOf(columns)));
  return file;
}

FileWriter linesOf(Columns columns, const std::vector<Row>& rows) {
  FileWriter file = headedBy(columns);
  for (const Row& row : rows) file.add(layoutOf(columns), row);
  return file;
}

FileWriter teacherLines() {
  FileWriter file = headedBy(teacherFields);
  file.add(layoutOf(noTeacherFields), {});  // for classes without a teacher
  for (const int teacher : namedTeachers()) file.add(layoutOf(teacherFields), {.teacher = teacher});
  return file;
}
}  // namespace
}  // namespace exports

bool ExportStudyToolFiles() {
  const PrivateFiles privately;
  using namespace exports;
  if (Login_IsDistrictLevel()) {
    WarningBox("Please log into a building to Export StudyWiz files.");
    return false;
  }
  if (!mayExport({Right::StudentGeneralData, Right::Schedules}, true) || !loadCoursesAndStaff()) return false;
  const auto run = StudentRun::load(Rows::Contacts | Rows::Schedules);
  if (!run) return false;

  const std::vector<RunStudent> everybody = run->students(Who::Building);
  std::vector<Row> students, seats, classes;
  for (const RunStudent& student : everybody) {
    if (!student.summary->IsMember || student.summary->GeneralStateID.empty()) continue;
    students.push_back({&student});
    for (const SchoolClass taken : classesOf(*student.grades)) seats.push_back({&student, taken});
  }
  for (const SchoolClass active : activeClasses()) classes.push_back({nullptr, active, teacherOf(active)});

  const ExportFile files[] = {{"Students.csv", [&] { return linesOf(studentFields, students); }},
                              {"Schools.csv", [] { return linesOf(schoolFields, {Row{}}); }},
                              {"Teachers.csv", teacherLines},
                              {"Classes.csv", [&] { return linesOf(classFields, classes); }},
                              {"Class_Teachers.csv", [&] { return linesOf(classTeacherFields, classes); }},
                              {"Class_Students.csv", [&] { return linesOf(classStudentFields, seats); }},
                              {"School_Classes.csv", [&] { return linesOf(schoolClassFields, classes); }}};
  return writeExportFiles(files);
}
