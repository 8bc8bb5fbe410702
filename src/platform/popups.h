#pragma once
// Window: popup choice lists, registered by number and shown in the dialogs' popup boxes.
#include <concepts>
#include <string>
#include <vector>

#include "platform/basics.h"

struct Menu {
  std::vector<std::string> items;  // "(-" is a separator line and takes a position
  bool ofPeople = false;           // a combo box of people says so in its form
};
Menu& Popup_Menu(int menuId);  // made empty when new; positions count from 1

void Popup_Show(ItemId, int menuId, int current);                     // what the closed box shows and will offer
int Popup_OpenAt(ItemId over, const Rect&, int menuId, int current);  // over a list cell; the choice, or 0

int Popup_Track(ItemId, int current);  // opens the box's list; the position taken, or `current`
template <std::integral T>
bool Popup_TrackAtItem(ItemId item, T& current) {  // true when another entry was taken
  const int taken = Popup_Track(item, static_cast<int>(current));
  if (taken == static_cast<int>(current)) return false;
  current = static_cast<T>(taken);
  return true;
}
