#pragma once
// Window: lists in which a dialog's user picks a student, and the fields that find one in them.
#include "platform/lists.h"

// Students of the open building in the order of names: those of grades 0 to 12, or adults too. Inactive ones are blue.
// The rows hold record numbers. `find`: the field for StudentPicker_TypeAhead; 0: none.
CellList StudentPicker_Fill(ItemId list, ItemId find = 0, ListHits = {});
CellList StudentPicker_FillAllGrades(ItemId list, ItemId find = 0, ListHits = {});
int StudentPicker_RecordAtRow(const CellList&, int row);  // 0: no such row
int StudentPicker_Selected(const CellList&);              // its record number; 0: nobody

// Record numbers of the grade that the student windows share. When it has nobody the user is told, and it becomes All.
std::vector<int> StudentsOfGradeChoice();

// For every hit. Typing in the field, a student number or the beginning of a name, selects a student, and so do the
// arrow keys there. True: the hit was one of these.
bool StudentPicker_TypeAhead(CellList&, ItemId find, ItemId hit);

// The same for a list whose rows are numbered from 1, like school days.
void NumberPicker_Keys(ItemId find);  // once, for the arrow keys
bool NumberPicker_TypeAhead(CellList&, ItemId find, ItemId hit);
bool NumberPicker_Step(CellList&, ItemId find, ItemId hit);  // the arrow keys alone
