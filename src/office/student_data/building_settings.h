#pragma once
// What a window needs to know about its students' buildings: the advisors, and the settings for whole grades. A
// district may have forty buildings, so each is read into its AdminInfoRecord when the first of its students is shown.
#include <set>

#include "sql/tables/Sql_Students.h"

class BuildingSettings {
 public:
  void follow();                              // picks up others' changes while the window is open
  bool readFor(const StudentSummaryRecord&);  // false: the user has been told

 private:
  std::set<int> read_;  // indexes in BuildingTable
  Seconds1904 readAt_ = 0;
};
