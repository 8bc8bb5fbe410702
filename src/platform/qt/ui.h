#pragma once
// What the files of platform/qt share. Besides them, only tools and the test driver include it.
#include <QtWidgets>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/dialogs.h"
#include "platform/draw.h"

QApplication& App();          // created when first needed: call it before any part of Qt that measures or shows
QString Q(std::string_view);  // from the program's single-byte text
std::string S(const QString&);

// A widget or object that its Qt parent, the last argument, owns.
template <class T, class... Args>
T* Child(Args&&... args) {
  return std::make_unique<T>(std::forward<Args>(args)...).release();
}

QStyle* Style_New();  // the application owns it

// Runs a draw procedure and keeps what it drew; the same records go to the screen, a page or a test.
Page Record(const std::function<void()>& draw);
void Replay(const Page&, QPainter&);

// On the screen, black becomes the desktop's text color, and other colors become as light as a dark desktop needs. A
// drawing that begins by filling the whole area, as with a sheet of paper, keeps its colors.
void ReplayOnScreen(Page, QSize area, const QPalette& desktop, QPainter&);
QColor ScreenColor(Color, const QPalette& desktop);

// The test driver takes the place of the user: with one, Wait performs its next step instead of waiting.
class Driver {
 public:
  virtual ~Driver() = default;
  virtual bool Reads() { return true; }  // false: it types on, whatever appears
  virtual void Step() = 0;               // may throw: it runs outside any frame of Qt
  virtual bool Idle() = 0;               // true: the time that Wait was given counts as over
  virtual void Polled() = 0;             // a long job checked whether the user wants it to stop
  // The answer to a dialog of the system ("print", "file", "folder", "font"); throws when the script has none.
  virtual std::string System(std::string_view kind, std::string_view prompt) = 0;
  virtual void Printed(const std::vector<Page>&) = 0;  // the pages that would go to the printer
  virtual void Beeped() = 0;
  virtual void Opened(std::string_view url) = 0;              // in the browser
  virtual std::map<std::string, std::string>* Keyring() = 0;  // null: there is none
};
extern Driver* driver;

// The only place that waits: dialogs, open lists, the print dialog, the main window. -1: forever.
bool Wait(const std::function<bool()>& done, int milliseconds = -1);
int Show(QDialog&);  // shows one of Qt's own until it closes; its result
void Deliver();      // handles what has come, without waiting
void Poll();         // the same, for long jobs
void Wake();         // something happened that a waiting `done` may check
bool Listening();    // true: Qt delivers what the user did. False: the program's own code runs, and makes the changes
// Runs a procedure of the program for Qt (drawing, graying menus). No exception may cross Qt, so Wait throws it.
void Guarded(const std::function<void()>&);

class ChoiceBox;
class WindowKeys;  // window_keys.h: what a key does there

DlgEvent Input_Stamp(DlgEvent);      // with the user's last key or click: shift, ctrl, alt and byKey
void Dlg_SetEvent(const DlgEvent&);  // what Dlg_Event returns

// A dialog. Widgets only record events here; Dlg_Modal hands them out one at a time, outside any frame of Qt.
class DlgWindow : public QDialog {
 public:
  DlgWindow();
  ~DlgWindow() override;

  // Makes the widget an item. What the user does with a button, field, box, tab control or scroll bar becomes events
  // automatically; other widgets call Push.
  void Add(ItemId, QWidget*);
  void Remove(ItemId);                // and deletes the widget
  QWidget* Item(ItemId) const;        // null: there is none
  ItemId IdOf(const QWidget*) const;  // of the item that is this widget or contains it; 0: none

  void Push(DlgEvent);  // it is stamped here. Events of a hidden or disabled item are dropped when taken

  void reject() override;  // close box and Escape
  QSize NaturalSize() const;
  void LimitGrowth();  // to the directions in which its items can use more room

  ItemId CloseItem() const;  // that Escape and the close box press
  bool focusNextPrevChild(bool next) override;

  WindowKeys& Keys() const { return *keys_; }
  std::deque<DlgEvent> queue;   // merged where only the last of several events matters
  ChoiceBox* toOpen = nullptr;  // a combo box that was pressed: its list opens when the program waits again
  std::string message;          // an alert's text
  Point* growth = nullptr;      // Win_RememberSize
  QSize natural;                // the size that it opened with, without the growth
  DlgWindow* portBefore = nullptr;

 protected:
  bool event(QEvent*) override;
  bool eventFilter(QObject*, QEvent*) override;

 private:
  void Listen(ItemId, QWidget*);

  std::unordered_map<ItemId, QWidget*> items_;
  const std::unique_ptr<WindowKeys> keys_;
};

DlgWindow* WindowOf(const QWidget*);  // the dialog that a widget is in
DlgWindow* Port();                    // the window that item calls refer to; null: none
QWidget* Item(ItemId);                // its item; if missing, a warning, which fails tests, and null
template <class W>
W* ItemAs(ItemId id) {
  return dynamic_cast<W*>(Item(id));
}

// Forms: standard classes, some replaced by ours.
std::unique_ptr<DlgWindow> Form_Load(int templateId);
std::unique_ptr<DlgWindow> Form_Load(QIODevice&);
void Form_Label(DlgWindow&);             // leads from labels to their fields, and names every field for screen readers
QString Form_WithColon(const QString&);  // a field's label as the window shows it
void Form_GiveLetters(const DlgWindow&, const QWidget* only = nullptr);

