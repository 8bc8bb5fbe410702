#include "lists/windows/section_dialog.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "platform/lists.h"
#include "session/admin_info.h"
#include "session/codes/code_items.h"
#include "session/course_table.h"

namespace {
constexpr int form = 403, everything = 1;
enum : ItemId {
  addButton = 1061,
  addAllButton,
  clearButton,
  clearAllButton,
  availableItem = 2601,
  chosenItem,
  teacherItem = 2701,
  termItem
};
using Sections = std::vector<ListSection>;

std::string courseName(const ListSection& at) {
  return allCourses[static_cast<std::size_t>(at.course)].CourseName.str();
}
int termOf(const ListSection& at) { return GetSectionTerm(at.course, at.section).value_or(Term::None); }

std::vector<ListColumn<ListSection>> columns() {
  const auto term = [](const ListSection& at) {
    const int code = termOf(at) == Term::YrTri ? Term::Year : termOf(at);
    return std::string(code == Term::None ? "" : TermShortNames[static_cast<std::size_t>(code)]);
  };
  return {{"", 4, Align::Right, [](const ListSection& at) { return std::to_string(at.course); }},
          {"", 0, Align::Left, courseName},
          {"", 3, Align::Left, term},
          {"", 3, Align::Left, [](const ListSection& at) { return "P" + FormatSectionPeriod(at.course, at.section); }}};
}

Sections byName(Sections sections) {
  std::ranges::stable_sort(sections, {}, [](const ListSection& at) {
    return std::tuple(Str_UpperCopy(courseName(at)), termOf(at), GetSectionPeriod(at.course, at.section));
  });
  return sections;
}

Sections available(const CourseSectionSelection& filters) {
  Sections found;
  for (int course = 1; course < CourseCount; ++course)
    for (const int section : ListActiveSectionsSorted(course))
      if ((filters.termFilter == everything || filters.termFilter == termOf({course, section})) &&
          (filters.teacherFilter == everything || filters.teacherFilter - 1 == GetSectionTeacher(course, section)))
        found.push_back({course, section});
  return byName(std::move(found));
}

std::vector<std::string> termChoices() {  // each at the index of its TermType
  constexpr std::pair<const char*, int> kinds[] = {{"Semester", 2}, {"Quarter", 4}, {"Trimester", 3}, {"Hex", 6}};
  std::vector<std::string> texts = {"All"};
  for (const auto& [name, count] : kinds)
    for (int n = 1; n <= count; ++n) texts.push_back(Fmt("%s %d", name, n));
  return texts;
}

std::vector<std::string> teacherChoices() {
  std::vector<std::string> texts = {"All"};
  for (const auto& name : std::span(CurrentAdminInfo->TeacherNames).subspan(1)) texts.push_back(Combo_Text(name));
  while (Str_Trim(texts.back()).empty()) texts.pop_back();
  return texts;
}

void addNew(Sections& chosen, std::span<const ListSection> more) {
  std::set<ListSection> known(chosen.begin(), chosen.end());
  for (const ListSection& section : more)
    if (known.insert(section).second) chosen.push_back(section);
}
}  // namespace

bool CourseSectionInfoDialog(CourseSectionSelection& selection, SectionsNeeded needed) {
  using Selection = CourseSectionSelection;
  const DlgScope dialog(form);
  Fields<Selection> filters({Field_Choice(termItem, &Selection::termFilter, termChoices()),
                             Field_Choice(teacherItem, &Selection::teacherFilter, teacherChoices())});
  RowList<ListSection> offered(availableItem, columns(), {.doubleClick = addButton}),
      taken(chosenItem, columns(), {.doubleClick = clearButton});
  Sections chosen = selection.sections;
  List_SetNone(offered, "There are no sections of this term and teacher.");
  Dlg_MapKey(Key::Return, addButton, availableItem);
  Dlg_MapKey(Key::Delete, clearButton, chosenItem);
  filters.Show(selection);
  offered.Show(available(selection));
  taken.Show(byName(chosen));
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    filters.Accept(hit, selection);
    if (std::exchange(filters.changed, false)) {
      offered.Show(available(selection));
      List_SelectRow(offered, -1);
    }
    if (hit == Cancel) return false;
    if (hit == addButton && offered.Selected()) addNew(chosen, {offered.Selected(), 1});
    if (hit == addAllButton) addNew(chosen, offered.Rows());
    if (hit == clearButton && taken.Selected()) std::erase(chosen, *taken.Selected());
    if (hit == clearAllButton) chosen.clear();
    if (chosen.size() != taken.Rows().size()) taken.Show(byName(chosen));
    if (hit != OK) continue;
    if (!chosen.empty() || needed == SectionsNeeded::None) break;
    WarningBox(
        "No course sections have been selected.  Please select one or more course sections and then click Okay to "
        "continue, otherwise click Cancel.");
  }
  selection.sections = std::move(chosen);
  return true;
}
