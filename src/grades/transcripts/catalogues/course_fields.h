#pragma once
// Window: the fields of a transcript course. The state's codes changed in FirstScedYear, and so did the form.
#include <string>
#include <vector>

#include "platform/fields.h"
#include "sql/tables/Sql_Transcript.h"

namespace transcripts {
struct CourseEdit : TranscriptCourse {
  int thousandths = 0;  // of the weight
  int institution = 0;
  std::string identifier;
  bool operator==(const CourseEdit&) const = default;
};
CourseEdit editOf(const TranscriptCourse&);
TranscriptCourse courseOf(const CourseEdit&);

int courseForm(int year);
std::vector<Field<CourseEdit>> courseFields(int year);

enum class MayEdit {
  Nothing,
  Codes,  // for courses from the course table
  Everything
};
void arrangeCourseFields(const CourseEdit&, MayEdit);  // call after showing them, and after every change
void showCourseName(std::string_view);                 // only the name, while the bar moves
}  // namespace transcripts
