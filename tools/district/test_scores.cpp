// Last spring's tests: the state's in grades 3 to 11, and the ACT of most current seniors. Two files wait to be
// imported: "ACT Results.txt", of this October's juniors, and in Minnesota "MCA Results.txt", which gives last spring's
// tests in detail.
#include "platform/files.h"
#include "reports/file_layout.h"
#include "sample.h"
#include "sql/tables/Sql_Standards.h"
#include "sql/tables/Sql_TestScores.h"
#include "students/records/grad_standards.h"

namespace {
constexpr int firstTestedGrade = 3, lastTestedGrade = 11;
constexpr const char* actTests[] = {"80100201", "80100204"};               // English, mathematics
constexpr const char* iowaTests[] = {"03300201", "03300202", "03300203"};  // reading, vocabulary, spelling

bool addScoresOf(Sample& sample, const StudentsRow& student, std::vector<StandardsBasicRow>& results) {
  const int grade = student.Grade - 1;
  if (grade < firstTestedGrade || grade > lastTestedGrade) return true;
  const Seconds1904 april = Date_RecordToSeconds({static_cast<std::int16_t>(sample.order.year), 4, 12});
  const int ability = sample.random.from(0, 12);
  std::vector<TestScoreRec> scores;
  const auto add = [&](const char* test, int score) {
    scores.push_back({.Date = april, .IsUsed = true, .Test = test});
    scores.back().Grade = std::to_string(grade);
    scores.back().Score = std::to_string(score);
  };
  if (grade == lastTestedGrade && sample.random.percent(75))
    for (const char* test : actTests) add(test, 14 + ability + sample.random.from(0, 6));
  if (sample.order.state == Minnesota) {
    for (const char subject : {'M', 'R'}) {
      const int points = 30 + 3 * ability + sample.random.from(0, 9);
      results.push_back({.StuRefNum = student.StuRefNum,
                         .RecordType = McaRecord,
                         .BasicTest = subject,
                         .BasicResult = static_cast<std::uint8_t>(2 * points - 55),
                         .TestDate = april,
                         .TestScore = static_cast<std::int16_t>(100 * grade + points),
                         .GradeLevel = static_cast<std::int16_t>(grade),
                         .ProfLevel = static_cast<std::int16_t>(*TextToMcaLevel(points < 50 ? "P" : "M")),
                         .TestName = Fmt("MCA-III%c", subject)});
    }
  } else {
    for (const char* test : iowaTests) add(test, 120 + 13 * grade + 4 * ability + sample.random.from(0, 12));
  }
  return scores.empty() || SqlSucceeded(SqlWriteStudent_TestScores(sample.errors, student.StuRefNum, scores));
}

// A student's test in one subject as the state sends it: its scale score, raw score, percentile and strands.
std::vector<std::string> mcaFieldsOf(const StudentsRow& student, const StandardsBasicRow& result) {
  constexpr int fieldsOfLine = 227, firstScore = 78, fieldsOfScore = 6;
  std::vector<std::string> fields(fieldsOfLine);
  const auto put = [&](int field, std::string text) { fields[static_cast<std::size_t>(field - 1)] = std::move(text); };
  const DateTimeFields day = Date_SecondsToRecord(result.TestDate);
  put(1, "MCA-III");
  put(2, Fmt("%04d%02d%02d", day.year, day.month, day.day));
  put(3, {result.BasicTest});
  put(10, Fmt("%02d", result.GradeLevel));
  put(18, student.MarssAlternateID.str());
  put(20, student.LastName.str());
  put(21, student.FirstName.str());
  put(76, "VS");
  put(77, McaLevelToText(result.ProfLevel));

  const bool isMath = result.BasicTest == 'M';
  const int points = result.TestScore % 100;
  const std::pair<const char*, int> scores[] = {{"SSCO", result.TestScore},
                                                {"RSCO", points},
                                                {"MNPR", result.BasicResult},
                                                {isMath ? "NOPS" : "VESS", points / 4},
                                                {isMath ? "ALGS" : "CPSS", points / 3},
                                                {isMath ? "GMS" : "LSS", points / 5}};
  for (int field = firstScore; const auto& [name, score] : scores) {
    put(field, name);
    put(field + 2, std::to_string(100 * score));
    field += fieldsOfScore;
  }
  return fields;
}

bool writeMcaResults(Sample& sample, const std::vector<StandardsBasicRow>& results) {
  std::map<std::uint32_t, const StudentsRow*> students;
  for (const StudentsRow& student : sample.students) students.emplace(student.StuRefNum, &student);
  FileWriter file(Join::Tab);
  for (const StandardsBasicRow& result : results) file.add(mcaFieldsOf(*students.at(result.StuRefNum), result));
  return file.save(sample.order.settings / "MCA Results.txt");
}

bool writeActResults(Sample& sample) {
  constexpr int firstSubject = 261, firstNorm = 773, subjects = 5;  // the last is the composite
  std::string file;
  for (const StudentsRow& student : sample.students) {
    if (!student.IsInUse || student.Grade != lastTestedGrade) continue;
    std::string line =
        Fmt("04%-25s%-16s", Str_UpperCopy(student.LastName).c_str(), Str_UpperCopy(student.FirstName).c_str());
    line.resize(783, ' ');
    line.replace(88, 2, "11").replace(226, 6, Fmt("%04d10", sample.order.year));
    const int ability = sample.random.from(14, 30);
    for (int subject = 0; subject < subjects; ++subject) {
      const int score = ability + (subject < subjects - 1 ? sample.random.from(0, 4) : 2);
      line.replace(firstSubject - 1 + 2 * subject, 2, Fmt("%02d", score));
      line.replace(firstNorm - 1 + 2 * subject, 2, Fmt("%02d", std::min(5 * score - 55, 99)));
    }
    file += line + "\r\n";
  }
  return File_ReportOSError(File_Replace(sample.order.settings / "ACT Results.txt", file));
}
}  // namespace

static bool addTestScores(Sample& sample) {
  AllOrNothing writing;
  std::vector<StandardsBasicRow> results;
  for (const School& school : sample.schools)
    for (const int student : Sample_StudentsOf(sample, school))
      if (!addScoresOf(sample, sample.students[static_cast<std::size_t>(student)], results)) return false;
  if (!SqlSucceeded(SqlInsert_Standards_Basic(sample.errors, results)) || !SqlSucceeded(writing.commit(sample.errors)))
    return false;
  return writeActResults(sample) && (results.empty() || writeMcaResults(sample, results));
}

const SampleStep step{"test scores", {"enrollment"}, addTestScores};
