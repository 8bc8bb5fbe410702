// Texts, numbers, check boxes and radio buttons of the current window's items.
#include <charconv>
#include <limits>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/qt/lists_view.h"
#include "platform/qt/ui.h"
#include "platform/qt/window_keys.h"

namespace {
// What Qt calls the text of an item; the first that it has.
const char* TextProperty(const QWidget* item) {
  for (const char* name : {"plainText", "currentText", "text", "title"})
    if (item->metaObject()->indexOfProperty(name) >= 0) return name;
  return nullptr;
}

bool IsEdit(const QWidget* item) {
  return qobject_cast<const QLineEdit*>(item) || qobject_cast<const QPlainTextEdit*>(item);
}

bool IsSecret(const QWidget* item) {
  const auto* line = qobject_cast<const QLineEdit*>(item);
  return line && line->echoMode() != QLineEdit::Normal;
}

// What the program's single-byte text keeps of a character: itself, the letter without its accents, the plain sign for
// a hyphen, minus, fraction stroke or apostrophe of a word processor, or nothing.
QString Kept(QChar typed) {
  if (const QString same(typed); Q(S(same)) == same) return same;
  constexpr QStringView signs = u"\u2010\u2012\u2015\u2212\u2044\u2032\u02bb\u02bc", plain = u"----/'''";
  if (const qsizetype sign = signs.indexOf(typed); sign >= 0) return plain[sign];
  QString kept;
  for (const QChar part : typed.decomposition()) kept += Kept(part);
  return kept;
}

bool IsNumber(const QString& text) {  // or a date, an amount, a telephone number
  return std::ranges::any_of(text, [](QChar c) { return c.isDigit(); }) &&
         std::ranges::none_of(text, [](QChar c) { return c.isLetter(); });
}

// Refuses characters and length while the user types, with a beep. What comes in one piece is taken whole or not at
// all.
class Limit : public QValidator {
 public:
  Limit(bool lines, QObject* parent) : QValidator(parent), lines_(lines) {}
  int characters = std::numeric_limits<int>::max();
  QString refused;
  QString settled;          // what the program knows of the text
  mutable QString before;   // the text as it was accepted last
  mutable QString tooLong;  // a number or a pasted text, which the program has yet to refuse
  mutable QString lost;     // typed behind a text that leaves no room for it, letter by letter

  State validate(QString& text, int& cursor) const override {
    // Stored values are shown whole, and so is the text that is being put back.
    const QString typed = text;
    if (Listening() && tooLong.isEmpty()) Fit(text, cursor);
    if (text != before) lost.clear();
    const bool isRefused = text != typed && text == before && tooLong.isEmpty();
    before = text;
    return isRefused ? Invalid : Acceptable;  // a line forgets what can be undone if its text is changed instead
  }

 private:
  void Fit(QString& text, int& cursor) const {
    text = text.normalized(QString::NormalizationForm_C);
    while (!lines_ && !text.isEmpty() && text.back() < ' ') text.chop(1);  // the end of a cell out of a spreadsheet
    const qsizetype typed = text.size();
    cursor = std::min<int>(cursor, static_cast<int>(typed));
    for (qsizetype i = typed; i-- > 0;) {
      QString kept = text[i] >= ' ' || lines_ ? Kept(text[i]) : " ";
      if (refused.contains(text[i])) kept.clear();
      if (kept != text[i]) Replace(text, cursor, i, 1, kept);
    }
    // A stored text may be longer: the user can shorten it.
    if (text.size() > characters && text.size() >= before.size() && text != before) {
      const bool isNumber = !lines_ && IsNumber(text);
      const bool isOneKey = !isNumber && QString(text).remove(cursor - 1, 1) == before;
      const QChar key = text[std::max(cursor - 1, 0)];
      const QString whole = std::exchange(text, isNumber ? settled : before);
      cursor = std::clamp<int>(isNumber ? whole.size() : cursor - (whole.size() - text.size()), 0, text.size());
      if (!isOneKey) tooLong = whole;
      if (!isOneKey) return;
      lost += key;
    }
    if (text.size() < typed) Sound_Beep();
  }
  static void Replace(QString& text, int& cursor, qsizetype at, qsizetype count, const QString& with) {
    text.replace(at, count, with);
    if (cursor > at) cursor = static_cast<int>(std::max(at, cursor - count) + with.size());
  }
  bool lines_;
};

Limit* LimitOf(const QWidget* item) {  // null: nothing is typed there
  return item ? dynamic_cast<Limit*>(item->findChild<QValidator*>("limit")) : nullptr;
}

// Who clicks into Find, a cell or a figure means to type another value over the one that stands there. It is selected
// from its end: a second click finds the cursor at the start, and puts it where the mouse is.
class TypedAnew : public QObject {
 public:
  explicit TypedAnew(QLineEdit& line) : QObject(&line), line_(line) {
    line.installEventFilter(this);
    connect(&line, &QLineEdit::textEdited, this, [this] { isTyped_ = true; });
  }

