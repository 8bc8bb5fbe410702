#pragma once
// What a window needs of its students' buildings: the advisors, and what has been settled for whole grades. A district
// may have forty buildings, so each is read into its AdminInfoRecord when the first of its students is shown.
#include <set>

#include "sql/tables/Sql_Students.h"

class BuildingSettings {
 public:
  void follow();                              // others, who change them while the window stands open
  bool readFor(const StudentSummaryRecord&);  // false: the user has been told

 private:
  std::set<int> read_;  // places in BuildingTable
  Seconds1904 readAt_ = 0;
};
