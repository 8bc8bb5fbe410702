#pragma once
// Window: the window in which users lay out all types of forms.
#include <span>

#include "forms/designer/form_editor.h"

// What a kind does beyond appearing where it is dropped. False: canceled.
struct KindActions {
  int kind;
  // For an item with choices: called when it is dropped, and on a double click when only it is selected.
  bool (*ask)(const Form&, FormItem&) = nullptr;
  void (*asked)(FormEditor&, const FormItem& was) = nullptr;  // after a double click: updates what goes with the item
  bool (*place)(FormEditor&, const Rect& drop) = nullptr;     // a drop that makes many items, or one of another kind
  bool (*editSeveral)(FormEditor&) = nullptr;  // a double click on a selection that begins with this kind
  bool inBox = false;                          // it can be dropped only into the box of a group
};
void RunFormDesigner(Form&, std::span<const KindActions> = {});

// The command: the user chooses a stored form or begins a new one, and lays it out.
enum class FormsOf { ThisBuilding, AllBuildings };
void DesignForms(Form empty, std::span<const KindActions>, FormsOf);
