#include "menus/visitor.h"

#include <QTest>
#include <filesystem>
#include <set>

#include "platform/files.h"
#include "platform/qt/input.h"

namespace {
constexpr int mostEscapes = 5;     // in one window, since an open cell or list takes one too
constexpr int mostAttempts = 150;  // after this many steps of a run, the visitor only wants to leave
constexpr int mostSteps = 300;
constexpr int deepest = 2;  // windows above these are only confirmed

QString caption(const QAbstractButton* button) { return button->text().remove('&'); }

template <class Widget>
std::vector<Widget*> usable(const DlgWindow& window) {
  std::vector<Widget*> found;
  for (Widget* widget : window.findChildren<Widget*>())
    if (widget->isVisible() && widget->isEnabled() && window.Item(window.IdOf(widget)) == widget)
      found.push_back(widget);
  return found;
}

std::string textOf(const QWidget& item) {
  if (const auto* line = qobject_cast<const QLineEdit*>(&item)) return S(line->displayText());  // dots for a password
  std::string text;
  if (const auto* button = qobject_cast<const QAbstractButton*>(&item); button && button->isCheckable())
    text = button->isChecked() ? "[x] " : "[ ] ";
  for (const char* name : {"plainText", "currentText", "text", "title"}) text += S(item.property(name).toString());
  return text;
}

std::vector<std::string> linesOf(const QWidget& item) {
  if (const auto* drawn = dynamic_cast<const UserItem*>(&item); drawn && drawn->draw) return Page_Rows(drawn->Drawn());
  const auto* view = qobject_cast<const QAbstractItemView*>(&item);
  if (!view || !view->model()) return {textOf(item)};
  std::vector<std::string> lines;
  for (int row = 0; row < view->model()->rowCount(); ++row) {
    std::string& line = lines.emplace_back();
    for (int column = 0; column < view->model()->columnCount(); ++column)
      line += S(view->model()->index(row, column).data().toString()) + " | ";
  }
  return lines;
}

// True only the first time for this window and `what`.
bool once(DlgWindow& window, const char* what) {
  if (window.property(what).toBool()) return false;
  window.setProperty(what, true);
  return true;
}
}  // namespace

struct Visitor::Play : Driver {
  Manner manner;
  Sights* read;
  Driver* before = std::exchange(driver, this);
  std::filesystem::path folder = std::filesystem::path(std::getenv("QEL_TEST_FOLDER")) / std::to_string(getpid());
  std::set<QString> pressed;  // window and button, in all runs
  std::set<QString> confirmed;
  QStringList trail, typed;
  Sights paper;
  std::function<void()> beforeLast;
  int steps = 0, files = 0;
  bool settled = false, pressedNew = false, buttonsLeft = false;

  void Step() override {  // one call delivers what the last step caused, the next performs a step
    if (!std::exchange(settled, true)) return Deliver();
    settled = false;
    if (++steps > mostSteps) throw Stuck{"It never ends."};
    if (!typed.empty()) return type(typed.takeFirst());
    if (QWidget* popup = QApplication::activePopupWidget()) return escape(*popup);
    DlgWindow* window = Dlg_Front();
    if (!window) throw Stuck{"It waits without a window."};
    if (read) look(*window);
    const bool confirms = manner == Confirms && steps < mostAttempts;
    if (!window->message.empty()) return answer(*window, confirms || manner == Exports);
    if (manner == Exports && pressOk(*window)) return;
    if (confirms &&
        (selectRows(*window) || pressOnRow(*window) || edit(*window) || pressNext(*window) || pressOk(*window)))
      return;
    escape(*window);
  }

  void look(const DlgWindow& window) {
    if (!window.message.empty()) read->insert(window.message);
    for (const QWidget* item : window.findChildren<QWidget*>())
      if (item->isVisible())
        for (const std::string& line : linesOf(*item)) read->insert(S(window.windowTitle()) + ": " + line);
  }

