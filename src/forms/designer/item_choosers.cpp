#include "forms/designer/item_choosers.h"

#include <algorithm>

#include "forms/card_items.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "session/codes/code_items.h"
#include "session/course_table.h"
#include "standards/sb_choice.h"

namespace forms {
namespace {

// A combo box of the terms from `first` on. Term::None is called "Any", and its code is empty.
class TermBox {
 public:
  TermBox(ItemId item, TermType first, std::string_view chosen) : item_(item), first_(first) {
    for (TermType term = first; term <= Term::Hex6; ++term)
      Combo_Append(item, term == Term::None ? "Any" : codeOf(term));
    Combo_SetSelection(item, std::max(TermTypeOfShortName(chosen), first) - first + 1);
  }
  const char* code() const { return codeOf(first_ + Combo_GetSelection(item_) - 1); }

 private:
  static const char* codeOf(int term) {
    return term == Term::None ? "" : TermShortNames[static_cast<std::size_t>(term)];
  }
  ItemId item_;
  TermType first_;
};

bool isComplete(const SBKey& key, bool standard) {
  const char* missing = key.standard.empty() ? "A valid standard has not been specified for this record."
                        : !standard && key.benchmark.empty()
                            ? "A valid benchmark has not been specified for this record."
                            : nullptr;
  if (missing) WarningBox(missing);
  return !missing;
}

// A combo box whose entries stand for letters; any other letter counts as `otherwise`.
void showLetter(ItemId item, std::string_view letters, char letter, char otherwise) {
  const std::size_t entry = letters.find(letters.find(letter) == letters.npos ? otherwise : letter);
  Combo_SetSelection(item, static_cast<int>(entry) + 1);
}
char letterOf(ItemId item, std::string_view letters) {
  return letters[static_cast<std::size_t>(Combo_GetSelection(item) - 1)];
}

constexpr ItemId courseList = 2601, courseCount = 2502, courseNames = 2503;

std::string nameOfCourse(int number) { return allCourses.at(static_cast<std::size_t>(number)).StoredName.str(); }

void showCourses(const std::vector<int>& numbers) {
  constexpr std::size_t longest = 255;
  std::string names;
  for (const int number : numbers) Str_AppendTo(names, ", ", Str_TrimTrailing(nameOfCourse(number)));
  DlgItem_SetText(courseCount, std::to_string(numbers.size()));
  DlgItem_SetText(courseNames, names.size() > longest ? names.substr(0, longest - 3) + "..." : names);
}

std::vector<int> selectedCourses(const CellList& list) {
  std::vector<int> numbers = List_SelectedRows(list);
  for (int& number : numbers) ++number;
  if (numbers.size() > CourseSelection::Most) {
    WarningBox(Fmt("Please select up to %d courses.", static_cast<int>(CourseSelection::Most)));
    numbers.resize(CourseSelection::Most);
  }
  return numbers;
}
}  // namespace

bool PickSBReference(const SBDefinitions& definitions, SBItemReference& reference, SBAsk ask) {
  enum : ItemId { area = 2701, standard, group, benchmark, instance, term, style };
  const bool ofStandard = reference.isStandard;
  const DlgScope dialog(412);
  if (ask == SBAsk::Result)
    Win_SetTitle(dialog, ofStandard ? "Select A Standard Instance" : "Select A Benchmark Instance");
  else
    Win_SetTitle(dialog, ofStandard ? "Select A Standard" : "Select A Benchmark");
  std::vector<SBLevel> levels = {{area, SBKind::SubjectArea}, {standard, SBKind::Standard}};
  if (!ofStandard) levels.insert(levels.end(), {{group, SBKind::BenchmarkGroup}, {benchmark, SBKind::Benchmark}});
  levels.push_back({instance, ofStandard ? SBKind::StandardInstance : SBKind::BenchmarkInstance, "Any"});
  SBChoice choice(definitions, levels, SBChoice::Entries::IdsAndNames);
  choice.start(reference);
  const TermBox terms(term, Term::None, reference.term);
  Combo_Fill(style, {"Result ID", "Checkbox"});
  Combo_SetSelection(style, reference.style == SBItemReference::AsCheckbox ? 2 : 1);
  for (const ItemId item : {group, benchmark}) DlgItem_Show(item, !ofStandard);
  DlgItem_Show(instance, ask == SBAsk::Result);
  for (const ItemId item : {term, style}) DlgItem_Show(item, ask != SBAsk::Name);
  Win_Show(dialog);

  for (bool changed = false;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (choice.hit(hit) || hit == term || hit == style) changed = true;
    if (hit == OK && (!changed || isComplete(choice.key(), ofStandard))) break;
  }
  reference = {choice.key(), terms.code(), ofStandard, Combo_GetSelection(style)};
  if (ask == SBAsk::Name) {
    reference.instance = "";
    reference.term = "";
    reference.style = SBItemReference::AsSymbol;
  }
  return true;
}

bool PickAttendanceCriteria(AttendanceCriteria& criteria, WholeYear year) {
  enum : ItemId { figure = 2701, type, term };
  constexpr std::string_view figures = "PAT", types = "EUB";
  const DlgScope dialog(414);
  Combo_Fill(figure, {AttendanceFigureName('P'), AttendanceFigureName('A'), AttendanceFigureName('T')});
  Combo_Fill(type, {"Excused", "Unexcused", "Excused and Unexcused"});
  showLetter(figure, figures, criteria.figure, 'P');
  showLetter(type, types, criteria.type, criteria == AttendanceCriteria{} ? 'E' : 'B');
  const TermBox terms(term, year == WholeYear::Offered ? Term::Year : Term::Sem1, criteria.term);
  Win_Show(dialog);
  for (;;) {
    DlgItem_Enable(type, letterOf(figure, figures) != 'P');
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit == OK) break;
  }
  criteria = {letterOf(figure, figures), letterOf(type, types), terms.code()};
  return true;
}

bool PickCourses(CourseSelection& courses, GradeTerm gradeTerm, std::string_view title) {
  constexpr ItemId term = 2701;
  if (!ReadCourseDataWithoutSections()) return false;
  const DlgScope dialog(415);
  Win_SetTitle(dialog, title);
  const TermBox terms(term, Term::Year, courses.term);
  DlgItem_Show(term, gradeTerm == GradeTerm::Asked);
  CellList list(courseList, CellList::DrawProc{}, {.doubleClick = OK});
  List_AllowMore(list);
  for (int number = 1; number < CourseCount; ++number)
    List_AddRow(list, Fmt("%3d-%s", number, nameOfCourse(number).c_str()));
  std::vector<int> numbers = courses.numbers;
  if (!numbers.empty()) List_SelectRow(list, std::ranges::min(numbers) - 1);
  for (const int number : numbers) List_SetSelect(list, number - 1, true);
  showCourses(numbers);
  Win_Show(dialog);

  for (bool changed = false;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (hit == courseList) {
      numbers = selectedCourses(list);
      showCourses(numbers);
    }
    if (hit == courseList || hit == term) changed = true;
    if (hit != OK) continue;
    if (!changed || !numbers.empty()) break;
    WarningBox("Please select a course(s) from the list.");
  }
  courses = {numbers, gradeTerm == GradeTerm::Asked ? terms.code() : ""};
  return true;
}

}  // namespace forms
