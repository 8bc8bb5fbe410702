#pragma once
// Window: the courses of one year as a list, and "Print Transcript Courses".
#include <optional>
#include <string>
#include <vector>

#include "grades/transcripts/transcript_tables.h"

namespace transcripts {
// None: the user has been told, perhaps that the open year has to be brought up to date first.
std::optional<TranscriptTables> loadCatalogue(int year);
std::string courseName(const TranscriptTables&, int year, int number);          // empty: no such course
bool sortsCoursesByName();                                                      // the workstation's preference
void sortByName(std::vector<int>& numbers, const TranscriptTables&, int year);  // those without a name last
}  // namespace transcripts

void PrintTranscriptCoursesCommand();
