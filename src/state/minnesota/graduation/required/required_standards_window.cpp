#include "state/minnesota/graduation/required/required_standards_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/lists.h"
#include "platform/popups.h"
#include "session/session.h"
#include "session/subject_access.h"
#include "sql/locks.h"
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
  int place = -1;  // in the line; -1: the row is no standard
  std::string label{}, number{}, title{};
};

int requiredOf(const Requirements& lines) {
  int sum = 0;
  for (const RequirementLine& line : lines) sum += line.required;
  return sum;
}

class RequiredStandardsWindow {
 public:
  explicit RequiredStandardsWindow(std::optional<TableLock>& lock) : lock_(lock) {
    for (int n = 1; n <= yearsOffered; ++n) Combo_Append(yearChoice, std::to_string(CurrentSchoolYear + n));
    List_SetNone(list_, "This learning area has no standards in this year.");
    if (access_.held()) List_EnableDrag(list_);
    Dlg_MapKey(Key::Ctrl + Key::Up, lineUpKey, standardList);
    Dlg_MapKey(Key::Ctrl + Key::Down, lineDownKey, standardList);
  }

  void run() {
    if (!load()) return;
    Win_Show(dialog_);
    do DlgItem_Enable(saveButton, changed());
    while (accept(Dlg_Modal([this] { return access_.idle(); })) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const DlgEvent& event = Dlg_Event();
    if (hit == SubjectAccess::OthersHaveLeft) {
      bool isRead = true;
      const auto show = [&] {
        List_EnableDrag(list_);
        isRead = load();
      };
      access_.takeOver(show, [this] { return lines_; });  // a list that can be changed has one row more
      return isRead ? Then::Stay : Then::Close;
    }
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
    if (const int line = hit - firstNumberChoice; line >= 0 && line < std::ssize(lines_) && line < MostLinesOfAnArea)
      require(lines_[line], Combo_GetSelection(hit) - 1);
    return Then::Stay;
  }

  Requirements storedLines() const {
    Requirements lines = stored_;
    std::erase_if(lines, [this](const RequirementLine& line) { return line.area != area_; });
    return lines;
  }
  bool changed() const { return lines_ != storedLines(); }

  Requirements edited() const {  // the lines shown stand where the first of their area stood
    Requirements all = stored_;
    const auto place = std::ranges::find(all, area_, &RequirementLine::area) - all.begin();
    std::erase_if(all, [this](const RequirementLine& line) { return line.area == area_; });
    all.insert(all.begin() + place, lines_.begin(), lines_.end());
    return all;
  }

  bool load() {
    const std::optional<Requirements> read = ReadGSYFile(year_);
    if (!read) return false;
    stored_ = read->empty() ? BuildDefaultGSYRows() : *read;
    lines_ = storedLines();
    show();
    List_SelectRow(list_, -1);
    return true;
  }

  bool save() {
    if (!WriteGSYFile(year_, edited())) return false;
    stored_ = edited();
    return true;
  }

  bool leave() {
    return AskSaveChanges(changed(), [this] { return save(); }) != Leaving::Stay;
  }

  Then turnTo(int year, int area) {
    if ((year == year_ && area == area_) || !leave()) {
      showChoices();
      return Then::Stay;
    }
    year_ = year;
    area_ = area;
    return load() ? Then::Stay : Then::Close;
  }

  bool mayChange() {
    const bool hasMore = lines_.size() > MostLinesOfAnArea;
    if (!access_.held())
      access_.refuse();
    else if (hasMore)
      WarningBox("Another program has stored more lines than this window offers.  They stay as they are.");
    return access_.held() && !hasMore;
  }

  void require(RequirementLine& line, int number) {
    if (number < 0 || number == line.required) return;
    if (mayChange()) line.required = number;
    show();
  }

  void move(ListRow row, int toLine) {
    if (row.place < 0 || toLine == row.line || !mayChange()) return;
    if (!MoveRequiredStandard(lines_, row.line, row.place, toLine)) return Sound_Beep();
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
    const int count = static_cast<int>(lines_.size());
    std::vector<ListRow> rows;
    for (int n = 0; n < count; ++n) {
      if (n > 0) rows.push_back({.line = n - 1});
      for (int place = 0; const StandardNumber& standard : lines_[n].standards) {
        rows.push_back(
            {n, place, place == 0 ? std::to_string(n + 1) : "", standard.str(), LookupContentStandardTitle(standard)});
        ++place;
      }
    }
    if (access_.held() && count > 0 && count < MostLinesOfAnArea)
      rows.insert(rows.end(),
                  {{.line = count - 1}, {.line = count, .label = "new", .title = "(drop a standard here)"}});
    list_.Show(std::move(rows));
    for (int n = 0; n < MostLinesOfAnArea; ++n)
      showNumberRequired(firstNumberChoice + n, n < count ? &lines_[n] : nullptr);
    DlgItem_SetTextNoFocus(totalLabel, std::to_string(requiredOf(edited())));
    DlgItem_SetTextNoFocus(areaTotalLabel, std::to_string(requiredOf(lines_)));
  }

  static void showNumberRequired(ItemId choice, const RequirementLine* line) {
    DlgItem_Show(choice, line != nullptr);
    if (!line) return;
    Combo_Clear(choice);
    for (std::size_t number = 0; number <= line->standards.size(); ++number)
      Combo_Append(choice, std::to_string(number));
    Combo_SetSelection(choice, line->required + 1);
  }

  std::optional<TableLock>& lock_;
  int year_ = CurrentSchoolYear + 1, area_ = 1;
  Requirements stored_;  // of the year
  Requirements lines_;   // of the area
  DlgScope dialog_{306};
  SubjectAccess access_{{readOnlyLabel, Right::StateReporting, "the required standards", "required standards"},
                        names::Lock_GSY,
                        lock_ && lock_->held(),
                        [this] { return lock_.emplace(names::Lock_GSY).held(); }};
  RowList<ListRow> list_{standardList,
                         {{"Line", 5, Align::Left, &ListRow::label},
                          {"Number", 8, Align::Left, &ListRow::number},
                          {"Name", 0, Align::Left, &ListRow::title}}};
};
}  // namespace
}  // namespace graduation

void RequiredStandardsDialog() {
  if (!MayRead(Right::StateReporting) || !graduation::OpenGSYFile()) return;
  std::optional<TableLock> lock;
  if (MayChange(Right::StateReporting)) lock.emplace(names::Lock_GSY);
  graduation::RequiredStandardsWindow(lock).run();
}
