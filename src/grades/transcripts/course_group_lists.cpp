#include "grades/transcripts/course_group_lists.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/typed_number.h"
#include "session/rights.h"

namespace {
constexpr int transcriptYears = 6, mostRows = 299;
constexpr ItemId addButton = 1064, removeButton = 1065, coursesList = 2601, groupsList = 2602, yearBox = 2701;
}  // namespace

bool CheckOpenYearHasCourses(const TranscriptTables& tables) {
  if (!tables.hasYear(OpenTranscriptYear())) TellToBringUpToDate("Courses");
  return tables.hasYear(OpenTranscriptYear());
}

CourseGroupLists::CourseGroupLists(const TranscriptTables& tables, Required required)
    : tables_(tables),
      required_(required),
      year_(OpenTranscriptYear()),
      courses_(coursesList,
               {{"#", 4, Align::Right, [](int course) { return std::to_string(course); }},
                {"Course", 0, Align::Left,
                 [this](int course) {
                   return nameOf({course, year_});
                 }}},
               {.doubleClick = addButton}),
      groups_(groupsList, groupColumns()) {
  Combo_Clear(yearBox);
  for (int ago = 0; ago < transcriptYears; ++ago) Combo_Append(yearBox, TranscriptYearText(year_ - ago));
  List_EnableDrag(courses_);
  List_EnableDrag(groups_);
  Dlg_MapKey(Key::Return, addButton, coursesList);
  Dlg_MapKey(Key::Delete, removeButton, groupsList);
  chooseYear(year_);
}

std::vector<EditColumn<CourseGroupLists::Row>> CourseGroupLists::groupColumns() const {
  const auto number = [](const Row& row) { return row.kind == Row::Course ? std::to_string(row.course.course) : ""; };
  const auto name = [this](const Row& row) -> std::string {
    if (row.kind == Row::Course) return nameOf(row.course);
    return row.kind == Row::Credits ? "Credits required from this group:" : "(new group)";
  };
  const auto year = [](const Row& row) { return row.kind == Row::Course ? TranscriptYearText(row.course.year) : ""; };
  const auto credit = [this](const Row& row) -> std::string {
    if (row.kind != Row::Course) return row.kind == Row::Credits ? Num_DecimalText(row.credits, 3) : "";
    const TranscriptCourse* course = tables_.course(row.course.year, row.course.course);
    return course ? Fmt("%0.3f", course->CourseWeight) : "*.***";
  };
  const auto takeCredits = [](Row& row, const std::string& typed) -> std::string {
    const std::optional<int> credits = Num_FromTyped(typed, {0, 999'999'999}, 3);
    if (!credits) return "Enter a number of credits, such as 3 or 2.5.";
    row.credits = *credits;
    return "";
  };
  const auto joint = [](const Row& row) {
    return row.kind != Row::Course || row.endsAll ? "" : row.endsGroup ? "and" : "or";
  };
  std::vector<EditColumn<Row>> columns{
      Cell_Shown<Row>({"#", 4, Align::Right, number}), Cell_Shown<Row>({"Course", 30, Align::Left, name}),
      Cell_Shown<Row>({"Year", 6, Align::Left, year}),
      Cell_Text<Row>({"Credit", 8, Align::Right, credit}, 6, takeCredits).when([](const Row& row) {
        return row.kind == Row::Credits;
      })};
  if (required_ == Required::OneCourse) columns.push_back(Cell_Shown<Row>({"", 4, Align::Left, joint}));
  for (EditColumn<Row>& column : columns)
    column.adorn = [](const Row& row, CellLook& look) { look.endsGroup = row.endsGroup; };
  return columns;
}

std::string CourseGroupLists::nameOf(CourseOfYear of) const {
  const TranscriptCourse* course = tables_.course(of.year, of.course);
  return course ? course->CourseName.str() : "Unknown course name";
}

void CourseGroupLists::chooseYear(int year) {
  if (tables_.hasYear(year)) year_ = year;
  Combo_SetSelection(yearBox, OpenTranscriptYear() - year_ + 1);
  if (year != year_) {
    const std::string text = TranscriptYearText(year);
    return WarningBox("No " + text + " Transcript Courses exist.  Please use 'Edit Transcript Courses' to create " +
                      "courses for the " + text + " transcript year.");
  }
  std::vector<int> numbers = tables_.coursesByName(year);
  std::erase_if(numbers, [&](int course) { return Str_Trim(nameOf({course, year})).empty(); });
  courses_.Show(std::move(numbers));
}

void CourseGroupLists::Show(CourseGroups groups) {
  showGroups(std::move(groups));
  List_SelectRow(groups_, -1);
  List_ScrollToTop(groups_);
  changed_ = groups_.changed = false;
  enableButtons();
}

