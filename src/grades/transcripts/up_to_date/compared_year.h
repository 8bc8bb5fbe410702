#pragma once
// Compares what transcripts and schedules say about the open year. Grades change in the schedules, so their lines
// replace the stored ones. But the transcripts may have grades that the schedules have never had, or have lost.
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "grades/transcripts/transcript_lines.h"
#include "students/runs/student_run.h"

// What only the transcripts know about the open year. A run keeps it, except for what the user lets go.
struct TypedLines {
  std::vector<TranscriptLine> unscheduled;  // stored grades for which the schedule has none
  std::vector<TranscriptLine> recounted;    // the schedule's, but set to count differently than their course
  std::vector<TranscriptLine> replaced;     // stored grades that differ in schedules, or are in another term there
};

namespace transcripts {
using Lines = std::vector<TranscriptLine>;
using CourseNumbers = std::set<int>;

struct StudentYear : TypedLines {
  std::uint32_t student = 0;
  Lines scheduled;
  std::vector<std::size_t> replacedBy;  // the schedule's line for each of `replaced`
  Lines doubled;                        // transfer grades next to which the schedule's grades will count, too
};

struct ComparedYear {
  std::vector<StudentYear> students;
  CourseNumbers reused;  // whose course is not the one on the transcripts
  CourseNumbers others;  // of transfer grades, and of students who have left: a run leaves those lines alone
};
std::optional<ComparedYear> CompareOpenYear(const TranscriptTables&);  // none: the user has been told

// Call it to show transcripts as stored. Tells every user if the transcripts have nothing of the open year. Tells users
// who may read schedules if those have other courses or grades, or if credits or grade values have changed. `rows` has
// the schedules of `students`, which are record numbers.
void TellOfOtherGrades(const TranscriptTables&, const StudentTranscripts&, const StudentRun& rows,
                       std::span<const int> students);

bool isSamePlace(const TranscriptLine&, const TranscriptLine&);         // course and term
TranscriptLine countedAs(const TranscriptLine& other, TranscriptLine);  // with other's GPA and credit marks
std::string offeredName(int course);                                    // in the open year
}  // namespace transcripts
