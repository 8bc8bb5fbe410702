#include "grades/report_cards/format_options.h"

#include "platform/alerts.h"
#include "session/admin_info.h"

RCFormatOptions DefaultRCFormatOptions() {
  return {{.IsFormattingInitialized = true,
           .FormHeight = FormHeight::TwoUp,
           .FontSize = 1,
           .LineSpacing = 1,
           .IncludeExcusedTardies = true},
          {{{"Q1", "Q2", "Ex", "S1", "Q3", "Q4", "Ex", "S2", "Ex", "Yr"},
            {"H1", "H2", "Ex", "T1", "H3", "H4", "Ex", "T2", "H5", "H6", "Ex", "T3", "Yr"},
            {"H1", "H2", "H3", "Ex", "S1", "H4", "H5", "H6", "Ex", "S2", "Ex", "Yr"}}}};
}

RCFormatOptions CurrentRCFormatOptions() {
  return {CurrentAdminInfo->ReportCardFormatOptions, CurrentAdminInfo->ReportCardHeaderSeries};
}

void UseRCFormatOptions(const RCFormatOptions& options) {
  CurrentAdminInfo->ReportCardFormatOptions = options;
  CurrentAdminInfo->ReportCardHeaderSeries = options.headings;
}

bool ReadRCFormatOptions() {
  SqlErrorList e;
  RCFormatOptions read = DefaultRCFormatOptions();  // for a building that has never set any
  if (!SqlSucceeded(SqlFetchAll_SysInfo_RCFormatOptions(e, read)) ||
      !SqlSucceeded(SqlFetchByLineNumber_SysInfo_RCFormatOptionsHeaders(e, read.headings))) {
    DisplaySqlError("Error reading SYSINFO Report Card Formatting Options data.", e);
    return false;
  }
  UseRCFormatOptions(read);
  return true;
}

bool SaveRCFormatOptions(const RCFormatOptions& options) {
  SqlErrorList e;
  AllOrNothing writing;
  Rc rc = SqlWriteAll_SysInfo_RCFormatOptions(e, options);
  if (SqlSucceeded(rc)) rc = SqlWriteAll_SysInfo_RCFormatOptionsHeaders(e, options.headings);
  if (SqlSucceeded(rc)) rc = writing.commit(e);
  if (!SqlSucceededOrTold(rc, e, "Error saving SYSINFO Report Card Formatting Options data.")) return false;
  UseRCFormatOptions(options);
  return true;
}

// The narrow typeface is set one point larger than the size that the user has chosen.
int CardFontPoints(const ReportCardFormatOptions& options) { return 8 + options.FontSize; }

double CardLineSpacing(const ReportCardFormatOptions& options) {
  constexpr double factors[] = {1, 1.5, 2, 0.82};
  return options.LineSpacing >= 1 && options.LineSpacing <= 4 ? factors[options.LineSpacing - 1] : 1;
}
