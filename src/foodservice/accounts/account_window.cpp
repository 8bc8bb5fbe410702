#include "foodservice/accounts/account_window.h"

#include <algorithm>

#include "platform/alerts.h"
#include "platform/draw.h"
#include "platform/list_ink.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "sql/locks.h"
#include "sql/trips.h"

namespace foodservice {
namespace {
constexpr ItemId othersHaveLeft = 564, othersHaveUsedIt = 569;  // hits of no item
constexpr int pausesOfAMinute = 120;
constexpr Color owing = 0xC00000, struckOut = 0x808080;

bool isReceiptable(const AccountLine* line) {
  return line && !line->deleted && line->type == LunchTransType::Deposit && line->amount > 0;
}
}  // namespace

AccountWindow::AccountWindow(Look look)
    : look_(std::move(look)),
      dialog_(look_.form),
      access_({ReadOnlyMark, look_.right, look_.record, look_.data}),
      list_(RowsList, look_.columns) {
  List_SetNone(list_, "Nothing has been recorded yet.");
  List_SetInk(list_, [this](ListCell cell) -> Ink {
    if (cell.row >= std::ssize(shownLines())) return {};
    const AccountLine& line = shownLines()[cell.row];
    if (line.deleted) return {struckOut, true};
    const bool isBalance = look_.balance && cell.col + 1 == std::ssize(look_.columns);
    return isBalance && line.balance < 0 ? Ink{owing} : Ink{};
  });
  if (look_.balance) showBalance(look_.balance, [this] { return account_.balance(); });
}

AccountWindow::~AccountWindow() { ReleaseRows(); }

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

// An account that another desk has is shown without its buttons until that one has finished.
ItemId AccountWindow::idle() {
  constexpr int pausesBetweenLooks = 4;  // two seconds
  if (const ItemId hit = navigator_ ? navigator_->Idle() : 0) return hit;
  if (access_.pause()) return othersHaveLeft;
  if (++pauses_ % pausesBetweenLooks) return 0;
  followOthers();
  if (isLeft_) return account_.isAsRead() == false ? othersHaveUsedIt : 0;
  if (writable_ && !changed() && pauses_ >= pausesOfAMinute) {  // or a child could buy nothing
    isLeft_ = true;
    access_.letGo();
    ReleaseRows();
  }
  if (writable_) return 0;
  const NoLockWait nobodyWaits;
  const bool isFree = lock();
  ReleaseRows();
  return isFree || account_.isAsRead() == false ? othersHaveLeft : 0;
}

Navigator::Did AccountWindow::step(ItemId hit) { return navigator_ ? navigator_->Accept(hit) : Navigator::Nothing; }

Then AccountWindow::handle(ItemId hit) {
  if (hit == othersHaveLeft) {
    stale_ = true;
    return Then::Stay;
  }
  if (hit == othersHaveUsedIt) {  // nothing is held or unsaved here, but somebody may look at the balance
    if (std::optional<LunchAccount> latest = LunchAccount::read(account_.key())) account_ = std::move(*latest);
    return Then::Stay;
  }
  if (const Navigator::Did did = step(hit); did != Navigator::Nothing)
    return did == Navigator::Close ? Then::Close : Then::Stay;
  if (hit == DoneButton) return maySave() ? Then::Close : Then::Stay;
  // A Find that was still waiting may have led to another account, which others have open.
  const bool adds = hit == DepositButton || hit == RefundButton || hit == NewButton;
  // After a long pause the locks may be gone, and the point of sale may have sold meals.
  const bool mayBeOld = adds && writable_ && !changed() && std::exchange(pauses_, 0) >= pausesOfAMinute;
  if (mayBeOld && !RowsStillLocked() && !show()) return Then::Close;
  if (isLeft_ && !comeBack()) return Then::Stay;
  if (adds && !writable_) {  // said aloud, or the amount that is being typed would go into Find
    WarningBox(access_.whyReadOnly() + "  Please try again when they have finished.");
    if (navigator_) DlgItem_SelectText(FindField);
    return Then::Stay;
  }
  if (hit == ReceiptButton && !isReceiptable(selected())) return Then::Stay;
  if (hit == SaveButton) {
    if (changed()) save();
  } else if (hit == DeleteButton) {
    if (writable_ && selected()) toggleDeleted(AccountLine(*selected()));
  } else if (accept(hit) == Then::Close) {
    return Then::Close;
  }
  if (navigator_ && (adds || hit == SaveButton)) DlgItem_SelectText(FindField);
  return Then::Stay;
}

// After a pause in which nothing was held. False: another desk has been at the account, and the user looks again.
bool AccountWindow::comeBack() {
  isLeft_ = false;
  pauses_ = 0;
  const NoLockWait nobodyWaits;
  if (lock() && isAsRead() == true) {
    access_.holdAgain();
    return true;
  }
  stale_ = true;
  WarningBox("A register or another desk has used this account meanwhile.  It is shown as it is now.");
  return false;
}

// False: what was typed stays, and can be saved again; but not when the account has changed meanwhile.
bool AccountWindow::save() {
  if (!RowsStillLocked() && !lockAgain()) return false;
  const AnotherFollows reading;
  if (!write() || !CommitEdits()) return false;
  stale_ = true;
  return true;
}

// The connection has ended, and the locks with it. If it broke at the end of a save, nobody knows whether that was
// done, and nothing may be booked twice.
bool AccountWindow::lockAgain() {
  ReleaseRows();
  const NoLockWait nobodyWaits;
  if (!lock()) {
    ReleaseRows();
    if (SqlDefaultConnection)  // else the user knows
      WarningBox(access_.whoHasItNow() +
                 " has this account open now.  Your changes are not saved yet: keep this window open, and try Save "
                 "again when they have finished.");
    return false;
  }
  const std::optional<bool> isSame = isAsRead();
  if (isSame == true) return true;
  ReleaseRows();  // so that the next Save compares again
  if (!isSame) return false;
  stale_ = true;
  WarningBox(
      "This account has changed since it was read, so your changes could not be saved.  It is shown as it is stored "
      "now: please enter again what is missing.");
  return false;
}

bool AccountWindow::maySave() {
  const std::string name = owner();
  return AskSaveChanges(changed(), [this] { return save(); }, {.whose = name}) != Leaving::Stay;
}

bool AccountWindow::leave() {
  if (!maySave()) return false;
  ReleaseRows();
  return true;
}

bool AccountWindow::show() {
  ReleaseRows();
  pauses_ = 0;
  stale_ = writable_ = isLeft_ = false;
  account_ = {};
  if (!load()) {
    ReleaseRows();
    return false;
  }
  refresh(Scroll::ToEnd);
  return true;
}

void AccountWindow::refresh(Scroll scroll) {
  const std::vector<LunchRow> before = std::exchange(listed_, account_.rows());
  list_.Show(lines());
  const auto isNew = [&](const LunchRow& row) { return row.sequence == 0 && std::ranges::count(before, row) == 0; };
  if (scroll == Scroll::ToEnd)
    List_SelectRow(list_, List_CountRows(list_) - 1);
  else if (const auto added = std::ranges::find_if(shownLines(), isNew); added != shownLines().end())
    List_SelectRow(list_, static_cast<int>(added - shownLines().begin()));
  List_SelectRow(list_, -1);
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
    const bool mayAdd = MayChange(Right::Lunch);  // or is told who is in the way
    DlgItem_Enable(DepositButton, mayAdd);
    DlgItem_Enable(RefundButton, mayAdd);
    DlgItem_Enable(NewButton, mayAdd && MayRead(Right::Sensitive));
    DlgItem_Enable(ReceiptButton, isReceiptable(line));
  }
  showMore();
}

std::vector<AccountLine> AccountWindow::lines() const { return linesOf(account_); }
bool AccountWindow::changed() const { return account_.changed(); }
std::optional<bool> AccountWindow::isAsRead() { return account_.isAsRead(); }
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
