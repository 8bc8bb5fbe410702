// What a key does at a field such as Find, and when a name that was meant for it stands in another one.
#include <algorithm>

#include "platform/alerts.h"
#include "platform/find_field.h"
#include "platform/qt/input.h"
#include "platform/qt/keys.h"
#include "platform/qt/lists_view.h"
#include "platform/qt/window_keys.h"
#include "platform/user_turn.h"

namespace {
// The line in which the last Return was typed. A dialog may have closed with it.
struct {
  std::string text;
  std::int64_t typedAt = 0;
  QElapsedTimer since;  // for a click, which has no time of a key
  QPointer<QWidget> place;
} ended;

int begunBy = 0;  // the key that led out of Find to the first item of the record shown

// After "not found" the user may go on to somebody new, or close the window: that is about nobody who is shown. The
// form says which buttons do so.
bool LeavesShown(const DlgWindow& window, const QPushButton* button) {
  return button && (button->property("beginsAnew").toBool() || window.IdOf(button) == window.CloseItem());
}

// Save, Print and OK are for the record shown, or for the dialog.
bool FillsIn(const DlgWindow& window, const QPushButton* button) {
  const QString text = button ? Letter_Unmarked(button->text()) : QString();
  return !LeavesShown(window, button) && !(button && button->isDefault()) && text != "Save" &&
         !text.startsWith("Print");
}

// That the cursor is in. Of several, up to the cursor: older text may follow.
std::string LineOf(const QWidget* place) {
  if (const auto* text = qobject_cast<const QPlainTextEdit*>(place)) {
    const QTextCursor cursor = text->textCursor();
    return S(cursor.block().text().left(cursor.positionInBlock()));
  }
  const auto* line = qobject_cast<const QLineEdit*>(place);
  return line && line->echoMode() == QLineEdit::Normal ? S(line->text()) : "";
}
}  // namespace

WindowKeys::FindField* WindowKeys::At(ItemId field) {
  const auto it = std::ranges::find(finds_, field, &FindField::field);
  return it == finds_.end() ? nullptr : &*it;
}

WindowKeys::FindField* WindowKeys::Unsettled() {
  const auto* line = qobject_cast<const QLineEdit*>(window_.focusWidget());
  return line && line->isModified() && !line->text().isEmpty() ? At(window_.IdOf(line)) : nullptr;
}

WindowKeys::FindField* WindowKeys::Doubted() {
  FindField* find = At(window_.IdOf(window_.focusWidget()));
  return find && find->doubted ? find : nullptr;
}

bool WindowKeys::SettlesFirst(const QKeyEvent& e) {
  const int code = Key_CodeOf(e);
  const bool isArrow = code >= Key::PageUp && code <= Key::Down;
  const bool leadsDown = code == Key::Down && KeyFor(e);  // to the days of Edit Attendance
  const bool leadsOut = (Key_LeadsOut(e) || leadsDown) && !LeavesShown(window_, Key_ButtonFor(window_, e));
  FindField* find = GoesOn(e) ? Unsettled() : nullptr;
  if (!find && leadsOut) find = Doubted();
  if (!find || (isArrow && find->list) || Key_LeadsTo(window_.focusWidget(), e)) return false;
  const QWidget* others = window_.Item(find->others);
  if (find->refused && (LeavesShown(window_, Key_ButtonFor(window_, e)) || (others && Key_LeadsTo(others, e))))
    return false;
  if (e.type() == QEvent::ShortcutOverride) return true;  // the key itself follows
  if (e.type() != QEvent::KeyPress || !Input_Again(e)) return false;
  Settle(*find, leadsOut ? DlgEvent::Entered : DlgEvent::KeyPress);
  return true;
}

void WindowKeys::Settle(FindField& find, DlgEvent::What how) {
  qobject_cast<QLineEdit*>(window_.focusWidget())->setModified(false);
  find.doubted = false;
  window_.Push({.what = how, .item = find.hit});
}

