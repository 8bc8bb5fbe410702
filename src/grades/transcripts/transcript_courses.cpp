#include "grades/transcripts/transcript_courses.h"

#include "session/codes/state_course_codes.h"

std::vector<int> TranscriptCourseNumbers(int year) {
  std::vector<IntRange> ranges{{1, 599}, {601, 999}};
  if (year < FirstYearOf599Courses) ranges = {{1, 255}, SecondSemesterCourses, {601, 999}};
  std::vector<int> numbers;
  for (const IntRange range : ranges)
    for (int number = range.low; number <= range.high; ++number) numbers.push_back(number);
  return numbers;
}

TranscriptCourse NewTranscriptCourse(int number, int year) {
  TranscriptCourse course{.CourseNum = static_cast<std::int16_t>(number),
                          .Year = static_cast<std::int16_t>(year),
                          .Divisor = 1,
                          .IsCourseInGPA = true,
                          .IsCourseInGCR = true,
                          .IsCourseOnReportCard = true,
                          .CourseSite = 1};
  if (year >= FirstScedYear) ClearScedFields(course);
  return course;
}

TranscriptCourse CopyImportedTranscriptCourse(int number, const TranscriptCourse& imported) {
  TranscriptCourse course = imported;
  course.CourseNum = static_cast<std::int16_t>(number);
  if (course.Year >= FirstScedYear && !IsValidScedCourseLevel(*course.ScedCourseLevel.c_str())) ClearScedFields(course);
  return course;
}

void ClearScedFields(TranscriptCourse& course) { SetScedFieldsFromCode(course, ""); }

int GetInstitutionNumber(const TranscriptCourse& course) {
  return DefaultToStateDistrictNumber(course.CourseSite1 << 16 | course.CourseSite2 << 8 | course.CourseSite3);
}

void SetInstitutionNumber(TranscriptCourse& course, int number) {
  course.CourseSite1 = static_cast<std::uint8_t>(number >> 16);
  course.CourseSite2 = static_cast<std::uint8_t>(number >> 8);
  course.CourseSite3 = static_cast<std::uint8_t>(number);
}

bool WriteTranscriptCourses(std::span<const TranscriptCourse> courses) {
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlSave_Transcript_Courses(errors, courses), errors,
                            "There was a problem writing a Course Transcript record.");
}

bool WriteTranscriptGrades(std::span<const TranscriptGrade> grades) {
  SqlErrorList errors;
  return SqlSucceededOrTold(SqlSave_Transcript_Grades(errors, grades), errors,
                            "There was a problem writing a Transcript Grade record.");
}