// Alt and the letter that a text marks with "&".
bool Letter_Leads(const QWidget&);  // to the item or, from its label, to the field
QKeySequence Letter_KeyOf(const QWidget&);
QString Letter_Mark(const QString& plain, const QString& taken, QChar wanted = {});  // if possible where a word starts
QString Letter_Unmarked(const QString&);

QTabWidget* TabsOf(const QWidget* pane);  // null: not a pane of a tab control
QWidget* PaneOf(QWidget*);                // that it is in; null: none
// lists.cpp sets it, to use its own view for the forms' QTreeView.
inline QTreeView* (*Form_NewList)(QWidget* parent) = nullptr;

// Limits what the user types to the characters that the program can store; other items stay as they are.
void Edit_Watch(QWidget*);
bool Edit_IsTyped(const QWidget*);            // the user has changed the text since the program set or took it
void Edit_Take(QWidget*);                     // the program knows the current text
std::string Edit_TypedText(const QWidget*);   // empty: nothing was typed, or it is a password
std::string Edit_WhyTooLong(const QWidget*);  // about text that the user typed; empty: it is not
void Edit_DropUnusable(QWidget*);             // replaces typed text that is too long with the one that the program set

bool IsChoice(const QWidget*);  // a check box, radio button, popup or combo box

QWidget* MainWindow();  // null: not made yet

// An area that the program draws on, and its mouse events. A form's QFrame.
class UserItem : public QFrame {
 public:
  explicit UserItem(QWidget* parent);
  Page Drawn() const;
  std::function<void(const Rect&)> draw;
  bool tracked = false;

 protected:
  void paintEvent(QPaintEvent*) override;
  void mousePressEvent(QMouseEvent*) override;
  void mouseDoubleClickEvent(QMouseEvent*) override;
  void mouseMoveEvent(QMouseEvent*) override;
  void mouseReleaseEvent(QMouseEvent*) override;

 private:
  void Report(DlgEvent::What, const QMouseEvent&);
};

// A text of several lines.
class TextArea : public QPlainTextEdit {
 public:
  using QPlainTextEdit::QPlainTextEdit;
  // For notes of a few lines; Qt would make room for a page.
  QSize sizeHint() const override { return {QPlainTextEdit::sizeHint().width(), 5 * fontMetrics().lineSpacing()}; }

 protected:
  void insertFromMimeData(const QMimeData* pasted) override {
    if (canInsertFromMimeData(pasted)) QPlainTextEdit::insertFromMimeData(pasted);  // it fails with an empty clipboard
  }
  // A press begins a new selection: Qt would drag the selected text, in a loop that never ends here.
  void mousePressEvent(QMouseEvent* e) override {
    if (e->button() == Qt::LeftButton && !e->modifiers().testFlag(Qt::ShiftModifier))
      setTextCursor(cursorForPosition(e->position().toPoint()));
    QPlainTextEdit::mousePressEvent(e);
  }
  void focusInEvent(QFocusEvent* e) override {  // by a key: typing adds to the end of a note
    QPlainTextEdit::focusInEvent(e);
    const bool isByKey = e->reason() == Qt::TabFocusReason || e->reason() == Qt::BacktabFocusReason ||
                         e->reason() == Qt::ShortcutFocusReason;
    if (isByKey && textCursor().atStart() && !textCursor().hasSelection()) moveCursor(QTextCursor::End);
  }
};

class BarItem : public QScrollBar {
 public:
  using QScrollBar::QScrollBar;
  std::function<void(int pos, int oldPos)> procedure;
  int told = 0;        // the position that the program knows
  bool held = false;   // by the mouse
  bool moved = false;  // since the last hit

 protected:
  void mousePressEvent(QMouseEvent*) override;
  void mouseReleaseEvent(QMouseEvent*) override;
};
void ScrollBar_EndDrag(DlgWindow&);                 // call when another window opens
bool ScrollBar_Moved(DlgWindow&, const DlgEvent&);  // runs the scroll procedure; true: the bar rests: a hit

// Typing the same letter again steps through the rows that begin with it.
inline bool Key_StepsOn(const QString& typed, const QString& letter) {
  return typed.compare(letter, Qt::CaseInsensitive) == 0 && letter[0].isLetter();
}

// A number is typed in full: "3" does not mean "30", even where there is no "3".
inline bool Key_IsPartOfNumber(const QString& typed, const QString& text) {
  const qsizetype end = typed.size();
  return text.size() > end && text.startsWith(typed, Qt::CaseInsensitive) && typed.back().isDigit() &&
         text[end].isDigit();
}

// Popups and combo boxes. Pressing one reports a hit; the list opens when the program asks for it.
class ChoiceBox : public QComboBox {
 public:
  explicit ChoiceBox(QWidget* parent);
  void MakeRoom(std::size_t characters);  // in the closed box, as far as that is reasonable
  QSize sizeHint() const override;
  QSize minimumSizeHint() const override;
  int Open(int marked = -1);  // shows the list until the user is done; returns the entry chosen, from 0, or -1
  void showPopup() override;  // reports a hit instead
  void hidePopup() override;
  int menu = 0;  // of Popup_Menu; 0: a combo box, whose list opens by itself after the hit

 protected:
  void keyPressEvent(QKeyEvent*) override;
  void paintEvent(QPaintEvent*) override;
  void wheelEvent(QWheelEvent*) override;

 private:
  int room_;
  QString typed_;  // the letter that opened it
};
