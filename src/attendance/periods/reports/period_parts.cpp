#include "attendance/periods/reports/period_parts.h"

#include "attendance/day_fields.h"
#include "attendance/reasons_cutoffs.h"
#include "attendance/reports/report_options.h"

namespace periods {
namespace {
constexpr int ReasonsInALine = 4;
}

std::optional<SchoolCalendar> loadReasonsAndCalendar() {
  return ReadReasonsAndCutoffs() ? SchoolCalendar::load() : std::nullopt;
}

std::optional<DayReasonOptions> DayOrReasonOptionsDialog(AskFor ask, const SchoolCalendar& calendar) {
  using Options = DayReasonOptions;
  enum : ItemId { byGrade = 1001, day = 1101, from, to, reason = 2701 };
  enum : ItemId { fromLabel = 2501, fromDate, toDate, toLabel, reasonLabel, dayLabel, date };
  const DlgScope dialog(172);
  Win_SetTitle(dialog, ask == AskFor::Day      ? "Report For A Day"
                       : ask == AskFor::Reason ? "Report For A Reason"
                                               : "Lunch Count/Attendance By Teacher");
  Options options{.day = calendar.today(), .endDay = calendar.today()};
  Fields<Options> fields({Field_Day(day, date, &Options::day, calendar, calendar.today(), Weekday::Whole),
                          Field_Day(from, fromDate, &Options::beginDay, calendar, 1, Weekday::Whole),
                          Field_Day(to, toDate, &Options::endDay, calendar, calendar.today(), Weekday::Whole),
                          Field_Choice(reason, &Options::reason, reasonChoices(), 0)});
  fields.Show(options);
  using Items = std::initializer_list<ItemId>;
  for (const ItemId item : Items{dayLabel, day, date}) DlgItem_Show(item, ask != AskFor::Reason);
  for (const ItemId item : Items{fromLabel, from, fromDate, toLabel, to, toDate, reasonLabel, reason})
    DlgItem_Show(item, ask == AskFor::Reason);
  DlgItem_Show(byGrade, ask == AskFor::Day);
  DlgItem_SetCheck(byGrade, SortByGradeChoice);
  DlgItem_SelectText(ask == AskFor::Reason ? from : day);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    SortByGradeChoice = DlgItem_GetCheck(byGrade);
    if (hit == Cancel) return {};
    if (fields.Accept(hit, options) && hit == OK) break;
  }
  Days_PutInOrder(options.beginDay, options.endDay, calendar);
  return options;
}

std::string markLetters(const PeriodAttendanceRow& row, int period, const char* between) {
  const std::uint8_t attend = row.Attend[period];
  if (!(attend & PeriodMarked)) return "";
  return Fmt("%c%s%c", attend & PeriodAbsent ? 'A' : 'T', between, attend & PeriodExcused ? 'E' : 'U');
}

std::string markAndReason(const PeriodAttendanceRow& row, int period, const char* betweenLetters,
                          const char* beforeReason) {
  const std::string letters = markLetters(row, period, betweenLetters);
  return letters.empty() ? "" : letters + Fmt("%s%2d", beforeReason, row.Reason[period]);
}

void addPeriodColumns(std::vector<ListColumn<MarkedDay>>& columns, const char* betweenLetters,
                      const char* beforeReason) {
  for (int period = 0; period <= LastPeriodNumber; ++period)
    columns.push_back({num(period), 6, Align::Center, [=](const MarkedDay& day) {
                         return markAndReason(day.row, period, betweenLetters, beforeReason);
                       }});
}

void addReasonLegend(Report& report, const Criterion::ReasonFlags& chosen) {
  constexpr int firstAt = 3, apart = 26;
  std::vector<ReportLine> lines;
  for (int place = 0; const int reason : explainedReasons(chosen)) {
    const int at = firstAt + place % ReasonsInALine * apart;
    const std::initializer_list<ReportText> texts{{num(reason), at, Align::Right}, {reasonName(reason), at + 1}};
    if (place++ % ReasonsInALine == 0)
      lines.emplace_back(texts);
    else
      lines.back().texts.insert(lines.back().texts.end(), texts);
  }
  report.onEveryPage([&] { report.foot(lines); });
}

std::string escaped(std::string_view value) {
  std::string text;
  Html_Append(text, value);
  return text;
}

std::string htmlReasonRows(char quote) {
  std::string rows;
  for (int place = 0; const int reason : explainedReasons(Criterion::AllReasons)) {
    if (place++ % ReasonsInALine == 0) rows += place == 1 ? "<tr>\r" : "</tr>\r<tr>\r";
    rows += Fmt("\t<td width=%c25%%%c><div align=%cLeft%c>%d %s</div></td>\r", quote, quote, quote, quote, reason,
                escaped(reasonName(reason)).c_str());
  }
  return rows.empty() ? rows : rows + "</tr>\r";
}

void writeHtmlFile(std::string_view defaultName, std::string_view page) {
  if (const auto file = AskOutputFile(defaultName, "Save HTML file as:"))
    WriteOutputFile(*file, page, "I/O Error.  Error creating HTML file.");
}
}  // namespace periods
