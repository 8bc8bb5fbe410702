#include "state/minnesota/graduation/required/required_standards_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "platform/popups.h"
#include "session/draft.h"
#include "session/session.h"
#include "state/minnesota/graduation/content_standards.h"
#include "state/minnesota/graduation/requirements.h"

namespace graduation {
namespace {
constexpr int yearsOffered = 4;
constexpr ItemId done = OK, saveButton = 1061, totalLabel = 2501, areaTotalLabel = 2502, standardList = 2702,
                 yearChoice = 2703, areaChoice = 2704, readOnlyLabel = 2705, firstNumberChoice = 2706, lineUpKey = 3001,
                 lineDownKey = 3002;

struct ListRow {
  int line;
  int place = -1;  // in the line; -1: the row is not a standard
  std::string label{}, number{}, title{};
};

int requiredOf(const Requirements& lines) {
  int sum = 0;
  for (const RequirementLine& line : lines) sum += line.required;
  return sum;
}

std::optional<Requirements> read(int gradYear) {
  std::optional<Requirements> stored = ReadGSYFile(gradYear);
  if (stored && stored->empty()) stored = BuildDefaultGSYRows();
  return stored;
}

Requirements joined(const Requirements& latest, const Requirements& stored, const Requirements& now, Overlap& both) {
  return JoinByKey(latest, stored, now, both, &RequirementLine::area);
}

Draft<Requirements>::Kind kindOf(int gradYear) {
  return {.what = "the required standards",
          .right = Right::StateReporting,
          .tables = {&names::GraduationRequirements},
          .lockTables = {&names::Lock_GSY},
          .read = [=](bool) { return read(gradYear); },
          .write = [=](auto& edited, auto&) { return WriteGSYFile(gradYear, edited); },
          .join = joined};
}

class RequiredStandardsWindow {
 public:
  RequiredStandardsWindow() {
    for (int n = 1; n <= yearsOffered; ++n) Combo_Append(yearChoice, std::to_string(CurrentSchoolYear + n));
    List_SetNone(list_, "This learning area has no standards in this year.");
    List_EnableDrag(list_);
    Dlg_MapKey(Key::Ctrl + Key::Up, lineUpKey, standardList);
    Dlg_MapKey(Key::Ctrl + Key::Down, lineDownKey, standardList);
  }

  void run() {
    if (!open(CurrentSchoolYear + 1)) return;
    Win_Show(dialog_);
    do DlgItem_Enable(saveButton, edited_->changed());
    while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const DlgEvent& event = Dlg_Event();
    if (event.what == DlgEvent::Dropped) {
      if (hit == standardList && event.toRow >= 0) move(list_.Rows()[event.fromRow], list_.Rows()[event.toRow].line);
      return Then::Stay;
    }
    if (hit == done) return leave() ? Then::Close : Then::Stay;
    if (hit == saveButton) save();
    if (hit == yearChoice) return turnTo(CurrentSchoolYear + Combo_GetSelection(yearChoice), area_);
    if (hit == areaChoice) return turnTo(year_, Popup_Track(areaChoice, area_));
    if (const ListRow* row = list_.Selected(); row && (hit == lineUpKey || hit == lineDownKey))
      move(*row, row->line + (hit == lineUpKey ? -1 : 1));
    if (const int line = hit - firstNumberChoice; line >= 0 && line < MostLinesOfAnArea)
      require(line, Combo_GetSelection(hit) - 1);
    return Then::Stay;
  }

  Requirements linesOfArea() const {
    Requirements lines = edited_->now;
    std::erase_if(lines, [this](const RequirementLine& line) { return line.area != area_; });
    return lines;
  }

  void put(const Requirements& lines) {  // where the area's first line was
    Requirements& all = edited_->now;
    const auto place = std::ranges::find(all, area_, &RequirementLine::area) - all.begin();
    std::erase_if(all, [this](const RequirementLine& line) { return line.area == area_; });
    all.insert(all.begin() + place, lines.begin(), lines.end());
  }

