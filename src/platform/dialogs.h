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
  int fromRow = 0, toRow = 0;  // toRow: below the rows of a list its last one; -1: no list was there
  // As they were when it happened. The Alt of a letter is no wish.
  bool shift = false, ctrl = false, alt = false;
  bool byKey = false;   // the user's last key did it, not the mouse, nor a letter that leads to an item as a click does
  bool taken = false;   // an entry of a combo box's list, if only the one that it showed before
  bool leaves = false;  // Escape or the close box, which no refused value holds up
  bool endsValue = false;  // a Page key behind a value: the Return that often follows answers "Save changes?"
};

enum class Then { Stay, Close };  // what a window does once it has dealt with a hit

// A window of its own for as long as the scope lasts. Item calls address the window opened last.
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

// Item calls address another window for as long as the scope lasts.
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
// A window that only asks, for OK or Cancel, where the user may not expect it: true for OK. Like every question it
// takes no answer that was typed before it could be read.
bool Win_Asks(Dialog);
void Win_SetTitle(Dialog, std::string_view);
std::string Win_GetTitle(Dialog);
// Beside the front window, for as long as that is open or until the user closes it. picture: its path; empty: none.
void Win_ShowPicture(std::string_view title, const std::string& picture);
void Win_RememberSize(Dialog, Point& extra);  // how far the user enlarged it, kept in `extra`; before Win_Show

// Waits for the front window's next hit. `idle` runs every `milliseconds` without one; other than 0 is a hit. One that
// closes the window does so as the close box: what was typed counts.
ItemId Dlg_Modal(const std::function<ItemId()>& idle = {}, int milliseconds = 500);
ItemId Dlg_Poll();            // for long jobs: windows repaint; a hit that has come, or 0
const DlgEvent& Dlg_Event();  // the event behind the last hit, or behind the command of the main window
// From now on this key (or Key::Ctrl + 'D') gives `hit`, everywhere in the window or in one item only.
// An item's own keys come first. Hit 0 gives a key back.
void Dlg_MapKey(int key, ItemId hit, ItemId only = 0);
// The user goes on from the item where he is: by Tab to the next one, else to Find, or where there is none to Done.
void Dlg_GoOn(int key);
Dialog Dlg_Front();  // of our own stack of open windows; null when only the main window is open
int Dlg_Depth();

std::string DlgItem_GetText(ItemId);
int DlgItem_GetNumber(ItemId);  // leading digits; 0 when there are none
void DlgItem_SetText(ItemId, std::string_view);
void DlgItem_SetTextNoFocus(ItemId, std::string_view);  // an unchanged text keeps its cursor, and what is selected
// And gives the field the focus. But who has just ticked a box or chosen from a list by keyboard stays there: he goes
// on with Tab, and after a jump his next value would land in another field.
void DlgItem_SelectText(ItemId, int start = 0, int end = 32767);
// A message that quotes what was typed, and the user is back in the field. Nothing is ever refused without one: who
// types on would fill the wrong field.
void DlgItem_Refuse(ItemId, std::string_view why);
// Nothing is cut, since the rest would be another value: what is too long is refused when the user goes on, and stays
// to be shortened. `refused` only beep.
void DlgItem_LimitText(ItemId, int characters, std::string_view refused = {});
void DlgItem_SetHint(ItemId, std::string_view);  // what a field wants, as long as it is empty
void DlgItem_Enable(ItemId, bool = true);
void DlgItem_Hide(ItemId);  // its label in a form layout too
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

// Draws a user item, in its own coordinates, whenever it has to be painted.
void DlgItem_SetDrawProc(ItemId, std::function<void(const Rect&)>);
void DlgItem_TrackMouse(ItemId);  // also reports Moved and Released

struct EditStyle {
  Align align = Align::Left;
  bool lines = false;
  bool asDrawn = false;  // lines in the font that is set, without a border: they break where drawn ones do
};
void Edit_New(ItemId, ItemId over, const Rect&, std::string_view text, EditStyle = {});  // over a part of an item
void Edit_Dispose(ItemId);

void ScrollBar_Set(ItemId, int pos, int min, int max, int page);
int ScrollBar_GetPos(ItemId);
void ScrollBar_SetProc(ItemId, std::function<void(int pos, int oldPos)>);  // for every position while it is dragged
