#include "forms/student_info/attendance_blocks.h"

#include <algorithm>
#include <utility>

#include "attendance/periods/reason_texts.h"
#include "forms/storage/stored_values.h"
#include "platform/print.h"

namespace forms {
namespace {
using Criterion = PeriodAttendanceCriterion;

constexpr std::pair<SummaryPart, std::int32_t Criterion::*> days[] = {{SummaryBeginDay, &Criterion::FromDay},
                                                                      {SummaryEndDay, &Criterion::ToDay}};
constexpr std::pair<SummaryPart, std::int16_t Criterion::*> choices[] = {
    {SummaryCompare, &Criterion::LessGreaterChoice},
    {SummaryExcused, &Criterion::ExcusedChoice},
    {SummaryPeriod, &Criterion::SectionChoice},
    {SummaryCountBy, &Criterion::TotalChoice}};
constexpr std::array flags = {&Criterion::IncludeSummary, &Criterion::IncludeStudentDetail,
                              &Criterion::OnlyCountFullDays};

// "Absent Excused  Day 12 - 40  Period: 3  Reason(s): 0,3". The reasons' names are in the legend.
std::string describe(const Criterion& c) {
  std::string text = PAList_KindText(c) + " " + PAList_ExcusedText(c) + Fmt("  Day %d - %d", c.FromDay, c.ToDay);
  if (c.SectionChoice != Criterion::AllPeriods) text += "  Period: " + PAList_PeriodText(c);
  if (c.Reasons != Criterion::AllReasons) text += "  Reason(s): " + PAList_ReasonsText(c);
  return text;
}

int lineHeight() { return std::max(PrintJob.lineHeight, Text_GetMetrics().lineHeight()); }

// Lines with a column for each period of the day, one more, and a last one that may be three times as wide.
class PeriodTable {
 public:
  explicit PeriodTable(const Rect& place) : place_(place), y_(place.top), column_(place.width() / (periods_ + 4)) {}

  void text(std::string_view words) {
    Text_Draw(place_.left, y_, Text_TruncateToWidth(place_.width(), words));
    y_ += lineHeight();
  }
  void row(auto&& ofPeriod, std::string_view next, std::string_view last, int lastWidth) {
    for (int n = 0; n < periods_; ++n) cell(n + 1, ofPeriod(static_cast<std::size_t>(n)));
    cell(periods_ + 1, next);
    cell(periods_ + 1 + lastWidth, last);
    y_ += lineHeight();
  }
  void headings(std::string_view next, std::string_view last, int lastWidth) {
    row([](std::size_t period) { return std::to_string(period); }, next, last, lastWidth);
    Rect_Fill({place_.left, y_, place_.right, y_ + static_cast<int>(0.025 * PrintJob.pixelsPerInchY)}, PenBlack);
    gap();
  }
  void gap(int halves = 1) { y_ += halves * lineHeight() / 2; }
  bool hasRoom() const { return y_ + 2 * lineHeight() <= place_.bottom; }  // for a row, and for a note below it
  int periods() const { return periods_; }

 private:
  void cell(int columns, std::string_view words) const {
    Text_Draw(place_.left + columns * column_, y_, words, Align::Right);
  }

