// Messages: dialogs made of a text and the buttons of the alert catalogue.
#include "platform/alerts.h"

#include "platform/alert_catalogue.h"
#include "platform/qt/input.h"

namespace {
std::vector<std::string> params;

constexpr int textWidth = 420;

QLabel* TextLabel(const QString& text) {
  auto* label = Child<QLabel>();
  label->setTextFormat(Qt::PlainText);  // a name may hold "<b>"
  label->setText(text);
  label->setTextInteractionFlags(Qt::TextSelectableByMouse);  // to be copied for the support
  const int whole = label->sizeHint().width();
  int needed = textWidth;  // the path of a file has no blanks to break it at
  for (const QString& word : text.split(QRegularExpression("\\s")))
    needed = std::max(needed, label->fontMetrics().horizontalAdvance(word));
  label->setWordWrap(true);
  label->setMinimumWidth(std::min(whole, needed) + 1);
  return label;
}

// Texts of a server may be longer than the screen is high.
QWidget* Scrolled(QLabel* label, int height) {
  auto* area = Child<QScrollArea>();
  area->setFrameShape(QFrame::NoFrame);
  area->setWidgetResizable(true);
  area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  area->setWidget(label);
  area->setMinimumSize(label->minimumWidth() + area->verticalScrollBar()->sizeHint().width(), height);
  return area;
}

ItemId Run(std::string_view message, QStyle::StandardPixmap icon, std::span<const AlertButton> buttons) {
  App();
  auto window = std::make_unique<DlgWindow>();
  DlgWindow& d = *window;
  d.message = message;
  d.setWindowTitle("QEL");
  d.setProperty("closeItem", 0);
  const QString text = Q(message).replace("\r\n", "\n").replace('\r', '\n');

  auto* rows = Child<QVBoxLayout>(&d);
  auto* top = Child<QHBoxLayout>();
  rows->addLayout(top, 1);
  auto* picture = Child<QLabel>();
  const int side = d.style()->pixelMetric(QStyle::PM_MessageBoxIconSize);
  picture->setPixmap(d.style()->standardIcon(icon).pixmap(side, side));
  top->addWidget(picture, 0, Qt::AlignTop);
  top->addSpacing(d.style()->pixelMetric(QStyle::PM_LayoutHorizontalSpacing));
  QLabel* label = TextLabel(text);
  const int highest = QGuiApplication::primaryScreen()->availableSize().height() / 2;
  const bool high = label->heightForWidth(label->minimumWidth()) > highest;
  if (!high) rows->setSizeConstraint(QLayout::SetFixedSize);
  top->addWidget(high ? Scrolled(label, highest) : label, 1);

  auto* row = Child<QHBoxLayout>();
  rows->addSpacing(d.style()->pixelMetric(QStyle::PM_LayoutVerticalSpacing));
  rows->addLayout(row);
  row->addStretch();
  for (const AlertButton& each : buttons) {
    auto* button = Child<QPushButton>(QString(each.text));
    button->setAutoDefault(false);
    row->addWidget(button);
    d.Add(each.answer, button);
    if (each.escape) d.setProperty("closeItem", each.answer);
    if (!each.first) continue;
    button->setDefault(true);
    button->setFocus();
    button->setAccessibleDescription(text);  // what screen readers speak when the message appears
  }

  const DlgScope scope(std::move(window));
  QApplication::beep();
  Win_Show(scope);
  // Who typed ahead did not expect a message. A Return would close it unread, and the rest go to the wrong fields.
  if (buttons.size() == 1) Input_Discard();
  for (;;)
    if (const ItemId answer = Dlg_Modal()) return answer;
}

ItemId Run(int id, QStyle::StandardPixmap icon) {
  std::vector<std::string> taken = std::exchange(params, {});
  taken.resize(4);
  const AlertText* alert = Alert_Find(id);
  if (alert) return Run(Alert_Compose(alert->text, taken), icon, alert->buttons);
  WarningBox("An internal error occurred: QELAlert()");
  return -1;
}
}  // namespace

void Alert_SetParams(std::initializer_list<std::string_view> texts) { params.assign(texts.begin(), texts.end()); }

ItemId Alert_Warning(int id) { return Run(id, QStyle::SP_MessageBoxWarning); }
ItemId Alert_Question(int id) { return Run(id, QStyle::SP_MessageBoxQuestion); }

void WarningBox(std::string_view text) {
  static constexpr AlertButton ok[] = {{OK, "OK", true, true}};
  Run(text, QStyle::SP_MessageBoxWarning, ok);
}
