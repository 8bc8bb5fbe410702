#pragma once
// One teacher's file from the outside grade book: a tab-separated line for each student and class. Load the course
// table, the grade values and the students first.
#include <array>
#include <string>
#include <vector>

#include "session/terms.h"

struct TeacherGradeRecord {
  int line;
  std::uint32_t stuRefNum;
  int course, section;
  TermType term;
  std::array<std::uint8_t, 6> grades;  // grade numbers in SentGradeColumns order; 0: none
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
// Stores the grades of the periods that end within `term`. False: none are stored, and the user has been told. Adds a
// problem to the file for each student who is not in the class.
bool PostTeacherGradesFile(TeacherGradesFile&, TermType term);
