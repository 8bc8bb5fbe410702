#include "state/minnesota/graduation/courses/course_standards_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/choice_list.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "state/minnesota/graduation/content_standards.h"
#include "state/minnesota/graduation/course_standards.h"

namespace graduation {
namespace {
using Course = std::int16_t;

std::string nameOf(const Course& course) { return allCourses[course].CourseName.str(); }
std::string numberOf(const Course& course) { return std::to_string(course); }
bool CourseExists(Course course) { return !Str_Trim(nameOf(course).substr(0, 2)).empty(); }

ReportLine courseLine(Course course, int at) {
  return {{numberOf(course), at, Align::Right}, {"- " + nameOf(course), at + 2}};
}
ReportLine standardLine(const ContentStandard& standard, int at) {
  return {Fmt("%6s - %s", standard.number, standard.title), at};
}

constexpr int detailsAt = 36;

void PrintStandardsWithCourses(const CourseStandards& table) {
  Report report(
      {.name = "Standards with Courses", .titles = {"  Content Standards with associated course offerings."}});
  for (const ContentStandard& standard : ContentStandardCatalog)
    report.together([&] {
      report.line(standardLine(standard, 8));
      for (const Course course : table.coursesOf(standard.number)) report.line(courseLine(course, detailsAt));
      if (table.coursesOf(standard.number).empty()) report.line({"<no courses>", detailsAt + 2});
    });
  report.preview();
}

void PrintCoursesWithStandards(const CourseStandards& table) {
  Report report(
      {.name = "Courses with Standards", .titles = {"  Course offerings with associated Content Standards."}});
  for (Course course = 1; course < CourseCount; ++course)
    if (CourseExists(course))
      report.together([&] {
        report.line(courseLine(course, 11));
        for (const ContentStandard& standard : ContentStandardCatalog)
          if (table.carries(course, standard.number)) report.line(standardLine(standard, detailsAt));
        if (table.countOf(course) == 0) report.line({"<no standards>", detailsAt + 2});
      });
  report.preview();
}

class CourseStandardsWindow {
 public:
  explicit CourseStandardsWindow(CourseStandards table) : table_(std::move(table)) {
    standards_.Show({ContentStandardCatalog.begin(), ContentStandardCatalog.end()});
    List_SelectRow(standards_, 0);
    CourseNumbers courses;
    for (Course course = 1; course < CourseCount; ++course)
      if (CourseExists(course) || table_.countOf(course) > 0) courses.push_back(course);
    available_.Show(std::move(courses));
    List_SetNone(available_, "This school has no courses.");
    List_SetNone(offering_, "No course offers it.");
    revert();
  }

  void run() {
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    do DlgItem_Enable(revertButton, changed());
    while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  static constexpr int sizeSlot = 20;
  static constexpr ItemId done = OK, revertButton = 1061, printStandards = 1062, printCourses = 1063,
                          standardList = 2601, availableList = 2602, offeringList = 2603;

  Then accept(ItemId hit) {
    if (hit == done)
      return save() || Alert_Question(Alert::YesNo, {"Close without saving the changes?"}) == Answer::Yes ? Then::Close
                                                                                                          : Then::Stay;
    if (hit == revertButton) revert();
    if (hit == printStandards && save()) PrintStandardsWithCourses(table_);
    if (hit == printCourses && save()) PrintCoursesWithStandards(table_);
    if (hit == standardList) choose(List_FirstSelected(standards_));
    for (ChoiceList<Course>* list : {&available_, &offering_})
      if (const std::optional<Course> course = list->Chosen(hit)) toggle(*course);
    return Then::Stay;
  }

  bool offersIt(Course course) const { return std::ranges::binary_search(ticked_, course); }
  StandardNumber standard() const { return ContentStandardCatalog[shown_].number; }
  bool changed() const { return !std::ranges::equal(ticked_, table_.coursesOf(standard())); }
  bool save() {
    if (!changed()) return true;
    if (!table_.write(standard(), ticked_)) return false;
    revert();  // to what is stored, including other users' changes
    return true;
  }

  // Other users may have changed the next standard in the meantime.
  void choose(int next) {
    if (next == shown_) return;
    std::optional<CourseStandards> latest = next >= 0 && save() ? CourseStandards::load() : std::nullopt;
    if (!latest) return List_SelectRow(standards_, shown_);
    table_ = std::move(*latest);
    shown_ = next;
    revert();
  }

  void revert() {
    const auto stored = table_.coursesOf(standard());
    ticked_.assign(stored.begin(), stored.end());
    showTicks();
  }

  void showTicks() {
    offering_.Show(ticked_);
    DlgItem_Redraw(availableList);
  }

  void toggle(Course course) {
    if (!MayChange(Right::StateReporting)) return Alert_ReadOnlyRights();
    if (std::erase(ticked_, course) == 0) {
      if (!table_.carries(course, standard()) && table_.countOf(course) >= CourseStandards::MostOfACourse)
        return WarningBox("No more standards may be tied to this course.");
      ticked_.insert(std::ranges::upper_bound(ticked_, course), course);
    }
    showTicks();
  }

  CourseStandards table_;
  int shown_ = 0;  // in the catalog
  CourseNumbers ticked_;
  DlgScope dialog_{260};
  RowList<ContentStandard> standards_{
      standardList,
      {{"Number", 8, Align::Left, [](const ContentStandard& row) { return row.number; }},
       {"Name", 0, Align::Left, [](const ContentStandard& row) { return row.title; }}}};
  ChoiceList<Course> offering_{offeringList, {{"Course", 18, Align::Left, nameOf}, {"#", 4, Align::Right, numberOf}}};
  ChoiceList<Course> available_{
      availableList,
      {{"Course", 18, Align::Left, nameOf},
       {"#", 4, Align::Right, numberOf},
       {"Offers it", 8, Align::Center, [this](Course course) { return ChoiceMark(offersIt(course)); }}},
      [this](Course course) { return offersIt(course); }};
};
}  // namespace
}  // namespace graduation

void CoursesStandardsWin_Open() {
  using namespace graduation;
  if (!MayRead(Right::StateReporting) || !LoadCourseData()) return;
  if (!EnsureStandardsCoursesTable())
    return WarningBox(
        "The Course Standards data file has not yet been created.  Please have someone with 'Make Changes' State "
        "Records "
        "privileges use MARSS->GRAD STANDARDS->COURSES AND STANDARDS.");
  if (std::optional<CourseStandards> table = CourseStandards::load()) CourseStandardsWindow(std::move(*table)).run();
}
