#pragma once
// Window: lists from which the user of a dialog picks a student, and the fields that find one in them.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/find_field.h"
#include "platform/lists.h"

// Students of the open building by name: those in grades 0 to 12, or adults too. Inactive ones are blue and in italics.
// The rows hold record numbers. `find`: the field for StudentPicker_TypeAhead; 0: none.
CellList StudentPicker_Fill(ItemId list, ItemId find = 0, ListHits = {});
CellList StudentPicker_FillAllGrades(ItemId list, ItemId find = 0, ListHits = {});
// Updates the first kind of list in a window that stays open all day: other users add and renumber students. The
// selected student stays selected.
void StudentPicker_FollowOthers(CellList&);
int StudentPicker_RecordAtRow(const CellList&, int row);  // 0: no such row
int StudentPicker_Selected(const CellList&);              // its record number; 0: nobody

// All student windows, and dialogs that ask for one student, start with the student whom the user saw last.
void StudentPicker_SelectLast(CellList&);  // or the first one
// If the student isn't in the grade that the windows show, they show all grades. False: not in this building.
bool StudentWindows_BeginWith(int recordNumber);

// Record numbers in the grade that the student windows share. If it has nobody, the user is told, and it becomes All.
std::vector<int> StudentsOfGradeChoice();

// Call for every hit. Typing a student number or the beginning of a name in the field selects a student, and so do the
// arrow keys there. If nobody fits, nobody is selected: gray out OK then. A user who goes on is told. True: the hit was
// one of these.
bool StudentPicker_TypeAhead(CellList&, ItemId find, ItemId hit);
bool StudentPicker_Find(CellList&, std::string_view typed);  // the same for a text. True: it fits only one student
std::string StudentPicker_Key(const CellList&, int row);     // "LAST, FIRST MIDDLE"

// The same for a list whose rows are numbered from 1, like school days.
void NumberPicker_Keys(ItemId find, ItemId list = 0);  // call once; without `list`, only for the arrow keys
bool NumberPicker_TypeAhead(CellList&, ItemId find, ItemId hit);
bool NumberPicker_Step(CellList&, ItemId find, ItemId hit);  // only the arrow keys

// Parts for a picker of other names; first call NumberPicker_Keys. Pass what was found to FindField_SetNamed.
bool NamePicker_Find(CellList&, const std::function<std::string(int row)>& key, std::string_view typed);  // true: one
// Call before doing something to the selected row. False: several names begin with the text, and the user is told so,
// once. NamePicker_Settles calls it, too.
bool NamePicker_IsMeant(ItemId find);
// True: the user is leaving the field. If no name fits, the user gets `message`; lists of people pass
// People_NobodyText.
bool NamePicker_Settles(const CellList&, ItemId find, ItemId hit,
                        std::string (*message)(std::string_view typed) = Find_NobodyText);
std::string People_NobodyText(std::string_view typed);  // also tells how people are looked for