 private:
  // Also an amount, a date, a time, a short code with a digit, as a locker's A12, and whatever stands in a field that
  // has room for a code alone, as M or F. In a long number, as a telephone's, he may mend a digit.
  bool IsMeant() const {
    constexpr int longestCode = 4;
    static const QRegularExpression figure(
        QRegularExpression::anchoredPattern("[$-]*\\d{0,6}([.,:/]\\d+)*( ?[AP]M)?|(?=.*\\d)\\S{1,6}"),
        QRegularExpression::CaseInsensitiveOption);
    DlgWindow* window = WindowOf(&line_);
    const Limit* limit = LimitOf(&line_);
    return line_.property("isCell").toBool() || figure.match(line_.text()).hasMatch() ||
           (limit && limit->characters <= longestCode) || (window && window->Keys().At(window->IdOf(&line_)));
  }

  // Who clicks on a grade, a score, an amount or a date that he has just typed, and where the cursor still is, types it
  // again.
  bool IsCorrected() {
    static const QRegularExpression whole(QRegularExpression::anchoredPattern(".{0,3}|[$-]*\\d*([.,:/]\\d+)+"));
    return std::exchange(isTyped_, false) && whole.match(line_.text()).hasMatch();
  }

  void SelectAll() {
    const auto length = static_cast<int>(line_.text().size());
    line_.setSelection(length, -length);
  }

  void SelectToBlanks() {  // all of O'Brien and of A-
    const QString text = line_.text();
    int from = line_.selectionStart(), to = line_.selectionEnd();
    while (from > 0 && !text[from - 1].isSpace()) --from;
    while (to >= 0 && to < text.size() && !text[to].isSpace()) ++to;
    if (line_.hasSelectedText()) line_.setSelection(from, to - from);
  }

  // No hand is quite still while it clicks, which would select a part: 9 over 12.50 would become 12.90.
  bool IsStill(const QEvent& e) const {
    constexpr int most = 5;  // pixels, less than a letter
    const auto& mouse = static_cast<const QMouseEvent&>(e);
    return mouse.buttons() && (mouse.position().toPoint() - pressedAt_).manhattanLength() <= most;
  }

  bool eventFilter(QObject*, QEvent* e) override {
    switch (e->type()) {
      case QEvent::FocusIn: isFirst_ = static_cast<QFocusEvent*>(e)->reason() == Qt::MouseFocusReason; break;
      case QEvent::MouseButtonPress:
        isFirst_ = IsCorrected() || isFirst_ || (line_.cursorPosition() > 0 && line_.selectedText() == line_.text());
        pressedAt_ = static_cast<QMouseEvent*>(e)->position().toPoint();
        break;
      case QEvent::MouseMove: return IsStill(*e);
      case QEvent::MouseButtonRelease:
        if (std::exchange(isFirst_, false) && !line_.hasSelectedText() && IsMeant()) SelectAll();
        break;
      case QEvent::MouseButtonDblClick:
        pressedAt_ = static_cast<QMouseEvent*>(e)->position().toPoint();
        line_.event(e);  // a third click selects all
        IsMeant() ? SelectAll() : SelectToBlanks();
        return true;
      default: break;
    }
    return false;
  }

