#pragma once
// The open building's courses in memory, with their sections, and the order in which schedules are shown.
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "session/terms.h"
#include "sql/tables/Sql_Courses.h"
#include "sql/tables/Sql_ScheduleGrades.h"
#include "sql/tables/Sql_SysInfo.h"

constexpr int CourseCount = 600;  // numbers run from 1 to 599
constexpr bool IsCourseNumber(int number) { return number >= 1 && number < CourseCount; }
extern std::vector<NewCoursesStruct> allCourses;  // by number; 0 is no course

// These tell the user when they fail. If a table can't be read, allCourses stays as it was.
bool LoadCourseData();
bool ReadCourseDataWithoutSections();  // only the names, as stored
// One user at a time changes courses: lock, load, change allCourses, write.
bool LockCourseData();
bool WriteCourseData();  // all of it or nothing

std::string CourseNameFirstPart(std::string_view stored);  // "ENGLISH 9" from "ENGLISH 9#A": the name that users see
enum class CourseOrder : std::uint8_t { Number, Name, StoredName };
std::vector<int> BuildCourseSortIndex(CourseOrder);  // all numbers; courses without a name come last

struct GradingScale {
  static constexpr std::uint8_t Regular = 0, Raised = 1, Lowered = 2;
};
extern const std::array<const char*, 3> GradingScaleNames;

bool IsYearCourse(int course), IsYrTriCourse(int course);
inline bool IsYearLongCourse(const NewCoursesStruct& course) {  // by semesters or by trimesters
  return IsWholeYear(course.CourseTermType);
}
// The grade from which a course counts. 13: never. 14: in this year's GPA, but never in the cumulative one.
int CreditStartGrade(const NewCoursesStruct&), GpaStartGrade(const NewCoursesStruct&);
struct CumStartGrades {
  int gpa, credit;
};
CumStartGrades GetCumStartGrades(const StuSchedGradesRec&);  // the lowest of a student's courses; 13: none counts

// Sections are numbered from 1 to 60. Any other number means a section that is not in use.
const CourseSectionRec* SectionInUse(int course, int section);  // null: not in use
bool IsSectionActive(int course, int section);                  // in use, with a term and a period
TermType GetSectionTermCode(int course, int section);           // even without a period
std::optional<int> GetSectionTerm(int course, int section), GetSectionPeriod(int course, int section);  // when active
std::optional<int> GetSectionTeacher(int course, int section), GetSectionRoom(int course, int section),
    GetSectionCapacity(int course, int section);  // when in use; capacity 0: no limit
std::string GetSectionTeacherName(int course, int section), GetSectionRoomName(int course, int section);
const TeacherDemographic* GetSectionTeacherIds(int course, int section);  // null: no teacher

// Bit masks, lowest bit first: days of the cycle, terms of the course's family, periods.
std::uint16_t GetSectionDaysMet(int course, int section);  // when active
std::uint16_t GetSectionEligibleTerms(int course, int section), GetSectionEligiblePeriods(int course, int section);
std::uint16_t GetCourseEligibleTerms(int course);  // of all its sections
std::vector<TermType> GetSectionEligibleTermTypes(int course, int section);
TermType CourseTermTypeOfPeriod(int course, int ordinal);  // from 0

// Sorted by term and period: all, or only those of one term.
std::vector<int> ListActiveSectionsSorted(int course, std::optional<int> term = {});
std::vector<int> ListSectionsInUseSorted(int course, std::optional<int> term = {});
using SectionsByTerm = std::array<int, 18>;
SectionsByTerm CountSectionsByTerm(int course);
int CountSectionsInUse(int course);

std::string FormatSectionPeriod(int course, int section);     // "3"; "-": none; "?": not in use
std::string Sect_DaysMetToText(int course, int section);      // the labels of its days: "135"
std::string CourseSectionShortText(int course, int section);  // "ALGEBRA I S1 P3"

struct ScheduleLine {
  std::int16_t Term = 0;
  std::int16_t Course = 0;  // 0: an empty line; 600: study hall
  std::int16_t Period = 0;
  std::int16_t Section = 0;
  std::uint16_t Days = 0;  // days of the cycle, for a line without a section
};
bool ScheduleLineBefore(const ScheduleLine&, const ScheduleLine&);
bool ScheduleTermGroupDiffers(TermType, TermType);  // a ruled line separates them on paper
