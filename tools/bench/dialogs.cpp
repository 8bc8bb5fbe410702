#include <QtUiTools/QUiLoader>

#include "bench.h"
#include "platform/popups.h"
#include "platform/qt/ui.h"
#include "platform/text.h"

namespace {
constexpr int items = 100, menu = 1, menuEntries = 300;  // as many as a large school has teachers

// One of the larger edit windows: every fifth item is a popup, and each has a label.
const QByteArray& FormText() {
  static const QByteArray text = [] {
    std::string form = "<ui version=\"4.0\"><widget class=\"QDialog\" name=\"d\"><layout class=\"QGridLayout\">";
    for (int n = 0; n < items; ++n)
      form += Fmt(
          "<item row=\"%d\" column=\"%d\"><widget class=\"QLabel\"><property name=\"text\"><string>Item %d</string>"
          "</property></widget></item><item row=\"%d\" column=\"%d\"><widget class=\"%s\" name=\"item_%d\"/></item>",
          n / 4, n % 4 * 2, n, n / 4, n % 4 * 2 + 1, n % 5 ? "QLineEdit" : "QComboBox", 1000 + n);
    return QByteArray::fromStdString(form + "</layout></widget></ui>");
  }();
  return text;
}

void Open() {
  QBuffer form;
  form.setData(FormText());
  form.open(QIODevice::ReadOnly);
  const DlgScope dialog(Form_Load(form));
  for (int n = 0; n < items; ++n) {
    if (n % 5)
      DlgItem_SetTextNoFocus(1000 + n, "Christopherson");
    else
      Popup_Show(1000 + n, menu, n + 1);
  }
  Win_Show(dialog);
  Deliver();
}

void OpenPlainly() {
  QBuffer form;
  form.setData(FormText());
  form.open(QIODevice::ReadOnly);
  static QUiLoader loader;
  const std::unique_ptr<QWidget> window(loader.load(&form));
  for (auto* line : window->findChildren<QLineEdit*>()) line->setText("Christopherson");
  for (auto* box : window->findChildren<QComboBox*>()) box->addItem("Teacher 17");
  window->show();
  QCoreApplication::processEvents();
}
}  // namespace

static void addCases(std::vector<BenchCase>& cases) {
  if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  App();
  qInstallMessageHandler(
      [](QtMsgType, const QMessageLogContext&, const QString&) {});  // "offscreen" prints a message per window
  for (int n = 1; n <= menuEntries; ++n) Popup_Menu(menu).items.push_back(Fmt("Teacher %d", n));
  cases.push_back({.name = "dialogs: a form of 100 items opens", .work = Open, .plain = OpenPlainly});
}

const BenchCases announced{addCases, BenchNeeds::Nothing};
