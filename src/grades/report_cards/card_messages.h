#pragma once
// What the school tells families at the foot of report cards: a line for everyone and a line for each grade.
#include <optional>
#include <string>
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_SysInfo_Grades.h"

// Those that are ticked: the one for everyone first. An adult gets that of kindergarten.
std::vector<std::string> MessagesForGrade(const ReportCardMessagesRec&, int grade);

// The open building's messages while a dialog offers them. Of the users who may change grades the first holds the lock;
// what the others type is printed, but not kept. Open it before any transaction, and end that before this closes.
class StoredMessages {
 public:
  bool open(ReportCardMessagesRec&);  // false: the user has been told. Without their tables there are no messages
  void save(const ReportCardMessagesRec&) const;  // with the lock alone; a failure is told

 private:
  std::optional<TableLock> lock_;
};
