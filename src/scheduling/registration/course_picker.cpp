#include "scheduling/registration/course_picker.h"

#include <algorithm>

#include "platform/fields.h"
#include "platform/lists.h"
#include "scheduling/all_courses_list.h"
#include "scheduling/locked_schedules.h"
#include "scheduling/registration/full_schedules.h"
#include "scheduling/report_options.h"
#include "scheduling/schedule_changes.h"
#include "scheduling/schedule_slots.h"
#include "scheduling/schedules/grades_at_stake.h"
#include "session/admin_info.h"
#include "session/login.h"
#include "session/popup_lists.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "students/named_students.h"
#include "students/records/new_student.h"

namespace {
struct Options {
  std::vector<int> picked;  // ascending, at least one
  enum { ByGrade = 1, ByAdvisor } loadBy = ByGrade;
  int gradeItem = 8, advisorItem = 2;  // the grade plus one, and the teacher's number plus one
  bool operator==(const Options&) const = default;
};
constexpr int form = 103, sizeSlot = 6, gradeMenu = 2200, teacherMenu = 1600;
constexpr ItemId loadBy = 2501, list = 2601, byGrade = 2401, byAdvisor = 2402, gradeChoice = 2701, advisorChoice = 2702;

bool isLoaded(const StudentSummaryRecord& student, const Options& options) {
  if (options.loadBy == Options::ByGrade) return student.Grade == options.gradeItem - 1;
  return student.Homeroom == options.advisorItem - 1;
}

// Some of them may have been scrolled out of sight.
std::string namesOf(const std::vector<int>& courses) {
  std::string names;
  for (const int course : courses) Str_AppendTo(names, ", ", scheduling::CourseInText(course));
  return names;
}

struct Loading {
  std::vector<StudentSlots> students;  // those who get something
  std::vector<std::string> noRoom;     // for all the courses
  bool anybody = false;                // in the grade, or with the advisor
};

// `again`: students who have a course already get it a second time, for another semester.
Loading loadingOf(const StudentRun& run, const Options& options, bool again) {
  Loading loading;
  for (const RunStudent& student : scheduling::members(run)) {
    if (!isLoaded(*student.summary, options)) continue;
    loading.anybody = true;
    std::vector<ScheduleSlot> slots = FilledSlots(*student.grades);
    std::vector<int> added = options.picked;
    if (!again) std::erase_if(added, [&](int course) { return HasCourse(*student.grades, course); });
    if (added.empty()) continue;
    if (slots.size() + added.size() > SlotsOfASchedule)
      loading.noRoom.push_back(scheduling::NameAndNumber(*student.summary));
    for (const int course : added)
      if (slots.size() < SlotsOfASchedule) slots.push_back({.course = static_cast<std::int16_t>(course)});
    loading.students.push_back({student.summary->StuRefNum, std::move(slots)});
  }
  return loading;
}

bool loadsAgain(const StudentRun& run, const Options& options) {
  const std::size_t having = std::ranges::count_if(scheduling::members(run), [&](const RunStudent& student) {
    const auto has = [&](int course) { return HasCourse(*student.grades, course); };
    return isLoaded(*student.summary, options) && std::ranges::any_of(options.picked, has);
  });
  const std::string question =
      StudentsText(having) + (having == 1 ? " has" : " have") +
      " some of these courses already.\n\nAdd them a second time?  (No: only what is missing is added.)";
  return having > 0 && Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}

std::string groupOf(const Options& options) {
  if (options.loadBy == Options::ByGrade) return Fmt("in Grade %d", options.gradeItem - 1);
  const int advisor = options.advisorItem - 1;
  return advisor == 0 ? "without an advisor" : "of advisor " + CurrentAdminInfo->TeacherNames[advisor].str();
}

Then BulkLoadCourses(const Options& options) {
  const std::optional<StudentRun> now = StudentRun::load(Rows::Schedules);
  if (!now) return Then::Close;
  const bool again = loadsAgain(*now, options);
  const std::size_t students = loadingOf(*now, options, again).students.size();
  const std::string what = "add " + namesOf(options.picked) + " to the schedules of " + StudentsText(students) + " " +
                           groupOf(options) + ".";
  if (students > 0 && Alert_Question(Alert::ChangeMany, {what}) != Answer::Yes) return Then::Stay;

  scheduling::LockedSchedules schedules;
  const std::optional<StudentRun> run = schedules.read();
  if (!run) return Then::Close;
  const Loading loading = loadingOf(*run, options, again);
  const int stored = schedules.store(loading.students);
  if (loading.students.empty() && loading.anybody)
    WarningBox("Everybody already has these courses.");
  else if (loading.students.empty())
    WarningBox(Fmt("No students were found for the requested %s.",
                   options.loadBy == Options::ByGrade ? "grade level" : "advisor"));
  else if (stored > 0)
    WarningBox("Successfully loaded courses for " + StudentsText(stored) + ".");
  if (stored > 0 && !loading.noRoom.empty()) scheduling::TellFullSchedules("Bulk Load Courses", loading.noRoom);
  return loading.students.empty() ? Then::Stay : Then::Close;
}

enum class Counted { All, WithGrades };
std::size_t countHaving(const StudentRun& run, const std::vector<int>& courses, Counted which) {
  return std::ranges::count_if(run.students(Who::Building), [&](const RunStudent& student) {
    return std::ranges::any_of(student.grades->slots, [&](const ScheduleSlot& slot) {
      return (which == Counted::All || HasGrades(slot)) && std::ranges::count(courses, slot.course) > 0;
    });
  });
}

Then dropCourses(const Options& options) {
  const std::optional<StudentRun> now = StudentRun::load(Rows::Schedules);
  if (!now) return Then::Close;
  const std::string what =
      namesOf(options.picked) + " for " + StudentsHereText(countHaving(*now, options.picked, Counted::All));
  if (Alert_Warning(Alert::DropCourses, {what}) != Answer::Yes) return Then::Stay;
  for (std::size_t agreed = 0;;) {
    std::size_t graded = 0;
    {  // other users enter grades, and must not wait for the answer
      scheduling::LockedSchedules schedules;
      const std::optional<StudentRun> run = schedules.read();
      if (!run) return Then::Close;
      graded = countHaving(*run, options.picked, Counted::WithGrades);
      if (graded <= agreed) {
        if (DropCoursesFromSchedules(options.picked)) schedules.keep();
        return Then::Close;
      }
    }
    if (!scheduling::MayDropGrades(
            StudentsText(graded) + (graded == 1 ? " has" : " have") + " grades in these courses.",
            "Delete them with the courses?"))
      return Then::Close;
    agreed = graded;
  }
}

void pickCoursesFor(Then (*run)(const Options&)) {
  const std::optional<ScheduleLock> lock = IsScheduleLocked();
  if (!lock) return;
  const bool drops = run == dropCourses;
  const DlgScope dialog(form);
  Win_SetTitle(dialog, drops ? "Drop Courses" : "Bulk Load Courses");
  Options options{.gradeItem = LowestGradeIn(LoggedInBuilding()) + 1};
  Fields<Options> fields({Field_Radio(byGrade, 2, &Options::loadBy),
                          Field_Popup(gradeChoice, gradeMenu, &Options::gradeItem).when([](const Options& o) {
                            return o.loadBy == Options::ByGrade;
                          }),
                          Field_Popup(advisorChoice, teacherMenu, &Options::advisorItem).when([](const Options& o) {
                            return o.loadBy == Options::ByAdvisor;
                          })});
  fields.Show(options);
  DlgItem_Show(loadBy, !drops);
  RowList<int> courses(list, {scheduling::CourseNumberColumn(), scheduling::CourseNameColumn()});
  List_AllowMany(courses);
  List_SetNone(courses, "Schedules are locked. Develop > Locking Options unlocks them.");
  if (*lock == ScheduleLock::None) scheduling::ShowAllCourses(courses);
  DlgItem_Enable(OK, *lock == ScheduleLock::None);
  Win_RememberSize(dialog, Preferences.WindowGrowth[sizeSlot]);
  Win_Show(dialog);
  for (ItemId hit; (hit = Dlg_Modal()) != Cancel;) {
    const bool isTaken = fields.Accept(hit, options);
    if (hit == byGrade) DlgItem_SelectText(gradeChoice);
    if (hit == byAdvisor) DlgItem_SelectText(advisorChoice);
    if (!isTaken || hit != OK) continue;
    options.picked.clear();
    for (const int row : List_SelectedRows(courses)) options.picked.push_back(courses.Rows()[row]);
    if (options.picked.empty())
      WarningBox("Please select a course or courses from the list.");
    else if (run(options) == Then::Close)
      return;
  }
}
}  // namespace

void BulkLoadCoursesCommand() {
  if (!MayChange(Right::Schedules) || !Login_IsOneSchool() || !scheduling::loadCoursesAndTeachers()) return;
  RebuildTeacherAndRoomPopups();
  pickCoursesFor(BulkLoadCourses);
}

void DropCoursesCommand() {
  if (MayChange(Right::Schedules) && Login_IsOneSchool() && LoadCourseData()) pickCoursesFor(dropCourses);
}
