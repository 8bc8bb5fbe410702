#include "grades/transcripts/official/text_files.h"

#include "grades/transcripts/transcript_courses.h"
#include "platform/dialogs.h"
#include "platform/private_file.h"
#include "reports/file_layout.h"
#include "session/codes/state_course_codes.h"
#include "session/codes/test_codes.h"
#include "session/district_rules.h"
#include "students/student_values.h"
#include "testscores/student_scores.h"

namespace {
struct LineRow {
  const StudentSummaryRecord* student;
  TranscriptLine line;
  const TranscriptCourse* course;  // blank if its year has none
};
struct ScoreRow {
  const StudentSummaryRecord* student;
  const TestScoreRec* score;
};

template <class Row>
class Columns : public std::vector<ListColumn<Row>> {
 public:
  void add(const char* title, std::function<std::string(const Row&)> text) {
    this->push_back({title, 0, Align::Left, std::move(text)});
  }
  void addNumberBirthAndSsn(const TranscriptRun& run) {
    add("Student Number", [](const Row& row) { return num(row.student->StudentID); });
    add("Birth date", [](const Row& row) {
      return Fmt("%2d/%02d/%d", row.student->BirthMonth, row.student->BirthDate, row.student->BirthYear);
    });
    add("SSN", [&run](const Row& row) {
      return run.options.includes.socialSecurityNumber ? row.student->SocialSecurityNumber.str() : "";
    });
  }
};

std::string areaOrIdentifier(const LineRow& row) {
  if (row.line.CourseNum == 0) return "";
  if (row.line.Year < FirstScedYear) return num(row.course->CourseArea);
  return row.course->CourseNum ? FormatStateCourseId(*row.course) : "";
}

std::vector<ListColumn<LineRow>> lineColumns(const TranscriptRun& run) {
  using Row = const LineRow&;
  const bool withCourse = District_TranscriptFileHasCourses();
  Columns<LineRow> columns;
  columns.add("First Name", [](Row row) { return row.student->FirstName.str(); });
  columns.add("Last Name", [](Row row) { return row.student->LastName.str(); });
  columns.add("Middle Name", [](Row row) { return row.student->MiddleName.str(); });
  columns.addNumberBirthAndSsn(run);
  columns.add("Grade Level", [](Row row) { return num(row.line.GradeLevel); });
  columns.add("Year", [](Row row) { return TranscriptYearText(row.line.Year); });
  columns.add("Term", [](Row row) { return LineTermText(row.line); });
  columns.add("Course", [](Row row) { return row.course->CourseName.str(); });
  columns.add(withCourse ? "Area" : "Area or SCED", areaOrIdentifier);
  columns.add("Grade", [&run](Row row) { return lineGradeText(run.tables, row.line); });
  columns.add("CreditEarn", [&run](Row row) { return CreditText(lineCredit(run.tables, row.line)); });
  columns.add("Comment", [](Row row) { return row.line.Comment.str(); });
  if (!withCourse) return columns;
  columns.add("CourseNum", [](Row row) { return num(row.line.CourseNum); });
  columns.add("CourseWeight", [](Row row) { return CreditText(row.course->CourseWeight); });
  columns.add("Divisor", [](Row row) { return num(row.course->Divisor); });
  return columns;
}

std::vector<ListColumn<ScoreRow>> scoreColumns(const TranscriptRun& run) {
  using Row = const ScoreRow&;
  Columns<ScoreRow> columns;
  columns.add("Name", [](Row row) { return FormatStudentName_Full(*row.student); });
  columns.addNumberBirthAndSsn(run);
  columns.add("Test Number", [](Row row) { return row.score->Test.str(); });
  columns.add("Test Name", [](Row row) {
    const TestCodeEntry* test = FindTestCode(row.score->Test);
    return test ? test->name : "";
  });
  columns.add("Date", [](Row row) { return FormatTestScoreDate(row.score->Date, row.score->DateType); });
  columns.add("Score", [](Row row) { return row.score->Score.str(); });
  columns.add("Grade", [](Row row) { return row.score->Grade.str(); });
  columns.add("Comment", [](Row row) { return row.score->TestScoresComment.str(); });
  return columns;
}
}  // namespace

void ExportTranscriptText(const TranscriptRun& run) {
  const PrivateFiles privately(run.options.includes.socialSecurityNumber);
  static constexpr TranscriptCourse none;
  std::vector<LineRow> rows;
  for (const int recordNumber : Dlg_Event().alt ? std::vector<int>() : run.students) {
    const RunStudent student = run.rows.at(recordNumber);
    for (const TranscriptLine& line : run.linesOf(student)) {
      const TranscriptCourse* course = lineCourse(run.tables, line);
      rows.push_back({student.summary, line, course ? course : &none});
    }
  }
  WriteTextFile(lineColumns(run), rows, "Transcript TEXT", "\r", IoErrorCreatingTextFile);
}

void ExportTestScoresText(const TranscriptRun& run) {
  const PrivateFiles privately(run.options.includes.socialSecurityNumber);
  std::vector<ScoreRow> rows;
  for (const int recordNumber : run.students) {
    const RunStudent student = run.rows.at(recordNumber);
    for (const TestScoreRec& score : run.scoresOf(student)) rows.push_back({student.summary, &score});
  }
  WriteTextFile(scoreColumns(run), rows, "Test Scores TEXT", "\r", IoErrorCreatingTextFile);
}
