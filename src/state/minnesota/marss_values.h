#pragma once
// Values that Minnesota's files, lists and checks share.
#include <array>
#include <string>

#include "session/school_calendar.h"
#include "sql/tables/Sql_SysInfo.h"
#include "state/minnesota/marss_records.h"
#include "students/runs/student_run.h"

namespace marss {
// Reads names, numbers and grades as they are stored now, even if another user has changed them since the login.
std::optional<StudentRun> loadCurrentStudents(unsigned rows);

// Whether the student went to school here on the first of that month, when the state counts its students. Students who
// were made inactive without a withdrawal never came.
constexpr int March = 3, October = 10;
bool wasMemberOnFirstOf(int month, const RunStudent&, const SchoolCalendar&);

// A status line's Grade: 0 to 3 are KA to KD; after KG come the grades 1 to 12, and 21.
constexpr int GradeEC = 4, GradeHK = 5, GradeKG = 6, Grade21 = 19;
constexpr int gradeIndex(int grade) { return GradeKG + grade; }
// End codes of a line that lasts to the end of the year.
constexpr int graduated = 8, endOfYear = 40;
constexpr int endCodeOfYear(int index) { return index == gradeIndex(12) ? graduated : endOfYear; }
constexpr bool isKindergarten(int index) { return index <= GradeKG && index != GradeEC && index != GradeHK; }
std::string gradeText(int index);                               // "KA", " 7"
std::string gradeText(const MarssStatusLine&);                  // "PS" for a preschool line
const SchoolDataRecord& schoolOf(const StudentSummaryRecord&);  // of the building that the student attends
const SchoolDataRecord& schoolOf(int buildingIndex);
const SchoolDataLine& schoolDataOf(const SchoolDataRecord&, int index);  // empty: there is no such grade

inline bool isPreschool(const MarssStatusLine& line) { return IsStateAidCategory41To45(line.StateAidCategory); }
inline bool hasNoPercent(const MarssStatusLine& line) {
  return line.PercentEnrolled == 998 || line.PercentEnrolled == 999;
}

// True: the line's days are typed by the district, not counted from attendance.
bool hasUncountedAid(const MarssStatusLine&);
inline bool countsDays(const MarssStatusLine& line) { return !hasNoPercent(line) && !hasUncountedAid(line); }

// Which lines a list or a printout shows.
enum class LineKind { Any = 1, Nonresident, SpecialEducation, PostSecondary, AidCategoryNotZero, PercentNot100 };
bool isOfKind(const MarssStatusLine&, LineKind);

int ownDistrict();            // the district's state number
std::string schoolNumber();   // as in file names: "042"; "000" at a district login
std::string reportingUnit();  // the same, after the district and its type: "062501042"
int springYear();             // 18 in 2017-18

constexpr int HighestLanguageCode = 416;
constexpr const char* LanguageCodesText = "Home Primary Language codes must be between 1 and 416.";

bool isMigrant(const GeneralStudentRow&);
bool MarssLine_TitleI(const RunStudent&, const MarssStatusLine&);

inline constexpr std::array RaceAnswers{
    &StudentContactRef::EthnicityHispanic,        &StudentContactRef::EthnicityIndian,
    &StudentContactRef::EthnicityAsian,           &StudentContactRef::EthnicityBlack,
    &StudentContactRef::EthnicityPacificIslander, &StudentContactRef::EthnicityWhite};
}  // namespace marss
