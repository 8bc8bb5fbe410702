#pragma once
// Window: the frame of the windows that show one student after the other: Find, the grades and the bar, who is shown,
// "Save changes?", Save and Done. What a window has beside them is its own.
// Five windows do the same without it, so a new rule goes there, too: Edit Student Data, Edit Attendance, Add Courses,
// and those for a student's lunch account and his sensitive data.
#include "platform/dialogs.h"
#include "session/student_index.h"
#include "students/windows/navigator.h"

class StudentFrame {
 public:
  void run();  // until Done, or until a student can't be shown

 protected:
  static constexpr ItemId find = 1101;
  struct Form {  // most of them number their items alike
    int id;
    int sizeSlot = -1;     // in Preferences.WindowGrowth; -1: none
    int gradeMenu = 7800;  // 7801: with adults
    ItemId grades = 2701, bar = 2800, done = OK;
    ItemId save = 1063, readOnly = 0;  // `readOnly`: where its draft says so. 0: none
  };
  explicit StudentFrame(Form);
  StudentFrame(const StudentFrame&) = delete;
  StudentFrame& operator=(const StudentFrame&) = delete;
  virtual ~StudentFrame() = default;

  virtual void showHead(const StudentSummaryRecord&);  // also while the bar moves
  virtual bool show() = 0;                      // reads student(), and drops what was typed. False: the user knows
  virtual void showMore() {}                    // what follows from the rest: also before every hit
  virtual bool accept(ItemId) { return true; }  // takes what was typed; 0: before the student is left
  virtual Then handle(ItemId) { return Then::Stay; }  // the window's own items
  virtual bool changed() const { return false; }
  virtual bool save() { return true; }  // false: not all of it, the user knows, and it is shown as it is now

  const StudentSummaryRecord& student() const;
  int recordNumber() const { return students_.Student(); }
  const DlgScope dialog_;
  bool leave();      // before he is printed as he is stored, or another window opens. Then showAgain(), or close
  Then showAgain();  // as he is stored

 private:
  Then deal(ItemId hit);

  const Form form_;
  StudentNavigator students_;
};
