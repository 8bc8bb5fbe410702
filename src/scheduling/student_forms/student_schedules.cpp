#include "scheduling/student_forms/student_schedules.h"

#include "reports/file_layout.h"
#include "scheduling/report_options.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/student_forms/schedule_form.h"
#include "scheduling/student_report_options.h"
#include "scheduling/study_halls.h"
#include "scheduling/term_choice.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/records/student_pictures.h"

namespace scheduling {
namespace {
constexpr int HighestStudentNumber = 999'999'999;

struct ClassRow {
  const FormStudent& student;
  SchedulePrintLine line;
};
using Row = const ClassRow&;

// clang-format off
const std::vector<ListColumn<ClassRow>> fileColumns{
    {"Student Num",    0, {}, [](Row r) { return num(r.student.summary.StudentID); }},
    {"Stu Last Name",  0, {}, [](Row r) { return r.student.summary.LastName.str(); }},
    {"Stu First Name", 0, {}, [](Row r) { return r.student.summary.FirstName.str(); }},
    {"Stu Mdl Name",   0, {}, [](Row r) { return r.student.summary.MiddleName.str(); }},
    {"Grade Lvl",      0, {}, [](Row r) { return GradeCodeText(r.student.summary.Grade); }},
    {"Student Email",  0, {}, [](Row r) { return r.student.email; }},
    {"Term",           0, {}, [](Row r) { return Str_TrimTrailing(r.line.TermText); }},
    {"Period",         0, {}, [](Row r) { return num(r.line.Period); }},
    {"Course Num",     0, {}, [](Row r) { return num(r.line.Course); }},
    {"Course Name",    0, {}, [](Row r) { return Str_TrimTrailing(allCourses[r.line.Course].CourseName); }},
    {"Section ID",     0, {}, [](Row r) { return sectionID(r.line.Course, r.line.Section); }},
    {"Days Met",       0, {}, [](Row r) { return cycleDaysText(GetSectionDaysMet(r.line.Course, r.line.Section)); }},
    {"Teacher Num",    0, {}, [](Row r) { return num(GetSectionTeacher(r.line.Course, r.line.Section).value_or(0)); }},
    {"Teacher Name",   0, {}, [](Row r) { return Str_TrimTrailing(GetSectionTeacherName(r.line.Course, r.line.Section)); }},
    {"Room Num",       0, {}, [](Row r) { return num(GetSectionRoom(r.line.Course, r.line.Section).value_or(0)); }},
    {"Room Name",      0, {}, [](Row r) { return Str_TrimTrailing(GetSectionRoomName(r.line.Course, r.line.Section)); }}};
// clang-format on

bool ExportStudentSchedules(const std::vector<FormStudent>& students, TermType term) {
  std::vector<ClassRow> rows;
  for (const FormStudent& student : students)
    for (SchedulePrintLine& line : classLines(student.schedule, term)) rows.push_back({student, std::move(line)});
  return WriteTextFile(fileColumns, rows, "Student Schedules", "\r\n", IoErrorCreatingTextFile);
}

void WarnIfSchedulesNotLocked() {
  if (const auto lock = IsScheduleLocked(); lock && *lock != ScheduleLock::Year)
    WarningBox(
        "Student schedules are not completely locked.  Use Scheduling->Develop->Locking Options to lock schedules.");
}

bool loadScheduleData() { return ReadStudyData() && LoadForCourseReport(); }
}  // namespace

void PrintStudentSchedules(const FormOptions& options, Photo photo) {
  const std::vector<int> chosen = SelectStudents(options.students);
  if (chosen.empty()) return;
  const auto students = loadFormStudents(chosen);
  if (!students) return;
  if (photo == Photo::With) StudentPicture(students->front().summary);  // may ask, which drawing a page must not

  const ScheduleForm form{.term = TermChoiceToTermType(options.term),
                          .withPhoto = photo == Photo::With,
                          .withAddress = options.size == FormSize::LetterWithAddress};
  const bool cards = options.size == FormSize::FileCard || options.size == FormSize::ReferenceCard;
  const auto draw = std::bind_front(drawScheduleForm, form);
  if (previewForms(cards ? "Reference Cards" : "Student Schedules", options.size, *students, draw) == Printed::TextFile)
    ExportStudentSchedules(*students, form.term);
}
}  // namespace scheduling

using namespace scheduling;

void PrintSchedulesFromEditWindow(int recordNumber) {
  const auto options = MayRead(Right::Schedules) ? StudentSchedulesOptionsDialog(recordNumber) : std::nullopt;
  if (options && loadScheduleData()) PrintStudentSchedules(*options);
}

void PrintSchedulesCommand() {
  if (!MayRead(Right::Schedules)) return;
  WarnIfSchedulesNotLocked();
  PrintSchedulesFromEditWindow(0);
}

void ReferenceCardsCommand() {
  if (!MayRead(Right::Schedules)) return;
  WarnIfSchedulesNotLocked();
  ReferenceCardsOptions options{.Mode = ReferenceCardsOptions::ReferenceCards,
                                .term = TermChoice_Default(),
                                .FileCardLabels = Preferences.FileCardLabels != 0,
                                .IncludePhoto = Preferences.FileCardPhoto != 0};
  if (!ReferenceCardsOptionsDialog(options) || !loadScheduleData()) return;
  Preferences.FileCardLabels = options.FileCardLabels;
  Preferences.FileCardPhoto = options.IncludePhoto;
  PrintStudentSchedules(
      {options.students, options.term, options.FileCardLabels ? FormSize::FileCard : FormSize::ReferenceCard},
      options.IncludePhoto ? Photo::With : Photo::Without);
}

bool ExportsMenu_StudentSchedules(FormerStudents former) {
  if (!MayRead(Right::Schedules) || !loadCoursesAndTeachers()) return false;
  StudentSelection everybody;
  everybody.to = HighestStudentNumber;
  everybody.members = former == FormerStudents::Without;
  const std::vector<int> chosen = SelectStudents(everybody);
  if (chosen.empty()) return true;
  const auto students = loadFormStudents(chosen);
  return students && ExportStudentSchedules(*students, Term::Year);
}