  void type(const QString& word) {
    if (typed.empty() && beforeLast) beforeLast();
    const DlgWindow* window = Dlg_Front();
    if (!window) throw Stuck{"It is over before '" + S(word) + "'."};
    trail << (window->message.empty() ? word : '"' + Q(window->message).simplified() + "\" " + word);
    const QKeySequence keys = QKeySequence::fromString(word);
    if (word.size() > 1 && keys.count() == 1 && keys[0].key() != Qt::Key_unknown)
      return QTest::keyClick(Input_Window(), keys[0].key(), keys[0].keyboardModifiers());
    for (const char c : S(word)) QTest::keyClick(Input_Window(), c);
  }

  void press(QAbstractButton* button) {
    trail << caption(button);
    button->click();
  }

  void escape(QWidget& window) {
    const int escapes = window.property("escapes").toInt();
    if (escapes == mostEscapes) throw Stuck{"Escape does not close '" + S(window.windowTitle()) + "'."};
    window.setProperty("escapes", escapes + 1);
    trail << "Escape in '" + window.windowTitle() + "'";
    QTest::keyClick(Input_Window(), Qt::Key_Escape);
  }

  void answer(DlgWindow& alert, bool confirms) {
    trail << '"' + Q(alert.message).simplified() + '"';
    if (alert.message.find("SQL error occurred") != std::string::npos) throw Stuck{"A statement failed."};
    const auto buttons = usable<QPushButton>(alert);
    confirms = confirms || alert.message.find("Close without") != std::string::npos;  // otherwise there is no way out
    const auto liked = confirms ? QStringList{"Yes", "OK"} : QStringList{"No", "Cancel", "OK"};
    for (const QString& text : liked)
      for (QPushButton* button : buttons)
        if (caption(button) == text) return press(button);
    escape(alert);
  }

