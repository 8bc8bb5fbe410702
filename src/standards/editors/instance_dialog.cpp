#include "standards/editors/instance_dialog.h"

#include "platform/dialogs.h"
#include "platform/popups.h"
#include "session/codes/test_codes.h"
#include "session/course_table.h"
#include "standards/editors/choosers.h"

namespace standards {
namespace {
enum : ItemId {
  selectCourse = 1061,
  selectTest = 1062,
  textField = 1101,
  forGrade = 2401,
  forCourse = 2402,
  courseText = 2501,
  testText = 2502,
  gradePopup = 2701
};
constexpr int gradeMenu = 2200, highestGrade = 12;

class InstanceDialog {
 public:
  // An instance without an ID is a new one.
  InstanceDialog(SBKind kind, const SBDefinition& instance, const char* title) : instance_(instance) {
    if (title) Win_SetTitle(dialog_, title);
    DlgItem_SetText(courseText, "No selection");
    if (!instance.key.instance.empty()) showExisting(SBInstance::of(instance.key.instance));
    for (const ItemId item : {selectTest, testText}) DlgItem_Show(item, kind == SBKind::BenchmarkInstance);
    showTest(FindTestCode(instance.testId));
    DlgItem_LimitText(textField, decltype(instance.text)::Max);
    DlgItem_SetText(textField, instance.text);
    Dlg_MapKey(Key::Return, OK, textField);
    DlgItem_SelectText(textField);
    Win_Show(dialog_);
    showKind();  // now that the window is open, what is hidden keeps its place
  }

  bool ask() {  // until OK or Cancel
    for (;;) {
      const ItemId hit = Dlg_Modal();
      if (hit == OK || hit == Cancel) return hit == OK;
      if (Dlg_Event().what != DlgEvent::Entered) accept(hit);
    }
  }

  bool touched() const { return touched_; }

  std::vector<SBDefinition> instances() const {
    SBDefinition instance = instance_;
    instance.text = DlgItem_GetText(textField);
    std::vector<SBDefinition> made;
    for (const int number : course_ ? numbers_ : std::vector{gradeItem_ - 1}) {
      instance.key.instance = SBInstance{course_, number}.id();
      made.push_back(instance);
    }
    return made;
  }

 private:
  void accept(ItemId hit) {
    touched_ = true;
    if (hit == forGrade || hit == forCourse) {
      course_ = hit == forCourse;
      showKind();
    } else if (hit == gradePopup) {
      Popup_TrackAtItem(gradePopup, gradeItem_);
      numbers_ = {gradeItem_ - 1};
    } else if (hit == selectCourse) {
      if (SelectCourseDialog(numbers_, instance_.key.instance.empty() ? Courses::Several : Courses::One)) showCourses();
    } else if (hit == selectTest) {
      if (const TestCodeEntry* test = SelectStandardizedTestDialog()) showTest(test);
    }
  }

  void showExisting(SBInstance existing) {
    course_ = existing.course;
    if (course_ && !IsCourseNumber(existing.number)) existing.number = 1;
    numbers_ = {existing.number};
    if (!course_ || existing.number <= highestGrade) gradeItem_ = existing.number + 1;
    if (course_) showCourses();
  }

  void showKind() const {
    Radio_Check(forGrade, course_ ? 2 : 1);
    Popup_Show(gradePopup, gradeMenu, gradeItem_);
    DlgItem_Show(gradePopup, !course_);
    for (const ItemId item : {selectCourse, courseText}) DlgItem_Show(item, course_);
  }

  void showCourses() const {
    const int first = numbers_.front();
    DlgItem_SetText(courseText,
                    numbers_.size() > 1 ? "Multiple" : Fmt("%d  %s", first, allCourses[first].CourseName.c_str()));
  }

  void showTest(const TestCodeEntry* test) {
    instance_.testId = test ? test->code : "";
    if (test) DlgItem_SetText(testText, Fmt("%s  %s", test->code, test->name));
  }

  DlgScope dialog_{389};
  SBDefinition instance_;
  bool course_ = false, touched_ = false;
  int gradeItem_ = 1;
  std::vector<int> numbers_{0};  // of the courses, or the grade, chosen last
};
}  // namespace

std::vector<SBDefinition> AddInstancesDialog(SBKind kind, const SBKey& parent) {
  if (!LoadCourseData()) return {};
  InstanceDialog dialog(kind, {parent}, kind == SBKind::StandardInstance ? "Add Standard Instance" : nullptr);
  return dialog.ask() ? dialog.instances() : std::vector<SBDefinition>();
}

std::optional<SBDefinition> EditInstanceDialog(SBKind kind, const SBDefinition& instance,
                                               const std::function<std::string(std::string_view)>& taken) {
  if (!LoadCourseData()) return {};
  InstanceDialog dialog(kind, instance,
                        kind == SBKind::StandardInstance ? "Edit Standard Instance" : "Edit Benchmark Instance");
  while (dialog.ask() && dialog.touched()) {
    const SBDefinition edited = dialog.instances().front();
    const std::string refusal = taken(edited.key.instance);
    if (refusal.empty()) return edited;
    DlgItem_Refuse(textField, refusal);
  }
  return {};
}

}  // namespace standards
