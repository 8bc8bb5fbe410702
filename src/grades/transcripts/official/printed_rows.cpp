#include "grades/transcripts/official/printed_rows.h"

#include <algorithm>

#include "platform/print.h"
#include "session/codes/test_codes.h"
#include "session/district_rules.h"
#include "students/records/grad_standards.h"
#include "testscores/student_scores.h"

namespace transcripts {
namespace {
using PrintedRows = std::vector<PrintedRow>;
constexpr Align Left = Align::Left, Right = Align::Right;
constexpr int HeadingAt = 9, NameAt = 11;

PrintedRow lineRow(const TranscriptTables& tables, const TranscriptLine& line, bool termBreak) {
  std::string name = LineCourseName(tables, line);
  if (District_HidesStarOfCourse() && name.starts_with('*')) name.erase(0, 1);
  return {{{TranscriptYearText(line.Year), 2},
           {LineTermText(line), 8},
           {std::move(name), NameAt},
           {Str_TrimTrailing(lineGradeText(tables, line)), 30},
           {LineCreditText(tables, line), 39, Right},
           {line.Comment.str(), 40},
           {line.IsTransferGrade ? "Tr" : "", 43.5}},
          termBreak ? PrintedRow::RuleBelow : PrintedRow::Plain};
}

PrintedRow totalsRow(const TotalsTexts& texts) {
  return {{{texts.label, 2},
           {texts.earned, 15, Right},
           {texts.attempted, 23, Right},
           {texts.points, 32, Right},
           {texts.gpa, 39, Right}}};
}

void addComment(PrintedRows& rows, std::string_view comment) {
  rows.push_back({{{"Comment:", 2}}});
  for (const std::string& line : Text_WrapToWidth((ColumnChars - NameAt) * PrintJob.charWidth, comment)) {
    if (rows.back().cells.back().at == NameAt) rows.emplace_back();
    rows.back().cells.push_back({line, NameAt});
  }
}

void addYears(PrintedRows& rows, const TranscriptRun& run, const RunStudent& student,
              std::span<const TranscriptLine> lines) {
  const StudentTranscript& transcript = run.transcriptOf(student);
  const bool hasValues = HasBaseValues(transcript.base);
  for (const TranscriptRow& row : BuildTranscriptRows(lines, hasValues || !transcript.base.BaseComment.empty())) {
    if (!hasValues && (row.kind == TranscriptRow::BaseValues || (row.kind == TranscriptRow::TotalsHeader && !row.year)))
      continue;
    switch (row.kind) {
      case TranscriptRow::Line: rows.push_back(lineRow(run.tables, lines[row.line], row.termBreak)); break;
      case TranscriptRow::YearHeader:
        rows.push_back({{{TranscriptYearLongText(row.year), HeadingAt}}, PrintedRow::YearHeading, 4});
        break;
      case TranscriptRow::TransferNote: rows.push_back({{{"Tr = Transfer Credit", 39, Right}}}); break;
      case TranscriptRow::TotalsHeader:
        rows.push_back(totalsRow({"", "Cred Earned", "Cred Att", "Grade Pts", "GPA"}));
        rows.back().together = 3;
        break;
      case TranscriptRow::YearTotals:
      case TranscriptRow::CumTotals:
      case TranscriptRow::WeightedCum:
      case TranscriptRow::BaseValues:
        rows.push_back(totalsRow(TotalsTextsOf(row, run.tables, transcript, *student.summary)));
        break;
      case TranscriptRow::BaseComment: addComment(rows, transcript.base.BaseComment); break;
      default: rows.emplace_back();
    }
  }
}

void beginSection(PrintedRows& rows, const char* heading, int together = 2) {
  rows.emplace_back();
  rows.push_back(sectionHeading(heading));
  rows.back().together = together;
}

void addTestScores(PrintedRows& rows, std::span<const TestScoreRec> scores) {
  if (!scores.empty()) beginSection(rows, "Test Scores", 3);
  for (const TestScoreRec& score : scores) {
    const TestCodeEntry* test = FindTestCode(score.Test);
    rows.push_back({.cells = {{test ? test->name : "", 2, Left, 37}}, .together = 2});
    rows.push_back({{{FormatTestScoreDate(score.Date, score.DateType), 8},
                     {"Score: " + score.Score.str(), 18},
                     {"Grade: " + score.Grade.str(), 39, Right}}});
  }
}

PrintedRow statusRow(char subject, const char* name, std::span<const StandardsBasicRow> results) {
  std::string status, passedAs;
  for (const StandardsBasicRow& result : results) {
    if (result.BasicTest != subject || !TestResult_Counts(result)) continue;
    const bool passed = TestResult_MeetsStandard(result);
    status = passed ? "Pass" : "Not Pass";
    if (!passed) continue;
    if (result.RecordType == BstRecord) passedAs = BstResultToText(result.BasicResult);
    break;
  }
  return {{{name, 2}, {"- " + status, 9}, {passedAs, 22}}};
}

void addStatusGrid(PrintedRows& rows, std::span<const StandardsBasicRow> results) {
  beginSection(rows, "Grad Assessment Status", 4);
  for (const auto& [subject, name] : {std::pair('R', "Reading"), {'M', "Math"}, {'W', "Writing"}})
    rows.push_back(statusRow(subject, name, results));
}

void addMcaGrid(PrintedRows& rows, std::span<const StandardsBasicRow> results) {
  beginSection(rows, "MCA Tests", 3);
  rows.push_back(
      {{{"Gr", 4}, {"Name", 8}, {"Date", 16}, {"Score", 24}, {"Perc", 29}, {"ProfLev", 34}}, PrintedRow::Underlined});
  for (const StandardsBasicRow& result : results)
    if (result.RecordType == McaRecord)
      rows.push_back({{{std::string(result.BasicTest != 0, result.BasicTest), 2},
                       {std::to_string(result.GradeLevel), 4},
                       {result.TestName.str(), 8, Left, 8},
                       {Date_ToText(result.TestDate), 16},
                       {std::to_string(result.TestScore), 24},
                       {std::to_string(result.BasicResult), 31.5, Right},
                       {McaLevelToText(result.ProfLevel), 34}}});
}

void addActivities(PrintedRows& rows, const TranscriptRun& run, std::span<const StudentActivityRec> activities) {
  const bool commended = run.options.includes.commendations;
  beginSection(rows, "Activities", 3);
  rows.push_back(
      {{{"Activity", 2}, {"Grade", 23, Right}, {commended ? "Commendation" : "", 24}}, PrintedRow::Underlined});
  for (const StudentActivityRec& activity : activities) {
    std::vector<CommendationDef> earned;
    if (commended) earned = CommendationsAmong(run.commendations, activity.CommendationIDs);
    if (earned.empty()) earned.emplace_back();
    for (const CommendationDef& commendation : earned)
      rows.push_back({{{run.activityDefs.nameOf(activity.ActivityID), 2, Left, 18},
                       {activity.Grade.str(), 23, Right},
                       {commendation.CommendationName.str(), 24, Left, 21}}});
  }
}

void addClassRank(PrintedRows& rows, const TranscriptRun& run, const RunStudent& student) {
  PrintedRows ranks;  // none before the term has grades
  const ClassRank rank = run.ranks.of(student.slot);
  const TermType term = run.options.rankTerm;
  const std::string when = term == Term::None ? "Beginning of " + TranscriptYearLongText(OpenTranscriptYear())
                                              : Fmt("End of %s", TermNames[static_cast<std::size_t>(term)]);
  for (const TranscriptRow& row : ClassRankRows(*student.summary)) {
    if (row.kind == TranscriptRow::ClassRank && rank.place > 0)
      ranks.push_back({{{when + Fmt(" Rank - %d/%d  (%d%%)", rank.place, rank.of, rank.percentile()), 2}}});
    if (row.kind == TranscriptRow::WeightedClassRank && rank.of > 0)  // to be filled in by hand
      ranks.push_back({{{when + " Weighted Rank - ", 2}}});
  }
  if (!ranks.empty()) beginSection(rows, "Class Rank");
  std::ranges::move(ranks, std::back_inserter(rows));
}
}  // namespace

PrintedRow sectionHeading(std::string text) { return {{{std::move(text), HeadingAt}}, PrintedRow::SectionHeading}; }

PrintedRow lineColumnHeads() {
  return {
      {{"Year", 2}, {"Term", 6.8}, {"Course", 11.5}, {"Grade", 28}, {"Credit", 39, Right}, {"Cm", 40}, {"Tr", 43.5}},
      PrintedRow::Underlined};
}

std::optional<PrintedRows> printedRowsOf(const TranscriptRun& run, const RunStudent& student) {
  constexpr int firstAssessedGrade = 8;
  const TranscriptIncludes& includes = run.options.includes;
  std::vector<TranscriptLine> lines = run.linesOf(student);
  const bool hasTests = includes.testScores || includes.statusGrid || includes.mcaGrid;
  if (run.options.filter.kind == TranscriptLineFilter::FromGrade && !hasTests &&
      (lines.empty() || lines.front().Year > OpenTranscriptYear()))
    return {};
  std::erase_if(lines, [&](const TranscriptLine& line) { return line.Year < run.options.firstYear; });

  PrintedRows rows;
  addYears(rows, run, student, lines);
  addTestScores(rows, run.scoresOf(student));
  if (includes.statusGrid && student.summary->Grade >= firstAssessedGrade) addStatusGrid(rows, run.resultsOf(student));
  if (includes.mcaGrid) addMcaGrid(rows, run.resultsOf(student));
  if (includes.activities) addActivities(rows, run, run.activitiesOf(student));
  addClassRank(rows, run, student);
  return rows;
}
}  // namespace transcripts