void WindowKeys::Refused(ItemId id) {
  FindField* find = At(id);
  auto* line = qobject_cast<QLineEdit*>(window_.Item(id));
  if (!find || !line) return;
  line->setModified(true);
  find->refused = true;
}

bool WindowKeys::NamedElsewhere(const QKeyEvent& e) {
  constexpr std::int64_t lookingTime = 2000;  // milliseconds: by then he has seen whose record it is
  if (e.key() >= Qt::Key_Shift && e.key() <= Qt::Key_Alt) return false;
  const bool isNow = e.type() == QEvent::KeyPress, isInFind = At(window_.IdOf(window_.focusWidget()));
  if (Key_CodeOf(e) == Key::Return) {
    if (isNow) {
      ended = {isInFind ? "" : LineOf(window_.focusWidget()), User_TypedAt(), {}, window_.focusWidget()};
      ended.since.start();
    }
    return false;
  }
  const bool isEnded = !ended.text.empty() && User_TypedAt() - ended.typedAt < lookingTime;
  const std::string text = isEnded ? ended.text : TypedHere();
  if (isInFind && !isEnded && Key_LeadsOut(e)) begunBy = e.key();
  const bool isElsewhere = ended.place && ended.place->window() == &window_ && !Key_LeadsTo(ended.place, e);
  const auto after = !isEnded             ? StrayedName::Left
                     : begunBy != e.key() ? StrayedName::Ended
                     : isElsewhere        ? StrayedName::Elsewhere
                                          : StrayedName::Anew;
  if (isNow) ended = {};
  const auto leadsThere = [&](const FindField& find) { return Key_LeadsTo(window_.Item(find.field), e); };
  if (!Key_LeadsOut(e) || !FillsIn(window_, Key_ButtonFor(window_, e)) || KeyFor(e) ||
      std::ranges::any_of(finds_, leadsThere) || !MayNameAnother(text, after))
    return false;
  if (!isNow) return true;
  if (!Input_Again(e)) return false;
  Ask(text, after);
  return true;
}

bool WindowKeys::NamedElsewhere(QPoint click) {
  constexpr int reachingTime = 5000;  // milliseconds: the hand goes to the mouse first
  QWidget* under = window_.childAt(click);
  const ItemId at = window_.IdOf(under);
  const bool isEnded = !ended.text.empty() && ended.since.elapsed() < reachingTime;
  const std::string text = isEnded ? ended.text : TypedHere();
  const auto after = isEnded ? StrayedName::Ended : StrayedName::Left;
  const bool looksOn = !at || at == Cancel || At(at) || qobject_cast<QScrollBar*>(under);
  const bool corrects = LineOf(under) == text;
  if (looksOn || corrects || !FillsIn(window_, qobject_cast<QPushButton*>(under)) || !MayNameAnother(text, after))
    return false;
  ended = {};
  Ask(text, after);
  return true;
}

bool WindowKeys::NamesByNumber(const QKeyEvent& e) {
  const auto* list = dynamic_cast<ListView*>(window_.focusWidget());
  const bool isDigit = !e.text().isEmpty() && e.text()[0].isDigit() && !Key_IsMnemonic(e);
  if (!list || !isDigit || KeyFor(e) || list->IsNamed() || list->Shows(e.text())) return false;
  const auto find = std::ranges::find(finds_, window_.IdOf(list), &FindField::list);
  auto* line = find == finds_.end() ? nullptr : qobject_cast<QLineEdit*>(window_.Item(find->field));
  if (!line || !line->isVisible() || !line->isEnabled()) return false;
  if (e.type() != QEvent::KeyPress || !Input_Again(e)) return true;
  line->setFocus(Qt::ShortcutFocusReason);
  line->selectAll();
  return true;
}

std::string WindowKeys::TypedHere() {
  const auto* line = qobject_cast<QLineEdit*>(window_.focusWidget());
  return line && line->isModified() && !At(window_.IdOf(line)) ? LineOf(line) : "";
}

