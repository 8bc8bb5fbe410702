#pragma once
// Window: the frame of the windows that show one student after another: Find, the grade list and the bar, the student's
// name, "Save changes?", Save and Done. Each window adds its own items. Five windows do the same without it, so a new
// rule goes there, too: Edit Student Data, Edit Attendance, Add Courses, and those for a student's lunch account and
// sensitive data.
#include "platform/dialogs.h"
#include "session/student_index.h"
#include "students/windows/navigator.h"

class StudentFrame {
 public:
  void run();  // until Done, or until a student can't be shown

 protected:
  static constexpr ItemId find = 1101;
  struct Form {  // most forms use these item numbers
    int id;
    int sizeSlot = -1;     // in Preferences.WindowGrowth; -1: none
    int gradeMenu = 7800;  // 7801: with adults
    ItemId grades = 2701, bar = 2800, done = OK;
    ItemId save = 1063, readOnly = 0;  // `readOnly`: the item where its draft says so; 0: none
  };
  explicit StudentFrame(Form);
  StudentFrame(const StudentFrame&) = delete;
  StudentFrame& operator=(const StudentFrame&) = delete;
  virtual ~StudentFrame() = default;

  virtual void showHead(const StudentSummaryRecord&);  // also while the bar moves
  virtual bool show() = 0;                      // reads student(), and drops what was typed. False: the user knows
  virtual void showMore() {}                    // updates what depends on the rest; also before every hit
  virtual bool accept(ItemId) { return true; }  // takes what was typed; 0: before leaving the student
  virtual Then handle(ItemId) { return Then::Stay; }  // the window's own items
  virtual bool changed() const { return false; }
  virtual bool save() { return true; }  // false: not all was saved; the user knows, and sees what is there now

  const StudentSummaryRecord& student() const;
  int recordNumber() const { return students_.Student(); }
  const DlgScope dialog_;
  bool leave();      // call before printing what is stored or opening another window. Then showAgain(), or close
  Then showAgain();  // as stored

 private:
  Then deal(ItemId hit);

  const Form form_;
  StudentNavigator students_;
};
