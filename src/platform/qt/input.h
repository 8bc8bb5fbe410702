#pragma once
// Type-ahead. Qt would hand all waiting keys and clicks to the widgets at once, before the program has seen what the
// first one did. Here they wait in their order while the program has something to do, and go on one at a time.
#include "platform/qt/ui.h"

enum class Input {
  Waits,  // the program works, or has yet to hear of the last thing that the user did
  Flows,  // it waits for the user
  Stops,  // a long job runs, or waits for others: only what may stop it gets through, and no key that was typed ahead
};
void Input_Watch(QApplication&);
void Input_Set(Input);
bool Input_Next();  // delivers the oldest that waits; false: there is none
void Input_Discard();
bool OthersWait();  // for what is done now (TellAfterwards): no window may wait for the user
// A message has appeared. Who types on does not see it: that is dropped, up to the first pause that is long enough to
// read in. Alt+Y says Yes at once, and Return ends what is routine, also when typed ahead.
void Input_AwaitReader(bool isRoutine);
void Input_EndMessage();
// A value and a Page key: the Return behind them is for "Save changes?", also where that does not come.
void Input_ExpectAnswer();
bool Input_WasAnswer(const QKeyEvent&);

// The key that is being delivered comes once more, first of all, when the program has done what it reported.
// With `onlyAt`, not if the program has taken the focus away from there. False: this is its second time already.
bool Input_Again(const QKeyEvent&, QWidget* onlyAt = nullptr);
void Input_Type(const QString&);                                    // comes next, as keys
void Input_Again(const QMouseEvent& press, const QWidget& window);  // a click that has closed a list over this window

QWindow* Input_Window();  // that keys are for, whether or not the window manager has activated it yet; null: none
void Input_Retire(std::unique_ptr<DlgWindow>);  // ends a window; keys that are on their way to it go to the next one
