#pragma once
// Window: the window in which users lay out forms of any sort.
#include <span>

#include "forms/designer/form_editor.h"

// What a kind does beyond appearing where it is dropped. False: cancelled.
struct KindActions {
  int kind;
  // An item that has something to choose: when it is dropped, and at a double click on it alone.
  bool (*ask)(const Form&, FormItem&) = nullptr;
  void (*asked)(FormEditor&, const FormItem& was) = nullptr;  // after the double click: what changes with the item
  bool (*place)(FormEditor&, const Rect& drop) = nullptr;     // a drop that makes many items, or one of another kind
  bool (*editSeveral)(FormEditor&) = nullptr;  // a double click on a selection that begins with this kind
  bool inBox = false;                          // it can be dropped only into the box of a group
};
void RunFormDesigner(Form&, std::span<const KindActions> = {});

// The command: the user chooses a stored form or begins a new one, and lays it out.
enum class FormsOf { ThisBuilding, AllBuildings };
void DesignForms(Form empty, std::span<const KindActions>, FormsOf);
