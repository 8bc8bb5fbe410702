#include "grades/transcripts/credit_check/detail_report.h"

#include "grades/transcripts/credit_check/credit_check.h"
#include "grades/transcripts/transcript_rows.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/login.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/which_students_dialog.h"

namespace creditcheck {
namespace {
using Texts = std::vector<ReportText>;

// In characters from the left margin; numbers and credits end there.
struct Half {
  int year, number, course, term, grade, credit;
};
constexpr Half completed{3, 13, 14, 35, 41, 53}, pending{58, 68, 69, 90, 0, 102};
constexpr int requiredAt = 3, earnedAt = 35, deficientAt = 58, pendingAt = 85;

std::string figure(int thousandths) { return Num_DecimalText(thousandths, 3); }
std::string figure(double credits) { return figure(Thousandths(credits)); }

class StudentPages {
 public:
  StudentPages(Report& report, const TranscriptTables& tables) : report_(report), tables_(tables) {}

  void write(const StudentSummaryRecord& student, const StudentTranscript& transcript,
             const GraduationRequirements& requirements) {
    const CreditCheck check = CreditChecker(tables_, requirements).check(transcript);
    report_.newPage({{{"Name"},
                      {FormatStudentName_Full(student), 6, Align::Left, Bold},
                      {Fmt("Student # %d", student.StudentID), 50},
                      {"Grade " + GradeCodeText(student.Grade), 72},
                      {Fmt("Graduation Year %d", requirements.gradYear), 0, Align::Right}},
                     ReportRule::Double,
                     {{"Completed", completed.course, Align::Left, Underline},
                      {"Pending", pending.course, Align::Left, Underline}}});
    std::span groups(check.groups);
    for (const SubjectArea& area : requirements.areas) {
      writeArea(area, groups.first(area.groups.size()));
      groups = groups.subspan(area.groups.size());
    }
    writeElectives(check.electives);
    writeBase(transcript.base.CreditsEarned);
    writeNonCredit(check.nonCredit);
    report_.together([&] { writeOverall(requirements.gradCredits); });
  }

 private:
  void line(Texts texts, Face face = Plain) {
    ReportLine made("");
    made.texts = std::move(texts);
    for (ReportText& text : made.texts) text.face = face;
    report_.line(std::move(made));
  }

  void beginSection(const std::string& name, ReportRule rule = ReportRule::Light) {
    if (std::exchange(begun_, true)) report_.rule(rule);
    line({{name}}, Bold);
  }

  static void addHeadings(Texts& texts, const Half& half, bool withCredit = true) {
    texts.insert(texts.end(), {{"Year", half.year}, {"Course", half.course}, {"Term", half.term}});
    if (half.grade) texts.push_back({"Grade", half.grade});
    if (withCredit) texts.push_back({"Credit", half.credit, Align::Right});
  }

  void addCourse(Texts& texts, const Half& half, const TranscriptLine& of, std::optional<double> credit) const {
    texts.insert(texts.end(),
                 {{TranscriptYearText(of.Year), half.year},
                  {std::to_string(of.CourseNum), half.number, Align::Right},
                  {.text = LineCourseName(tables_, of), .at = half.course, .chars = half.term - half.course - 1},
                  {LineTermText(of), half.term}});
    if (half.grade) texts.push_back({lineGradeText(tables_, of), half.grade});
    if (credit) texts.push_back({figure(*credit), half.credit, Align::Right});
  }

  void writeCourses(const CreditedLines& lines) {
    Texts headings;
    if (!lines.earnedLines.empty()) addHeadings(headings, completed);
    if (!lines.pendingLines.empty()) addHeadings(headings, pending);
    if (!headings.empty()) line(headings, Underline);
    for (std::size_t n = 0; n < std::max(lines.earnedLines.size(), lines.pendingLines.size()); ++n) {
      Texts row;
      if (n < lines.earnedLines.size())
        addCourse(row, completed, *lines.earnedLines[n], lineCredit(tables_, *lines.earnedLines[n]));
      if (n < lines.pendingLines.size())
        addCourse(row, pending, *lines.pendingLines[n], PendingCredit(tables_, *lines.pendingLines[n]));
      line(row);
    }
    report_.gap(0.3);
    total_.earned += lines.earned;
    total_.pending += lines.pending;
  }

  static Texts earnedTexts(double earned, std::optional<int> required = {}) {
    Texts texts{{"Earned: ", earnedAt}, {figure(earned), completed.credit, Align::Right}};
    if (required) texts.insert(texts.begin(), {"Required: " + figure(*required), requiredAt});
    return texts;
  }

  static void addPending(Texts& texts, double credits) {
    texts.insert(texts.end(), {{"Pending: ", pendingAt}, {figure(credits), pending.credit, Align::Right}});
  }

  void writeSummary(int required, const CreditedLines& sums, double deficiency, Face face) {
    Texts texts = earnedTexts(sums.earned, required);
    if (deficiency != 0) texts.push_back({"Deficient: " + figure(deficiency), deficientAt});
    if (sums.pending != 0) addPending(texts, sums.pending);
    line(texts, face);
  }

