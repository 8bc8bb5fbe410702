#include "grades/transcripts/catalogues/grades_window.h"

#include "grades/transcripts/catalogues/catalogue_year.h"
#include "grades/transcripts/cumulative/cumulative_link.h"
#include "grades/transcripts/transcript_courses.h"
#include "grades/transcripts/transcript_lock.h"
#include "grades/vocabulary/grade_values_window.h"
#include "session/read_only.h"

namespace {
constexpr int sizeSlot = 15, incomplete = 1;

std::optional<std::vector<TranscriptGrade>> readGrades(int year) {
  if (!EnsureTranscriptTables()) return {};
  SqlErrorList errors;
  std::vector<TranscriptGrade> grades;
  if (!SqlSucceededOrTold(SqlFetchByYear_Transcript_Grades(errors, year, grades), errors, "")) return {};
  return grades;
}

bool writeGrades(int year, const GradeValueTable& values) {
  std::vector<TranscriptGrade> grades = TranscriptGradesOf(year, values);
  std::erase_if(grades, [](const TranscriptGrade& grade) { return grade.GradeNumber % 100 == 0; });  // no grade
  return WriteTranscriptGrades(grades);
}
}  // namespace

void EditTranscriptGradesCommand() {
  const std::optional<int> year = MayRead(Right::Grades) ? transcripts::SelectSchoolYearDialog() : std::nullopt;
  if (!year) return;
  const bool isOpenYear = year == OpenTranscriptYear();  // whose grades are the building's grade values
  std::string whyReadOnly = ReadOnly_ByRight(Right::Grades, "transcripts");
  if (whyReadOnly.empty() && isOpenYear) whyReadOnly = "This year's grades come from Edit Grade Values.";
  auto stored = readGrades(*year);
  if (!stored) return;
  if (stored->empty() && isOpenYear) return TellToBringUpToDate("Grades");
  GradeValueTable values = TranscriptGradeValues(*stored);
  if (stored->empty()) values[incomplete] = {};

  bool saved = false;
  const auto save = [&](GradeValueTable& edited) {
    auto written = stored;
    const auto write = [&] {
      if (!writeGrades(*year, edited)) return false;
      written = readGrades(*year).value_or(*stored);
      return true;
    };
    const auto read = [&] { return readGrades(*year); };
    const auto show = [&](const std::vector<TranscriptGrade>& theirs) {
      stored = theirs;
      edited = TranscriptGradeValues(theirs);
    };
    if (!SaveTranscriptData(*stored, read, write, show, "these grades")) return false;
    stored = std::move(written);
    saved = true;
    return true;
  };
  grades::EditGradeValues(values, {.title = "Transcript Grades",
                                   .heading = "Transcript Grades for " + TranscriptYearLongText(*year),
                                   .sizeSlot = sizeSlot,
                                   .whyReadOnly = whyReadOnly,
                                   .save = save});
  if (saved) RefreshCumsIfLinked();
}
