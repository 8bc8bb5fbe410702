#include "state/minnesota/student_data/status_grid.h"

#include <limits>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/fields.h"
#include "platform/typed_number.h"
#include "session/codes/minnesota_codes.h"
#include "session/district_rules.h"
#include "state/minnesota/marss_values.h"
#include "state/minnesota/student_data/marss_student.h"
#include "students/student_values.h"

namespace marss {
namespace {
using Column = EditColumn<StatusRow>;
using Line = MarssStatusLine;
constexpr int startColumn = 2, endColumn = 3;
constexpr const char* stored = "";

Column cell(const char* title, int longest, std::function<std::string(const Line&)> text, Column::Store store) {
  constexpr int narrowest = 4;
  const auto ofUsed = [text = std::move(text)](const StatusRow& row) { return row.isUsed ? text(row) : ""; };
  return Cell_Text<StatusRow>({title, std::max(longest, narrowest), Align::Right, ofUsed}, longest, std::move(store))
      .when(&StatusRow::isUsed);
}

struct Allowed {
  std::function<bool(int)> accepts;
  std::string refusal;
};
Allowed within(std::vector<IntRange> ranges) {
  std::string refusal = FieldText_RangesRefusal(ranges);
  return {[ranges = std::move(ranges)](int value) { return InRanges(ranges, value); }, std::move(refusal)};
}

template <class Number>
Column number(const char* title, Number Line::*member, int digits, const Allowed& allowed) {
  return cell(
      title, digits, [=](const Line& line) { return std::to_string(line.*member); },
      [=](StatusRow& row, const std::string& typed) -> std::string {
        const std::optional<int> value = Num_FromTyped(typed, {0, std::numeric_limits<int>::max()});
        if (!value || !allowed.accepts(*value)) return allowed.refusal;
        row.*member = static_cast<Number>(*value);
        return stored;
      });
}

Column grade() {
  return cell(
      "Grade\nLevel", 2, [](const Line& line) { return Str_TrimLeading(gradeText(line)); },
      [](StatusRow& row, const std::string& typed) {
        const std::string wanted = typed == "PS" ? "KG" : Str_IsDigits(typed) ? Fmt("%2d", Num_FromText(typed)) : typed;
        for (std::uint8_t index = 0; index < Grade21; ++index) {
          if (gradeText(index) != wanted) continue;
          row.Grade = index;
          return stored;
        }
        return "Enter a grade from 1 to 12, or EC, HK, KG, KA, KB, KC, KD or PS.";
      });
}

template <class Number>
Column number(const char* title, Number Line::*member, int digits) {  // up to that many digits
  int most = 9;
  for (int n = 1; n < digits; ++n) most = 10 * most + 9;
  return number(title, member, digits, within({{0, most}}));
}

Column lastLocation() {
  Column column = number("Last\nLocat", &Line::LastLocationOfAttendance, 2, within({{0, 7}, {11, 14}, {21, 24}}));
  column.store = [store = column.store](StatusRow& row, const std::string& typed) -> std::string {
    if (row.number > 1 || District_EditsLastLocation()) return store(row, typed);
    WarningBox("Last location code is edited on the Edit Student Attendance screen.");
    return stored;
  };
  return column;
}

Column tenths(const char* title, std::int16_t Line::*member) {
  return cell(
      title, 6, [=](const Line& line) { return Num_DecimalText(line.*member, 1); },
      [=](StatusRow& row, const std::string& typed) -> std::string {
        constexpr IntRange allowed{0, 32650};
        const std::optional<std::int64_t> value = typed.empty() ? 0 : Num_FromDecimal(typed, 1);  // the rest is cut
        if (!value || *value < allowed.low || *value > allowed.high) return FieldText_RangesRefusal({&allowed, 1}, 1);
        row.*member = static_cast<std::int16_t>(*value);
        return stored;
      });
}

Column yesOrNo(const char* title, bool Line::*member) {
  return cell(
      title, 1, [=](const Line& line) { return yOrN(line.*member); },
      [=](StatusRow& row, const std::string& typed) {
        const std::string letter = Str_UpperCopy(typed);
        if (letter != "Y" && letter != "N") return "Enter Y or N.";
        row.*member = letter == "Y";
        return stored;
      });
}

std::string whyNotKept(const Line& typed, const Line& kept) {
  if (typed.StatusStartDate != kept.StatusStartDate)
    return Fmt(
        "In attendance, this student is a member from day # %d.  The first status line must start on that day.  "
        "Please use the Edit Attendance screen to change it.",
        kept.StatusStartDate);
  if (typed.Grade != kept.Grade)
    return Fmt(
        "A single status line always has the student's grade, %s.  Please use Edit Student Data in the Edit "
        "menu to change it.",
        Str_TrimLeading(gradeText(kept)).c_str());
  return "Only a student with a Y under PSEO Part. has PSEO hours.";
}
}  // namespace

StatusGrid::StatusGrid(ItemId item, ReadAgain firstLineReadAgain)
    : EditList(item, columns()), item_(item), firstLineReadAgain_(std::move(firstLineReadAgain)) {}

// Refuses a value that the first line would lose when the student is read again. Changes to its other values show right
// away.
void StatusGrid::followStudent(EditColumn<StatusRow>& column) {
  if (!column.store) return;
  column.store = [this, store = column.store, text = column.column.text](StatusRow& row, const std::string& typed) {
    const StatusRow before = row;
    if (std::string refusal = store(row, typed); !refusal.empty()) return refusal;
    const StatusRow first = rows[0];
    static_cast<Line&>(rows[0]) = firstLineReadAgain_(lines());
    if (text(first) == text(rows[0]) || row.number > 1) return std::string(stored);
    std::string refusal = whyNotKept(first, rows[0]);
    row = before;
    return refusal;
  };
}

std::vector<Column> StatusGrid::columns() {
  const auto addOrRemove = [this](StatusRow& row, const std::string& checked) {
    row.isUsed = checked == "1";
    if (row.isUsed) static_cast<Line&>(row) = lineAfter(rows[row.number - 2]);
    return stored;
  };
  std::vector<EditColumn<StatusRow>> all = {
      Cell_Shown<StatusRow>({"Line", 3, Align::Right, [](auto& row) { return std::to_string(row.number); }}),
      Cell_Check<StatusRow>({"In\nUse", 3, Align::Center, [](auto& row) { return row.isUsed ? "1" : ""; }}, addOrRemove)
          .when([this](const StatusRow& row) { return mayAddOrRemove(row); }),
      number("Start\nDate", &Line::StatusStartDate, 3, within({{1, SchoolDayCount}})),
      number("End\nDate", &Line::StatusEndDate, 3, within({{0, SchoolDayCount}})),
      grade(),
      number("Res\nDistrict", &Line::ResidentDistrictNumber, 4),
      number("District\nType", &Line::DistrictType, 2),
      number("%\nEnrolled", &Line::PercentEnrolled, 3),
      number("State\nAid\nCateg", &Line::StateAidCategory, 2),
      number("Sp Ed\nEval\nStatus", &Line::SpecialEdEvalStatus, 1, within({{1, 9}})),
      lastLocation(),
      number("Status\nEnd", &Line::StatusEndCode, 2, within({{0, 37}, {40, 42}, {50, 50}, {60, 65}, {99, 99}})),
      tenths("Attend\nDays", &Line::DaysAttended),
      number("Member\nDays", &Line::MembershipDays, 4),
      yesOrNo("PSEO\nPart.", &Line::IsPSEOParticipation),
      number("PSEO\nHS\nHours", &Line::PSEOHours, 4),
      yesOrNo("Home\nbound", &Line::IsHomeBound),
      number("Sp Ed\nInstr\nSetting", &Line::SpecialEdInstrSetting, 2, within({{0, 50}})),
      tenths("Sp Ed\nService\nHours", &Line::SpecialEdServHours),
      number("Trans\nDistrict", &Line::TransportingDistNum, 4),
      number("Trans\nDist\nType", &Line::TransportingDistType, 2),
      number("Trans\nCat", &Line::TransportationCode, 1),
      number("Primary\nDisabil", &Line::PrimaryDisability, 2,
             {MarssPrimaryDisability_IsValid, "Enter a primary disability: 0 to 12, 14, 16 or 54."})};
  for (auto& column : all) followStudent(column);
  return all;
}

bool StatusGrid::mayAddOrRemove(const StatusRow& row) const {
  if (row.number == 1) return false;
  if (row.isUsed) return row.number == std::ssize(rows) || !rows[row.number].isUsed;
  const StatusRow& above = rows[row.number - 2];
  return above.isUsed && MarssLineCanBeFollowed(above);
}

void StatusGrid::Show(const std::vector<MarssStatusLine>& lines) {
  std::vector<StatusRow> all;
  for (const Line& line : lines) all.push_back({line, static_cast<int>(all.size()) + 1, true});
  while (all.size() < MaxMarssLines) all.push_back({{}, static_cast<int>(all.size()) + 1, false});
  EditList::Show(std::move(all));
  if (DlgItem_WithFocus() != item_) List_SelectCell(*this, {0, startColumn});  // otherwise the user's column stays
}

std::vector<MarssStatusLine> StatusGrid::lines() const {
  std::vector<Line> used;
  for (const StatusRow& row : rows)
    if (row.isUsed) used.push_back(row);
  return used;
}

int StatusGrid::dayAtCursor() const {
  const auto [row, column] = List_SelectedCell(*this);
  if (row < 0 || (column != startColumn && column != endColumn) || !rows[row].isUsed) return 0;
  if (DlgItem_WithFocus() == CellEditorOf(item_)) return DlgItem_GetNumber(CellEditorOf(item_));
  return column == startColumn ? rows[row].StatusStartDate : rows[row].StatusEndDate;
}
}  // namespace marss
