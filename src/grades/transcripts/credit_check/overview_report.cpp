#include "grades/transcripts/credit_check/overview_report.h"

#include "grades/transcripts/credit_check/credit_check.h"
#include "platform/ask_options.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/login.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace creditcheck {
namespace {
using Options = CreditCheckOverviewOptions;
constexpr int form = 329;
constexpr int deficientAt = 46, potentialAt = 66, titleAt = 70, namesAt = 73;  // in characters; the counts end there

struct Shortfall {  // of one requirement
  std::string name;
  int required;
  std::vector<int> deficient, potentiallyDeficient;  // record numbers

  void judge(int student, const CreditedLines& credits) {
    const Standing standing = StandingOf(credits.earned, credits.pending, required);
    if (standing != Standing::Met)
      (standing == Standing::Deficient ? deficient : potentiallyDeficient).push_back(student);
  }
};

std::vector<int> classOf(int gradYear) {
  std::vector<int> students;
  for (int number = 1; number < std::ssize(MemoryList); ++number) {
    const StudentSummaryRecord& student = MemoryList[number];
    if (IsActiveGradeStudentInBuilding(student) && student.IsMember && GraduationYearOfGrade(student.Grade) == gradYear)
      students.push_back(number);
  }
  std::ranges::stable_sort(students, CompareStudents_Name);
  return students;
}

// One for each group, and then one for the total.
std::optional<std::vector<Shortfall>> CreditCheck_AnalyzeStudents(const TranscriptTables& tables,
                                                                  const GraduationRequirements& requirements) {
  if (!MemList_Follow()) return {};
  const std::vector<int> students = classOf(requirements.gradYear);
  const auto transcripts = LoadTranscriptsToCheck(tables, students);
  if (!transcripts) return {};
  std::vector<Shortfall> shortfalls;
  for (const SubjectArea& area : requirements.areas)
    for (std::size_t n = 0; n < area.groups.size(); ++n)
      shortfalls.push_back({GroupName(area, n), area.groups[n].credits});
  shortfalls.push_back({"Overall Credits", requirements.gradCredits});

  const CreditChecker checker(tables, requirements);
  Progress progress("Analyzing student transcript records...", static_cast<int>(students.size()));
  for (int done = 0; const int student : students) {
    progress.Set(done++);
    const CreditCheck check = checker.check(transcripts->of(MemoryList[student].StuRefNum));
    for (std::size_t n = 0; n < check.groups.size(); ++n) shortfalls[n].judge(student, check.groups[n]);
    shortfalls.back().judge(student, check.all);
  }
  return shortfalls;
}

void write(Report& report, const Shortfall& shortfall, const Options& options, Face face) {
  const auto names = [&](const char* title, const std::vector<int>& students) {
    report.heading({Fmt("%s: %s", shortfall.name.c_str(), title), titleAt});  // repeated on each further page
    for (const int student : students) report.line({FormatStudentName_LastFirst(MemoryList[student]), namesAt});
  };
  const std::string potential = options.assumePass ? "" : std::to_string(shortfall.potentiallyDeficient.size());
  report.heading({{shortfall.name, 0, Align::Left, face},
                  {std::to_string(shortfall.deficient.size()), deficientAt, Align::Right},
                  {potential, potentialAt, Align::Right}});
  names("Deficient", shortfall.deficient);
  if (options.assumePass || shortfall.potentiallyDeficient.empty()) return;
  report.gap(0.5);
  names("Potentially Deficient", shortfall.potentiallyDeficient);
}

void PrintCreditCheckOverview(const std::vector<Shortfall>& shortfalls, const Options& options) {
  Report report(
      {.name = "Credit Check Overview",
       .titles = {Fmt("Graduation Year %d", options.gradYear),
                  ReportRule::Double,
                  {{"Subject Area", 0, Align::Left, Underline},
                   {"Deficient", deficientAt, Align::Right, Underline},
                   {options.assumePass ? "" : "Potentially Deficient", potentialAt, Align::Right, Underline}}}});
  for (const Shortfall& group : std::span(shortfalls).first(shortfalls.size() - 1)) {
    if (group.deficient.empty() && (options.assumePass || group.potentiallyDeficient.empty())) continue;
    write(report, group, options, Plain);
    report.rule();
  }
  write(report, shortfalls.back(), options, Bold);
  report.preview();
}

bool CreditCheckOverviewDialog(Options& options) {
  const DlgScope dialog(form);
  return Dlg_AskOptions(dialog,
                        {Field_Choice(2701, &Options::gradYear, GraduationYearTexts(), OpenTranscriptYear()),
                         Field_Check(1001, &Options::assumePass)},
                        options);
}
}  // namespace
}  // namespace creditcheck

void CreditCheckOverview_Run(const CreditCheckOverviewOptions& options) {
  const std::optional<TranscriptTables> tables = TranscriptTables::load();
  const std::optional<GraduationRequirements> requirements = tables ? LoadGradCredReqs(options.gradYear) : std::nullopt;
  if (!requirements) return;
  if (requirements->areas.empty()) WarningBox("There are no subject areas defined for the specified graduation year.");
  if (requirements->gradCredits <= 0)
    WarningBox("The total credits required for graduation has not been defined for the specified graduation year.");
  if (const auto shortfalls = creditcheck::CreditCheck_AnalyzeStudents(*tables, *requirements))
    creditcheck::PrintCreditCheckOverview(*shortfalls, options);
}

void CreditCheckOverviewCommand() {
  CreditCheckOverviewOptions options{OpenTranscriptYear()};
  if (MayRead(Right::Grades) && Login_IsOneSchool() && creditcheck::CreditCheckOverviewDialog(options))
    CreditCheckOverview_Run(options);
}
