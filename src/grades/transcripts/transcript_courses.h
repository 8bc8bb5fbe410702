#pragma once
// Single courses and grades of a year's catalogue: new ones, copied ones, and writing them.
#include <span>
#include <vector>

#include "sql/tables/Sql_Transcript.h"

// Courses have the state's eight codes before this year, and its course identifier from it on.
constexpr int FirstScedYear = 2010;

// The course table has the numbers below 600; those from 601 on exist on transcripts alone. Before this year it had 255
// courses, and as many for the second semester.
constexpr int FirstYearOf599Courses = 2001;
constexpr IntRange SecondSemesterCourses{301, 555};
std::vector<int> TranscriptCourseNumbers(int year);  // all that a course can have, ascending

TranscriptCourse NewTranscriptCourse(int number, int year);  // nameless; it counts everywhere
// Another building's course under a number of this one. An identifier with a level that the state has not is cleared.
TranscriptCourse CopyImportedTranscriptCourse(int number, const TranscriptCourse& imported);
void ClearScedFields(TranscriptCourse&);

// Of the district that provides the course; the own one when none is stored. Three bytes hold it.
int GetInstitutionNumber(const TranscriptCourse&);
void SetInstitutionNumber(TranscriptCourse&, int number);

// Over the stored ones or as new ones, all or none. False: the user has been told.
bool WriteTranscriptCourses(std::span<const TranscriptCourse>);
bool WriteTranscriptGrades(std::span<const TranscriptGrade>);
