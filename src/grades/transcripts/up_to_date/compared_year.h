#pragma once
// What transcripts and schedules say of the open year, side by side. Grades change in the schedules, so their lines
// take the place of the stored ones; but the transcripts may know of grades that the schedules have never had, or have
// lost.
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "grades/transcripts/transcript_lines.h"
#include "students/runs/student_run.h"

// What only the transcripts know of the open year. A run keeps it, but for what the user has let go.
struct TypedLines {
  std::vector<TranscriptLine> unscheduled;  // stored grades in whose place the schedule has none
  std::vector<TranscriptLine> recounted;    // the schedule's, but set to count otherwise than their course
  std::vector<TranscriptLine> replaced;     // stored grades that schedules have otherwise, or in another term
};

namespace transcripts {
using Lines = std::vector<TranscriptLine>;
using CourseNumbers = std::set<int>;

struct StudentYear : TypedLines {
  std::uint32_t student = 0;
  Lines scheduled;
  std::vector<std::size_t> replacedBy;  // the schedule's line for each of `replaced`
};

struct ComparedYear {
  std::vector<StudentYear> students;
  CourseNumbers reused;  // which have another course than on the transcripts
  CourseNumbers others;  // of transfer grades, and of students who have left: a run leaves those lines alone
};
std::optional<ComparedYear> CompareOpenYear(const TranscriptTables&);  // none: the user has been told

// For whatever shows transcripts as they are: whoever may read schedules is told that they have other courses or grades
// of the open year, or that these are worth something else by now, and everybody that nothing of it is there. `rows`
// have the schedules of `students`, who are record numbers.
void TellOfOtherGrades(const TranscriptTables&, const StudentTranscripts&, const StudentRun& rows,
                       std::span<const int> students);

bool isSamePlace(const TranscriptLine&, const TranscriptLine&);         // course and term
TranscriptLine countedAs(const TranscriptLine& other, TranscriptLine);  // in the GPA and for credit
std::string offeredName(int course);                                    // in the open year
}  // namespace transcripts