  bool open(int gradYear) {
    year_ = gradYear;
    edited_.emplace(kindOf(gradYear));
    if (!edited_->openToChange()) return false;
    edited_->showAccess(readOnlyLabel);
    show();
    List_SelectRow(list_, -1);
    return true;
  }

  bool save() {
    const bool isStored = edited_->save();
    show();
    return isStored;
  }

  bool leave() {
    return AskSaveChanges(edited_->changed(), [this] { return save(); }) != Leaving::Stay;
  }

  Then turnTo(int year, int area) {
    if ((year == year_ && area == area_) || !leave()) {
      showChoices();
      return Then::Stay;
    }
    area_ = area;
    return open(year) ? Then::Stay : Then::Close;
  }

  bool take() {
    if (!edited_->take()) return false;
    const bool hasMore = linesOfArea().size() > MostLinesOfAnArea;
    if (hasMore) WarningBox("Another program has stored more lines than this window can show.  They stay as they are.");
    return !hasMore;
  }

  void require(int line, int number) {
    Requirements lines = linesOfArea();
    if (line >= std::ssize(lines) || number < 0 || number == lines[line].required) return;
    lines[line].required = number;
    if (take()) put(lines);
    show();
  }

  void move(ListRow row, int toLine) {
    if (row.place < 0 || toLine == row.line) return;
    if (!take()) return show();
    Requirements lines = linesOfArea();
    if (!MoveRequiredStandard(lines, row.line, row.place, toLine)) return Sound_Beep();
    put(lines);
    show();
    const auto& rows = list_.Rows();
    List_SelectRow(list_, static_cast<int>(std::ranges::find(rows, row.number, &ListRow::number) - rows.begin()));
  }

  void showChoices() const {
    Combo_SetSelection(yearChoice, year_ - CurrentSchoolYear);
    Popup_Show(areaChoice, LearningAreaMenu, area_);
  }

  void show() {
    showChoices();
    const Requirements lines = linesOfArea();
    const int count = static_cast<int>(lines.size());
    std::vector<ListRow> rows;
    for (int n = 0; n < count; ++n) {
      if (n > 0) rows.push_back({.line = n - 1});
      for (int place = 0; const StandardNumber& standard : lines[n].standards) {
        rows.push_back(
            {n, place, place == 0 ? std::to_string(n + 1) : "", standard.str(), LookupContentStandardTitle(standard)});
        ++place;
      }
    }
    if (MayChange(Right::StateReporting) && count > 0 && count < MostLinesOfAnArea)
      rows.insert(rows.end(),
                  {{.line = count - 1}, {.line = count, .label = "new", .title = "(drop a standard here)"}});
    list_.Show(std::move(rows));
    for (int n = 0; n < MostLinesOfAnArea; ++n)
      showNumberRequired(firstNumberChoice + n, n < count ? &lines[n] : nullptr);
    DlgItem_SetTextNoFocus(totalLabel, std::to_string(requiredOf(edited_->now)));
    DlgItem_SetTextNoFocus(areaTotalLabel, std::to_string(requiredOf(lines)));
  }

  static void showNumberRequired(ItemId choice, const RequirementLine* line) {
    DlgItem_Show(choice, line != nullptr);
    if (!line) return;
    Combo_Clear(choice);
    for (std::size_t number = 0; number <= line->standards.size(); ++number)
      Combo_Append(choice, std::to_string(number));
    Combo_SetSelection(choice, line->required + 1);
  }

  int year_ = 0, area_ = 1;
  std::optional<Draft<Requirements>> edited_;  // of the year
  DlgScope dialog_{306};
  RowList<ListRow> list_{standardList,
                         {{"Line", 5, Align::Left, &ListRow::label},
                          {"Number", 8, Align::Left, &ListRow::number},
                          {"Name", 0, Align::Left, &ListRow::title}}};
};
}  // namespace
}  // namespace graduation

void RequiredStandardsDialog() {
  if (MayRead(Right::StateReporting) && graduation::OpenGSYFile()) graduation::RequiredStandardsWindow().run();
}
