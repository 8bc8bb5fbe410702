#pragma once
// A student's transcript: one line for each course, term and year, and what a line earns.
#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "grades/transcripts/transcript_tables.h"

struct StudentTranscript {
  TranscriptBase base;
  std::vector<TranscriptLine> lines;  // in the order shown
  bool operator==(const StudentTranscript&) const = default;
};

// By year, then in schedule order. Shown: in one district a year's transfer lines come first.
enum class LineOrder { Shown, Plain };
void SortTranscriptLines(std::vector<TranscriptLine>&, LineOrder = LineOrder::Shown);

// Both loads warn about years without courses. None: the user has been told.
std::optional<StudentTranscript> loadStudentTranscript(const TranscriptTables&, std::uint32_t stuRefNum,
                                                       LineOrder = LineOrder::Shown);

class StudentTranscripts {  // loads many students in two statements
 public:
  // Only these students, by StuRefNum: the building's tables also keep everyone who has ever left.
  static std::optional<StudentTranscripts> load(const TranscriptTables&, std::span<const std::uint32_t> students,
                                                LineOrder = LineOrder::Shown);
  // The same by record numbers of MemoryList.
  static std::optional<StudentTranscripts> loadRecords(const TranscriptTables&, std::span<const int> recordNumbers,
                                                       LineOrder = LineOrder::Shown);
  const StudentTranscript& of(std::uint32_t stuRefNum) const;                             // empty when there is none
  void put(const StudentTranscript& shown) { byStudent_[shown.base.StuRefNum] = shown; }  // as a window shows it

 private:
  std::unordered_map<std::uint32_t, StudentTranscript> byStudent_;
};

const TranscriptCourse* lineCourse(const TranscriptTables&, const TranscriptLine&);  // null: none in its year
// On its course's scale. Null: no course, no grade yet, or a grade that its year doesn't have.
const TranscriptGrade* lineGrade(const TranscriptTables&, const TranscriptLine&);
// Two characters: blanks without a course or a grade, "??" for a grade that its year doesn't have.
std::string lineGradeText(const TranscriptTables&, const TranscriptLine&);

double courseCredit(const TranscriptCourse&);  // of one line: its share of the weight; 0 without a divisor
double lineCredit(const TranscriptTables&, const TranscriptLine&);  // earned if line, course and grade all count

// These tell the user when they fail. A base record without figures and comments is removed.
bool WriteTranscriptBase(const TranscriptBase&);
bool WriteTranscriptLines(std::uint32_t stuRefNum, std::span<const TranscriptLine>);  // replaces all stored ones
