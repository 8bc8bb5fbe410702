#pragma once
// Another user who has a subject or a record open in its editor, until leave().
#include <array>
#include <string>

#include "sql/lock_holder.h"
#include "sql/named_lock.h"
#include "support/database.h"

class OtherEditor {
 public:
  explicit OtherEditor(const TableName& subject, std::int64_t key = AllRecords) : table_(SqlName(subject)) {
    TestDatabase_Open(desk_);
    run(Fmt("DO GET_LOCK(%s,0)", NamedLock::Name), std::array{Arg(HolderNote_Text(subject, key, ""))});
  }
  ~OtherEditor() { TestDatabase_Close(desk_); }
  void change(const std::string& columns) { run("UPDATE " + table_ + " SET " + columns); }
  void leave() { run("DO RELEASE_ALL_LOCKS()"); }

 private:
  void run(const std::string& text, std::span<const Value> args = {}) {
    SqlErrorList e;
    if (!SqlSucceeded(desk_.run(e, text, args))) throw std::runtime_error(text + ": " + e.message);
  }

  const std::string table_;
  Connection desk_;
};
