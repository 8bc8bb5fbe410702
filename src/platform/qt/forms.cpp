// Makes windows from the forms: standard classes in the .ui file, some of ours in the window.
#include <QtUiTools/QUiLoader>
#include <charconv>
#include <stdexcept>

#include "platform/qt/ui.h"
#include "platform/text.h"

namespace {
// A label whose text the program sets. It stays as wide as its text in the form; longer text is cut, with a tooltip.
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

// Puts Cancel last in its row of buttons, as in alerts and system dialogs.
void PutCancelLast(DlgWindow& window) {
  QWidget* cancel = window.Item(Cancel);
  if (!qobject_cast<QPushButton*>(cancel)) return;
  for (auto* row : window.findChildren<QHBoxLayout*>()) {
    if (row->indexOf(cancel) < 0) continue;
    QWidget* last = row->itemAt(row->count() - 1)->widget();
    if (last == cancel || !qobject_cast<QPushButton*>(last)) return;
    row->removeWidget(cancel);
    row->addWidget(cancel);
    QWidget::setTabOrder(last, cancel);
  }
}

QScrollBar* RecordBar(const DlgWindow& window) {  // the one next to Find; null: there is none
  const auto finds = window.findChildren<QLineEdit*>(QRegularExpression("^find_"));
  for (const auto* row : window.findChildren<QHBoxLayout*>()) {
    if (finds.isEmpty() || row->indexOf(finds.front()) < 0) continue;
    for (int i = 0; i < row->count(); ++i)
      if (auto* bar = qobject_cast<QScrollBar*>(row->itemAt(i)->widget())) return bar;
  }
  return nullptr;
}

// Return must not close a window that steps through records.
void PrepareStepping(DlgWindow& window) {
  auto* bar = RecordBar(window);
  if (!bar) return;
  if (bar->accessibleName().isEmpty()) bar->setAccessibleName("Record");
  for (auto* button : window.findChildren<QPushButton*>()) button->setDefault(false);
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
    else if (type == "QPlainTextEdit")
      widget = Child<TextArea>(parent);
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
}  // namespace

std::unique_ptr<DlgWindow> Form_Load(int templateId) {
  App();
  QFile file(QStringLiteral(":/dialogs/%1.ui").arg(templateId));
  if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error(Fmt("There is no dialog %d.", templateId));
  return Form_Load(file);
}

std::unique_ptr<DlgWindow> Form_Load(QIODevice& form) {
  App();
  static FormLoader loader;
  std::unique_ptr<QWidget> root(loader.load(&form));
  auto* window = dynamic_cast<DlgWindow*>(root.get());
  if (!window) throw std::runtime_error("A dialog could not be made. " + S(loader.errorString()));
  root.release();
  std::unique_ptr<DlgWindow> made(window);
  for (auto* widget : made->findChildren<QWidget*>()) {
    if (const ItemId id = IdInName(widget->objectName())) made->Add(id, widget);
    if (auto* button = qobject_cast<QPushButton*>(widget))
      button->setAutoDefault(false);  // the default button stays the same, wherever the focus goes
  }
  PutCancelLast(*made);
  PrepareStepping(*made);
  Form_Label(*made);
  Form_GiveLetters(*made);
  for (auto* each : made->findChildren<QLabel*>())
    if (auto* label = dynamic_cast<TextItem*>(each)) label->KeepWidth();
  return made;
}
