#pragma once
// The main window: its texts, menus and module buttons, and the queue of commands that the shell takes.
#include <functional>
#include <string_view>

#include "platform/basics.h"

void Main_Create(std::string_view title, std::function<void(const Rect&)> draw = {});  // draw: the texts on it
void Main_SetTitle(std::string_view);                                                  // also the name of print jobs
void Main_Redraw();
void Main_ClearMenus();
// "-" is a separator; menu "Data|Calculate Attendance" is a submenu; key as in "Ctrl+Q".
void Main_AddCommand(std::string_view menu, std::string_view text, int command, std::string_view key = {});
void Main_AddButton(std::string_view text, int command);
void Main_PressButton(int command);                            // it stays pressed, instead of the previous one; 0: none
void Main_SetAllowed(std::function<bool(int command)>);        // asked for each item when its menu opens
bool Main_Allows(int command);                                 // for buttons of windows that post this command
void Main_Post(int command);                                   // waits while a dialog is open
int Main_NextCommand(const std::function<void()>& idle = {});  // 0: the close box. idle: every 10 seconds without one