  int periods_ = std::clamp<int>(LastPeriodNumber + 1, 1, std::tuple_size_v<PeriodCounts>);
  Rect place_;
  int y_, column_;
};

void drawCounts(PeriodTable& table, const Criterion& c, const PeriodCounts& counts) {
  table.text("Period Attendance Summary:  " + describe(c));
  table.headings("Tot", "Days", 1);
  const auto shown = [](int count) { return count ? std::to_string(count) : "."; };
  const int total = PAList_Total(counts);
  table.row([&](std::size_t period) { return shown(counts[period]); }, shown(total),
            total ? PAList_DaysText(counts) : "", 1);
}

// Every mark with a chosen reason, whether or not the summary counts it.
void drawDays(PeriodTable& table, const Criterion& c, const FormValues& v) {
  table.text("Period Attendance Detail");
  table.headings("Day", "Date", 3);
  for (const PeriodAttendanceRow& day : v.run->marks.of(v.student.summary->StuRefNum, c.FromDay, c.ToDay)) {
    const auto mark = [&](std::size_t period) -> std::string {
      const int code = day.Attend[period], reason = day.Reason[period];
      if (!(code & PeriodMarked) || !c.hasReason(reason)) return ".";
      return Fmt("%c%c %2d", code & PeriodAbsent ? 'A' : 'T', code & PeriodExcused ? 'E' : 'U', reason);
    };
    bool marked = false;
    for (int n = 0; n < table.periods(); ++n) marked = marked || mark(static_cast<std::size_t>(n)) != ".";
    if (!marked) continue;
    if (!table.hasRoom()) return table.text("Additional records cannot be displayed in the space provided.");
    table.row(mark, std::to_string(day.DayNum), v.run->calendar.text(day.DayNum, 3), 3);
  }
}
}  // namespace

bool IsPeriodSummary(const FormItem& item) {
  const SummaryKind* kind = FindSummary(StuInfoForms, item.kind);
  return kind && kind->byPeriod;
}

Criterion CriterionOf(const FormItem& item, int today) {
  const auto& part = item.summary;
  Criterion c{.FromDay = today, .ToDay = today, .Kind = FindSummary(StuInfoForms, item.kind)->counted};
  c.HasFormOptions = true;
  for (const auto& [key, day] : days)
    if (!part[key].empty()) c.*day = NumberOf(part[key]);
  c.putInOrder();
  for (const auto& [key, choice] : choices)
    if (!part[key].empty()) c.*choice = static_cast<std::int16_t>(NumberOf(part[key]));
  c.NumberValue = static_cast<double>(Num_FromDecimal(part[SummaryCount], 2).value_or(0)) / 100;
  for (std::size_t n = 0; n < std::min(flags.size(), part[SummaryFlags].size()); ++n)
    c.*flags[n] = part[SummaryFlags][n] == 'Y';
  if (part[SummaryReasons].size() == c.Reasons.size())
    std::ranges::transform(part[SummaryReasons], c.Reasons.begin(), [](char flag) { return flag == '1'; });
  return c;
}

void SetCriterion(FormItem& item, const Criterion& c) {
  auto& part = item.summary = {};
  for (const auto& [key, day] : days) part[key] = std::to_string(c.*day);
  for (const auto& [key, choice] : choices) part[key] = std::to_string(c.*choice);
  part[SummaryCount] = Fmt("%.1f", c.NumberValue);
  for (const auto flag : flags) part[SummaryFlags] += c.*flag ? 'Y' : 'N';
  const bool byPeriod = IsPeriodSummary(item);  // half days have no reasons, periods need not be full days
  if (byPeriod) part[SummaryFlags].pop_back();
  for (const bool chosen : c.Reasons) part[SummaryReasons] += chosen && byPeriod ? '1' : '0';
}

// "Period Attendance Summary: Absent >=2.0 Excused Day12-40 Per:All Reas:0,3"
std::string AttendanceItem_SurfaceText(const FormItem& item) {
  const Criterion c = CriterionOf(item, 1);
  const char* shown = !c.IncludeStudentDetail ? (c.IncludeSummary ? "Summary" : "")
                      : c.IncludeSummary      ? "Summary and Student Details"
                                              : "Student Details";
  const std::string text =
      Fmt("Attendance %s: %s %s %s Day%s-%s ", shown, PAList_KindText(c).c_str(), PAList_ComparisonText(c).c_str(),
          PAList_ExcusedText(c).c_str(), item.summary[SummaryBeginDay].c_str(), item.summary[SummaryEndDay].c_str());
  if (!IsPeriodSummary(item))
    return "Prints nothing: AM/PM " + text + (c.OnlyCountFullDays ? "Only Count Full Days" : "");
  return "Period " + text + "Per:" + PAList_PeriodText(c) + " Reas:" + PAList_ReasonsText(c);
}

std::vector<Criterion> CriteriaOf(const Form& form, int today) {
  std::vector<Criterion> criteria;
  for (const FormItem& item : form.items)
    if (IsPeriodSummary(item)) criteria.push_back(CriterionOf(item, today));
  std::ranges::stable_sort(criteria, {}, &Criterion::Kind);
  return criteria;
}

void drawPeriodSummary(const FormItem& item, const Rect& text, const FormValues& v) {
  const Criterion c = CriterionOf(item, v.run->today);
  PeriodTable table(text);
  if (c.IncludeSummary) drawCounts(table, c, PAList_Get(v.run->marks, c, v.student.summary->StuRefNum));
  if (c.IncludeSummary && c.IncludeStudentDetail) table.gap(2);
  if (c.IncludeStudentDetail) drawDays(table, c, v);
}

void drawReasonsLegend(const Rect& text, const FormRun& run) {
  constexpr int inALine = 4;
  if (run.criteria.empty()) return;
  const int unit = text.width() / 20;
  for (int place = 0; const int reason : periods::explainedReasons(run.criteria.front().Reasons)) {
    const int x = text.left + unit + place % inALine * (4 * unit + 3 * unit / 4);  // between number and name
    const int y = text.top + place++ / inALine * lineHeight();
    Text_Draw(x, y, std::to_string(reason), Align::Right);
    Text_Draw(x, y, Str_TrimTrailing(Text_TruncateToWidth(4 * unit, " " + periods::reasonName(reason))));
  }
}

}  // namespace forms
