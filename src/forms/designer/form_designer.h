#pragma once
// Window: the window in which users lay out forms of any sort.
#include <span>

#include "forms/designer/form_editor.h"

// Kinds that ask something first, or are many items, when they are dropped; and what a double click changes of an item
// whose words are not typed. False: cancelled.
struct KindActions {
  int kind;
  bool (*place)(FormEditor&, const Rect& drop) = nullptr;
  bool (*edit)(FormEditor&, int slot) = nullptr;
};
void RunFormDesigner(Form&, std::span<const KindActions> = {});
