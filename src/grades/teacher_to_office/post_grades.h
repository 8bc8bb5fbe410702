#pragma once
// Moves grades that teachers have sent from their grade books into the students' schedules.
#include <string>
#include <vector>

#include "grades/vocabulary/grade_columns.h"
#include "session/terms.h"

// Partly, OtherPeriodsOnly: grades of other periods than the chosen one keep waiting.
enum class Posted { NothingWaiting, Yes, Partly, OtherPeriodsOnly, Failed };

// Handles one teacher's waiting rows of the open building and year: stores the grades of all periods that end within
// `term`, and removes the rows. If that fails, the user has been told and all rows keep waiting. A row also stays while
// it has a grade or comment for another period that the student doesn't have yet.
// Waits for students whom another user has locked. Load the course table, the grade values and the students first.
// `leftOut` gets a line for each removed row with a grade that could not be stored: the student is no longer in the
// class, or no grade has this name.
Posted TeacherToOffice_PostTeacherGrades(int teacher, TermType term, std::vector<std::string>& leftOut);

// A line of `leftOut`: "Left out: A- for Vang, Jo in ART, section 1: not in this class."
std::string TeacherToOffice_LeftOut(const std::string& what, int recordNumber, const std::string& course,
                                    const char* why);

// For other sources of teachers' grades.
inline constexpr GradeColumn SentGradeColumns[] = {GradeColumn::SubTerm1, GradeColumn::SubTerm2, GradeColumn::SubTerm3,
                                                   GradeColumn::Exam,     GradeColumn::Term,     GradeColumn::Year};
TermType ColumnGradingPeriod(const NewCoursesStruct&, TermType section, GradeColumn);  // none: it has no such grade
int GradeNumberFromText(std::string_view);  // letter case matters; 0: no grade has this name
