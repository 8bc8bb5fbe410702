#pragma once
// Window: stepping from record to record in an edit window: a scroll bar, a Find field and the Page keys. What is typed
// in Find counts when the user goes on; what he does then is for the record found. If nobody or several are called so
// he is told, and nothing else happens.
#include <functional>
#include <string>
#include <vector>

#include "platform/basics.h"
#include "platform/find_field.h"

struct NavigatorSteps {  // positions count from 1
  std::function<int()> count;
  std::function<bool()> leave;                 // takes what is typed, asks "Save changes?", saves, unlocks. False: stay
  std::function<void(int)> preview;            // only the name, while the bar moves
  std::function<bool(int)> show;               // false: the user knows why not, and returns to the record before
  std::function<std::string(int)> key{};       // "LAST, FIRST"
  std::function<int(int number)> numbered{};   // where this number is, 0: nowhere. Without it Find takes names alone
  WhoseNumber whose{};                         // FindField_Settle
  std::function<std::vector<int>()> byName{};  // the positions in the order of names, if they have another themselves
  std::function<void()> readAgain{};  // for a name that nobody has: others may have added him. The record shown stays
};

class Navigator {
 public:
  Navigator(NavigatorSteps, int& position, ItemId find, ItemId scroll);
  Navigator(const Navigator&) = delete;
  Navigator& operator=(const Navigator&) = delete;

  enum Did { Nothing, Moved, Close };
  // Once for each hit. Nothing: the window deals with it. Moved: it was a step, made or refused.
  Did Accept(ItemId hit);
  Did Go(int position);               // the first record, and after New or Delete: without leaving another one
  void TakeHomeAndEnd(ItemId field);  // and these to the first and the last one

 protected:
  void Follow() const;                                     // the bar shows the position
  Did GoAndFind(int to) { return GoAndFocus(to, find_); }  // the Find field is ready for another name
  NavigatorSteps steps_;

 private:
  Did GoAndFocus(int to, ItemId field);  // where the cursor is then, if this record has it
  Did Step(int to, bool staysInField = false);
  Did GoOrReturn(int to);
  Did Settle();
  int Found(const std::string& typed) const;
  void Drag(int to);

  int& position_;
  ItemId find_, scroll_;
  bool isNobody_ = false;  // was found, and his name still stands in Find
  bool left_ = false;      // the record shown, when the bar began to move
  bool refused_ = false;   // to leave it: the rest of the movement counts for nothing
};

// Steps through the students of a grade, in the order of names. preview and show get record numbers; count, key and
// numbered are its own. The list 7800 of grades is without adults, 7801 with them.
class StudentNavigator : public Navigator {
 public:
  StudentNavigator(NavigatorSteps, ItemId grade, int menuId, ItemId find, ItemId scroll);

  [[nodiscard]] bool Start();  // with the student shown last, else the first. False: the user knows why not
  Did Accept(ItemId hit);
  int Student() const;            // the record number; 0: the building has no students
  Did GoTo(int recordNumber);     // also to a student of another grade
  void Follow(int recordNumber);  // the student shown, once somebody is new, or has another name or grade

 private:
  int At(int position) const;
  int PositionOf(int recordNumber) const;  // 0: not among them
  int PositionOfNumber(int studentID) const;
  int FindNumber(int studentID);
  std::string NameWithNumber(int studentID) const;  // of another student than the one shown; empty: nobody has it
  void List();
  void ReadAgain();
  Did ChooseGrade();

  std::vector<int> students_;  // as listed last: others may have come since
  int place_ = 1;              // among them, from 1
  ItemId grade_;
  int menu_;
};
