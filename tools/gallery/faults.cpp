#include "gallery.h"
#include "platform/text.h"

namespace {
constexpr QSize smallScreen(1366, 700);  // of an older laptop, less the desktop's own bars

// What the layouts place, without the parts that Qt's widgets are made of.
QList<QWidget*> Placed(const QWidget& parent) {
  QList<QWidget*> placed;
  for (auto* each : parent.findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) {
    if (!each->isVisible() || each->isWindow()) continue;
    if (parent.layout()) placed += each;
    placed += Placed(*each);
  }
  return placed;
}

std::string NameOf(const QWidget& w) {
  for (const char* property : {"text", "title"})
    if (const QString text = w.property(property).toString(); !text.isEmpty()) return "\"" + S(text) + "\"";
  return w.objectName().isEmpty() ? w.metaObject()->className() : S(w.objectName());
}

bool IsCut(const QWidget& w) {
  const QSize needed = w.minimumSizeHint();
  if (const auto* label = qobject_cast<const QLabel*>(&w); label && label->wordWrap())
    return label->heightForWidth(label->width()) > label->height();
  if (const auto* tabs = qobject_cast<const QTabWidget*>(&w)) return tabs->tabBar()->sizeHint().width() > tabs->width();
  return needed.width() > w.width() || needed.height() > w.height();
}

// A screen reader says this name with the item's value.
bool HasName(const QWidget& w) {
  if (w.focusPolicy() == Qt::NoFocus || qobject_cast<const QTabWidget*>(&w)) return true;
  QAccessibleInterface* spoken = QAccessible::queryAccessibleInterface(const_cast<QWidget*>(&w));
  if (!spoken->relations(QAccessible::Label).isEmpty() || !spoken->text(QAccessible::Description).isEmpty())
    return true;
  return !qobject_cast<const QComboBox*>(&w) && !spoken->text(QAccessible::Name).isEmpty();  // a box's is its value
}

QString Letter(const QWidget& w) {
  const QKeySequence key =
      QKeySequence::mnemonic(w.property(qobject_cast<const QGroupBox*>(&w) ? "title" : "text").toString());
  return key.toString();
}
}  // namespace

std::vector<std::string> FindFaults(const DlgWindow& window) {
  std::vector<std::string> faults;
  std::map<QString, std::string> letters;
  const QList<QWidget*> placed = Placed(window);
  for (int n = 0; n < placed.size(); ++n) {
    const QWidget& w = *placed[n];
    const std::string name = NameOf(w);
    if (IsCut(w)) faults.push_back(name + " is cut off");
    if (!HasName(w)) faults.push_back(name + " has no label and no accessible name");
    const auto* label = qobject_cast<const QLabel*>(&w);
    const QString letter = Letter(w);
    if (label && !label->buddy() && !letter.isEmpty() && w.objectName().isEmpty())
      faults.push_back(name + " marks a letter, but leads to no field");
    if (letter.isEmpty() && Letter_Leads(w)) faults.push_back(name + " has no letter");
    if (!letter.isEmpty())
      if (const auto [first, isNew] = letters.try_emplace(letter, name); !isNew)
        faults.push_back(first->second + " and " + name + " have the same letter");
    for (int m = 0; m < n; ++m)
      if (placed[m]->parent() == w.parent() && placed[m]->geometry().intersects(w.geometry()))
        faults.push_back(NameOf(*placed[m]) + " and " + name + " overlap");
  }
  const QSize size = window.sizeHint();
  if (size.width() > smallScreen.width() || size.height() > smallScreen.height())
    faults.push_back(Fmt("%d x %d is too large for a small screen", size.width(), size.height()));
  return faults;
}
