#include "grades/report_cards/card_messages.h"

#include "platform/alerts.h"
#include "session/ensure_tables.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "sql/lock_holder.h"
#include "sql/save_lock.h"

std::vector<std::string> MessagesForGrade(const ReportCardMessagesRec& messages, int grade) {
  std::vector<std::string> lines;
  for (const ReportCardMessage& message : {messages.forEveryone, messages.forAGrade[GradeCodeK12Value(grade)]})
    if (message.IsPrintMessage) lines.push_back(message.TheMessage.str());
  return lines;
}

bool StoredMessages::read(ReportCardMessagesRec& messages) {
  if (messages != stored_) return true;
  messages = {};
  if (!SqlEnsureTableExists(names::ReportCardMessagesForAGrade) ||
      !SqlEnsureTableExists(names::ReportCardMessagesForEveryone)) {
    WarningBox("Error opening the Report Card Messages file.  Messages will not be printed.");
    return true;
  }
  SqlErrorList e;
  if (!SqlSucceededOrTold(SqlFetchAll_ReportCardMessages(e, messages), e, "Unable to read the report card messages."))
    return false;
  stored_ = messages;
  return true;
}

void StoredMessages::save(ReportCardMessagesRec& messages) {
  if (!MayChange(Right::Grades) || messages == stored_) return;
  const auto read = []() -> std::optional<ReportCardMessagesRec> {
    SqlErrorList e;
    ReportCardMessagesRec latest;
    if (SqlSucceeded(SqlLockAll_ReportCardMessages(e, latest))) return latest;
    TellHeldOrFailed(e, "Your messages will be printed, but have not been saved.",
                     {names::ReportCardMessagesForEveryone, AllRecords, "the report card messages"},
                     "Unable to read the report card messages.");
    return {};
  };
  const auto join = [&](ReportCardMessagesRec joined, Overlap& both) {
    joined.forEveryone = JoinValue(joined.forEveryone, stored_.forEveryone, messages.forEveryone, both);
    for (std::size_t n = 0; n < joined.forAGrade.size(); ++n)
      joined.forAGrade[n] = JoinValue(joined.forAGrade[n], stored_.forAGrade[n], messages.forAGrade[n], both);
    return joined;
  };
  const auto write = [](SqlErrorList& e, const ReportCardMessagesRec& joined, auto&) {
    return SqlWriteAll_ReportCardMessages(e, joined);
  };
  if (const auto saved =
          SaveJoined({}, read, join, write, "the report card messages", "Unable to save the report card messages."))
    stored_ = messages = *saved;
}
