#pragma once
// Window: popup choice lists, registered by number and shown in the dialogs' popup boxes.
#include <concepts>
#include <string>
#include <vector>

#include "platform/basics.h"

struct Menu {
  std::vector<std::string> items;  // "(-" is a separator line and takes a position
  bool ofPeople = false;           // the items are people; a combo box says so in its form
};
Menu& Popup_Menu(int menuId);  // creates an empty one if new; positions start at 1

void Popup_Show(ItemId, int menuId, int current);                     // what the closed box shows and will offer
int Popup_OpenAt(ItemId over, const Rect&, int menuId, int current);  // over a list cell; returns the choice, or 0

int Popup_Track(ItemId, int current);  // opens the box's list; returns the position chosen, or `current`
template <std::integral T>
bool Popup_TrackAtItem(ItemId item, T& current) {  // true: another entry was chosen
  const int taken = Popup_Track(item, static_cast<int>(current));
  if (taken == static_cast<int>(current)) return false;
  current = static_cast<T>(taken);
  return true;
}
