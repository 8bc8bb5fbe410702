// Texts, numbers, check boxes and radio buttons of the current window's items.
#include <charconv>
#include <limits>

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/qt/lists_view.h"
#include "platform/qt/ui.h"
#include "platform/qt/window_keys.h"

namespace {
// Qt's name for the text of an item; the first that it has.
const char* TextProperty(const QWidget* item) {
  for (const char* name : {"plainText", "currentText", "text", "title"})
    if (item->metaObject()->indexOfProperty(name) >= 0) return name;
  return nullptr;
}

QString TextOf(const QWidget* item) { return item->property(TextProperty(item)).toString(); }

bool IsEdit(const QWidget* item) {
  return qobject_cast<const QLineEdit*>(item) || qobject_cast<const QPlainTextEdit*>(item);
}

bool IsSecret(const QWidget* item) {
  const auto* line = qobject_cast<const QLineEdit*>(item);
  return line && line->echoMode() != QLineEdit::Normal;
}

// What the program's single-byte text keeps of a character: itself, the letter without its accents, the plain sign for
// a word processor's space, hyphen, minus, fraction slash or apostrophe, or nothing.
QString Kept(QChar typed) {
  constexpr QStringView signs = u"\u00a0\u2010\u2012\u2015\u2212\u2044\u2032\u02bb\u02bc", plain = u" ----/'''";
  if (const qsizetype sign = signs.indexOf(typed); sign >= 0) return plain[sign];
  if (const QString same(typed); Q(S(same)) == same) return same;
  QString kept;
  for (const QChar part : typed.decomposition()) kept += Kept(part);
  return kept;
}

// What can be typed in an item, and whether the user has typed.
class Limit : public QObject {
 public:
  explicit Limit(QObject* parent) : QObject(parent) { setObjectName("limit"); }
  int characters = std::numeric_limits<int>::max();  // that fit. The user is told of more when moving on
  QString refused;
  bool isTyped = false;  // since the program has set the text or taken it

