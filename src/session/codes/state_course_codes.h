#pragma once
// How states identify a course, and the school that provides it.
#include <string>
#include <string_view>

struct TranscriptCourse;

// Iowa's identifier: course, level, credit and sequence, "01001G10011". One district elsewhere has a number of its own.
std::string FormatStateCourseId(const TranscriptCourse&);
void SetScedFieldsFromCode(TranscriptCourse&, std::string_view code);  // what is no identifier clears them
int ScedSubjectArea(std::string_view code);                            // 0: none
bool IsValidScedSubjectArea(int area);
bool IsValidScedCourseLevel(char level);

int DefaultToStateDistrictNumber(int number);  // the own district for 0
int MaxInstitutionNumber();
std::string FormatStateInstitutionCode(int number);  // as Iowa and Nebraska file it; empty elsewhere

int ClampCourseOriginationIndex(int code);  // of CourseOrigination_IA: 1 for what cannot be one
