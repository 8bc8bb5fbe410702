#pragma once
// Window: lists in which a dialog's user picks a student, and the fields that find one in them.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/lists.h"

// Students of the open building in the order of names: those of grades 0 to 12, or adults too. Inactive ones are blue
// and in italics. The rows hold record numbers. `find`: the field for StudentPicker_TypeAhead; 0: none.
CellList StudentPicker_Fill(ItemId list, ItemId find = 0, ListHits = {});
CellList StudentPicker_FillAllGrades(ItemId list, ItemId find = 0, ListHits = {});
// Of the first kind, in a window that stays open all day: other desks add students, and give them other numbers. Who is
// selected stays so.
void StudentPicker_FollowOthers(CellList&);
int StudentPicker_RecordAtRow(const CellList&, int row);  // 0: no such row
int StudentPicker_Selected(const CellList&);              // its record number; 0: nobody

// All student windows, and the dialogs that ask for one student, go on with the student whom the user saw last.
void StudentPicker_SelectLast(CellList&);  // else the first
// When he is not of the grade that the windows show, they show all. False: he is not in this building.
bool StudentWindows_BeginWith(int recordNumber);

// Record numbers of the grade that the student windows share. When it has nobody the user is told, and it becomes All.
std::vector<int> StudentsOfGradeChoice();

// For every hit. Typing in the field, a student number or the beginning of a name, selects a student, and so do the
// arrow keys there. What nobody has selects nobody: OK has to be grey then, and who goes on is told.
// True: the hit was one of these.
bool StudentPicker_TypeAhead(CellList&, ItemId find, ItemId hit);
bool StudentPicker_Find(CellList&, std::string_view typed);  // the same for a text. True: it names one student alone
std::string StudentPicker_Key(const CellList&, int row);     // "LAST, FIRST MIDDLE"

// The same for a list whose rows are numbered from 1, like school days.
void NumberPicker_Keys(ItemId find, ItemId list = 0);  // once. Without the list for the arrow keys alone
bool NumberPicker_TypeAhead(CellList&, ItemId find, ItemId hit);
bool NumberPicker_Step(CellList&, ItemId find, ItemId hit);  // the arrow keys alone

// The parts of which a picker of other names is made, after NumberPicker_Keys. FindField_SetNamed hears what was found.
bool NamePicker_Find(CellList&, const std::function<std::string(int row)>& key, std::string_view typed);  // true: alone
// Before something is done to the selected row. False: several names begin with the text, and the user is told so,
// once. Settles asks it for what was typed.
bool NamePicker_IsMeant(ItemId find);
bool NamePicker_Settles(const CellList&, ItemId find, ItemId hit);  // true: the user goes on from the field
