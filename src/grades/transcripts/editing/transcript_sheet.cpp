#include "grades/transcripts/editing/transcript_sheet.h"

#include <algorithm>

#include "grades/transcripts/editing/line_editing.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/typed_number.h"
#include "session/student_index.h"

namespace transcripts {
namespace {
using enum TranscriptRow::Kind;
enum : int { YearColumn = 0, NumberColumn = 2, CourseColumn = 3, EarnedColumn = 6 };
constexpr ItemId beginLine = 561;  // the hit of Return on a row that adds something

// A new line starts with the year and term typed last, for as long as the program runs, and with the marks of the line
// added before it in the same transcript. Year 0: the open one.
TranscriptLine proposed{.TermNumber = Term::Sem1};

bool isLine(const TranscriptRow& row) { return row.kind == Line; }
bool isAdding(const TranscriptRow* row) { return row && (row->kind == NewLine || row->kind == AddBaseValues); }
}  // namespace

TranscriptSheet::TranscriptSheet(ItemId list, const TranscriptTables& tables, std::function<void()> readTables,
                                 bool readOnly)
    : item_(list), tables_(tables), readTables_(std::move(readTables)), list_(list, columns()) {
  list_.readOnly = readOnly;
  List_SetNone(list_, "This student's transcript is empty.");
}

// The columns

// From a line just added, Return goes on to the next new line, not into another year's grades.
std::function<bool(const TranscriptRow&)> TranscriptSheet::taking() const {
  return [this](const Row& row) {
    const bool follows =
        added_ >= 0 && added_ + 1 < std::ssize(list_.rows) && &row == &list_.rows[static_cast<std::size_t>(added_) + 1];
    return isLine(row) || (row.kind == NewLine && follows);
  };
}

std::vector<TranscriptSheet::Column> TranscriptSheet::columns() {
  const auto number = [this](const Row& row) { return isLine(row) ? std::to_string(lineOf(row).CourseNum) : ""; };
  std::vector<Column> all{
      yearColumn(),
      termColumn(),
      Cell_Shown<Row>({"#", 3, Align::Right, number}),
      courseColumn(),
      gradeColumn(),
      commentColumn(),
      figureColumn("Cred\nEarned", &TotalsTexts::earned, &TranscriptBase::CreditsEarned, 7),
      figureColumn("Cred\nAtt", &TotalsTexts::attempted, &TranscriptBase::CreditsAttempted, 7),
      figureColumn("Grade\nPts", &TotalsTexts::points, &TranscriptBase::GradePoints, 8),
      Cell_Shown<Row>({"GPA", 6, Align::Right, [this](const Row& row) { return totalsOf(row).gpa; }}),
      markColumn("Transfer\nCredit", &TranscriptLine::IsTransferGrade),
      markColumn("Student\nGPA", &TranscriptLine::IsStudentInGPA),
      markColumn("Student\nGCR", &TranscriptLine::IsStudentInGCR)};
  for (Column& column : all)
    column.adorn = [stored = !!column.store](const Row& row, CellLook& look) {
      look.endsGroup = row.termBreak || row.kind == YearHeader;
      if (row.kind == NewLine) look.open = stored && look.kind == CellLook::Text;  // typing there starts the line
    };
  return all;
}

TranscriptSheet::Column TranscriptSheet::yearColumn() {
  const auto text = [this](const Row& row) -> std::string {
    switch (row.kind) {
      case Line: return TranscriptYearText(lineOf(row).Year);
      case YearHeader: return TranscriptYearLongText(row.year);
      case NewLine: return "new";
      case AddBaseValues: return "base values";
      case BaseComment: return "Comment:";
      case ClassRank: return "Class Rank";
      default: return totalsOf(row).label;
    }
  };
  const auto store = [this](Row& row, const std::string& typed) -> std::string {
    if (!isLine(row)) return "";
    const std::string refusal =
        accepted([&] { return typeYear(tables_, lineOf(row), typed, GradeCodeK12Value(student().Grade)); });
    proposed.Year = lineOf(row).Year;
    return refusal;
  };
  Column column = Cell_Text<Row>({"Year", 14, Align::Left, text}, 5, store);
  column.open = [](const Row& row) { return isLine(row) || row.kind == NewLine || row.kind == AddBaseValues; };
  return column;
}

TranscriptSheet::Column TranscriptSheet::termColumn() {
  const auto text = [this](const Row& row) { return isLine(row) ? Str_Trim(LineTermText(lineOf(row))) : ""; };
  const auto store = [this](Row& row, const std::string& typed) {
    const std::string refusal = typeTerm(lineOf(row), typed);
    proposed.TermNumber = lineOf(row).TermNumber;
    return refusal;
  };
  return Cell_Text<Row>({"Term", 5, Align::Left, text}, 2, store).when(taking());
}

TranscriptSheet::Column TranscriptSheet::courseColumn() {
  const auto text = [this](const Row& row) -> std::string {
    if (row.kind == BaseComment) return edited_.base.BaseComment.str();
    if (row.kind == ClassRank || row.kind == WeightedClassRank) return "Will print on transcript";
    return isLine(row) ? LineCourseName(tables_, lineOf(row)) : "";
  };
  const auto store = [this](Row& row, const std::string& typed) -> std::string {
    if (isLine(row)) return accepted([&] { return typeCourse(tables_, lineOf(row), typed); });
    edited_.base.BaseComment = typed;
    return "";
  };
  return Cell_Text<Row>({"Course", 0, Align::Left, text}, 0, store)
      .when([takes = taking()](const Row& row) { return takes(row) || row.kind == BaseComment; })
      .upTo([](const Row& row) {
        return static_cast<int>(isLine(row) ? decltype(TranscriptCourse::CourseName)::Max
                                            : decltype(TranscriptBase::BaseComment)::Max);
      });
}

TranscriptSheet::Column TranscriptSheet::gradeColumn() {
  const auto text = [this](const Row& row) { return isLine(row) ? Str_Trim(lineGradeText(tables_, lineOf(row))) : ""; };
  const auto store = [this](Row& row, const std::string& typed) {
    return accepted([&] { return typeGrade(tables_, lineOf(row), typed); });
  };
  return Cell_Text<Row>({"Grade", 6, Align::Left, text}, 2, store).when(taking());
}

TranscriptSheet::Column TranscriptSheet::commentColumn() {
  const auto text = [this](const Row& row) { return isLine(row) ? lineOf(row).Comment.str() : ""; };
  const auto store = [this](Row& row, const std::string& typed) {
    lineOf(row).Comment = typed;
    return "";
  };
  return Cell_Text<Row>({"Cm", 4, Align::Left, text}, 2, store).when(taking());
}

TranscriptSheet::Column TranscriptSheet::figureColumn(const char* title, std::string TotalsTexts::*total,
                                                      double TranscriptBase::*value, int longest) {
  const auto text = [=, this](const Row& row) {
    return isLine(row) && total == &TotalsTexts::earned ? LineCreditText(tables_, lineOf(row)) : totalsOf(row).*total;
  };
  const auto store = [=, this](Row&, const std::string& typed) -> std::string {
    int most = 1;  // the most that fits the cell with three decimals: a student number typed here is refused
    for (int digit = 1; digit < longest; ++digit) most *= 10;
    const std::optional<int> thousandths = Num_FromTyped(typed, {0, most - 1}, 3);
    if (!thousandths) return Fmt("Enter a number below %d, such as 12 or 12.5.", most / 1000);
    edited_.base.*value = *thousandths / 1000.0;
    return "";
  };
  return Cell_Text<Row>({title, 8, Align::Right, text}, longest, store).when([](const Row& row) {
    return row.kind == BaseValues;
  });
}

TranscriptSheet::Column TranscriptSheet::markColumn(const char* title, bool TranscriptLine::*mark) {
  const auto text = [=, this](const Row& row) { return !isLine(row) ? "" : lineOf(row).*mark ? "1" : "0"; };
  const auto store = [=, this](Row& row, const std::string& checked) {
    lineOf(row).*mark = checked == "1";
    if (added_ >= 0 && &row == &list_.rows[static_cast<std::size_t>(added_)]) proposed.*mark = lineOf(row).*mark;
    return "";
  };
  return Cell_Check<Row>({title, 8, Align::Center, text}, store).when(isLine);
}

std::string TranscriptSheet::accepted(const std::function<std::string()>& type) const {
  const std::string refusal = type();
  if (refusal.empty()) return "";
  readTables_();
  return type();
}

const StudentSummaryRecord& TranscriptSheet::student() const {
  return MemoryList[static_cast<std::size_t>(recordNumber_)];
}

bool TranscriptSheet::hasBase() const { return HasBaseValues(edited_.base) || !edited_.base.BaseComment.empty(); }

const TranscriptRow* TranscriptSheet::selected() const {
  const int row = List_FirstSelected(list_);
  return row >= 0 && row < std::ssize(list_.rows) ? &list_.rows[static_cast<std::size_t>(row)] : nullptr;
}

TotalsTexts TranscriptSheet::totalsOf(const Row& row) const { return TotalsTextsOf(row, tables_, edited_, student()); }

// The rows

void TranscriptSheet::show(int recordNumber, StudentTranscript transcript) {
  if (recordNumber != recordNumber_) {
    proposed.IsTransferGrade = false;
    proposed.IsStudentInGPA = proposed.IsStudentInGCR = true;
  }
  recordNumber_ = recordNumber;
  edited_ = std::move(transcript);
  fill();
  List_SelectRow(list_, -1);
  List_ScrollToTop(list_);
}

void TranscriptSheet::fill() {
  std::vector<Row> rows = BuildTranscriptRows(edited_.lines, hasBase());
  // The list's own headings say what these rows say on paper.
  std::erase_if(rows, [&](const Row& row) {
    return row.kind == TotalsHeader || row.kind == TransferNote || row.kind == Blank ||
           (isAdding(&row) && list_.readOnly);
  });
  for (auto row = rows.begin(); row != rows.end(); ++row)
    if (row->kind == YearHeader && row != rows.begin()) row = rows.insert(row, {Blank, row->year}) + 1;
  if (const std::vector<Row> ranks = ClassRankRows(student()); !ranks.empty() && !rows.empty()) {
    rows.push_back({Blank});
    rows.insert(rows.end(), ranks.begin(), ranks.end());
  }
  list_.Show(std::move(rows));
  added_ = -1;
}

void TranscriptSheet::tidy() {
  const ListCell cell = List_SelectedCell(list_);
  const std::optional<Row> before = selected() ? std::optional(*selected()) : std::nullopt;
  const TranscriptLine line = before && isLine(*before) ? lineOf(*before) : TranscriptLine{};
  edited_ = transcript();
  fill();
  if (!before || list_.rows.empty()) return List_SelectRow(list_, -1);
  const auto same = std::ranges::find_if(list_.rows, [&](const Row& row) {
    return isLine(row) ? lineOf(row) == line : row.kind == before->kind && row.year == before->year;
  });
  const auto row = same != list_.rows.end() ? same - list_.rows.begin()
                                            : std::min<std::ptrdiff_t>(cell.row, std::ssize(list_.rows) - 1);
  List_SelectCell(list_, {static_cast<int>(row), cell.col});
}

StudentTranscript TranscriptSheet::transcript() const { return withoutEmptyLines(edited_); }

bool TranscriptSheet::accept(ItemId hit) {
  const bool inEditor = hit == CellEditorOf(item_);
  const bool isClick = hit == item_ && Dlg_Event().what == DlgEvent::Hit && !Dlg_Event().byKey;
  if (const ListCell cell = List_SelectedCell(list_); isClick && cell.col == NumberColumn)
    List_SelectCell(list_, {cell.row, CourseColumn});  // which also takes a number
  if (!list_.Accept(hit)) return false;
  if (Dlg_Event().what == DlgEvent::Idle || list_.readOnly) return true;
  if (inEditor) {
    if (Dlg_Event().what == DlgEvent::Changed) completeCourseName();
    return true;
  }
  typed_ = 0;
  follow(hit);
  if (isAdding(selected()) && DlgItem_WithFocus() != CellEditorOf(item_)) Dlg_MapKey(Key::Return, beginLine, item_);
  return true;
}

// The user may have left the added row, or come to a row that adds something.
void TranscriptSheet::follow(ItemId hit) {
  const bool cellIsOpen = DlgItem_WithFocus() == CellEditorOf(item_);
  const bool clicked =
      (hit == item_ && Dlg_Event().what == DlgEvent::Hit) || hit == beginLine || hit == CellSpaceOf(item_);
  const int last = added_ >= 0 && list_.rows[static_cast<std::size_t>(added_)].kind == BaseValues ? added_ + 1 : added_;
  if (const int now = List_FirstSelected(list_); added_ >= 0 && (now < added_ || now > last)) {
    const Row& left = list_.rows[static_cast<std::size_t>(added_)];
    const bool passedThrough = isLine(left) ? lineOf(left).CourseNum == 0 : !hasBase();
    // Rows are sorted, and a line left empty is removed, only when everything is shown again. Otherwise the next click,
    // or the second half of a double click, would hit the wrong line.
    if (clicked && selected() && !isAdding(selected())) {
      added_ = -1;
      return;
    }
    tidy();
    const bool adds = isAdding(selected());
    if (adds && passedThrough && !clicked) return DlgItem_SelectText(item_);  // so the keys can get past that row
    if (cellIsOpen && !adds) list_.Open(List_SelectedCell(list_));
  }
  if (!selected() || !(cellIsOpen || clicked)) return;
  if (selected()->kind == NewLine)
    addLine(clicked ? List_SelectedCell(list_).col : YearColumn);
  else if (selected()->kind == AddBaseValues)
    addBaseValues();
}

void TranscriptSheet::addLine(int column) {
  added_ = List_FirstSelected(list_);
  if (selected()->year) proposed.Year = static_cast<std::int16_t>(selected()->year);
  TranscriptLine line = proposed;
  line.StuRefNum = student().StuRefNum;
  if (line.Year == 0) line.Year = static_cast<std::int16_t>(OpenTranscriptYear());
  line.GradeLevel = static_cast<std::int16_t>(GradeLevelForYear(line.Year, GradeCodeK12Value(student().Grade)));
  edited_.lines.push_back(line);
  list_.rows.insert(list_.rows.begin() + added_, {Line, line.Year, edited_.lines.size() - 1});
  list_.Show(std::move(list_.rows));
  tables_.warnOfMissingYears({&line, 1});
  list_.Open({added_, column});
}

void TranscriptSheet::addBaseValues() {
  added_ = List_FirstSelected(list_);
  list_.rows.insert(list_.rows.erase(list_.rows.begin() + added_), {{BaseValues}, {BaseComment}});
  list_.Show(std::move(list_.rows));
  list_.Open({added_, EarnedColumn});
}

void TranscriptSheet::completeCourseName() {
  const ItemId editor = CellEditorOf(item_);
  if (!selected() || !isLine(*selected()) || List_SelectedCell(list_).col != CourseColumn) return;
  const std::string typed = DlgItem_GetText(editor);
  const bool isDeleting = typed.size() <= typed_;
  typed_ = typed.size();
  if (isDeleting) return;
  const std::string name = CompleteCourseName(tables_, lineOf(*selected()).Year, typed);
  if (name.empty()) return;
  DlgItem_SetText(editor, name);
  DlgItem_SelectText(editor, static_cast<int>(typed.size()));
}

bool TranscriptSheet::canDelete() const { return !list_.readOnly && selected() && isLine(*selected()); }

void TranscriptSheet::deleteLine() {
  if (!canDelete()) return;
  const std::string what = LineCourseName(tables_, lineOf(*selected())) + " from this transcript";
  const bool isEmpty = lineOf(*selected()).CourseNum == 0;
  if (!isEmpty && Alert_Question(Alert::Delete, {what}) != Answer::Yes) return;
  lineOf(*selected()).CourseNum = 0;
  tidy();
}
}  // namespace transcripts
