#pragma once
// Window: dialogs: windows made from a form, and the loop that hands out what the user did, one hit at a time.
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/basics.h"

class DlgWindow;
using Dialog = DlgWindow*;

struct Key {
  enum : int {
    Backspace = 8,
    Tab = 9,
    BackTab = 10,
    Return = 13,
    PageUp = 33,
    PageDown,
    End,
    Home,
    Left,
    Up,
    Right,
    Down,
    Delete = 46,
    Escape = 27,
    Space = 32,
    Ctrl = 256
  };
};

struct DlgEvent {
  enum What { Idle, Hit, Entered, Changed, DoubleClick, KeyPress, Scroll, Moved, Released, Dropped } what = Idle;
  ItemId item = 0;
  int x = 0, y = 0;            // where the mouse was, in the item
  int pos = 0;                 // scroll bars
  ItemId from = 0;             // Dropped: the list that the row was dragged out of
  int fromRow = 0, toRow = 0;  // toRow: the last row for a drop below it; -1: not on a list
  // As they were when it happened. The Alt of Alt and a letter doesn't count.
  bool shift = false, ctrl = false, alt = false;
  bool byKey = false;      // a key did it: not the mouse, nor Alt and a letter, which counts as a click
  bool taken = false;      // an entry was chosen from a combo box's list, even if it was shown already
  bool leaves = false;     // Escape or the close box: a refused value doesn't hold it up
  bool endsValue = false;  // a Page key after a value: the Return that often follows answers "Save changes?"
};

enum class Then { Stay, Close };  // what a window does after it has handled a hit

// A window that exists until the scope ends. Item calls refer to the window opened last.
class DlgScope {
 public:
  explicit DlgScope(int templateId);
  explicit DlgScope(std::unique_ptr<DlgWindow>);  // made without a form
  ~DlgScope();
  DlgScope(const DlgScope&) = delete;
  DlgScope& operator=(const DlgScope&) = delete;
  operator Dialog() const { return dialog_; }

 private:
  Dialog dialog_;
};

// Item calls refer to another window until the scope ends.
class PortScope {
 public:
  explicit PortScope(Dialog);
  ~PortScope();
  PortScope(const PortScope&) = delete;
  PortScope& operator=(const PortScope&) = delete;

 private:
  Dialog before_;
};

void Win_Show(Dialog);
// Shows a window that only asks for OK or Cancel, where the user may not expect it. True: OK. Like every question, it
// takes no answer that was typed before it could be read.
bool Win_Asks(Dialog);
void Win_SetTitle(Dialog, std::string_view);
std::string Win_GetTitle(Dialog);
// Shows a picture next to the front window, until either is closed. picture: its path; empty: none.
void Win_ShowPicture(std::string_view title, const std::string& picture);
void Win_RememberSize(Dialog, Point& extra);  // keeps in `extra` how far the user enlarged it; call before Win_Show

// Waits for the front window's next hit. `idle` runs every `milliseconds` without one; if not 0, its result is a hit.
// One that closes the window works like the close box: what was typed counts.
ItemId Dlg_Modal(const std::function<ItemId()>& idle = {}, int milliseconds = 500);
ItemId Dlg_Poll();            // for long jobs: repaints windows; returns a waiting hit, or 0
const DlgEvent& Dlg_Event();  // the event that caused the last hit, or the main window's command
// From now on this key (or Key::Ctrl + 'D') gives `hit`, everywhere in the window or in one item only. The mapping for
// one item comes first. Hit 0 removes a mapping.
void Dlg_MapKey(int key, ItemId hit, ItemId only = 0);
// Moves on from the current item: Tab to the next one, other keys to Find or, where there is none, to Done.
void Dlg_GoOn(int key);
Dialog Dlg_Front();  // the top of our own stack of open windows; null when only the main window is open
int Dlg_Depth();

std::string DlgItem_GetText(ItemId);
int DlgItem_GetNumber(ItemId);  // leading digits; 0 when there are none
void DlgItem_SetText(ItemId, std::string_view);
void DlgItem_SetTextNoFocus(ItemId, std::string_view);  // an unchanged text keeps its cursor and selection
// Also gives the field the focus. But a user who has just checked a box or chosen from a list by keyboard stays there:
// they go on with Tab, and after a jump the next value would land in another field.
void DlgItem_SelectText(ItemId, int start = 0, int end = 32767);
// Shows a message that quotes what was typed, and returns the user to the field. Never refuse without a message: a user
// who types on would fill the wrong field.
void DlgItem_Refuse(ItemId, std::string_view why);
// A text that is too long is not cut, since the rest would be another value. It is refused when the user moves on, and
// stays. Characters in `refused` beep.
void DlgItem_LimitText(ItemId, int characters, std::string_view refused = {});
void DlgItem_SetHint(ItemId, std::string_view);  // what a field expects, shown while it is empty
void DlgItem_Enable(ItemId, bool = true);
void DlgItem_Hide(ItemId);  // and its label
void DlgItem_Show(ItemId, bool = true);
void DlgItem_Redraw(ItemId);
ItemId DlgItem_WithFocus();  // where the user is; 0: nowhere

bool DlgItem_GetCheck(ItemId);
void DlgItem_SetCheck(ItemId, bool);
void Radio_Check(ItemId first, int n);   // n from 1
int Radio_Get(ItemId first, int count);  // 0: none

void Combo_Clear(ItemId);
void Combo_Append(ItemId, std::string_view);
int Combo_GetSelection(ItemId);  // from 1; 0: none
void Combo_SetSelection(ItemId, int n);

// Sets what draws a user item, in its own coordinates, whenever it has to be painted.
void DlgItem_SetDrawProc(ItemId, std::function<void(const Rect&)>);
void DlgItem_TrackMouse(ItemId);  // also reports Moved and Released

struct EditStyle {
  Align align = Align::Left;
  bool lines = false;
  bool asDrawn = false;  // lines in the current font, without a border: they break where drawn ones do
};
void Edit_New(ItemId, ItemId over, const Rect&, std::string_view text, EditStyle = {});  // over a part of an item
void Edit_Dispose(ItemId);

void ScrollBar_Set(ItemId, int pos, int min, int max, int page);
int ScrollBar_GetPos(ItemId);
void ScrollBar_SetProc(ItemId, std::function<void(int pos, int oldPos)>);  // for every position while it is dragged
