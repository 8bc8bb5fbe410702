#pragma once
// Report options that users keep under a name.
#include <string>
#include <string_view>

#include "sql/table.h"

// Kinds: 1 lists, 2 labels, 3 MARSS lists; and for one building 4 standards and benchmarks report cards, 5 student
// information forms, 6 report cards.
struct ReportSettingsRow {
  FixedText<254> Name;
  FixedText<79> Type;
  std::string Text;
  static Cond ofKind(int kind, std::int32_t building);  // building -1: all
  static const Table<ReportSettingsRow>& table();
};
std::string ReportSettingsTypeText(int kind, std::int32_t building);  // "": there is no such kind
Rc SqlFetchText_ReportSettings(SqlErrorList&, std::string_view name, std::string& text,
                               bool lock = false);  // 100: there is none
