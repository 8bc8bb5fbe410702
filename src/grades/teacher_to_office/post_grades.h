#pragma once
// Grades that teachers have sent from their grade books, on their way into the students' schedules.
#include <string>
#include <vector>

#include "grades/vocabulary/grade_columns.h"
#include "session/terms.h"

// Partly, OtherPeriodsOnly: grades of other periods than the chosen one go on waiting.
enum class Posted { NothingWaiting, Yes, Partly, OtherPeriodsOnly, Failed };

// One teacher's waiting rows of the open building and year: the grades of all periods that end within `term` are
// stored and the rows removed, or after a failure, which the user has been told, all of them go on waiting. A row stays
// as long as it has a grade or comment for another period that the student doesn't have yet.
// Waits for students whom another user holds. The course table and the grade values are loaded, and the students are in
// memory. `leftOut` gets a line for each row that was removed with a grade that could not be stored: the student is no
// longer in the class, or no grade has this name.
Posted TeacherToOffice_PostTeacherGrades(int teacher, TermType term, std::vector<std::string>& leftOut);

// A line of `leftOut`: "Left out: A- for Vang, Jo in ART, section 1: not in this class."
std::string TeacherToOffice_LeftOut(const std::string& what, int recordNumber, const std::string& course,
                                    const char* why);

// For whatever else brings teachers' grades.
inline constexpr GradeColumn SentGradeColumns[] = {GradeColumn::SubTerm1, GradeColumn::SubTerm2, GradeColumn::SubTerm3,
                                                   GradeColumn::Exam,     GradeColumn::Term,     GradeColumn::Year};
TermType ColumnGradingPeriod(const NewCoursesStruct&, TermType section, GradeColumn);  // none: it has no such grade
int GradeNumberFromText(std::string_view);  // letter case matters; 0: no grade has this name
