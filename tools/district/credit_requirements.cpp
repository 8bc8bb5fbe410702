// What the four classes of the high school need to graduate, with the courses of the years that they have been there.
#include "grades/transcripts/graduation_requirements.h"
#include "sample.h"
#include "sql/table.h"
#include "sql/tables/Sql_DefinitionTexts.h"

namespace {
constexpr int freshman = 9, senior = 12, creditsToGraduate = 24;

struct Group {
  double credits;
  std::vector<std::string_view> courses;  // how their names begin
};
struct Area {
  const char *id, *name;
  std::vector<Group> groups;
};
const Area areas[] = {
    {"EN", "English", {{4, {"ENGLISH", "AP ENGLISH", "SPEECH"}}}},
    {"MA", "Mathematics", {{3, {"ALGEBRA I", "GEOMETRY", "PRECALCULUS", "AP CALCULUS", "STATISTICS"}}}},
    {"PE", "Physical Education and Health", {{1, {"PHY ED", "WEIGHTS"}}, {0.5, {"HEALTH"}}}},
    {"SC", "Science", {{1, {"BIOLOGY"}}, {2, {"PHYSICAL SCI", "CHEMISTRY", "PHYSICS", "ANATOMY", "ENVIRONMENT"}}}},
    {"SS",
     "Social Studies",
     {{2, {"US HISTORY", "WORLD HISTORY"}}, {1.5, {"CIVICS", "GOVERNMENT", "ECONOMICS", "PSYCHOLOGY"}}}},
};

GraduationRequirements requirementsOf(int grade, const std::vector<TranscriptCourse>& courses) {
  GraduationRequirements requirements{GraduationYearOfGrade(grade), creditsToGraduate * 1000};
  for (const Area& area : areas) {
    SubjectArea& made = requirements.areas.emplace_back(SubjectArea{area.id, area.name, 0, {}});
    for (const Group& group : area.groups) {
      made.groups.push_back({.credits = static_cast<int>(group.credits * 1000)});
      made.credits += made.groups.back().credits;
      for (const TranscriptCourse& course : courses) {
        const auto begins = [&](std::string_view name) { return course.CourseName.view().starts_with(name); };
        if (course.Year >= OpenTranscriptYear() - (grade - freshman) && std::ranges::any_of(group.courses, begins))
          made.groups.back().courses.push_back({course.CourseNum, course.Year});
      }
    }
  }
  return requirements;
}
}  // namespace

static bool addCreditRequirements(Sample& sample) {
  const auto highSchool = std::ranges::find(sample.schools, senior, &School::highest);
  if (highSchool == sample.schools.end()) return true;
  RegisterBuildingTables(highSchool->number, sample.order.year);
  std::vector<TranscriptCourse> courses;
  if (!SqlSucceeded(SqlFetchByYear_Transcript_Courses(sample.errors, 0, courses))) return false;
  for (int grade = freshman; grade <= senior; ++grade) {
    const GraduationRequirements requirements = requirementsOf(grade, courses);
    const TableName::Switch ofThatYear(names::CreditRequirements,
                                       names::CreditRequirements.made(requirements.gradYear - 1, 0));
    if (!SqlSucceeded(TableOf(names::CreditRequirements)->create(sample.errors)) ||
        !SqlSucceeded(SqlUpdate_CreditRequirements(sample.errors, GradCredReqText(requirements))))
      return false;
  }
  return true;
}

const SampleStep step{"credit requirements", {"transcripts"}, addCreditRequirements};
