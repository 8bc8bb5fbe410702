// Minnesota's file of its own tests: one line per student and test, with up to 25 named scores.
#include "session/codes/test_codes.h"
#include "session/codes/test_score_names.h"
#include "testscores/import/result_layout.h"

namespace testscores {
namespace {
using Line = ResultLine;
enum Group { Names, Signs, Values, Characters, YesColumns, Remarks };
enum Remark { LearningLocator, TestCode, ScoreCharacter };
constexpr int strands = 25, alternateAssessment = 0, bstGrad = 11, mtell = 57;  // the last three: families
constexpr int strandsOption = 4;

char firstOf(std::string_view text) { return text.empty() ? ' ' : text.front(); }

MNDSRImportRec recordOf(const Line& line) {
  MNDSRImportRec record{.StateStudentID = line.studentId,
                        .TestText = line.testName + line.subject,
                        .DsrTestCode = std::string(line.value(Remarks, TestCode)),
                        .LearningLocator = std::string(line.value(Remarks, LearningLocator)),
                        .Subject = firstOf(line.subject),
                        .RecordScoreChar = firstOf(line.value(Remarks, ScoreCharacter)),
                        .Grade = Num_FromText(line.grade)};
  if (const std::string& text = line.dateText; text.size() == 8)
    record.Date = DateOf(NumberAt(text, 0, 4), NumberAt(text, 4, 2), NumberAt(text, 6, 2));
  record.AnyYesFlag = std::ranges::count(line.values[YesColumns], "Y") > 0;
  record.IsVSCode = record.DsrTestCode.starts_with("VS");
  for (int n = 0; n < strands; ++n) {
    const std::string_view name = line.value(Names, n);
    if (name.empty() || name.substr(1).starts_with(' ')) continue;
    const int value = Num_FromText(line.value(Values, n)) / 10;
    record.Strands.push_back(
        {Str_Trim(name), line.value(Signs, n) == "-" ? -value : value, firstOf(line.value(Characters, n))});
  }
  return record;
}

// The main results are not test scores: they go to the graduation standards.
bool IsMNDSRScoreRequested(const TestKindEntry& kind, const ScoreCodeEntry& score, const ImportOptions& options) {
  if (!options[kind.kind] || !*score.code || GetScoreNumberOfTestCode(score.code) == 0) return false;
  for (int option = 0; const char* name : {"SSCO", "RSCO", "MNPR", "VSS"})
    if (options[option++] && score.name == name) return true;
  return score.isStrand && options[strandsOption];
}

std::string scoreOf(const MNDSRStrand& strand, int family) {
  if (family == alternateAssessment && strand.StrandScoreChar != ' ') return {strand.StrandScoreChar};
  return strand.StrandValue % 10 ? Num_DecimalText(strand.StrandValue, 1) : std::to_string(strand.StrandValue / 10);
}

std::string commentOf(const MNDSRImportRec& record, const MNDSRStrand& strand, int family) {
  constexpr char gap[] = "   ";
  std::string comment = strand.StrandName == "SSCO" || strand.StrandName == "RSCO" ? record.TestText : "";
  if (family != alternateAssessment && strand.StrandScoreChar != ' ')
    Str_AppendTo(comment, gap, Fmt("Score Char:%c", strand.StrandScoreChar));
  const std::string locator = record.LearningLocator.substr(0, record.LearningLocator.find_last_not_of(' ') + 1);
  if ((family == mtell || family == bstGrad) && !locator.empty()) {
    std::string spelledOut = comment;
    Str_AppendTo(spelledOut, gap, "Learning Locator:" + locator);
    if (spelledOut.size() <= decltype(TestScoreRec::TestScoresComment)::Max)
      comment = spelledOut;
    else
      Str_AppendTo(comment, " ", "Learn Loc:" + locator);
  }
  if (record.DsrTestCode != "VS") Str_AppendTo(comment, gap, "Test Code:" + record.DsrTestCode);
  return comment;
}

void interpret(Line& line, const ImportOptions& options) {
  const MNDSRImportRec& record = line.dsr.emplace(recordOf(line));
  line.date = record.Date;
  line.grade = std::to_string(record.Grade);
  const TestKindEntry* kind = FindTestKind(record.TestText);
  for (const MNDSRStrand& strand : record.Strands) {
    const ScoreCodeEntry* score = kind ? FindScoreCode(kind->family, strand.StrandName, record.Subject) : nullptr;
    if (!score)
      line.unknownNames.push_back(Fmt("Unknown MN Test or strand: %s  %c  %s", record.TestText.c_str(), record.Subject,
                                      strand.StrandName.c_str()));
    else if (IsMNDSRScoreRequested(*kind, *score, options))
      line.addScore(score->code, scoreOf(strand, kind->family), commentOf(record, strand, kind->family));
  }
}
}  // namespace

std::optional<ResultLayout> DsrLayout(const std::string&, const TestImportContext& context, ResultFile&) {
  return ResultLayout{.delimiter = '\t',
                      .length = 227,
                      .cells = {{&Line::testName, 1, 10, Cell::Trimmed},
                                {&Line::dateText, 2, 40, Cell::Trimmed},
                                {&Line::subject, 3, 1},
                                {&Line::grade, 10, 4},
                                {&Line::studentId, 18, 14, Cell::Trimmed},
                                {&Line::lastName, 20, 20, Cell::Trimmed},
                                {&Line::firstName, 21, 15, Cell::Trimmed}},
                      .runs = {{YesColumns, 0, 5, 48, 1, 1},
                               {Remarks, LearningLocator, 1, 75, 18, 1},
                               {Remarks, TestCode, 1, 76, 5, 1},
                               {Remarks, ScoreCharacter, 1, 77, 1, 1},
                               {Names, 0, strands, 78, 4, 6},
                               {Signs, 0, strands, 79, 1, 6},
                               {Values, 0, strands, 80, 20, 6},
                               {Characters, 0, strands, 81, 1, 6}},
                      .interpret = [&](Line& line) { interpret(line, context.options); },
                      .noRecords =
                          "The file may contain no records or there is a possible line endings or file formatting "
                          "problem.  Please call QEL."};
}
}  // namespace testscores
