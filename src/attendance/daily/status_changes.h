#pragma once
// Window: the Add and Drop boxes of Edit Attendance: the codes of an entry and a withdrawal on the selected day.
#include <span>
#include <string>

#include "attendance/daily/edited_year.h"
#include "platform/basics.h"

struct CodeList;

namespace attendance {
struct ChangeKind {  // entries and withdrawals are edited alike
  const char* word;  // "Add"
  ItemId box, choices;
  const CodeList& (*codes)();
  std::optional<int> EditedDay::*code;

  std::string text(const EditedDay&) const;  // "" without a code
  bool isValid(const EditedDay&) const;      // also true without a code
};
std::span<const ChangeKind> changeKinds();

void StatusChanges_Begin();
void StatusChanges_Show(const EditedDay&);
bool StatusChanges_Accept(ItemId hit, EditedDay&);  // false: the hit was another item's

enum class OnProblems { Inform, Ask };
bool StatusChanges_Check(const EditedYear&, OnProblems);  // false: the user wants to fix them first
}  // namespace attendance
