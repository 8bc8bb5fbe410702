// Alt and a letter lead to every button and field of a window. Words that many windows share have the same letter
// everywhere. What a form marks with "&" stays. All others get a free letter of their text, buttons first. On the panes
// of a tab control, too, a letter has only one field or box: nobody checks which pane is open. Only the panes' own
// buttons share letters, such as "Edit...". A digit is not a letter: it begins the amount that is typed next.
#include <algorithm>

#include "platform/qt/ui.h"

namespace {
const std::map<QString, QChar> shared = {{"OK", 'O'},  {"Save", 'S'}, {"Done", 'D'},   {"Print", 'P'}, {"Find:", 'F'},
                                         {"Add", 'A'}, {"Edit", 'E'}, {"Delete", 'L'}, {"Remove", 'M'}};

QChar SharedLetter(QString plain) {  // null: the word has none
  const auto found = shared.find(plain.remove("..."));
  return found == shared.end() ? QChar() : found->second;
}

qsizetype MarkIn(const QString& text) {  // -1: there is none
  for (qsizetype i = 0; i + 1 < text.size(); ++i) {
    if (text[i] != '&') continue;
    if (text[i + 1].isLetter()) return i;
    if (text[i + 1] == '&') ++i;
  }
  return -1;
}

QChar LetterOf(const QString& text) {
  const qsizetype mark = MarkIn(text);
  return mark < 0 ? QChar() : text[mark + 1].toUpper();
}

const char* TextOf(const QWidget& w) { return qobject_cast<const QGroupBox*>(&w) ? "title" : "text"; }

class Letters {
 public:
  Letters(const DlgWindow& window, const QWidget* only) {
    std::vector<Item> items;
    for (auto* each : window.findChildren<QWidget*>()) {
      if (!Letter_Leads(*each)) continue;
      const Item item{each, PaneOf(each), each->property(TextOf(*each)).toString()};
      if (only && each != only)
        given_.push_back(item);
      else
        items.push_back(item);
    }
    std::ranges::stable_sort(items, {}, Rank);
    for (const Item& item : items) Give(item);
  }

 private:
  struct Item {
    QWidget* widget;
    const QWidget* pane;  // of a tab control; null: it is always in sight
    QString text;
  };

  static bool IsButton(const Item& item) { return qobject_cast<QPushButton*>(item.widget); }

  static int Rank(const Item& item) {  // panes share what the rest of the window leaves
    const bool button = IsButton(item), label = qobject_cast<QLabel*>(item.widget);
    const QChar marked = LetterOf(item.text), common = SharedLetter(Letter_Unmarked(item.text));
    if (!marked.isNull()) return item.pane ? 4 : marked == common ? 0 : 1;
    if (!common.isNull()) return item.pane ? 5 : 2;
    return button ? (item.pane ? 6 : 3) : (label ? 7 : 8) + (item.pane ? 2 : 0);
  }

  void Give(const Item& item) {
    QString taken;
    for (const Item& other : given_) {
      const bool share = other.pane != item.pane && other.pane && item.pane && IsButton(other) && IsButton(item);
      if (const QChar letter = LetterOf(other.text); !letter.isNull() && !share) taken += letter;
    }
    const QChar marked = LetterOf(item.text);
    const bool keeps = !marked.isNull() && !taken.contains(marked);
    const QString plain = Letter_Unmarked(item.text);
    const QString text = keeps ? item.text : Letter_Mark(plain, taken, SharedLetter(plain));
    if (text != item.text) item.widget->setProperty(TextOf(*item.widget), text);
    given_.push_back({item.widget, item.pane, text});
  }

  std::vector<Item> given_;
};
}  // namespace

QWidget* PaneOf(QWidget* w) {
  while (w && !TabsOf(w)) w = w->parentWidget();
  return w;
}

QKeySequence Letter_KeyOf(const QWidget& w) { return QKeySequence::mnemonic(w.property(TextOf(w)).toString()); }

bool Letter_Leads(const QWidget& w) {
  if (const auto* label = qobject_cast<const QLabel*>(&w))
    return label->buddy() && !qobject_cast<const QProgressBar*>(label->buddy());
  if (const auto* box = qobject_cast<const QGroupBox*>(&w)) return box->isCheckable() || MarkIn(box->title()) >= 0;
  const auto* button = qobject_cast<const QAbstractButton*>(&w);
  return button && button->text() != "Cancel";  // which is Escape: no slip of a finger discards work
}

QString Letter_Mark(const QString& plain, const QString& taken, QChar wanted) {
  qsizetype best = -1;
  int bestRank = 3;
  for (qsizetype i = 0; i < plain.size(); ++i) {
    if (!plain[i].isLetter() || taken.contains(plain[i].toUpper())) continue;
    const int rank = plain[i].toUpper() == wanted ? 0 : i == 0 || plain[i - 1] == ' ' ? 1 : 2;
    if (rank >= bestRank) continue;
    best = i;
    bestRank = rank;
  }
  const auto escaped = [](QString text) { return text.replace('&', "&&"); };
  return best < 0 ? escaped(plain) : escaped(plain.left(best)) + '&' + escaped(plain.mid(best));
}

QString Letter_Unmarked(const QString& text) {
  QString plain;
  for (qsizetype i = 0; i < text.size(); ++i) {
    const bool marks = text[i] == '&' && i + 1 < text.size() && (text[i + 1] == '&' || text[i + 1].isLetter());
    plain += text[marks ? ++i : i];
  }
  return plain;
}

void Form_GiveLetters(const DlgWindow& window, const QWidget* only) { const Letters letters(window, only); }
