#include "state/minnesota/graduation/files/standards_files.h"

#include "platform/dialogs.h"
#include "platform/progress.h"
#include "reports/file_layout.h"
#include "session/session.h"
#include "state/minnesota/graduation/high_standards.h"
#include "state/minnesota/graduation/test_reports/tested_students.h"
#include "state/minnesota/marss_values.h"
#include "students/windows/which_students.h"

namespace graduation {
namespace {
using enum Pad;

struct Record : TestLine {  // for any of the files
  StandardsHighRow standard{};
  std::string_view narrative{};
};
using R = const Record&;

std::string district() { return Fmt("%4s%2s", StateDistrictNumberText.c_str(), DistrictTypeText.c_str()); }

std::string dateText(Seconds1904 date) {
  const DateTimeFields day = Date_SecondsToRecord(date);
  return date ? Fmt("%04d%02d%02d", day.year, day.month, day.day) : "";
}

std::string stateID(R r) { return marssNumber(*r.student); }
std::string name(R r) {
  return r.student->LastName.str() + "," + r.student->FirstName.str() + "," + r.student->MiddleName.str();
}
std::string number(R r) { return num(r.student->StudentID); }
std::string year(R r) { return num(r.year); }
std::string test(R r) { return LetterOf(r); }
std::string testName(R r) { return TestNameOf(r); }
std::string testDate(R r) { return dateText(r.test.TestDate); }
std::string result(R r) { return BstResultToText(r.test.BasicResult); }
std::string score(R r) { return num(r.test.TestScore); }
std::string comment(R r) { return CommentOf(r); }

std::string highResult(R r) {
  const std::string text = HighResultText(r.standard.Result);
  return Str_IsDigits(text) ? "00" + text : text;
}

constexpr FileField<Record> captureFields[] = {
    {1, 9, Left, [](R) { return Fmt("C%02d", marss::springYear()) + district(); }},
    {10, 13, Left, stateID},
    {23, 4, Zeros, year, "graduation standard year"},
    {27, 1, Left, test},
    {28, 2, Right, result},
    {30, 8, Left, testDate},
    {38, 40, Left, name},
    {78, 10, Left, number},
    {88, 5, Zeros, score, "test score"}};
constexpr FileField<Record> basicFields[] = {{1, 9, Left, [](R) { return "TBS" + district(); }},
                                             {10, 13, Left, stateID},
                                             {23, 4, Zeros, year, "graduation standard year"},
                                             {27, 1, Left, test},
                                             {28, 2, Right, result},
                                             {30, 8, Left, testDate},
                                             {38, 20, Left, testName},
                                             {58, 5, Zeros, score, "test score"},
                                             {63, 40, Left, comment},
                                             {103, 40, Left, name},
                                             {143, 10, Left, number}};
constexpr FileField<Record> mcaFields[] = {{1, 9, Left, [](R) { return "TMC" + district(); }},
                                           {10, 13, Left, stateID},
                                           {23, 1, Left, test},
                                           {24, 2, Zeros, [](R r) { return num(r.test.BasicResult); }, "percentile"},
                                           {26, 1, Left, [](R r) { return McaLevelToText(r.test.ProfLevel); }},
                                           {27, 2, Zeros, [](R r) { return num(r.test.GradeLevel); }, "grade level"},
                                           {29, 8, Left, testDate},
                                           {37, 20, Left, testName},
                                           {57, 5, Zeros, score, "test score"},
                                           {62, 40, Left, comment},
                                           {102, 40, Left, name},
                                           {142, 10, Left, number}};
constexpr FileField<Record> highFields[] = {{1, 9, Left, [](R) { return "THS" + district(); }},
                                            {10, 13, Left, stateID},
                                            {23, 4, Zeros, year, "graduation standard year"},
                                            {27, 6, Right, [](R r) { return r.standard.HighStandardNum.str(); }},
                                            {33, 1, Left, [](R r) { return letter(r.standard.Status, ' '); }},
                                            {34, 1, Left, [](R r) { return letter(r.standard.TechRequirement, ' '); }},
                                            {42, 3, Left, highResult},
                                            {45, 8, Left, [](R r) { return dateText(r.standard.TestDate); }},
                                            {53, 40, Left, [](R r) { return r.standard.Comment.str(); }},
                                            {93, 40, Left, name},
                                            {133, 10, Left, number}};
constexpr FileField<Record> narrativeFields[] = {{1, 3, Left, [](R) { return std::string("TCO"); }},
                                                 {4, 40, Left, name},
                                                 {44, 13, Left, stateID},
                                                 {57, 4, Zeros, year, "graduation standard year"},
                                                 {61, 6, Left, [](R) { return district(); }},
                                                 {72, 300, Left, [](R r) { return std::string(r.narrative); }},
                                                 {372, 10, Left, number}};
constexpr FileLayout<Record> CaptureFile{116, captureFields}, BasicFile{161, basicFields}, McaFile{160, mcaFields},
    HighFile{155, highFields}, NarrativeFile{400, narrativeFields};
static_assert(sound(CaptureFile) && sound(BasicFile) && sound(McaFile) && sound(HighFile) && sound(NarrativeFile));

struct StandardsFile {
  std::string name;
  const char *prompt, *progress;
  const FileLayout<Record>& layout;
  std::function<std::vector<Record>(Student)> recordsOf;
};

bool write(const StandardsFile& file, const Students& students) {
  const auto path = AskOutputFile(file.name, file.prompt);
  if (!path) return false;
  FileWriter writer(Join::Fixed);
  {
    Progress progress(file.progress, static_cast<int>(students.size()));
    for (int done = 0; const StudentSummaryRecord* student : students) {
      progress.Set(done++);
      for (R record : file.recordsOf(*student)) writer.add(file.layout, record, NameOf(record));
    }
  }
  return writer.save(*path, "I/O Error.  Error opening file.");
}

std::vector<Record> basicRecordsOf(Student student, const GradResults& results) {
  std::vector<Record> records;
  for (const TestLine& line :
       BasicLinesOf(student, results.year(student.StuRefNum), results.of(student.StuRefNum, BstRecord)))
    records.push_back({line});
  return records;
}

bool isInSchoolYear(Seconds1904 date) {  // August 1 belongs to both years
  const std::int16_t firstMonth = CurrentSchoolYear == 2000 ? 7 : 8,
                     nextYear = static_cast<std::int16_t>(CurrentSchoolYear + 1);
  return date >= Date_RecordToSeconds({CurrentSchoolYear, firstMonth, 1}) &&
         date <= Date_RecordToSeconds({nextYear, 8, 1});
}

bool ExportTFilesDialog(StudentSelection& students) {
  const DlgScope dialog(284);
  WhichItems items = UsualWhichItems;
  items.byAdvisor = false;
  WhichStudents which(items, students);
  Win_Show(dialog);
  which.SelectField();
  for (;;) {
    const ItemId hit = Dlg_Modal();
    which.Accept(hit);
    if (hit == Cancel) return false;
    if (hit == OK && which.Complete()) return true;
  }
}
}  // namespace

void WriteInterdistrictTFiles(Students students) {
  std::erase_if(students, [](const StudentSummaryRecord* student) { return !IsReported(*student); });
  const std::optional<GradResults> tests = LoadResultsToShow();
  const std::optional<HighResults> standards = tests ? HighResults::load() : std::nullopt;
  auto narratives = standards ? LoadAllNarratives() : std::nullopt;
  if (!narratives) return;

  const auto lineOf = [&](Student student) { return TestLine{&student, tests->year(student.StuRefNum)}; };
  const auto basicRecords = [&](Student student) { return basicRecordsOf(student, *tests); };
  const auto mcaRecords = [&](Student student) {
    std::vector<Record> records;
    for (const StandardsBasicRow& row : tests->of(student.StuRefNum, McaRecord))
      records.push_back({{&student, 0, row}});
    return records;
  };
  const auto highRecords = [&](Student student) {
    std::vector<Record> records;
    for (const StandardsHighRow& row : standards->of(student.StuRefNum)) records.push_back({lineOf(student), row});
    return records;
  };
  const auto narrativeRecord = [&](Student student) {
    return std::vector<Record>{{lineOf(student), {}, (*narratives)[student.StuRefNum]}};
  };
  const std::string stem = "T" + district();
  const StandardsFile files[] = {
      {stem + ".BS", "Create BS file named:", "Creating Interdistrict Basic Standards file...", BasicFile,
       basicRecords},
      {stem + ".MC", "Create MCA file named:", "Creating Interdistrict MCA file...", McaFile, mcaRecords},
      {stem + ".HS", "Create HS file named:", "Creating Interdistrict High Standards file...", HighFile, highRecords},
      {stem + ".CO", "Create CO file named:", "Creating Interdistrict Narrative file...", NarrativeFile,
       narrativeRecord}};
  for (const StandardsFile& file : files)
    if (!write(file, students)) return;
}
}  // namespace graduation

void CaptureBasicStandards() {
  using namespace graduation;
  constexpr int firstClass = 2000;
  const std::optional<GradResults> results = LoadResultsToShow();
  if (!results) return;
  const auto isCaptured = [&](Student student) {
    return IsReported(student) && results->year(student.StuRefNum) >= firstClass;
  };
  const auto recordsOf = [&](Student student) {
    std::vector<Record> records = basicRecordsOf(student, *results);
    std::erase_if(records, [](R record) { return !isInSchoolYear(record.test.TestDate); });
    return records;
  };
  write({Fmt("C%s.E%02d", marss::reportingUnit().c_str(), marss::springYear()),
         "Create file named:", "Creating the Basic Standards file...", CaptureFile, recordsOf},
        StudentsWhere(isCaptured, [](int a, int b) { return a < b; }));
}

void ExportGradStandardsTFiles() {
  using namespace graduation;
  StudentSelection selection{.members = false, .keepOrder = true};
  if (!ExportTFilesDialog(selection)) return;
  if (const Students students = StudentsAt(SelectStudents(selection)); !students.empty())
    WriteInterdistrictTFiles(students);
}
