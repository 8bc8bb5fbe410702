// What belongs together in a form: labels and their fields. A label's "&A" leads to its field, screen readers speak it
// there, and both are hidden together.
#include "platform/qt/ui.h"

namespace {
bool IsField(const QWidget& w) {
  if (qobject_cast<const QRadioButton*>(&w) || qobject_cast<const QProgressBar*>(&w)) return true;
  return w.focusPolicy() != Qt::NoFocus && !qobject_cast<const QAbstractButton*>(&w) &&
         !qobject_cast<const QTabWidget*>(&w) && !qobject_cast<const QGroupBox*>(&w);
}

QWidget* FirstField(QLayoutItem* item) {
  if (!item) return nullptr;
  QWidget* widget = item->widget();
  if (widget && IsField(*widget)) return widget;
  const bool titled = qobject_cast<QGroupBox*>(widget) || qobject_cast<QTabWidget*>(widget);
  QLayout* inner = titled ? nullptr : widget ? widget->layout() : item->layout();
  for (int i = 0; inner && i < inner->count(); ++i)
    if (QWidget* field = FirstField(inner->itemAt(i))) return field;
  return nullptr;
}

QLabel* LabelAt(QLayoutItem* item) { return item ? qobject_cast<QLabel*>(item->widget()) : nullptr; }

QString HeadingAt(QLayoutItem* item) {  // of a row
  if (const QLabel* label = LabelAt(item)) return label->text();
  const auto* box = item ? qobject_cast<QAbstractButton*>(item->widget()) : nullptr;
  return box && box->isCheckable() ? box->text() : QString();
}

void AddColon(QLabel& label) { label.setText(Form_WithColon(label.text())); }

class Labels {
 public:
  explicit Labels(DlgWindow& window) : window_(window) {
    for (auto* label : window.findChildren<QLabel*>())
      if (label->buddy()) NameBy(*label);
    for (auto* box : window.findChildren<QGroupBox*>()) box->setTitle(box->title().remove(QRegularExpression(": *$")));
    const auto layouts = window.findChildren<QLayout*>();
    for (auto* layout : layouts) Pair(*layout);
    for (auto* layout : layouts)
      if (auto* grid = qobject_cast<QGridLayout*>(layout)) NameByHeadings(*grid);
    for (auto* widget : window.findChildren<QWidget*>()) {
      const bool drawn = dynamic_cast<UserItem*>(widget),
                 field = IsField(*widget) && !qobject_cast<QRadioButton*>(widget);
      if ((drawn || field) && window.IdOf(widget)) Name(*widget, NameAround(*widget));
    }
  }

 private:
  void Pair(QLabel* label, QWidget* field) {
    if (!label || label->buddy() || !field || named_.contains(field)) return;
    label->setBuddy(field);
    NameBy(*label);
  }

  void NameBy(QLabel& label) {
    AddColon(label);
    label.installEventFilter(&window_);
    QWidget* field = label.buddy();
    if (qobject_cast<QAbstractItemView*>(field))
      return Name(*field, label.text());  // Qt keeps a list's label to itself
    named_.insert(field);
  }

  void Pair(QLayout& layout) {
    if (auto* form = qobject_cast<QFormLayout*>(&layout)) {
      for (int row = 0; row < form->rowCount(); ++row) {
        QLabel* label = LabelAt(form->itemAt(row, QFormLayout::LabelRole));
        QLayoutItem* beside = form->itemAt(row, QFormLayout::FieldRole);
        if (label && LabelAt(beside)) AddColon(*label);  // of a value that is only shown
        Pair(label, FirstField(beside));
      }
    } else if (auto* grid = qobject_cast<QGridLayout*>(&layout)) {
      for (int row = 0; row < grid->rowCount(); ++row)
        for (int column = 0; column < grid->columnCount(); ++column) {
          QLayoutItem *cell = grid->itemAtPosition(row, column), *next = grid->itemAtPosition(row, column + 1);
          QWidget* field = FirstField(cell);
          const bool table = next != cell && FirstField(next);  // the label is the heading of a whole row
          if (column && !table) Pair(LabelAt(grid->itemAtPosition(row, column - 1)), field);
          if (row && qobject_cast<QAbstractScrollArea*>(field))
            Pair(LabelAt(grid->itemAtPosition(row - 1, column)), field);
        }
    } else {
      for (int i = 1; i < layout.count(); ++i) Pair(LabelAt(layout.itemAt(i - 1)), FirstField(layout.itemAt(i)));
    }
  }

  void NameByHeadings(QGridLayout& grid) {  // "Monday Lunch", from the row's and the column's
    for (int row = 0; row < grid.rowCount(); ++row)
      for (int column = 0; column < grid.columnCount(); ++column) {
        QWidget* field = FirstField(grid.itemAtPosition(row, column));
        if (!field) continue;
        QStringList name;
        for (int c = column; c-- > 0 && name.isEmpty();)
          if (const QString heading = HeadingAt(grid.itemAtPosition(row, c)); !heading.isEmpty()) name += heading;
        for (int r = row, headings = static_cast<int>(name.size()); r-- > 0 && name.size() == headings;)
          if (auto* label = LabelAt(grid.itemAtPosition(r, column))) name += label->text();
        Name(*field, name.join(' '));
      }
  }

  // The check box before the field ("[x] Grade [10]"), or the title around it.
  QString NameAround(const QWidget& field) const {
    const QWidget* before = field.previousInFocusChain();
    if (const auto* button = qobject_cast<const QAbstractButton*>(before);
        button && button->isCheckable() && button->parent() == field.parent())
      return button->text();
    for (const QWidget* w = &field; (w = w->parentWidget()) && w != &window_;) {
      if (const auto* box = qobject_cast<const QGroupBox*>(w); box && !box->title().isEmpty()) return box->title();
      const auto* tabs = qobject_cast<const QTabWidget*>(w);
      for (int pane = 0; tabs && pane < tabs->count(); ++pane)
        if (tabs->widget(pane)->isAncestorOf(&field)) return tabs->tabText(pane);
    }
    const bool large = qobject_cast<const QAbstractScrollArea*>(&field) || dynamic_cast<const UserItem*>(&field);
    return large ? window_.windowTitle() : QString();
  }

  void Name(QWidget& field, QString name) {
    if (name.isEmpty() || named_.contains(&field)) return;
    named_.insert(&field);
    name = Letter_Unmarked(name).trimmed();
    if (name.endsWith(':')) name.chop(1);
    if (field.accessibleName().isEmpty()) field.setAccessibleName(name);
    // A screen reader takes a box's name for its value.
    if (qobject_cast<QComboBox*>(&field) && field.accessibleDescription().isEmpty())
      field.setAccessibleDescription(field.accessibleName());
  }

  DlgWindow& window_;
  QSet<QWidget*> named_;
};
}  // namespace

// Words that continue a sentence ("to", "days") begin with a lowercase letter and get none.
QString Form_WithColon(const QString& text) {
  static const QRegularExpression name("^&?[A-Z0-9].*[^:.?!, ]$");
  return name.match(text).hasMatch() ? text + ':' : text;
}

void Form_Label(DlgWindow& window) { const Labels labels(window); }