bool WindowKeys::MayNameAnother(const std::string& text, StrayedName::After after) const {
  return !StrayedName::In(text, after, [](auto&, bool) { return true; }).empty() && FindBehind();
}

void WindowKeys::Ask(const std::string& text, StrayedName::After after) {
  constexpr ItemId noItem = -1;
  if (auto* line = qobject_cast<QLineEdit*>(window_.focusWidget()); line && !At(window_.IdOf(line)))
    line->setModified(false);
  strayed_ = {text, after};
  window_.Push({.what = DlgEvent::KeyPress, .item = noItem});
}

DlgWindow* WindowKeys::FindBehind() const {
  DlgWindow* d = window_.message.empty() ? &window_ : nullptr;  // who answers a message fills in nothing
  while (d && std::ranges::none_of(d->Keys().finds_, [](const FindField& find) { return !!find.strayed; }))
    d = d->portBefore;
  return d;
}

std::string WindowKeys::TakeRefusal() {
  const auto [text, after] = std::exchange(strayed_, {});
  DlgWindow* d = text.empty() ? nullptr : FindBehind();
  if (!d) return std::exchange(refusal, {});
  const PortScope on(d);
  return std::ranges::find_if(d->Keys().finds_, [](const FindField& find) { return !!find.strayed; })
      ->strayed(text, after);
}

bool WindowKeys::GoToFind() {
  const auto find = std::ranges::find(finds_, 0, &FindField::list);
  auto* line = find == finds_.end() ? nullptr : qobject_cast<QLineEdit*>(window_.Item(find->field));
  if (!line) return false;
  line->setFocus(Qt::ShortcutFocusReason);
  line->selectAll();
  ledTo_ = nullptr;
  return true;
}

bool WindowKeys::EndsEntry(const QKeyEvent& e) {
  const auto* line = qobject_cast<QLineEdit*>(window_.focusWidget());
  const bool isInField = line && window_.Item(window_.IdOf(line)) == line;
  return isInField && e.type() == QEvent::KeyPress && Key_CodeOf(e) == Key::Return && GoToFind();
}

// Who has named his row goes on behind the list, or back before it.
QWidget* WindowKeys::PassedOver(bool next) {
  const auto passes = [&](const FindField& find) {
    return find.list && find.named && next == (window_.focusWidget() == window_.Item(find.field));
  };
  const auto find = std::ranges::find_if(finds_, passes);
  QWidget* list = find != finds_.end() ? window_.Item(find->list) : nullptr;
  return list == window_.focusWidget() ? nullptr : list;
}

void WindowKeys::SetFind(ItemId field, ItemId hit, ItemId list) {
  std::erase_if(finds_, [=](const FindField& each) { return each.field == field; });
  if (hit) finds_.push_back({field, hit, list});
}

void FindField_Settle(ItemId field, ItemId hit, ItemId list) {
  if (DlgWindow* d = Port()) d->Keys().SetFind(field, hit, list);
}

namespace {
WindowKeys::FindField* FindAt(ItemId field) {
  DlgWindow* d = Port();
  return d ? d->Keys().At(field) : nullptr;
}
}  // namespace

void FindField_SetNamed(ItemId field, bool oneRow) {
  if (auto* find = FindAt(field)) find->named = oneRow;
}

void FindField_SetDoubted(ItemId field, bool on) {
  if (auto* find = FindAt(field)) find->doubted = on;
}

void FindField_SetOthers(ItemId field, ItemId choice) {
  if (auto* find = FindAt(field)) find->others = choice;
}

bool FindField_IsNamed(ItemId field) {
  const auto* find = FindAt(field);
  return find && find->named;
}

void FindField_SetStrayed(ItemId field, Strayed why) {
  if (auto* find = FindAt(field)) find->strayed = std::move(why);
}

bool FindField_IsRefused(ItemId field) {
  const auto* find = FindAt(field);
  return find && find->refused;
}

bool FindField_HasCursor() { return FindAt(DlgItem_WithFocus()); }
