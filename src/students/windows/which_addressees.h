#pragma once
// Window: "Which students?" with a fifth choice, By Course, for mailing labels and e-mail messages.
#include "students/runs/student_run.h"
#include "students/windows/which_students.h"

struct AddresseeSelection {
  StudentSelection students{.adults = true, .levels = true, .keepOrder = true};  // PickBy::All means By Course
  int course = 0;

  unsigned rows() const;                                                    // what a run has to read for select()
  std::vector<int> select(const StudentRun&, std::string_view none) const;  // like SelectStudents
};

// Its items are numbered as in mailing_labels_138.ui. Load the course table first.
class WhichAddressees {
 public:
  explicit WhichAddressees(AddresseeSelection&);
  void Accept(ItemId hit);
  bool Complete();  // for OK. False: the user has to correct something

 private:
  bool byCourse() const { return selection_.students.by == PickBy::All; }
  void takeCourse(), show();

  WhichStudents which_;
  AddresseeSelection& selection_;
};
