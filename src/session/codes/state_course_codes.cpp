#include "session/codes/state_course_codes.h"

#include "platform/text.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "sql/tables/Sql_Transcript.h"

namespace {
bool IsIdentifier(std::string_view code) { return StateSelector == Iowa && code.size() == 11; }
}  // namespace

std::string FormatStateCourseId(const TranscriptCourse& course) {
  if (StateSelector != Iowa) return District_HasSubjectAreaCodes() ? std::to_string(course.CourseDescription) : "";
  const std::string_view level = course.ScedCourseLevel;
  if (level.empty() || Str_UpperCopy(level) < "A" || Str_UpperCopy(level) > "Z") return "";
  return Fmt("%05d%c%05d", course.CourseDescription, level[0], course.AvailableCreditAndSequence);
}

void SetScedFieldsFromCode(TranscriptCourse& course, std::string_view code) {
  const bool whole = IsIdentifier(code);
  const bool own = StateSelector != Iowa && District_HasSubjectAreaCodes() && code.size() <= 2;
  course.SchoolingLevel = " ";
  course.ScedCourseLevel = whole ? code.substr(5, 1) : " ";
  course.CourseDescription = static_cast<std::int16_t>(whole || own ? Num_FromText(code.substr(0, 5)) : 0);
  course.AvailableCreditAndSequence = whole ? Num_FromText(code.substr(6)) : 0;
}

int ScedSubjectArea(std::string_view code) { return IsIdentifier(code) ? Num_FromText(code.substr(0, 2)) : 0; }
bool IsValidScedSubjectArea(int area) { return area >= 1 && area <= 22; }

bool IsValidScedCourseLevel(char level) {
  return std::string_view(StateSelector == Iowa ? "BEGHCLSX" : "BEGH").find(level) != std::string_view::npos;
}

int DefaultToStateDistrictNumber(int number) { return number ? number : Num_FromText(StateDistrictNumberText); }
int MaxInstitutionNumber() { return StateSelector == Iowa ? 99'999'999 : StateSelector == Nebraska ? 999'999 : 0; }

std::string FormatStateInstitutionCode(int number) {
  if (StateSelector == Nebraska) return Fmt("%06d", number).substr(0, 6);
  if (StateSelector != Iowa) return "";
  return Fmt(number <= 9999 ? "%04d0000" : number <= 999999 ? "%06d" : "%08d", number).substr(0, 8);
}

int ClampCourseOriginationIndex(int code) { return code < 1 || code > 81 ? 1 : code; }
