#include "grades/transcripts/catalogues/courses_window.h"

#include <algorithm>
#include <map>

#include "grades/transcripts/catalogues/catalogue_year.h"
#include "grades/transcripts/catalogues/course_fields.h"
#include "grades/transcripts/catalogues/course_list.h"
#include "grades/transcripts/cumulative/cumulative_link.h"
#include "grades/transcripts/transcript_courses.h"
#include "grades/transcripts/transcript_lock.h"
#include "platform/dialogs.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "session/read_only.h"
#include "students/windows/navigator.h"

namespace transcripts {
namespace {
constexpr ItemId yearLabel = 2701, readOnlyLabel = 2702, numberLabel = 2713, findField = 1112, scrollBar = 2800,
                 saveButton = 1061, doneButton = OK;

std::map<int, int> courseShownLast;  // by form

class CoursesWindow {
 public:
  // `ofDirectory`: what may be edited in courses from the course table.
  CoursesWindow(TranscriptTables& tables, int year, MayEdit ofDirectory)
      : tables_(tables), year_(year), ofDirectory_(ofDirectory) {
    DlgItem_SetTextNoFocus(yearLabel, TranscriptYearLongText(year));
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Grades, "transcripts"));
    sort();
  }

  bool run() {  // true: something was saved
    const int last = positionOf(courseShownLast[courseForm(year_)]);
    courses_.Go(last ? last : firstPosition());
    Win_Show(dialog_);
    DlgItem_SelectText(findField);
    do DlgItem_Enable(saveButton, fields_.changed);
    while (accept(Dlg_Modal()) == Then::Stay);
    courseShownLast[courseForm(year_)] = edited_.CourseNum;
    return saved_;
  }

 private:
  Then accept(ItemId hit) {
    const CourseEdit before = edited_;
    if (!fields_.Accept(hit, edited_)) return Then::Stay;
    if (edited_ != before) {  // a code is shown both as a number and by name
      fields_.Update(edited_);
      arrangeCourseFields(edited_, mayEdit());
    }
    if (courses_.Accept(hit) == Navigator::Nothing) {
      if (hit == doneButton && leave({})) return Then::Close;
      if (hit == saveButton && save()) DlgItem_SelectText(findField);
    }
    if (std::exchange(renamed_, false)) {  // only now: a step follows the order that the user saw
      sort();
      courses_.Go(positionOf(edited_.CourseNum));
    }
    return Then::Stay;
  }

  MayEdit mayEdit() const {
    return ofDirectory_ == MayEdit::Nothing || edited_.CourseNum <= CourseCount ? ofDirectory_ : MayEdit::Everything;
  }

  void sort() {
    if (sortsCoursesByName()) sortByName(numbers_, tables_, year_);
  }
  int numberAt(int position) const { return numbers_[static_cast<std::size_t>(position - 1)]; }
  int positionOf(int number) const {  // 0: no course can have it
    const auto found = std::ranges::find(numbers_, number);
    return found == numbers_.end() ? 0 : static_cast<int>(found - numbers_.begin()) + 1;
  }
  std::vector<int> namedCourses() const {  // by name
    std::vector<int> named = numbers_;
    std::erase_if(named, [&](int number) { return courseName(tables_, year_, number).empty(); });
    sortByName(named, tables_, year_);
    return named;
  }
  std::string nameOf(int number) const { return Str_UpperCopy(courseName(tables_, year_, number)); }
  std::vector<int> positionsByName() const {
    std::vector<int> places = namedCourses();
    std::ranges::transform(places, places.begin(), [this](int number) { return positionOf(number); });
    return places;
  }
  int firstPosition() const {  // at the letter A
    const std::vector<int> named = namedCourses();
    const auto nameAt = [&](int n) { return nameOf(named[static_cast<std::size_t>(n)]); };
    const int first = Name_Nearest(static_cast<int>(named.size()), nameAt, "A");
    return named.empty() ? 1 : positionOf(named[static_cast<std::size_t>(first)]);
  }

  void preview(int position) const {
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(numberAt(position)));
    showCourseName(courseName(tables_, year_, numberAt(position)));
  }

  TranscriptCourse known(int number) const {
    const TranscriptCourse* course = tables_.course(year_, number);
    return course ? *course : NewTranscriptCourse(number, year_);
  }

  std::optional<TranscriptCourse> readStored(int number) const {
    SqlErrorList errors;
    TranscriptCourse course;
    const Rc rc = SqlFetchByYearAndCourseNum_Transcript_Courses(errors, year_, number, course);
    if (SqlSucceeded(rc)) return course;
    if (SqlIsNoData(rc)) return NewTranscriptCourse(number, year_);
    DisplaySqlError("There was a problem reading a Course Transcript record.", errors);
    return {};
  }

  void show(int number) {
    const auto latest = readStored(number);  // other users change courses too
    if (latest && *latest != known(number)) tables_.put(*latest);
    edited_ = stored_ = editOf(known(number));
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(number));
    fields_.Replace(edited_);
    arrangeCourseFields(edited_, mayEdit());
  }

  bool save() {
    const TranscriptCourse course = courseOf(edited_);
    const auto read = [&] { return readStored(course.CourseNum); };
    const auto write = [&] { return WriteTranscriptCourses({&course, 1}); };
    const auto showTheirs = [this](const TranscriptCourse& theirs) { show(theirs.CourseNum); };
    if (!SaveTranscriptData(known(course.CourseNum), read, write, showTheirs, "this course")) return false;
    tables_.put(course);
    saved_ = true;
    renamed_ = course.CourseName != stored_.CourseName;
    show(course.CourseNum);
    return true;
  }

  bool leave(SaveQuestion question) {
    if (!fields_.Accept(scrollBar, edited_)) return false;  // the bar can be dragged while something is being typed
    if (AskSaveChanges(
            edited_ != stored_, [this] { return save(); }, question) == Leaving::Stay)
      return false;
    show(edited_.CourseNum);
    return true;
  }

  TranscriptTables& tables_;
  const int year_;
  const MayEdit ofDirectory_;
  DlgScope dialog_{courseForm(year_)};
  Fields<CourseEdit> fields_{courseFields(year_)};
  std::vector<int> numbers_ = TranscriptCourseNumbers(year_);
  CourseEdit stored_, edited_;
  int position_ = 1;
  bool saved_ = false, renamed_ = false;
  Navigator courses_{{.count = [this] { return static_cast<int>(numbers_.size()); },
                      .leave = [this] { return leave({.canCancel = false}); },
                      .preview = [this](int position) { preview(position); },
                      .show =
                          [this](int position) {
                            show(numberAt(position));
                            return true;
                          },
                      .key = [this](int position) { return nameOf(numberAt(position)); },
                      .numbered = [this](int number) { return positionOf(number); },
                      .byName = [this] { return positionsByName(); }},
                     position_,
                     findField,
                     scrollBar};
};
}  // namespace
}  // namespace transcripts

void EditTranscriptCoursesCommand() {
  using namespace transcripts;
  const std::optional<int> year = MayRead(Right::Grades) ? SelectSchoolYearDialog() : std::nullopt;
  if (!year) return;
  const bool everything = Dlg_Event().alt || District_EditsAllTranscriptCourses();
  const MayEdit ofDirectory = !MayChange(Right::Grades) ? MayEdit::Nothing
                              : everything              ? MayEdit::Everything
                                                        : MayEdit::Codes;
  std::optional<TranscriptTables> tables = loadCatalogue(*year);
  const bool saved = tables && CoursesWindow(*tables, *year, ofDirectory).run();
  if (saved) RefreshCumsIfLinked();
}
