#pragma once
// Window: the part of a dialog where the user chooses semesters or trimesters, and one of three terms.
#include "platform/basics.h"
#include "session/terms.h"

struct TermItems {
  ItemId popup, firstRadio;
  bool withYear = true;  // the whole year follows the semesters
};
TermType TermOfToday(TermType family);  // Sem1, Qtr1, Tri1 or Hex1 names the family; none: the calendar can't be read
TermChoice TermChoice_Default();        // today's term; semesters or trimesters as in the workstation's marking system
void TermChoice_Show(const TermItems&, TermChoice&);
void TermChoice_Accept(const TermItems&, ItemId hit, TermChoice&);  // call for every hit of the dialog
