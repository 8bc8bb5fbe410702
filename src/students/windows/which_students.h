#pragma once
// Window: the part of a dialog that asks "Which students?": a range of numbers, grades or advisors, or students one by
// one. Each window opens with the way of choosing that was used there last.
#include "platform/lists.h"
#include "students/runs/student_selection.h"

struct WhichItems {
  ItemId kinds;                // the first radio button; they stand in the order of PickBy
  ItemId from, to, pickUp;     // fields for a range
  ItemId find, students;       // the list of all students, and the field that finds one there
  ItemId chosen, add, remove;  // the list of those that were picked, and its buttons
  bool byAdvisor = true;       // the form has that choice
};
inline constexpr WhichItems UsualWhichItems{.kinds = 2401,
                                            .from = 1101,
                                            .to = 1102,
                                            .pickUp = 1103,
                                            .find = 1104,
                                            .students = 2601,
                                            .chosen = 2602,
                                            .add = 1061,
                                            .remove = 1062};

bool MayPickBy(PickBy);  // at the district each school has an advisor of the same number

class WhichStudents {
 public:
  WhichStudents(const WhichItems&, StudentSelection&);  // after the dialog was opened, before it is shown
  bool Accept(ItemId hit);                              // true: it was one of these items
  bool Complete();      // for OK: what was typed is in the selection. False: the user has to correct it
  void Choose(PickBy);  // as if the user had
  void SelectField();   // where the choice goes on

 private:
  void Show();
  void Add();
  void Remove();
  std::string Expected() const;
  bool Take(ItemId field, int& value) const;

  WhichItems items_;
  StudentSelection& selection_;
  CellList students_;
  RowList<int> chosen_;   // record numbers
  bool isTyped_ = false;  // the student who is selected, by hand, and not yet added: he counts at OK
};