  bool selectRows(DlgWindow& window) {
    for (QTreeView* list : usable<QTreeView>(window)) {
      if (!list->model() || list->model()->rowCount() == 0 || list->selectionModel()->hasSelection()) continue;
      if (!once(window, qPrintable("selected " + list->objectName()))) continue;
      trail << "a row of " + list->objectName();
      QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->visualRect(list->model()->index(0, 0)).center());
      return true;
    }
    return false;
  }

  bool pressOnRow(DlgWindow& window) {  // Delete, then a double click
    for (QTreeView* list : usable<QTreeView>(window)) {
      if (!list->model() || !list->currentIndex().isValid()) continue;
      if (once(window, qPrintable("deleted " + list->objectName()))) {
        trail << "Delete in " + list->objectName();
        list->setFocus();
        QTest::keyClick(Input_Window(), Qt::Key_Delete);
        return true;
      }
      const auto* cell = qobject_cast<const QLineEdit*>(window.focusWidget());
      if (once(window, qPrintable("left " + list->objectName())) && cell && list->isAncestorOf(cell)) {  // emptied
        QTest::keyClick(Input_Window(), Qt::Key_Escape);
        return true;
      }
      if (once(window, qPrintable("double " + list->objectName()))) {
        trail << "double click in " + list->objectName();
        const QPoint row = list->visualRect(list->currentIndex()).center();
        QTest::mouseDClick(list->viewport(), Qt::LeftButton, {}, row);
        return true;
      }
    }
    return false;
  }

  // Edits no report options, which would then be refused. A disabled Save counts, since typing may enable it.
  bool edit(DlgWindow& window) {
    const auto saves = [](const QPushButton* button) { return caption(button) == "Save" || caption(button) == "Done"; };
    if (std::ranges::none_of(window.findChildren<QPushButton*>(), saves)) return false;
    if (const auto boxes = usable<QCheckBox>(window); !boxes.empty() && once(window, "checked")) {
      press(boxes.front());
      return true;
    }
    for (QLineEdit* field : usable<QLineEdit>(window)) {
      if (field->isReadOnly() || field->objectName().startsWith("find") || !once(window, "typed")) continue;
      trail << "1 into " + field->objectName();
      field->setFocus();
      field->selectAll();
      QTest::keyClick(Input_Window(), '1');
      return true;
    }
    return false;
  }

  bool pressNext(DlgWindow& window) {
    if (Dlg_Depth() > deepest) return false;
    std::vector<QPushButton*> fresh = usable<QPushButton>(window);
    const auto key = [&](const QPushButton* button) { return window.windowTitle() + '|' + button->objectName(); };
    std::erase_if(fresh, [&](const QPushButton* button) {
      const ItemId item = window.IdOf(button);
      return item == OK || item == Cancel || pressed.contains(key(button));
    });
    if (Dlg_Depth() == 1) buttonsLeft = !fresh.empty();
    if (fresh.empty()) return false;
    pressed.insert(key(fresh.front()));
    pressedNew = true;
    press(fresh.front());
    return true;
  }

  bool pressOk(DlgWindow& window) {
    auto* ok = qobject_cast<QPushButton*>(window.Item(OK));
    if (!ok || !ok->isVisible() || !ok->isEnabled() || !once(window, "confirmed")) return false;
    if (read && !confirmed.insert(window.windowTitle()).second) return false;  // options come back after their report
    press(ok);
    return true;
  }

  std::string System(std::string_view kind, std::string_view) override {
    if (read && kind == "print") return "all";
    if (manner == Cancels || steps >= mostAttempts || (kind != "file" && kind != "folder")) return "";
    ++steps;
    if (manner != Exports || ++files == 1) std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    return kind == "file" ? folder / (std::to_string(files) + ".txt") : folder;
  }

  bool Idle() override {
    if (!settled || typed.empty() || typed.front() != "Pause") return false;
    typed.removeFirst();
    if (!beforeLast) return true;
    if (read && Dlg_Front()) look(*Dlg_Front());
    std::exchange(beforeLast, nullptr)();
    return true;
  }
  void Polled() override {}
  void Printed(const std::vector<Page>& pages) override {
    if (!read) return;
    for (const Page& page : pages)
      for (std::string& row : Page_Rows(page)) paper.insert(std::move(row));
    read->insert(paper.begin(), paper.end());
  }
  void Beeped() override {}
  void Opened(std::string_view) override {}
  std::map<std::string, std::string>* Keyring() override { return nullptr; }
};

Visitor::Visitor(Manner manner, Sights* read) : play_(std::make_unique<Play>()) {
  play_->manner = manner;
  play_->read = read;
}

Visitor::~Visitor() {
  driver = play_->before;
  Input_Discard();
  while (QWidget* popup = QApplication::activePopupWidget()) popup->close();
}

void Visitor::begin(std::string_view typed, std::function<void()> beforeLast) {
  Input_Discard();
  play_->typed = Q(typed).split(' ', Qt::SkipEmptyParts);
  play_->beforeLast = std::move(beforeLast);
  play_->trail.clear();
  play_->paper.clear();
  play_->steps = play_->files = 0;
  play_->pressedNew = play_->buttonsLeft = false;
}

bool Visitor::hasMoreToTry() const { return play_->pressedNew && play_->buttonsLeft; }
std::multiset<std::string> Visitor::exported() const {
  std::multiset<std::string> lines;
  if (play_->files == 0) return lines;
  for (const auto& file : std::filesystem::directory_iterator(play_->folder)) {
    std::string bytes;
    File_ReadAll(file.path(), bytes);
    std::ranges::replace(bytes, '\r', '\n');
    for (std::string& line : Str_Split(bytes, '\n'))
      if (!line.empty()) lines.insert(std::move(line));
  }
  return lines;
}

const Visitor::Sights& Visitor::printed() const { return play_->paper; }
std::string Visitor::trail() const { return S(play_->trail.join(" > ")); }
