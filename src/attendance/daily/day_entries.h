#pragma once
// Window: the list of Enter Attendance: who is absent or tardy on the day, then everything entered since, here or at
// another workstation. What can't be entered is listed too, and the user is told when the window closes. An earlier
// message would swallow the next students that somebody types without looking.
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
  void showEnd();                // only after an entry, so that no row moves away from a click
  std::string selected() const;  // the entry's student: the number, or what was typed
  // `former`: what was stored until now. If it is not in the list, another workstation has entered it.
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
