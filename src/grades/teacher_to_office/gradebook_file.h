#pragma once
// One teacher's file from the outside grade book: a line for each student and class, with tabs. The course table and
// the grade values are loaded, and the students are in memory.
#include <array>
#include <string>
#include <vector>

#include "session/terms.h"

struct TeacherGradeRecord {
  int line;
  std::uint32_t stuRefNum;
  int course, section;
  TermType term;
  std::array<std::uint8_t, 6> grades;  // their numbers, by SentGradeColumns; 0: none
  std::uint8_t comment;
};
struct TeacherGradesFile {
  struct Problem {
    int line;
    std::string text;
  };
  std::vector<TeacherGradeRecord> records;
  std::vector<Problem> problems;
};

TeacherGradesFile ReadTeacherGradesFile(std::string bytes);
// Stores the grades of the periods that end within `term`: all or, and then the user has been told, none. A student who
// is not in the class becomes a problem of the file.
bool PostTeacherGradesFile(TeacherGradesFile&, TermType term);
