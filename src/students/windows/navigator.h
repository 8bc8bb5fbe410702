#pragma once
// Window: stepping from record to record in an edit window: a scroll bar, a Find field and the Page keys. What is typed
// in Find takes effect when the user goes on; the next action is for the record found. If nobody or several have that
// name, the user is told, and nothing else happens.
#include <functional>
#include <string>
#include <vector>

#include "platform/basics.h"
#include "platform/find_field.h"

struct NavigatorSteps {  // positions count from 1
  std::function<int()> count;
  std::function<bool()> leave;                 // takes what is typed, asks "Save changes?", saves, unlocks. False: stay
  std::function<void(int)> preview;            // only the name, while the bar moves
  std::function<bool(int)> show;               // false: the user knows why, and goes back to the previous record
  std::function<std::string(int)> key{};       // "LAST, FIRST"
  std::function<int(int number)> numbered{};   // this number's position, 0: none. Without it, Find takes only names
  WhoseNumber whose{};                         // for FindField_Settle
  std::function<std::vector<int>()> byName{};  // for courses, which stand by number: the positions by name
  std::function<void()> readAgain{};           // for an unknown name: others may have added it. The record shown stays
};

class Navigator {
 public:
  Navigator(NavigatorSteps, int& position, ItemId find, ItemId scroll);
  Navigator(const Navigator&) = delete;
  Navigator& operator=(const Navigator&) = delete;

  enum Did { Nothing, Moved, Close };
  // Call once for each hit. Nothing: the window handles it. Moved: it was a step, taken or refused.
  Did Accept(ItemId hit);
  Did Go(int position);               // for the first record, and after New or Delete: doesn't call leave()
  void Follow() const;                // moves the bar to the position: call when records were added
  void TakeHomeAndEnd(ItemId field);  // Home and End there go to the first and last record

 protected:
  Did GoAndFind(int to) { return GoAndFocus(to, find_); }  // the Find field is ready for another name
  NavigatorSteps steps_;

 private:
  Did GoAndFocus(int to, ItemId field);  // `field` gets the cursor, if this record has it
  Did Step(int to, bool staysInField = false);
  Did GoOrReturn(int to);
  Did Settle();
  int Found(const std::string& typed) const;
  void Drag(int to);

  int& position_;
  ItemId find_, scroll_;
  bool isNobody_ = false;  // nobody was found, and the name is still in Find
  bool left_ = false;      // the record shown was left when the bar began to move
  bool refused_ = false;   // leaving was refused: ignore the rest of the movement
};

// Steps through a grade's students by name. Of the steps it uses leave, preview and show; the last two get record
// numbers. The grade list 7800 has no adults, 7801 has them.
class StudentNavigator : public Navigator {
 public:
  StudentNavigator(NavigatorSteps, ItemId grade, int menuId, ItemId find, ItemId scroll);

  [[nodiscard]] bool Start();  // at the student shown last, or the first one. False: the user knows why
  Did Accept(ItemId hit);
  int Student() const;            // the record number; 0: the building has no students
  Did GoTo(int recordNumber);     // also a student in another grade
  void Follow(int recordNumber);  // after students were added, or their names or grades changed: stays with this one

 private:
  int At(int position) const;
  int PositionOf(int recordNumber) const;  // 0: not among them
  int PositionOfNumber(int studentID) const;
  int FindNumber(int studentID);
  std::string NameWithNumber(int studentID) const;  // of a student other than the one shown; empty: nobody has it
  void List();
  void ReadAgain();
  Did ChooseGrade();

  std::vector<int> students_;  // as last listed: others may have been added since
  int place_ = 1;              // the position in it, from 1
  ItemId grade_;
  int menu_;
};
