#include "grades/report_cards/card_messages.h"

#include "platform/alerts.h"
#include "session/ensure_tables.h"
#include "session/rights.h"
#include "session/student_index.h"

std::vector<std::string> MessagesForGrade(const ReportCardMessagesRec& messages, int grade) {
  std::vector<std::string> lines;
  for (const ReportCardMessage& message : {messages.forEveryone, messages.forAGrade[GradeCodeK12Value(grade)]})
    if (message.IsPrintMessage) lines.push_back(message.TheMessage.str());
  return lines;
}

bool StoredMessages::open(ReportCardMessagesRec& messages) {
  messages = {};
  if (!SqlEnsureTableExists(names::ReportCardMessagesForAGrade) ||
      !SqlEnsureTableExists(names::ReportCardMessagesForEveryone)) {
    WarningBox("Error opening the Report Card Messages file.  Messages will not be printed.");
    return true;
  }
  if (MayChange(Right::Grades)) lock_.emplace(names::Lock_ReportCardMessages);
  SqlErrorList e;
  if (SqlSucceeded(SqlFetchAll_ReportCardMessages(e, messages))) return true;
  DisplaySqlError("Unable to read the report card messages.", e);
  return false;
}

void StoredMessages::save(const ReportCardMessagesRec& messages) const {
  SqlErrorList e;
  if (lock_ && lock_->held() && !SqlSucceeded(SqlWriteAll_ReportCardMessages(e, messages)))
    DisplaySqlError("Unable to save the report card messages.", e);
}
