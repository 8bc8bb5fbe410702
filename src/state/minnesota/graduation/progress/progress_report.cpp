#include "state/minnesota/graduation/progress/progress_report.h"

#include "platform/fields.h"
#include "platform/print.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "state/minnesota/graduation/progress/high_standards_pages.h"
#include "state/minnesota/graduation/progress/progress_files.h"
#include "students/windows/which_students.h"

namespace graduation {
namespace {
struct HSProgressOptions {
  int level = HighLevel;
  bool includeRepeated = Preferences.HighStandardsIncludeRepeated;
  bool operator==(const HSProgressOptions&) const = default;
};

bool HighStandardsProgressDialog(StudentSelection& students, HSProgressOptions& options) {
  WhichItems items = UsualWhichItems;
  --items.kinds;  // the first button is "Random": a range of numbers is not offered
  const auto propose = [&](const char* from, const char* to) {
    DlgItem_SetTextNoFocus(items.from, from);
    DlgItem_SetTextNoFocus(items.to, to);
    if (students.by != PickBy::Chosen) DlgItem_SelectText(items.from);
  };
  const DlgScope dialog(270);
  WhichStudents which(items, students);
  Fields<HSProgressOptions> fields({Field_Popup(2701, LevelMenu, &HSProgressOptions::level),
                                    Field_Check(1001, &HSProgressOptions::includeRepeated)});
  fields.Show(options);
  propose("9", "9");
  Win_Show(dialog);
  DlgItem_SelectText(items.find);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    const PickBy before = students.by;
    if (!which.Accept(hit)) fields.Accept(hit, options);
    if (students.by != before && students.by == PickBy::Advisor) propose("0", "99");
    if (students.by != before && before == PickBy::Advisor) propose("9", "9");
    if (hit == Cancel) return false;
    if (hit == OK && which.Complete()) return true;
  }
}
}  // namespace

void RunHighStandardsProgressReport(Students students, int level, Repeated repeated) {
  if (!MayRead(Right::StateReporting) || students.empty()) return;
  const std::optional<ProgressRun> run = ProgressRun::load(std::move(students), level);
  if (!run) return;
  const Printed printed =
      PrintJob_Preview([&] { DrawProgressReport(*run, repeated); },
                       {.textFile = true, .htmlFile = true, .title = "High Standards Progress Report"});
  if (printed == Printed::TextFile) HSProgress_WriteTextFile(*run);
  if (printed == Printed::HtmlFile) HSProgress_WriteHtmlFile(*run, repeated);
}
}  // namespace graduation

void HighStandardsProgressReport() {
  using namespace graduation;
  StudentSelection students{.by = PickBy::Chosen, .keepOrder = true};
  HSProgressOptions options;
  if (!HighStandardsProgressDialog(students, options)) return;
  Preferences.HighStandardsIncludeRepeated = options.includeRepeated;
  students.reported = students.by == PickBy::Grade;
  RunHighStandardsProgressReport(StudentsAt(SelectStudents(students)), options.level,
                                 options.includeRepeated ? Repeated::Included : Repeated::Hidden);
}
