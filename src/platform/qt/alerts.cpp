// Messages: dialogs made of a text and the buttons of the alert catalog.
#include "platform/alerts.h"

#include "platform/alert_catalogue.h"
#include "platform/console.h"
#include "platform/qt/input.h"
#include "platform/qt/ui.h"
#include "platform/text.h"

namespace {
constexpr int textWidth = 420;

QLabel* TextLabel(const QString& text) {
  auto* label = Child<QLabel>();
  label->setTextFormat(Qt::PlainText);  // a name may hold "<b>"
  label->setText(text);
  label->setTextInteractionFlags(Qt::TextSelectableByMouse);  // to be copied for support
  const int whole = label->sizeHint().width();
  int needed = textWidth;  // a file's path has no spaces to break it at
  for (const QString& word : text.split(QRegularExpression("\\s")))
    needed = std::max(needed, label->fontMetrics().horizontalAdvance(word));
  label->setWordWrap(true);
  label->setMinimumWidth(std::min(whole, needed) + 1);
  return label;
}

// A server's message may be taller than the screen.
QWidget* Scrolled(QLabel* label, int height) {
  auto* area = Child<QScrollArea>();
  area->setFrameShape(QFrame::NoFrame);
  area->setWidgetResizable(true);
  area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  area->setWidget(label);
  area->setMinimumSize(label->minimumWidth() + area->verticalScrollBar()->sizeHint().width(), height);
  return area;
}

// A user who types on did not expect it. Return would answer it unread, and the rest go to the wrong fields.
class Unexpected {
 public:
  explicit Unexpected(Dialog d, bool isRoutine = false) {
    QApplication::beep();
    Win_Show(d);
    Input_AwaitReader(isRoutine);
  }
  ~Unexpected() { Input_EndMessage(); }
  Unexpected(const Unexpected&) = delete;
  Unexpected& operator=(const Unexpected&) = delete;
};

// The message swallows the rest of a word being typed: afterwards the user types the whole word again.
void SelectBrokenWord() {
  const DlgWindow* typedIn = Dlg_Event().what == DlgEvent::Changed ? Dlg_Front() : nullptr;
  if (auto* field = typedIn ? qobject_cast<QLineEdit*>(typedIn->focusWidget()) : nullptr) field->selectAll();
}

Answer Run(std::string_view message, QStyle::StandardPixmap icon, const AlertText& alert) {
  App();
  SelectBrokenWord();
  auto window = std::make_unique<DlgWindow>();
  DlgWindow& d = *window;
  d.message = message;
  d.setWindowTitle("QEL");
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
  for (ItemId item = 0; const AlertButton& each : alert.buttons) {
    ++item;
    if (each.escape) d.setProperty("closeItem", item);
    if (!each.text) continue;
    auto* button = Child<QPushButton>(QString(each.text));
    button->setAutoDefault(false);
    row->addWidget(button);
    d.Add(item, button);
    if (!each.first) continue;
    button->setDefault(true);
    button->setFocus();
    button->setAccessibleDescription(text);  // what screen readers speak when the message appears
  }

  const DlgScope scope(std::move(window));
  const Unexpected question(scope, alert.isRoutine);
  for (;;)
    if (const ItemId hit = Dlg_Modal()) return alert.buttons[static_cast<std::size_t>(hit - 1)].answer;
}

Answer Run(Alert alert, std::span<const std::string_view> params, QStyle::StandardPixmap icon) {
  if (const AlertText* found = Alert_Find(alert)) return Run(Alert_Compose(found->text, params), icon, *found);
  WarningBox("An internal error occurred: QELAlert()");
  return Answer::Cancel;
}

Answer Ask(const SaveQuestion& question) {
  if (question.whose.empty() && !question.canCancel) return Alert_Question(Alert::SaveChangesNoCancel);
  return Alert_Question(Alert::SaveChanges, {question.whose.empty() ? "" : "\n\n" + std::string(question.whose)});
}
}  // namespace

Answer Alert_Warning(Alert alert, std::initializer_list<std::string_view> params) {
  return Run(alert, params, QStyle::SP_MessageBoxWarning);
}

Answer Alert_Question(Alert alert, std::initializer_list<std::string_view> params) {
  return Run(alert, params, QStyle::SP_MessageBoxQuestion);
}

std::string Refusal_Text(std::string_view typed, std::string_view why) {
  constexpr std::size_t longest = 60;
  if (typed.empty()) return std::string(why.empty() ? "Something must be entered here." : why);
  const std::string quoted =
      '"' + (typed.size() > longest ? std::string(typed.substr(0, longest)) + "..." : std::string(typed)) + '"';
  if (why.empty()) return quoted + " can't be used here.";
  const bool isQuoted = why.find('"' + Str_Trim(typed) + '"') != why.npos;  // "7" is not part of "9/15/17"
  return isQuoted ? std::string(why) : quoted + " can't be used here.\n\n" + std::string(why);
}

namespace {
TellAfterwards* tellAfterwards = nullptr;
}

TellAfterwards::TellAfterwards() : outer_(std::exchange(tellAfterwards, this)) {}
TellAfterwards::~TellAfterwards() {
  tellAfterwards = outer_;
  for (const auto& [alert, text] : told_) tell(alert, text);
}
void TellAfterwards::tell(Alert alert, std::string_view text) {
  if (tellAfterwards)
    tellAfterwards->told_.emplace_back(alert, text);
  else if (Console_InUse())
    std::fprintf(stderr, "%s\n", Text_ToUtf8(text).c_str());
  else
    Alert_Warning(alert, {text});
}
bool OthersWait() { return tellAfterwards != nullptr; }

void WarningBox(std::string_view text) { TellAfterwards::tell(Alert::Notice, text); }
void DoneBox(std::string_view text) { TellAfterwards::tell(Alert::Done, text); }

bool Win_Asks(Dialog d) {
  const Unexpected question(d);
  for (;;)
    if (const ItemId hit = Dlg_Modal(); hit == OK || hit == Cancel) return hit == OK;
}

Leaving AskSaveChanges(bool changed, const std::function<bool()>& save, SaveQuestion question) {
  const Answer answer = changed ? Ask(question) : Answer::No;
  if (answer == Answer::No) return Leaving::Unsaved;
  return answer == Answer::Yes && save() ? Leaving::Saved : Leaving::Stay;
}
