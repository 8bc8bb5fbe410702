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

// Notes of a few lines, where Qt makes room for a page.
struct TextArea : QPlainTextEdit {
  using QPlainTextEdit::QPlainTextEdit;
  QSize sizeHint() const override { return {QPlainTextEdit::sizeHint().width(), 5 * fontMetrics().lineSpacing()}; }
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
    if (auto* label = dynamic_cast<TextItem*>(widget)) label->KeepWidth();
  }
  Form_Label(*made);
  return made;
}
