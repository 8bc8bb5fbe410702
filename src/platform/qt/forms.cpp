// Makes windows from the forms: standard classes in the .ui file, some of ours in the window.
#include <QtUiTools/QUiLoader>
#include <charconv>
#include <stdexcept>

#include "platform/qt/ui.h"
#include "platform/text.h"

namespace {
// A label whose text the program sets. It stays as wide as its text in the form; longer text is cut and shown as tip.
class TextItem : public QLabel {
 public:
  using QLabel::QLabel;
  void KeepWidth() { width_ = wordWrap() || text().isEmpty() ? -1 : QLabel::sizeHint().width(); }
  QSize sizeHint() const override { return Kept(QLabel::sizeHint()); }
  QSize minimumSizeHint() const override { return Kept(QLabel::minimumSizeHint()); }

 protected:
  void paintEvent(QPaintEvent* event) override {
    const QString whole = text();
    const bool cut = width_ >= 0 && QLabel::sizeHint().width() > width();
    setToolTip(cut ? whole : QString());
    if (!cut) return QLabel::paintEvent(event);
    QPainter g(this);
    style()->drawItemText(&g, contentsRect(), QStyle::visualAlignment(layoutDirection(), alignment()), palette(),
                          isEnabled(), fontMetrics().elidedText(whole, Qt::ElideRight, contentsRect().width()),
                          foregroundRole());
  }

 private:
  QSize Kept(QSize hint) const { return {width_ < 0 ? hint.width() : width_, hint.height()}; }
  int width_ = -1;
};

ItemId IdInName(const QString& name) {  // "gender_2701"
  const QByteArray text = name.mid(name.lastIndexOf('_') + 1).toLatin1();
  ItemId id = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), id);
  return error == std::errc() && end == text.end() ? id : 0;
}

class FormLoader : public QUiLoader {
 public:
  QWidget* createWidget(const QString& type, QWidget* parent, const QString& name) override {
    QWidget* widget = nullptr;
    if (!parent && type == "QDialog")
      widget = Child<DlgWindow>();
    else if (type == "QComboBox")
      widget = Child<ChoiceBox>(parent);
    else if (type == "QFrame")
      widget = Child<UserItem>(parent);
    else if (type == "QScrollBar")
      widget = Child<BarItem>(parent);
    else if (type == "QLabel" && IdInName(name))
      widget = Child<TextItem>(parent);
    else if (type == "QTreeView" && Form_NewList)
      widget = Form_NewList(parent);
    else
      return QUiLoader::createWidget(type, parent, name);
    widget->setObjectName(name);
    return widget;
  }
};

bool IsField(const QWidget* w) {
  return w && w->focusPolicy() != Qt::NoFocus && !qobject_cast<const QAbstractButton*>(w) &&
         !qobject_cast<const QTabWidget*>(w) && !qobject_cast<const QGroupBox*>(w);
}

QWidget* FirstField(QLayoutItem* item) {
  if (!item) return nullptr;
  if (IsField(item->widget())) return item->widget();
  if (QLayout* inner = item->layout())
    for (int i = 0; i < inner->count(); ++i)
      if (QWidget* field = FirstField(inner->itemAt(i))) return field;
  return nullptr;
}

// Labels and fields belong together where the layout puts them side by side: the label's "&A" then leads to the field,
// screen readers speak it, and it is hidden with the field.
void Label(QLabel* label, QWidget* field, QSet<QWidget*>& named) {
  if (!label || label->buddy() || !field || named.contains(field)) return;
  label->setText(label->text().replace("& ", "&& "));  // a buddy's "&" marks a letter
  label->setBuddy(field);
  named.insert(field);
}

QLabel* LabelAt(QLayoutItem* item) { return item ? qobject_cast<QLabel*>(item->widget()) : nullptr; }

void LabelFields(QGridLayout& grid, QSet<QWidget*>& named) {
  for (int row = 0; row < grid.rowCount(); ++row)
    for (int column = 1; column < grid.columnCount(); ++column)
      Label(LabelAt(grid.itemAtPosition(row, column - 1)), FirstField(grid.itemAtPosition(row, column)), named);
  for (int row = 0; row < grid.rowCount(); ++row)  // the rest: "Monday Lunch", from the row's and the column's heading
    for (int column = 0; column < grid.columnCount(); ++column) {
      QWidget* field = FirstField(grid.itemAtPosition(row, column));
      if (!field || named.contains(field) || !field->accessibleName().isEmpty()) continue;
      QStringList name;
      for (int c = column; c-- > 0 && name.isEmpty();)
        if (auto* label = LabelAt(grid.itemAtPosition(row, c))) name += label->text();
      for (int r = row, headings = static_cast<int>(name.size()); r-- > 0 && name.size() == headings;)
        if (auto* label = LabelAt(grid.itemAtPosition(r, column))) name += label->text();
      field->setAccessibleName(name.join(' ').remove('&'));
    }
}

void LabelFields(DlgWindow& window) {
  QSet<QWidget*> named;
  for (auto* label : window.findChildren<QLabel*>()) named.insert(label->buddy());
  for (auto* layout : window.findChildren<QLayout*>()) {
    if (auto* form = qobject_cast<QFormLayout*>(layout)) {
      for (int row = 0; row < form->rowCount(); ++row)
        Label(LabelAt(form->itemAt(row, QFormLayout::LabelRole)), FirstField(form->itemAt(row, QFormLayout::FieldRole)),
              named);
    } else if (auto* grid = qobject_cast<QGridLayout*>(layout)) {
      LabelFields(*grid, named);
    } else {
      for (int i = 1; i < layout->count(); ++i)
        Label(LabelAt(layout->itemAt(i - 1)), FirstField(layout->itemAt(i)), named);
    }
  }
  for (auto* view : window.findChildren<QAbstractItemView*>())
    if (!named.contains(view) && view->accessibleName().isEmpty()) view->setAccessibleName(window.windowTitle());
}
}  // namespace

std::unique_ptr<DlgWindow> Form_Load(int templateId) {
  App();
  static FormLoader loader;
  QFile file(QStringLiteral(":/dialogs/%1.ui").arg(templateId));
  std::unique_ptr<QWidget> root(file.open(QIODevice::ReadOnly) ? loader.load(&file) : nullptr);
  auto* window = dynamic_cast<DlgWindow*>(root.get());
  if (!window)
    throw std::runtime_error(Fmt("Dialog %d could not be made. %s", templateId, S(loader.errorString()).c_str()));
  root.release();
  std::unique_ptr<DlgWindow> made(window);
  for (auto* widget : made->findChildren<QWidget*>()) {
    if (const ItemId id = IdInName(widget->objectName())) made->Add(id, widget);
    if (auto* button = qobject_cast<QPushButton*>(widget))
      button->setAutoDefault(false);  // Return is the default button's
    if (auto* label = dynamic_cast<TextItem*>(widget)) label->KeepWidth();
  }
  LabelFields(*made);
  return made;
}
