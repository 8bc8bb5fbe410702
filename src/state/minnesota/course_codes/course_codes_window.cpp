#include "state/minnesota/course_codes/course_codes_window.h"

#include <algorithm>
#include <limits>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/edit_list.h"
#include "platform/typed_number.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "session/draft.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "state/minnesota/course_codes/course_codes.h"

namespace {
using enum Align;
constexpr int sizeSlot = 16;
constexpr ItemId printButton = 1061, revertButton = 1062, courseList = 2601, readOnlyMark = 2702;

template <class Table>
struct CourseRow {
  int course;
  typename Table::value_type code;
  std::string name() const { return allCourses[course].CourseName.str(); }
  bool isNamed() const { return !Str_Trim(name()).empty(); }
  bool operator==(const CourseRow&) const = default;
};

// How the two windows differ.
template <class Table>
struct CodeKind {
  using Row = CourseRow<Table>;
  int form;
  const char *title, *what, *record, *writeFailure;
  TableName& table;
  bool (*read)(Table&);
  Rc (*write)(SqlErrorList&, const Table&);
  std::vector<EditColumn<Row>> onScreen;
  std::vector<ListColumn<Row>> onPaper;
  const char* fileName;
  std::vector<std::string> fileHeadings;
  std::function<std::vector<std::string>(const Row&)> inFile;
};

template <class Table>
class CodesWindow {
 public:
  using Row = CourseRow<Table>;
  CodesWindow(const CodeKind<Table>& kind, Draft<Table>& codes) : kind_(kind), codes_(codes) {}

  void run() {
    codes_.showAccess(readOnlyMark);
    list_.readOnly = !MayChange(Right::StateReporting);
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    showCodes();
    DlgItem_SelectText(courseList);
    for (;;) {
      DlgItem_Enable(revertButton, list_.changed);
      const ItemId hit = Dlg_Modal();
      const bool isAccepted = list_.Accept(hit);
      if (list_.changed && !codes_.take()) {
        showCodes();
        continue;
      }
      if (!isAccepted) continue;
      for (const Row& row : list_.rows) codes_.now[row.course] = row.code;
      if (hit == OK && (!codes_.changed() || save() || confirmClosing())) return;
      if (hit == revertButton && Alert_Warning(Alert::DiscardChanges, {kind_.what}) == Answer::Yes) {
        codes_.revert();
        showCodes();
      }
      if (hit == printButton) print();
    }
  }

 private:
  void showCodes() {
    std::vector<Row> rows;
    for (int course = 1; course < CourseCount; ++course) rows.push_back({course, codes_.now[course]});
    const auto first = std::ranges::find_if(rows, &Row::isNamed);  // the building's first course goes to the top
    const int selected = first == rows.end() ? 0 : first->course - 1;
    if (first != rows.end()) List_SelectCell(list_, {CourseCount - 2, 1});
    list_.Show(std::move(rows));
    list_.changed = false;
    List_SelectCell(list_, {selected, 1});
  }

  bool save() {
    const bool saved = codes_.save();
    if (!codes_.changed()) showCodes();  // with another user's changes
    return saved;
  }

  bool confirmClosing() const {
    return codes_.changed() && Alert_Question(Alert::YesNo, {"Close without saving the changes?"}) == Answer::Yes;
  }

  void print() const {
    std::vector<Row> named = list_.rows;
    std::erase_if(named, std::not_fn(&Row::isNamed));
    TableReport<Row> report(
        kind_.onPaper, {.name = kind_.title, .none = "There are no courses.", .textFile = [&] { writeFile(named); }});
    report.add(named);
    report.print();
  }

  void writeFile(const std::vector<Row>& rows) const {
    const auto path = AskOutputFile(kind_.fileName, "Save Text file as:");
    if (!path) return;
    FileWriter file(Join::Tab, "\r");
    file.add(kind_.fileHeadings);
    for (const Row& row : rows) file.add(kind_.inFile(row));
    file.save(*path, ErrorCreatingTextFile);
  }

