#pragma once
// What the school tells families at the bottom of report cards: a line for everyone and a line for each grade.
#include <string>
#include <vector>

#include "sql/tables/Sql_SysInfo_Grades.h"

// The checked messages, with the one for everyone first. An adult gets kindergarten's.
std::vector<std::string> MessagesForGrade(const ReportCardMessagesRec&, int grade);

// The open building's messages while a dialog shows them, perhaps to several users. If a user may not change grades,
// what they type is printed but not saved. Read the messages before any transaction.
class StoredMessages {
 public:
  // Reads the latest messages, unless they were changed here. Call it again before showing or printing them. False: the
  // user has been told. Without their tables there are no messages.
  bool read(ReportCardMessagesRec&);
  // Asks about conflicts with others' changes, and fills in what is then stored. Tells the user if it fails.
  void save(ReportCardMessagesRec&);

 private:
  ReportCardMessagesRec stored_;
};
