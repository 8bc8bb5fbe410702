// Window: Absent / Tardy Check by class periods.
#include "attendance/count_words.h"
#include "attendance/day_fields.h"
#include "attendance/period_list_dialog.h"
#include "attendance/periods/reports/period_parts.h"
#include "attendance/periods/reports/period_reports.h"
#include "attendance/reason_list.h"
#include "attendance/reports/report_options.h"
#include "platform/alerts.h"
#include "reports/export_format_dialog.h"
#include "staff/teachers_rooms.h"
#include "students/contact_kinds.h"
#include "students/runs/mailing.h"

namespace periods {
namespace {
using Line = std::vector<std::string>;

struct Listed {
  int recordNumber;
  PeriodCounts counts;
  const StudentSummaryRecord& student() const { return MemoryList[recordNumber]; }
};

std::string countWords(const Criterion& c, Plural plural) {
  return CountWords(static_cast<CountedKind>(c.Kind), static_cast<CountedExcuse>(c.ExcusedChoice), plural);
}

std::optional<Criterion> PeriodAbsentTardyCheckDialog(const SchoolCalendar& calendar) {
  enum : ItemId { byGrade = 1001, allReasons = 1063, noReasons, from = 1101, to, number, noun = 2501, list = 2601 };
  const DlgScope dialog(173);
  Line periods{"All"};
  for (int period = 0; period <= LastPeriodNumber; ++period) periods.push_back(num(period));
  Fields<Criterion> fields({Field_Day(from, 2503, &Criterion::FromDay, calendar, 1, Weekday::Whole),
                            Field_Day(to, 2504, &Criterion::ToDay, calendar, calendar.today(), Weekday::Whole),
                            Field_Radio(2401, 2, &Criterion::Kind), Field_Radio(2403, 3, &Criterion::ExcusedChoice),
                            Field_Count(number, &Criterion::NumberValue),
                            Field_Choice(2703, &Criterion::SectionChoice, periods),
                            Field_Choice(2704, &Criterion::LessGreaterChoice, {"<=", ">="}),
                            Field_Choice(2706, &Criterion::TotalChoice, {"total", "for a period"})});
  Criterion c{.ToDay = calendar.today()};
  fields.Show(c);
  ReasonList reasons({list, allReasons, noReasons}, c.Reasons);
  DlgItem_SetCheck(byGrade, SortByGradeChoice);
  DlgItem_SelectText(from);
  Win_Show(dialog);
  for (;;) {
    DlgItem_SetText(noun, countWords(c, c.NumberValue > 1 || c.NumberValue == 0 ? Plural::Yes : Plural::No));
    const ItemId hit = Dlg_Modal();
    SortByGradeChoice = DlgItem_GetCheck(byGrade);
    if (hit == Cancel) return {};
    reasons.Accept(hit);
    if (fields.Accept(hit, c) && hit == OK) break;
  }
  c.putInOrder();
  c.Reasons = reasons.selected();
  return c;
}

bool meets(const Criterion& c, int count) {
  return c.LessGreaterChoice == Criterion::AtMost ? count <= c.NumberValue : count >= c.NumberValue;
}

std::vector<int> periodsThatMeet(const Criterion& c, const PeriodCounts& counts) {
  std::vector<int> periods;
  for (int period = 0; period <= LastPeriodNumber; ++period)
    if (c.SectionChoice == Criterion::AllPeriods || c.SectionChoice == Criterion::PeriodZero + period)
      if (meets(c, counts[period])) periods.push_back(period);
  return periods;
}

std::optional<std::vector<Listed>> listedStudents(const Criterion& c) {
  const std::optional<PeriodMarks> marks = PeriodMarks::load();
  if (!marks) return {};
  std::vector<Listed> listed;
  for (int recordNumber = 1; recordNumber < std::ssize(MemoryList); ++recordNumber) {
    const StudentSummaryRecord& student = MemoryList[recordNumber];
    if (!IsActiveGradeStudentInBuilding(student) || !student.IsMember) continue;
    const PeriodCounts counts = PAList_Get(*marks, c, student.StuRefNum);
    if (c.TotalChoice == Criterion::Total ? meets(c, PAList_Total(counts)) : !periodsThatMeet(c, counts).empty())
      listed.push_back({recordNumber, counts});
  }
  std::ranges::sort(listed, SortByGradeChoice ? CompareStudents_GradeName : CompareStudents_Name,
                    &Listed::recordNumber);
  return listed;
}

std::string criteriaText(const Criterion& c) {
  return Fmt("%s %1.1f %s %s", c.LessGreaterChoice == Criterion::AtMost ? "<=" : ">=", c.NumberValue,
             countWords(c, Plural::Yes).c_str(), c.TotalChoice == Criterion::Total ? "total" : "for a period");
}
std::string periodText(const Criterion& c) { return "Period checked: " + PAList_PeriodText(c); }

std::string wholeDays(int periods, int decimals) {
  const double days = LastPeriodNumber ? static_cast<double>(periods) / LastPeriodNumber : 0;
  return Fmt("%.*f", decimals, Num_RoundDecimals(days, decimals));
}

std::vector<Line> fileLinesOf(const Criterion& c, const Listed& listed) {
  const StudentSummaryRecord& student = listed.student();
  Line line{FormatStudentName_LastFirst(student), num(student.StudentID), GradeCodeText(student.Grade)};
  if (c.TotalChoice == Criterion::Total) {
    const int total = PAList_Total(listed.counts);
    for (int period = 0; period <= LastPeriodNumber; ++period) line.push_back(num(listed.counts[period]));
    line.insert(line.end(), {num(total), wholeDays(total - listed.counts[0], 3)});
    return {line};
  }
  std::vector<Line> lines;
  for (const int period : periodsThatMeet(c, listed.counts)) {
    Line& added = lines.emplace_back(line);
    added.insert(added.end(), {num(period), num(listed.counts[period]), wholeDays(listed.counts[period], 3)});
  }
  return lines;
}

std::array<Line, 3> fileHeadings(const Criterion& c, const SchoolCalendar& calendar) {
  Line titles{"Name", "Stu #", "Grade"};
  const bool total = c.TotalChoice == Criterion::Total;
  for (int period = 0; total && period <= LastPeriodNumber; ++period) titles.push_back(Fmt("Per %d", period));
  if (!total) titles.push_back("Period");
  titles.insert(titles.end(), {total ? "Total" : "# of times", "Ave Days"});
  Line days(titles.size() + total), criteria(total ? titles.size() - 2 : 1);
  days.front() = Fmt("Day #%d %s through #%d %s", c.FromDay, attendance::dayText(calendar, c.FromDay).c_str(), c.ToDay,
                     attendance::dayText(calendar, c.ToDay).c_str());
  criteria.front() = criteriaText(c);
  criteria.push_back(periodText(c));
  if (total) criteria.emplace_back();
  return {days, criteria, titles};
}

void writeText(const Criterion& c, const std::vector<Listed>& students, const SchoolCalendar& calendar) {
  const std::optional<ExportFormat> format = SelectExportFormatDialog();
  const auto file = format ? AskOutputFile("Absent-Tardy Check", "Save Text file as:") : std::nullopt;
  if (!file) return;
  std::optional<StudentRun> run;
  std::vector<ListColumn<ContactRecord>> family;
  if (format == ExportFormat::Mailing) {
    run = StudentRun::load(Rows::Contacts);
    if (!run) return;
    family = MailingColumns();
    family.push_back({"Phone", 0, {}, [](const ContactRecord& one) { return GetContactPhoneOfKind(one, HomePhone); }});
  }
  auto [days, criteria, titles] = fileHeadings(c, calendar);
  for (const auto& column : family) {
    days.emplace_back();
    criteria.emplace_back();
    titles.push_back(column.title);
  }
  FileWriter writer(Join::Tab, "\r");
  for (const Line& line : {days, criteria, titles}) writer.add(line);
  for (const Listed& listed : students) {
    const std::vector<ContactRecord> contacts =
        run ? AddresseesOf(run->contacts(), listed.student().StuRefNum) : std::vector<ContactRecord>(1);
    for (const Line& own : fileLinesOf(c, listed))
      for (const ContactRecord& contact : contacts) {
        Line line = own;
        for (const auto& column : family) line.push_back(column.text(contact));
        writer.add(line);
      }
  }
  writer.save(*file, ErrorCreatingTextFile);
}

std::vector<ListColumn<Listed>> printedColumns() {
  const auto shown = [](int count) { return count ? num(count) : "."; };
  std::vector<ListColumn<Listed>> columns{
      {"Stu", 9, Align::Right, [](const Listed& row) { return num(row.student().StudentID); }},
      {"Name", 28, Align::Left, [](const Listed& row) { return FormatStudentName_LastFirst(row.student()); }},
      {"Gr", 3, Align::Right, [](const Listed& row) { return GradeCodeText(row.student().Grade); }}};
  for (int period = 0; period <= LastPeriodNumber; ++period)
    columns.push_back({num(period), 4, Align::Right, [=](const Listed& row) { return shown(row.counts[period]); }});
  columns.push_back({"Tot", 5, Align::Right, [=](const Listed& row) { return shown(PAList_Total(row.counts)); }});
  columns.push_back({"Days", 5, Align::Right, [](const Listed& row) {
                       const int total = PAList_Total(row.counts);
                       return total ? wholeDays(total - row.counts[0], 1) : "";
                     }});
  return columns;
}
}  // namespace
}  // namespace periods

void PeriodAbsentTardyCheckCommand() {
  using namespace periods;
  const auto calendar = loadReasonsAndCalendar();
  const auto c = calendar ? PeriodAbsentTardyCheckDialog(*calendar) : std::nullopt;
  const auto listed = c && LoadForReport() ? listedStudents(*c) : std::nullopt;
  if (!listed) return;
  if (listed->empty()) return WarningBox("No students matched the selection criteria.");
  constexpr int periodAt = 41;
  TableReport<Listed> report(printedColumns(),
                             {.name = "Absent / Tardy  Report",
                              .titles = {attendance::daysText(*calendar, {c->FromDay - 1, c->ToDay - 1}),
                                         {ReportText{criteriaText(*c)}, ReportText{periodText(*c), periodAt}}},
                              .textFile = [&] { writeText(*c, *listed, *calendar); }});
  report.add(*listed);
  addReasonLegend(report, c->Reasons);
  report.preview();
}
