#include "grades/report_cards/card_messages.h"

#include "platform/alerts.h"
#include "session/ensure_tables.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/locks.h"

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
  SqlErrorList e;
  if (SqlSucceeded(SqlFetchAll_ReportCardMessages(e, messages))) {
    stored_ = messages;
    return true;
  }
  DisplaySqlError("Unable to read the report card messages.", e);
  return false;
}

void StoredMessages::save(const ReportCardMessagesRec& messages) {
  if (!MayChange(Right::Grades) || messages == stored_) return;
  SqlErrorList e;
  ReportCardMessagesRec latest;
  Rc rc = SqlFetchAll_ReportCardMessages(e, latest);
  if (SqlSucceeded(rc) && latest != stored_ && latest != messages &&
      !AskToReplaceOthersChanges("the report card messages"))
    return;
  if (SqlSucceeded(rc)) rc = SqlWriteAll_ReportCardMessages(e, messages);
  if (SqlSucceeded(rc)) {
    stored_ = messages;
    return;
  }
  const bool held = SqlStateToErrorCode(e) == SqlCode::Held;  // until the dialog closes there
  DisplaySqlError(held ? "Someone else is changing the report card messages now. Yours are printed, but not kept."
                       : "Unable to save the report card messages.",
                  e, held);
}
