#pragma once
// What the school tells families at the foot of report cards: a line for everyone and a line for each grade.
#include <string>
#include <vector>

#include "sql/tables/Sql_SysInfo_Grades.h"

// Those that are ticked: the one for everyone first. An adult gets that of kindergarten.
std::vector<std::string> MessagesForGrade(const ReportCardMessagesRec&, int grade);

// The open building's messages while a dialog offers them, perhaps at several desks. What somebody types who may not
// change grades is printed, but not kept. Read them before any transaction.
class StoredMessages {
 public:
  // As others have left them, unless something else was chosen here: again before they are shown or printed. False: the
  // user has been told. Without their tables there are no messages.
  bool read(ReportCardMessagesRec&);
  // Asks about what others have changed meanwhile, and gives what is stored then. A failure is told.
  void save(ReportCardMessagesRec&);

 private:
  ReportCardMessagesRec stored_;
};
