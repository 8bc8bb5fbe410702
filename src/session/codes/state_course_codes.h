#pragma once
// How states identify a course, and the school that provides it.
#include <string>
#include <string_view>

struct TranscriptCourse;

// Iowa's identifier: course, level, credit and sequence, "01001G10011". Elsewhere, one district has its own numbers.
std::string FormatStateCourseId(const TranscriptCourse&);
void SetScedFieldsFromCode(TranscriptCourse&, std::string_view code);  // an invalid code clears them
int ScedSubjectArea(std::string_view code);                            // 0: none
bool IsValidScedSubjectArea(int area);
bool IsValidScedCourseLevel(char level);

int DefaultToStateDistrictNumber(int number);  // 0: the district itself
int MaxInstitutionNumber();
std::string FormatStateInstitutionCode(int number);  // as Iowa and Nebraska file it; empty elsewhere

int ClampCourseOriginationIndex(int code);  // for CourseOrigination_IA; out of range: 1