void CourseGroupLists::showGroups(CourseGroups groups, std::optional<CourseOfYear> selected) {
  std::vector<Row> rows;
  for (int number = 0; CourseGroup & group : groups) {
    std::ranges::sort(group.courses, {}, [&](CourseOfYear of) { return std::tuple(nameOf(of), of.year, of.course); });
    for (const CourseOfYear& course : group.courses) rows.push_back({Row::Course, number, course});
    if (required_ == Required::Credits)
      rows.push_back({.kind = Row::Credits, .group = number, .credits = group.credits});
    if (rows.empty() || rows.back().group != number) continue;  // it has nothing to show
    rows.back().endsGroup = true;
    ++number;
  }
  if (!rows.empty()) rows.back().endsAll = true;
  rows.push_back({Row::NewGroup, rows.empty() ? 0 : rows.back().group + 1});
  groups_.Show(std::move(rows));
  if (!selected) return;
  const auto row = std::ranges::find(groups_.rows, *selected, &Row::course);
  List_SelectCell(groups_, {static_cast<int>(row - groups_.rows.begin()), 1});
}

CourseGroups CourseGroupLists::Groups() const {
  CourseGroups groups(groups_.rows.empty() ? 0 : groups_.rows.back().group);
  for (const Row& row : groups_.rows) {
    if (row.kind == Row::Course) groups[row.group].courses.push_back(row.course);
    if (row.kind == Row::Credits) groups[row.group].credits = row.credits;
  }
  return groups;
}

// A stored group has room for a fixed number of courses. The rule below each group counts as a row.
bool CourseGroupLists::hasRoom(const CourseGroups& groups, int group) const {
  if (group == std::ssize(groups) || groups_.rows.size() + groups.size() < mostRows) return true;
  WarningBox(
      "You have attempted to exceed the limit of the number of items that can exist on this screen.  Call QEL for "
      "technical support.");
  return false;
}

void CourseGroupLists::add(int courseRow, int toRow) {
  if (courseRow < 0) return;
  const CourseOfYear course{courses_.Rows()[courseRow], year_};
  CourseGroups groups = Groups();
  const std::string why = IsCourseAssigned(groups, course) ? AlreadyAssigned : refusal ? refusal(course) : "";
  if (!why.empty()) return WarningBox(why);
  const int group = toRow >= 0 ? groups_.rows[toRow].group : std::max<int>(std::ssize(groups) - 1, 0);  // or the last
  if (!hasRoom(groups, group)) return;
  if (group == std::ssize(groups)) groups.emplace_back();
  groups[group].courses.push_back(course);
  showGroups(std::move(groups), course);
  changed_ = true;
}

void CourseGroupLists::move(int fromRow, std::optional<int> toRow) {
  if (fromRow < 0 || groups_.rows[fromRow].kind != Row::Course) return;
  const Row moved = groups_.rows[fromRow];
  CourseGroups groups = Groups();
  if (toRow) {
    const int group = groups_.rows[*toRow].group;
    if (group == moved.group || !hasRoom(groups, group)) return;
    if (group == std::ssize(groups)) groups.emplace_back();
    groups[group].courses.push_back(moved.course);
  }
  std::erase(groups[moved.group].courses, moved.course);
  if (groups[moved.group].courses.empty()) groups.erase(groups.begin() + moved.group);
  if (groups.empty() && required_ == Required::Credits) groups.emplace_back();
  showGroups(std::move(groups), toRow ? std::optional(moved.course) : std::nullopt);
  changed_ = true;
}

void CourseGroupLists::enableButtons() const {
  const int row = List_FirstSelected(groups_);
  DlgItem_Enable(addButton, courses_.Selected());
  DlgItem_Enable(removeButton, row >= 0 && groups_.rows[row].kind == Row::Course);
}

bool CourseGroupLists::Accept(ItemId hit) {
  const bool accepted = handle(hit);
  enableButtons();
  return accepted;
}

bool CourseGroupLists::handle(ItemId hit) {
  const DlgEvent event = Dlg_Event();
  if (!groups_.Accept(hit)) return false;
  if (const int year = OpenTranscriptYear() - Combo_GetSelection(yearBox) + 1; hit == yearBox && year != year_)
    chooseYear(year);
  const bool dropped = event.what == DlgEvent::Dropped;
  const bool intoGroups = dropped && hit == groupsList && event.toRow >= 0;
  const bool removes = hit == removeButton || (hit == groupsList && event.what == DlgEvent::DoubleClick);
  if (hit == addButton) add(List_FirstSelected(courses_), groups_.selected);
  if (removes) move(groups_.selected, {});
  if (intoGroups && event.from == coursesList) add(event.fromRow, event.toRow);
  if (dropped && event.from == groupsList) move(event.fromRow, intoGroups ? std::optional(event.toRow) : std::nullopt);
  return !dropped;  // dropping a course on a button doesn't press it
}
