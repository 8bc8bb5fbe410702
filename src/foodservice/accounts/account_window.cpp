#include "foodservice/accounts/account_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/draw.h"
#include "platform/list_ink.h"
#include "platform/list_start.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "sql/locks.h"

namespace foodservice {
namespace {
constexpr ItemId othersHaveUsedIt = 569;  // a hit without an item
constexpr Color owing = 0xC00000, struckOut = 0x808080;

bool isReceiptable(const AccountLine* line) {
  return line && !line->deleted && line->type == LunchTransType::Deposit && line->amount > 0;
}
}  // namespace

AccountWindow::AccountWindow(Look look)
    : look_(std::move(look)), dialog_(look_.form), writable_(MayChange(look_.right)), list_(RowsList, look_.columns) {
  List_SetNone(list_, "Nothing has been recorded yet.");
  List_SetInk(list_, [this](ListCell cell) -> Ink {
    if (cell.row >= std::ssize(shownLines())) return {};
    const AccountLine& line = shownLines()[cell.row];
    if (line.deleted) return {struckOut, true};
    const bool isBalance = look_.balance && cell.col + 1 == std::ssize(look_.columns);
    return isBalance && line.balance < 0 ? Ink{owing} : Ink{};
  });
  if (look_.balance) showBalance(look_.balance, [this] { return account_.balance(); });
  ReadOnly_Show(ReadOnlyMark, ReadOnly_ByRight(look_.right, look_.data));
}

void AccountWindow::showBalance(ItemId item, std::function<std::int64_t()> cents) {
  DlgItem_SetDrawProc(item, [cents = std::move(cents)](const Rect& box) {
    Pen_SetWidth(1);
    Pen_SetColor(PenLightGray);
    Rect_Frame(box);
    Text_SetFontSet("Arial", 100);
    Text_SetFace(Bold);
    if (cents() < 0) Text_SetColor(owing);
    Text_Draw(box.right - 4, (box.height() - Text_GetMetrics().lineHeight()) / 2, "$ " + moneyText(cents()),
              Align::Right);
  });
}

void AccountWindow::run(Navigator* navigator) {
  navigator_ = navigator;
  if (look_.sizeSlot) Win_RememberSize(dialog_, Preferences.WindowGrowth[look_.sizeSlot]);
  Win_Show(dialog_);
  refresh(Scroll::ToEnd);
  if (navigator_) DlgItem_SelectText(FindField);
  while (handle(Dlg_Modal([this] { return idle(); })) == Then::Stay) {
    if (stale_ && !show()) return;
    if (listed_ != account_.rows())
      refresh();
    else
      updateItems();
  }
}

ItemId AccountWindow::idle() {
  constexpr int pausesBetweenLooks = 4;  // two seconds
  if (++pauses_ % pausesBetweenLooks || changed()) return 0;
  followOthers();
  return account_.isAsRead() == false ? othersHaveUsedIt : 0;
}

Navigator::Did AccountWindow::step(ItemId hit) { return navigator_ ? navigator_->Accept(hit) : Navigator::Nothing; }

Then AccountWindow::handle(ItemId hit) {
  if (hit == othersHaveUsedIt) {
    if (std::optional<LunchAccount> latest = LunchAccount::read(account_.key())) account_ = std::move(*latest);
    return Then::Stay;
  }
  if (const Navigator::Did did = step(hit); did != Navigator::Nothing)
    return did == Navigator::Close ? Then::Close : Then::Stay;
  if (hit == DoneButton) return leave() ? Then::Close : Then::Stay;
  if (hit == ReceiptButton && !isReceiptable(selected())) return Then::Stay;
  if (hit == SaveButton) {
    if (changed()) save();
  } else if (hit == DeleteButton) {
    if (writable_ && selected()) toggleDeleted(AccountLine(*selected()));
  } else if (accept(hit) == Then::Close) {
    return Then::Close;
  }
  // After a save, or a button that opens a window, typing goes to Find. After Delete, the user goes on in the list.
  if (navigator_ && hit >= PrintButton && hit <= PurchasesButton) DlgItem_SelectText(FindField);
  return Then::Stay;
}

bool AccountWindow::refuseToSave(const HeldRecord& held) {
  WarningBox(
      HeldText(held) +
      " now.  Your changes are not saved yet.  Keep this window open, and try Save again when they have finished.");
  return false;
}

// False: what was typed stays and can be saved again, unless others have changed the same in the meantime.
bool AccountWindow::save() {
  AllOrNothing saving;
  const std::optional<bool> isJoined = lock() ? joinLatest() : std::nullopt;
  if (isJoined == true && write() && saving.keep()) {
    stale_ = !goOn();
    return true;
  }
  if (isJoined != false) return false;
  stale_ = true;
  WarningBox(
      "This account has changed since it was read, so your changes could not be saved.  You now see the account as it "
      "is stored.  Please enter again only what is missing.");
  return false;
}

bool AccountWindow::leave() {
  const std::string name = owner();
  return AskSaveChanges(changed(), [this] { return save(); }, {.whose = name}) != Leaving::Stay;
}

bool AccountWindow::show() {
  pauses_ = 0;
  stale_ = false;
  account_ = {};
  if (!load()) return false;
  refresh(Scroll::ToEnd);
  return true;
}

void AccountWindow::refresh(Scroll scroll) {
  const std::vector<LunchRow> before = std::exchange(listed_, account_.rows());
  const std::optional<LunchRow> chosen = selected() ? std::optional<LunchRow>(*selected()) : std::nullopt;
  list_.Show(lines());
  const auto isNew = [&](const LunchRow& row) { return row.sequence == 0 && std::ranges::count(before, row) == 0; };
  const auto isChosen = [&](const LunchRow& row) { return chosen && row.sequence && row.sequence == chosen->sequence; };
  const auto end = shownLines().end(), added = std::ranges::find_if(shownLines(), isNew);
  // Deleting by keyboard goes on from that row, not from the first row of the year.
  const auto again = scroll == Scroll::Stay ? std::ranges::find_if(shownLines(), isChosen) : end;
  const auto row = added != end ? added : again;
  List_SelectRow(list_, row == end ? -1 : static_cast<int>(row - shownLines().begin()));
  if (row == added) List_SelectRow(list_, -1);  // only scrolls it into view
  if (scroll == Scroll::ToEnd) List_StartAt(list_, List_CountRows(list_) - 1, 0);
  updateItems();
}

void AccountWindow::updateItems() {
  const AccountLine* line = selected();
  const bool deleted = line && line->deleted;
  DlgItem_SetText(DeleteButton, deleted && look_.undeletes ? "Unde&lete" : "De&lete");
  DlgItem_Enable(DeleteButton, writable_ && line && (look_.undeletes || !deleted));
  DlgItem_Enable(SaveButton, changed());
  if (look_.balance) DlgItem_Redraw(look_.balance);
  if (look_.takesDeposits) {
    DlgItem_Enable(DepositButton, writable_);
    DlgItem_Enable(RefundButton, writable_);
    DlgItem_Enable(NewButton, writable_ && MayRead(Right::Sensitive));
    DlgItem_Enable(ReceiptButton, isReceiptable(line));
  }
  showMore();
}

std::vector<AccountLine> AccountWindow::lines() const { return linesOf(account_); }
bool AccountWindow::changed() const { return account_.changed(); }
bool AccountWindow::goOn() { return account_.readNumbers(); }
std::optional<bool> AccountWindow::joinLatest() {
  const std::optional<LunchAccount> latest = LunchAccount::read(account_.key());
  return latest ? std::optional(account_.joinLatest(*latest)) : std::nullopt;
}
bool AccountWindow::write() {
  LunchAccount saved = account_;  // after a failure this one is still unsaved
  return writeAccounts({&saved});
}

bool AccountWindow::writeAccounts(std::initializer_list<LunchAccount*> accounts) {
  SqlErrorList e;
  if (saveAccounts(e, accounts)) return true;
  const AccountKey key = (*accounts.begin())->key();
  DisplaySqlError(key.isCash()                     ? "There was a problem writing a Cash Account record."
                  : key.kind == AccountKey::Family ? "There was a problem writing a Family Lunch Transaction record."
                                                   : "There was a problem writing a Lunch Transaction record.",
                  e);
  return false;
}

bool AccountWindow::confirmToggle(const AccountLine& line) {
  return Alert_Question(line.deleted ? Alert::UndeleteTransaction : Alert::DeleteTransaction) == Answer::Yes;
}

void AccountWindow::toggleDeleted(const AccountLine& line) {
  if (!confirmToggle(line)) return;
  account_.setDeleted(line.at, !line.deleted);
  if (line.type == LunchTransType::StatusChange && account_.key().kind == AccountKey::Student)
    WarningBox("Please confirm the student's current lunch status in the lunch status menu on this screen.");
}
}  // namespace foodservice
