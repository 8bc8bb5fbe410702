#pragma once
// Creates, copies and writes single courses and grades of a year's catalog.
#include <span>
#include <vector>

#include "sql/tables/Sql_Transcript.h"

// Courses have the state's eight codes before this year, and its course identifier from this year on.
constexpr int FirstScedYear = 2010;

// The course table has the numbers below 600; those from 601 on exist only on transcripts. Before this year it had 255
// courses, and as many for the second semester.
constexpr int FirstYearOf599Courses = 2001;
constexpr IntRange SecondSemesterCourses{301, 555};
std::vector<int> TranscriptCourseNumbers(int year);  // all possible course numbers, ascending

TranscriptCourse NewTranscriptCourse(int number, int year);  // nameless; it counts everywhere
// Copies another building's course to a number here. Clears an identifier with a level that the state doesn't have.
TranscriptCourse CopyImportedTranscriptCourse(int number, const TranscriptCourse& imported);
void ClearScedFields(TranscriptCourse&);

// The number of the district that provides the course; our own if none is stored. It takes three bytes.
int GetInstitutionNumber(const TranscriptCourse&);
void SetInstitutionNumber(TranscriptCourse&, int number);

// Replace stored ones or add new ones, all or none. False: the user has been told.
bool WriteTranscriptCourses(std::span<const TranscriptCourse>);
bool WriteTranscriptGrades(std::span<const TranscriptGrade>);