  const CodeKind<Table>& kind_;
  Draft<Table>& codes_;
  DlgScope dialog_{kind_.form};
  EditList<Row> list_{courseList, kind_.onScreen};
};

template <class Table>
void editCodes(const CodeKind<Table>& kind) {
  const bool mayChange = MayChange(Right::StateReporting);
  if (mayChange && !MakeCodesOfBuilding(kind.table)) return;
  const TableName::Switch buildings(kind.table, mayChange ? CodesOfBuilding(kind.table) : kind.table.text());
  const auto read = [&](bool) -> std::optional<Table> {
    Table codes;
    return kind.read(codes) ? std::optional(codes) : std::nullopt;
  };
  const auto write = [&](const Table& codes, auto&) {
    SqlErrorList errors;
    const bool written = SqlSucceeded(kind.write(errors, codes));
    if (!written) DisplaySqlError(kind.writeFailure, errors, SqlTextAlone);
    return written;
  };
  Draft<Table> codes(
      {.what = kind.record, .right = Right::StateReporting, .tables = {&kind.table}, .read = read, .write = write});
  if (codes.openToChange()) CodesWindow(kind, codes).run();
}

template <class Row>
EditColumn<Row> codeCell(const char* title, int digits, std::function<int(const Row&)> code,
                         std::function<void(Row&, int)> set) {
  const auto text = [=](const Row& row) { return Fmt("%0*d", digits, code(row)); };
  return Cell_Text<Row>({title, 12, Left, text}, digits, [=](Row& row, const std::string& typed) -> std::string {
    const std::optional<int> number = Num_FromTyped(typed, {0, std::numeric_limits<int>::max()});
    if (!number) return Fmt("Enter a number of up to %d digits.", digits);
    set(row, *number);
    return "";
  });
}

template <class Row>
EditColumn<Row> descriptionCell(const char* title, int width, std::function<std::string(const Row&)> text) {
  EditColumn<Row> cell = Cell_Shown<Row>({title, width, Left, text});
  cell.adorn = [text](const Row& row, CellLook& look) {
    look.faint = text(row) == NoCodeText || text(row) == CodeNotDefinedText;
  };
  return cell;
}

template <class Row>
EditColumn<Row> starCodeCell(const StarCodeTable& codes) {  // for comparison
  const auto text = [&codes](const Row& row) { return Fmt("%06d", codes[row.course]); };
  EditColumn<Row> cell = Cell_Shown<Row>({"STAR Code", 10, Left, text});
  cell.adorn = [](const Row&, CellLook& look) { look.faint = true; };
  return cell;
}

CodeKind<StarCodeTable> starKind(const CourseCodeTexts& texts) {
  using Row = CourseRow<StarCodeTable>;
  const auto description = [&](const Row& row) { return texts.LookUpStarAssignDescription(row.code); };
  const auto orDot = [](auto text) { return [=](const Row& row) { return row.code ? text(row) : "."; }; };
  return {.form = 193,
          .title = "STAR Course Assignment Codes",
          .what = "assignment codes",
          .record = "the assignment codes",
          .writeFailure = "There was a problem writing a Assignment Code Description record.",
          .table = names::StarCodes,
          .read = ReadStarCodes,
          .write = SqlWriteAll_StarCodes,
          .onScreen = {Cell_Shown<Row>({"Course", 22, Left, &Row::name}),
                       codeCell<Row>("Assign Code", 6, &Row::code, [](Row& row, int code) { row.code = code; }),
                       descriptionCell<Row>("Description", 0, description)},
          .onPaper = {{"Course", 18, Left, &Row::name},
                      {"Assignment\nCode", 11, Left, orDot([](const Row& row) { return Fmt("%06d", row.code); })},
                      {"Assignment Description", 42, Left, orDot(description)}},
          .fileName = "STAR_Assign_Codes_Export",
          .fileHeadings = {"Course", "Assignment Code", "Description"},
          .inFile = [=](const Row& row) {
            return std::vector{row.name(), num(row.code), description(row)};
          }};
}

CodeKind<PerkinsCodeTable> perkinsKind(const CourseCodeTexts& texts, const StarCodeTable& starCodes) {
  using Row = CourseRow<PerkinsCodeTable>;
  const auto program = [](const Row& row) { return PerkinsProgramCode(row.code); };
  const auto course = [](const Row& row) { return PerkinsCourseCode(row.code); };
  const auto name = [&](const Row& row) { return texts.LookUpPerkinsProgramName(row.code); };
  const auto description = [&](const Row& row) { return texts.LookUpPerkinsCourseDescription(row.code); };
  const auto orDot = [=](auto text) { return [=](const Row& row) { return program(row) ? text(row) : "."; }; };
  return {.form = 132,
          .title = "Carl Perkins Program/Course Codes",
          .what = "Perkins codes",
          .record = "the Perkins codes",
          .writeFailure = "There was a problem writing the Perkins codes.",
          .table = names::PerkinsCodes,
          .read = ReadPerkinsCodes,
          .write = SqlWriteAll_PerkinsCodes,
          .onScreen = {Cell_Shown<Row>({"Course", 22, Left, &Row::name}),
                       codeCell<Row>("Program Code", 6, program,
                                     [=](Row& row, int code) { row.code = MakePerkinsCode(code, course(row)); }),
                       descriptionCell<Row>("Program Description", 40, name),
                       codeCell<Row>("Course Code", 2, course,
                                     [=](Row& row, int code) { row.code = MakePerkinsCode(program(row), code); }),
                       descriptionCell<Row>("Course Description", 0, description), starCodeCell<Row>(starCodes)},
          .onPaper = {{"Course", 18, Left, &Row::name},
                      {"Program\nCode", 8, Left, orDot([=](const Row& row) { return Fmt("%06d", program(row)); })},
                      {"Program\nDescription", 30, Left, orDot(name)},
                      {"Course\nCode", 7, Left, orDot([=](const Row& row) { return Fmt("%02d", course(row)); })},
                      {"Course\nDescription", 30, Left,
                       orDot([=](const Row& row) { return course(row) ? description(row) : CodeNotDefinedText; })}},
          .fileName = "Perkins_Codes_Export",
          .fileHeadings = {"Course", "Program Code", "Course Code", "Description"},  // program names have no heading
          .inFile = [=](const Row& row) {
            return std::vector{row.name(), num(program(row)), name(row), num(course(row)), description(row)};
          }};
}
}  // namespace

void StarAssignCodesDialog() {
  if (!MayRead(Right::StateReporting) || !LoadCourseData()) return;
  const CourseCodeTexts texts;
  editCodes(starKind(texts));
}

void PerkinsCodesDialog() {
  StarCodeTable starCodes;
  if (!MayRead(Right::StateReporting) || !LoadCourseData() || !ReadStarCodes(starCodes)) return;
  const CourseCodeTexts texts;
  editCodes(perkinsKind(texts, starCodes));
}