  QLineEdit& line_;
  bool isFirst_ = false;  // the click that leads there, or finds all of it selected
  bool isTyped_ = false;  // since the last click
  QPoint pressedAt_;
};

// The program changes what the user has just typed or pasted. Undo knows only what has come of it.
void Amend(QPlainTextEdit& text, const QString& whole) {
  const QSignalBlocker still(&text);
  text.document()->undo();
  if (text.toPlainText() == whole) return;
  QTextCursor all(text.document());
  all.select(QTextCursor::Document);
  all.insertText(whole);
}

void ShowPane(QWidget* item) {  // that the item lies in
  for (QWidget* w = item; w->parentWidget(); w = w->parentWidget())
    if (auto* tabs = TabsOf(w)) tabs->setCurrentWidget(w);
}

// Who ticks a box by keyboard goes on with Tab, or types at once. So does who takes an entry of a list that leads to
// the item; but a letter typed there after the program has only filled the item in chooses again.
bool StaysInChoice(QWidget* item, bool leads) {
  const DlgEvent& e = Dlg_Event();
  DlgWindow* window = WindowOf(item);
  QWidget* focus = window ? window->focusWidget() : nullptr;
  const bool takesText = IsEdit(item) || qobject_cast<QComboBox*>(item) ||
                         (qobject_cast<QCheckBox*>(focus) && dynamic_cast<ListView*>(item));
  const bool isChosen = focus && focus != item && takesText && e.what == DlgEvent::Hit && IsChoice(focus) &&
                        window->IdOf(focus) == e.item;
  const bool stays = isChosen && e.byKey;
  if (isChosen && !e.byKey && leads && qobject_cast<QCheckBox*>(focus)) window->Keys().reached = item;
  if (stays && (leads || !qobject_cast<QComboBox*>(focus))) window->Keys().leads = {focus, item};
  return stays;
}

void SetText(QWidget* item, std::string_view value) {
  QString text = Q(value);
  auto* label = qobject_cast<QLabel*>(item);
  if (label) label->setTextFormat(Qt::PlainText);                               // data may hold "<b>"
  if (label && label->buddy()) text = Form_WithColon(text).replace('&', "&&");  // else it would mark a letter
  auto* line = qobject_cast<QLineEdit*>(item);
  const bool isSelected = line && line->hasSelectedText() && line->selectedText() == line->text();
  if (const char* name = TextProperty(item)) item->setProperty(name, text);
  if (DlgWindow* window = WindowOf(item); window && Letter_Leads(*item)) Form_GiveLetters(*window, item);
  if (isSelected)
    line->selectAll();  // whoever is about to type over the text replaces the new one, too
  else if (line)
    line->setCursorPosition(0);
  Edit_Settle(item);
}

std::string LimitText(int characters) {
  return characters == 1 ? "Only one character fits here." : Fmt("No more than %d characters fit here.", characters);
}
}  // namespace

QTabWidget* TabsOf(const QWidget* pane) {
  return pane->parentWidget() ? qobject_cast<QTabWidget*>(pane->parentWidget()->parentWidget()) : nullptr;
}

std::string DlgItem_GetText(ItemId id) {
  const QWidget* item = Item(id);
  const char* name = item ? TextProperty(item) : nullptr;
  if (!name) return {};
  const QString text = item->property(name).toString();
  return S(Letter_Leads(*item) ? Letter_Unmarked(text) : text);
}

int DlgItem_GetNumber(ItemId id) {
  const std::string text = DlgItem_GetText(id);
  const std::size_t start = std::min(text.find_first_not_of(" +"), text.size());
  int number = 0;
  if (std::from_chars(text.data() + start, text.data() + text.size(), number).ec != std::errc::result_out_of_range)
    return number;
  return text[start] == '-' ? std::numeric_limits<int>::min() : std::numeric_limits<int>::max();
}

void DlgItem_SetText(ItemId id, std::string_view text) {
  QWidget* item = Item(id);
  if (!item) return;
  SetText(item, text);
  if (IsEdit(item) && item->isVisible() && !StaysInChoice(item, false)) item->setFocus();
}

void DlgItem_SetTextNoFocus(ItemId id, std::string_view text) {
  if (QWidget* item = Item(id)) SetText(item, text);
}

void DlgItem_SelectText(ItemId id, int start, int end) {
  QWidget* item = Item(id);
  if (!item || StaysInChoice(item, true)) return;
  ShowPane(item);
  item->setFocus();
  Edit_Settle(item);
  if (auto* combo = qobject_cast<QComboBox*>(item); combo && combo->isEditable()) item = combo->lineEdit();
  if (auto* line = qobject_cast<QLineEdit*>(item)) {
    line->setSelection(start, end - start);
  } else if (auto* text = qobject_cast<QPlainTextEdit*>(item)) {
    QTextCursor cursor = text->textCursor();
    const int last = text->document()->characterCount() - 1;
    cursor.setPosition(std::min(start, last));
    cursor.setPosition(std::min(end, last), QTextCursor::KeepAnchor);
    text->setTextCursor(cursor);
  }
}

void Edit_Watch(QWidget* item) {
  auto* text = qobject_cast<QPlainTextEdit*>(item);
  auto* combo = qobject_cast<QComboBox*>(item);
  auto* line = combo ? combo->lineEdit() : qobject_cast<QLineEdit*>(item);
  if (!line && !text) return;
  auto* limit = Child<Limit>(text != nullptr, item);
  limit->setObjectName("limit");
  limit->before = item->property(TextProperty(item)).toString();  // the cell of a list is made with its text
  if (line) Child<TypedAnew>(*line);
  if (line) return line->setValidator(limit);
  text->setTabChangesFocus(true);
  QObject::connect(text, &QPlainTextEdit::textChanged, limit, [=] {
    QTextCursor cursor = text->textCursor();
    const QString typed = text->toPlainText();
    QString whole = typed;
    int at = cursor.position();
    limit->validate(whole, at);
    if (whole == typed) return;
    Amend(*text, whole);
    text->document()->setModified(true);
    cursor.setPosition(at);
    text->setTextCursor(cursor);
  });
}