  void writeArea(const SubjectArea& area, std::span<const CreditedLines> groups) {
    CreditedLines sums;
    double deficiency = 0;
    for (std::size_t n = 0; n < groups.size(); ++n) {
      const int required = area.groups[n].credits;
      report_.together([&] {
        beginSection(GroupName(area, n), n == 0 ? ReportRule::Black : ReportRule::Light);
        writeCourses(groups[n]);
        writeSummary(required, groups[n], groups[n].deficiency(required), Plain);
      });
      sums.earned += groups[n].earned;
      sums.pending += groups[n].pending;
      deficiency += groups[n].deficiency(required);
    }
    areaDeficiencies_ += deficiency;
    if (groups.size() == 1) return;
    report_.together([&] {
      report_.rule();
      line({{area.name.str() + " Summary"}}, Italic);
      writeSummary(area.credits, sums, deficiency, Italic);
    });
  }

  void writeElectives(const CreditedLines& electives) {
    if (electives.earnedLines.empty() && electives.pendingLines.empty()) return;
    report_.together([&] {
      beginSection("Elective Credit", ReportRule::Black);
      writeCourses(electives);
      Texts texts = earnedTexts(electives.earned);
      if (total_.pending != 0) addPending(texts, electives.pending);
      line(texts);
    });
  }

  void writeBase(double credits) {
    total_.earned += credits;
    if (credits <= 0) return;
    report_.together([&] {
      beginSection("Base Values", ReportRule::Black);
      line(earnedTexts(credits));
    });
  }

  void writeNonCredit(const std::vector<const TranscriptLine*>& lines) {
    if (lines.empty()) return;
    report_.together([&] {
      beginSection("Non-Credit", ReportRule::Black);
      Texts headings;
      addHeadings(headings, completed, false);
      line(headings, Underline);
      for (const TranscriptLine* each : lines) {
        Texts row;
        addCourse(row, completed, *each, {});
        line(row);
      }
    });
  }

  void writeOverall(int required) {
    beginSection("Overall Credit Summary", ReportRule::Double);
    Texts texts = earnedTexts(total_.earned, required);
    const std::pair<const char*, double> figures[] = {{"Overall Credit Deficiency:", total_.deficiency(required)},
                                                      {"Subject Area Credit Deficiencies:", areaDeficiencies_},
                                                      {"Total Credits Pending: ", total_.pending}};
    for (const auto& [label, credits] : figures) {
      if (credits != 0)
        texts.insert(texts.end(), {{label, deficientAt}, {figure(credits), pending.credit, Align::Right}});
      if (!texts.empty()) line(std::exchange(texts, {}));
    }
  }

  Report& report_;
  const TranscriptTables& tables_;
  CreditedLines total_;  // of what has been written: a line in two groups counts twice
  double areaDeficiencies_ = 0;
  bool begun_ = false;
};

struct DetailRun {
  std::optional<Report> report;  // none: nobody can be printed
  bool skippedSome = false;
};

std::optional<DetailRun> writeReport(std::span<const int> students) {
  const std::optional<TranscriptTables> tables = TranscriptTables::load();
  const auto transcripts = tables ? LoadTranscriptsToCheck(*tables, students) : std::nullopt;
  if (!transcripts) return {};
  std::map<int, std::optional<GraduationRequirements>> byGrade;
  DetailRun run;
  Progress progress("Analyzing student transcript records...", static_cast<int>(students.size()), true);
  for (int done = 0; const int number : students) {
    const StudentSummaryRecord& student = MemoryList[number];
    std::optional<GraduationRequirements>& requirements = byGrade[student.Grade];
    if (!requirements) requirements = LoadGradCredReqs(GraduationYearOfGrade(student.Grade));
    if (!requirements || !progress.Set(done++)) return {};
    run.skippedSome = run.skippedSome || requirements->areas.empty();
    if (requirements->areas.empty()) continue;
    if (!run.report) run.report.emplace(ReportDescription{.name = "Credit Check Details for a Student"});
    StudentPages(*run.report, *tables).write(student, transcripts->of(student.StuRefNum), *requirements);
  }
  return run;
}
}  // namespace
}  // namespace creditcheck

void CreditCheckDetail_Run(std::span<const int> recordNumbers) {
  static bool warned = false;  // once is enough, as long as something prints
  const std::optional<creditcheck::DetailRun> run = creditcheck::writeReport(recordNumbers);
  if (!run) return;
  if (run->skippedSome && (!warned || !run->report)) {
    warned = true;
    WarningBox(
        "Credit Check Detail for some students did not print because the graduation requirements are not yet set for "
        "their grade level(s).");
  }
  if (run->report) run->report->preview();
}

void CreditCheckDetailCommand() {
  if (!MayRead(Right::Grades) || !Login_IsOneSchool()) return;
  const std::vector<int> students = WhichStudentsDialog("Credit Check Detail for a Student");
  if (!students.empty()) CreditCheckDetail_Run(students);
}