  // Keeps the characters that can be stored, and beeps for the others. False: the text was fine already.
  bool Fit(QString& text, int& cursor, bool lines) const {
    const QString typed = text;
    text = text.normalized(QString::NormalizationForm_C);
    while (!lines && !text.isEmpty() && text.back() < ' ') text.chop(1);  // the end of a cell from a spreadsheet
    const qsizetype length = text.size();
    cursor = std::min<int>(cursor, static_cast<int>(length));
    for (qsizetype i = length; i-- > 0;) {
      QString kept = text[i] >= ' ' || lines ? Kept(text[i]) : " ";
      if (refused.contains(text[i])) kept.clear();
      if (kept == text[i]) continue;
      text.replace(i, 1, kept);
      if (cursor > i) cursor = static_cast<int>(std::max<qsizetype>(i, cursor - 1) + kept.size());
    }
    if (text.size() < length) Sound_Beep();
    return text != typed;
  }
};

Limit* LimitOf(const QWidget* item) {  // null: it takes no typing
  return item ? dynamic_cast<Limit*>(item->findChild<QObject*>("limit", Qt::FindDirectChildrenOnly)) : nullptr;
}

// The user has typed or pasted something. Undo knows only the result.
void Amend(QLineEdit& line, const Limit& limit) {
  QString text = line.text();
  int cursor = line.cursorPosition();
  if (!limit.Fit(text, cursor, false)) return;
  const QSignalBlocker still(&line);
  line.undo();
  if (line.text() != text) {
    line.selectAll();
    line.insert(text);
  }
  line.setCursorPosition(cursor);
}

void Amend(QPlainTextEdit& note, const Limit& limit) {
  QTextCursor cursor = note.textCursor();
  QString text = note.toPlainText();
  int at = cursor.position();
  if (!limit.Fit(text, at, true)) return;
  const QSignalBlocker still(&note);
  note.undo();
  if (note.toPlainText() != text) {
    note.selectAll();
    note.insertPlainText(text);
  }
  note.document()->setModified(true);
  cursor.setPosition(at);
  note.setTextCursor(cursor);
}

void ShowPane(QWidget* item) {  // that the item is in
  for (QWidget* w = item; w->parentWidget(); w = w->parentWidget())
    if (auto* tabs = TabsOf(w)) tabs->setCurrentWidget(w);
}

// A user who checks a box or chooses an entry by keyboard goes on with Tab: after a jump the next value would land
// elsewhere. But Find asks for the next record.
bool StaysInChoice(const QWidget* item) {
  const DlgEvent& e = Dlg_Event();
  const DlgWindow* window = WindowOf(item);
  const QWidget* focus = window ? window->focusWidget() : nullptr;
  return e.byKey && e.what == DlgEvent::Hit && focus && focus != item && IsChoice(focus) &&
         window->IdOf(focus) == e.item && !window->Keys().At(window->IdOf(item));
}

void SetLine(QLineEdit& line, const QString& text) {
  int start = 0;
  qsizetype length = line.selectionLength();
  if (line.text() == text)
    start = length ? line.selectionStart() : line.cursorPosition();
  else
    length = length && length == line.text().size() ? text.size() : 0;  // typing replaces all of the new one, too
  line.setText(text);
  line.setSelection(start, static_cast<int>(length));
}

// From now on the text is the program's: it does not count as typed, and nothing before it can be undone. An unchanged
// text keeps its cursor and selection.
void SetText(QWidget* item, std::string_view value) {
  QString text = Q(value);
  auto* label = qobject_cast<QLabel*>(item);
  if (label) label->setTextFormat(Qt::PlainText);                               // data may contain "<b>"
  if (label && label->buddy()) text = Form_WithColon(text).replace('&', "&&");  // otherwise it would mark a letter
  if (auto* line = qobject_cast<QLineEdit*>(item))
    SetLine(*line, text);
  else if (auto* note = qobject_cast<QPlainTextEdit*>(item); note && note->toPlainText() == text)
    note->document()->clearUndoRedoStacks();
  else if (const char* name = TextProperty(item))
    item->setProperty(name, text);
  if (DlgWindow* window = WindowOf(item); window && Letter_Leads(*item)) Form_GiveLetters(*window, item);
  if (Limit* limit = LimitOf(item)) limit->isTyped = false;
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
  if (IsEdit(item) && item->isVisible() && !StaysInChoice(item)) item->setFocus();
}

void DlgItem_SetTextNoFocus(ItemId id, std::string_view text) {
  if (QWidget* item = Item(id)) SetText(item, text);
}

void DlgItem_SelectText(ItemId id, int start, int end) {
  QWidget* item = Item(id);
  if (!item || StaysInChoice(item)) return;
  ShowPane(item);
  item->setFocus();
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
  auto* line = qobject_cast<QLineEdit*>(item);
  if (!line && !text) return;
  auto* limit = Child<Limit>(item);
  item->setAcceptDrops(false);  // a text that is dropped there would be cut silently
  if (line) {
    QObject::connect(line, &QLineEdit::textEdited, limit, [=] {
      limit->isTyped = true;
      Amend(*line, *limit);
    });
    return;
  }
  text->setTabChangesFocus(true);
  QObject::connect(text, &QPlainTextEdit::textChanged, limit, [=] {
    if (!Listening()) return;  // stored values are shown as they are
    limit->isTyped = true;
    Amend(*text, *limit);
  });
}

bool Edit_IsTyped(const QWidget* item) {
  const Limit* limit = LimitOf(item);
  return limit && limit->isTyped;
}

std::string Edit_TypedText(const QWidget* item) { return Edit_IsTyped(item) && !IsSecret(item) ? S(TextOf(item)) : ""; }

void Edit_Take(QWidget* item) { SetText(item, S(TextOf(item))); }

std::string Edit_WhyTooLong(const QWidget* item) {
  const Limit* limit = LimitOf(item);
  const qsizetype length = limit ? TextOf(item).size() : 0;
  if (!limit || length <= limit->characters || !limit->isTyped) return {};
  const std::string most = limit->characters == 1 ? "Only one character fits here."
                                                  : Fmt("No more than %d characters fit here.", limit->characters);
  return Refusal_Text(Edit_TypedText(item), most + Fmt("  These are %d.", static_cast<int>(length)));
}

void Edit_DropUnusable(QWidget* item) {
  if (Edit_WhyTooLong(item).empty()) return;
  if (auto* line = qobject_cast<QLineEdit*>(item))
    while (line->isUndoAvailable()) line->undo();
  if (auto* text = qobject_cast<QPlainTextEdit*>(item))
    while (text->document()->isUndoAvailable()) text->undo();
  Edit_Take(item);
}

void DlgItem_Refuse(ItemId id, std::string_view why) {
  WarningBox(Refusal_Text(IsSecret(Item(id)) ? "" : DlgItem_GetText(id), why));
  DlgItem_SelectText(id);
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