void Edit_Settle(QWidget* item) {
  if (Limit* limit = LimitOf(item)) limit->settled = item->property(TextProperty(item)).toString();
}

void Edit_RefuseLong(QWidget* item) {
  Limit* limit = LimitOf(item);
  if (!limit || limit->tooLong.isEmpty()) return;
  const QString refused = std::exchange(limit->tooLong, {});
  const std::string typed = IsSecret(item) ? "" : S(refused);
  std::string why = LimitText(limit->characters);
  if (!IsNumber(refused)) why += Fmt("  These are %d.", static_cast<int>(refused.size()));
  auto* line = qobject_cast<QLineEdit*>(item);
  const int cursor = line ? line->cursorPosition() : 0;
  WarningBox(Refusal_Text(typed, why));
  if (line) IsNumber(refused) ? line->selectAll() : line->setCursorPosition(cursor);  // a text goes on
}

void Edit_PutBack(QWidget* item) {
  Limit* limit = LimitOf(item);
  auto* line = qobject_cast<QLineEdit*>(item);
  if (!limit || !line) return;
  line->setText(limit->before = limit->settled);
  line->selectAll();
}

std::string Edit_WhyCut(QWidget* item, bool tells) {
  Limit* limit = LimitOf(item);
  if (!limit || limit->lost.isEmpty()) return {};
  const QString text = item->property(TextProperty(item)).toString(), typed = text + limit->lost;
  if (limit->lost == text.right(1)) return {};  // the last key was pressed twice by a slip
  if (tells) limit->lost.clear();
  if (auto* line = qobject_cast<QLineEdit*>(item); line && tells) {
    constexpr int longestName = 24;  // the beginning of a code or name is another one; who writes a text shortens it
    limit->characters <= longestName ? Edit_PutBack(line) : line->selectAll();
  }
  return Refusal_Text(IsSecret(item) ? "" : S(typed), LimitText(limit->characters));
}

void DlgItem_Refuse(ItemId id, std::string_view why) {
  WarningBox(Refusal_Text(IsSecret(Item(id)) ? "" : DlgItem_GetText(id), why));
  DlgItem_SelectText(id);
  if (DlgWindow* window = Port()) window->Keys().Refused(id);
}

void DlgItem_LimitText(ItemId id, int characters, std::string_view refused) {
  Limit* limit = LimitOf(Item(id));
  if (!limit) return;
  limit->characters = characters;
  limit->refused = Q(refused);
}

void DlgItem_SetHint(ItemId id, std::string_view hint) {
  if (auto* line = ItemAs<QLineEdit>(id)) line->setPlaceholderText(Q(hint));
}

void DlgItem_Enable(ItemId id, bool on) {
  if (QWidget* item = Item(id)) item->setEnabled(on);
}

void DlgItem_Hide(ItemId id) { DlgItem_Show(id, false); }

void DlgItem_Show(ItemId id, bool on) {
  QWidget* item = Item(id);
  if (!item) return;
  if (auto* tabs = TabsOf(item)) return tabs->setTabVisible(tabs->indexOf(item), on);
  QWidgetList both{item};
  for (auto* label : item->window()->findChildren<QLabel*>())
    if (label->buddy() == item) both += label;
  for (QWidget* each : both) {
    if (each->isHidden() != on) continue;
    QSizePolicy place = each->sizePolicy();
    place.setRetainSizeWhenHidden(item->window()->isVisible());  // the others stay where the user saw them
    each->setSizePolicy(place);
    each->setVisible(on);
  }
}

void DlgItem_Redraw(ItemId id) {
  QWidget* item = Item(id);
  if (auto* area = qobject_cast<QAbstractScrollArea*>(item)) item = area->viewport();
  if (item) item->update();
}

ItemId DlgItem_WithFocus() {
  const DlgWindow* window = Port();
  return window ? window->IdOf(window->focusWidget()) : 0;
}

bool DlgItem_GetCheck(ItemId id) {
  const QWidget* item = Item(id);
  return item && item->property("checked").toBool();
}

void DlgItem_SetCheck(ItemId id, bool on) {
  if (QWidget* item = Item(id)) item->setProperty("checked", on);
}

void Radio_Check(ItemId first, int n) { DlgItem_SetCheck(first + n - 1, true); }

int Radio_Get(ItemId first, int count) {
  for (int n = 1; n <= count; ++n)
    if (DlgItem_GetCheck(first + n - 1)) return n;
  return 0;
}
