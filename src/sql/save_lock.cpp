#include "sql/save_lock.h"

#include <span>

#include "platform/alerts.h"
#include "platform/dates.h"
#include "sql/named_lock.h"
#include "sql/tables/Sql_LockTables.h"

namespace {
constexpr int longestSave = 2;  // seconds
constexpr int ticks = 3, looks = longestSave * 60 / ticks;

bool isBeingSaved(const TableName& subject) {
  SqlErrorList ignored;
  bool found = false;
  const std::string text = Fmt("SELECT 1 FROM %s WHERE IsLocked=1 AND DateTime>NOW()-INTERVAL %d SECOND",
                               SqlName(subject).c_str(), longestSave);
  SqlDefaultConnection.rows(ignored, text, {}, [&](auto) { found = true; });
  return found;
}
}  // namespace

SaveLock::SaveLock(const LockedSubjects& subjects) {
  for (const TableName* subject : subjects) {
    const NamedLock turn(subject->text() + " is being locked", longestSave);  // nobody takes it between check and lock
    for (int n = 0; n < looks && isBeingSaved(*subject); ++n) Sys_WaitTicks(ticks);
    held_ = held_ && locks_.emplace_back(*subject).held();
  }
}

LockedSave::LockedSave(const LockedSubjects& subjects) {
  for (;;) {
    SqlErrorList e;
    const auto isFree = [&](const TableName* subject) {
      LockTableRow row;
      return SqlSucceeded(SqlFetch_LockTables(e, *subject, row, true)) && row.IsLocked == 0;
    };
    writing_.emplace();
    if (std::ranges::all_of(subjects, isFree)) return;
    writing_.reset();
    // This waits for short commands, creates a missing table, or tells the user who has the subject.
    if (!SaveLock(subjects).held()) return;
  }
}

std::string ListedInQuestion(std::vector<std::string> names) {
  constexpr std::size_t most = 8;
  std::ranges::sort(names);
  std::string list;
  for (const std::string& name : std::span(names).first(std::min(most, names.size()))) Str_AppendTo(list, "; ", name);
  return names.size() > most ? list + "; ..." : list;
}

bool AskToReplace(const Overlap& both, const std::string& subject) {
  const std::string what =
      both.rows.empty() ? subject : subject + " (" + ListedInQuestion({both.rows.begin(), both.rows.end()}) + ")";
  if (both.inUse.empty()) return AskToReplaceOthersChanges(what);
  const std::string found = both.found ? "Someone else has changed " + what + " in the meantime.\n\n" : "";
  const std::string question =
      found + "Someone else has entered records in the meantime for what you have deleted or given another ID:\n\n" +
      both.inUse + "\n\n" + (found.empty() ? "Delete it" : "Replace all this") +
      " anyway?  Those records will be lost.";
  return Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}
