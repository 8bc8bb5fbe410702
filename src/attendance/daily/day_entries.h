#pragma once
// Window: the list of Enter Attendance: who is absent or tardy on the day, and below them all that is entered for it
// meanwhile, here or at another desk. What can't be entered stands there too, and is told when the window closes: a
// message would swallow the next students of somebody who is not looking.
#include <optional>
#include <string>
#include <vector>

#include "platform/lists.h"
#include "students/records/attendance_record.h"

namespace attendance {
class DayEntries {
 public:
  DayEntries(ItemId list, ItemId legend, int day);

  bool load();                   // false: the user has been told
  void showEnd();                // once an entry has ended: what a click is on its way to must not move
  std::string selected() const;  // whose entry it is: what was typed, or his number
  // `former`: what was stored until now. If the list doesn't have it, another desk has entered it.
  void add(int recordNumber, const AttendanceRec& record, const AttendanceRec& former);
  void passOver(const std::string& student, const std::string& why);
  void followOthers();  // what they have entered since
  void tellWhoWasPassedOver() const;

 private:
  struct Entry {
    std::string number, name, morning = {}, afternoon = {};  // of what can't be entered: what was typed, and why
    bool fifteenDays = false;
    bool replaced = false;  // by a later row

    bool isEntered() const { return !morning.empty(); }
  };

  static std::vector<ListColumn<Entry>> columns();
  Entry entryOf(int recordNumber, const AttendanceRec&) const;
  bool isListed(const Entry&) const;
  void append(Entry, bool madeHere = false);
  void showLegend(bool shown) const;

  const ItemId legend_;
  const int day_;
  RowList<Entry> list_;
};
}  // namespace attendance
