#include "state/minnesota/capture/marss_checks.h"

#include <algorithm>
#include <map>

#include "attendance/special_days.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "session/student_index.h"
#include "state/minnesota/calculation/marss_calculation.h"
#include "students/records/attendance_record.h"
#include "students/records/district_defaults.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace marss {
namespace {
struct Check {
  bool fails;
  std::string finding;
};

void addFindings(std::vector<std::string>& findings, std::initializer_list<Check> checks) {
  for (const Check& check : checks)
    if (check.fails) findings.push_back(check.finding);
}

bool isAnyOf(int value, std::initializer_list<int> values) { return std::ranges::count(values, value) > 0; }

int shortestDay(int grade) {  // minutes, from grade 1 on
  return grade <= gradeIndex(3) ? 300 : grade == gradeIndex(4) ? 330 : 360;
}

bool lacksDays(const MarssStatusLine& line) { return line.MembershipDays == 0 && countsDays(line); }

bool leftDuring(const AttendanceRec& attendance, const MarssStatusLine& line) {
  for (int day = std::max<int>(line.StatusStartDate, 1); day <= std::min<int>(line.StatusEndDate, SchoolDayCount);
       ++day)
    if (!isMemberDay(attendance.AttendanceValue[day - 1])) return true;
  return false;
}

std::vector<MarssStatusLine> linesNow(const RunStudent& student) {
  return linesByAttendance({student.lines.begin(), student.lines.end()}, *student.attendance,
                           BuildingIndexOfNumber(student.summary->DbBuildingNumber));
}

void checkGrade(std::vector<std::string>& findings, const SchoolDataRecord& school, int grade) {
  if (grade == GradeEC || grade == GradeHK) return;
  const SchoolDataLine& data = schoolDataOf(school, grade);
  const int instructional = data.SchoolGradeData03, other = data.SchoolGradeData04, minutes = data.SchoolGradeData05;
  const std::string text = gradeText(grade);
  const char* name = text.c_str();
  addFindings(findings,
              {{instructional == 0 || instructional > 300,
                Fmt("Grade %s - Instructional days in session cannot be 0 and cannot exceed 300.", name)},
               {other == 0 || other > 15,
                Fmt("Grade %s - Noninstructional days in session cannot be 0 and cannot exceed 15.", name)},
               {minutes == 0, Fmt("Grade %s - Length of day can be 0 only for grades EC and HK.", name)},
               {isKindergarten(grade) && minutes < 150,
                Fmt("Grade %s - Length of day for grades KA-KG should not be less than 150 minutes.", name)},
               {!isKindergarten(grade) && minutes < shortestDay(grade),
                Fmt("Length of day for grade %s should not be less than %d minutes.",
                    grade == gradeIndex(4) ? "4" : name, shortestDay(grade))},
               {isKindergarten(grade) && (data.KindergartenIndicator < 'A' || data.KindergartenIndicator > 'H'),
                Fmt("Kindergarten Schedule Indicator must be A, B, C, D, E, F, G, or H for grade %s.", name)}});
}

void checkLine(std::vector<std::string>& findings, const StudentSummaryRecord& student, const MarssStatusLine& line) {
  constexpr int senior = 12;
  const int aid = line.StateAidCategory, grade = line.Grade, location = line.LastLocationOfAttendance;
  const int attended = line.DaysAttended / 10, member = line.MembershipDays;
  const int instructional = schoolDataOf(schoolOf(student), grade).SchoolGradeData03;
  const bool isResident = !isOfKind(line, LineKind::Nonresident), countsDays = !hasNoPercent(line);
  addFindings(
      findings,
      {{aid == 0 && !isResident, "Has aid code of 0, must be resident of reporting district."},
       {aid == 4 && grade != gradeIndex(11) && grade != gradeIndex(12),
        "Has aid code of 4, grade level must be 11 or 12."},
       {aid == 7 && grade < gradeIndex(7), "Has aid code of 7, must be in at least grade 7."},
       {isAnyOf(aid, {1, 3, 4, 5, 7, 11, 12, 13, 18, 19, 20, 21}) && isResident,
        Fmt("Resident and reporting district must be different for aid type %d.", aid)},
       {location == 5 && grade > GradeKG, "Must be in grade KA-KG, EC, or HK for last location code 05."},
       {location == 6 && grade > gradeIndex(1), "Must be in grade KA-KG, EC, HK, or 1 for last location code 06."},
       {countsDays && (attended > member || attended > instructional),
        "Attendance days cannot exceed membership days or instructional days."},
       {line.IsHomeBound && attended >= member,
        "For homebound service 'Yes', attendance days must be less than membership days."},
       {countsDays && member > instructional, "Membership days cannot exceed instructional days."},
       {line.IsPSEOParticipation && grade < gradeIndex(11),
        Fmt("Post secondary program indicator cannot be Yes for a student in grade %s.", gradeText(grade).c_str())},
       {line.StatusEndCode == graduated && student.Grade != senior,
        "Has end code of 08 (graduated), grade level must be 12."},
       {!isPreschool(line) && grade != GradeLevelIndex(student),  // a single line always follows the student
        Fmt("Has a status line in grade %s, and is in grade %s.", Str_Trim(gradeText(grade)).c_str(),
            GradeLevelText(student).c_str())}});
}
}  // namespace

bool HasRaceEthnicity(const RunStudent& student) { return IsRaceSet(*student.contacts); }

bool HasValidHomeLanguage(const RunStudent& student) {
  const int code = Num_FromText(student.general->NativeLanguage);
  return code >= 1 && code <= HighestLanguageCode;
}

std::vector<GradesInUse> gradesInUse(std::span<const RunStudent> students) {
  std::map<int, GradesInUse> schools;
  for (const RunStudent& student : students) {
    const int building = std::max(BuildingIndexOfNumber(student.summary->DbBuildingNumber), 0);
    GradesInUse& inUse = schools[building];
    inUse.building = building;
    for (const MarssStatusLine& line : student.lines) {
      if (isPreschool(line))
        inUse.preschool = true;
      else if (line.Grade < Grade21 && !District_ReportsPreschoolOnly() &&
               !std::ranges::count(inUse.grades, line.Grade))
        inUse.grades.push_back(line.Grade);
    }
  }
  std::vector<GradesInUse> all;
  for (auto& [index, inUse] : schools) {
    std::ranges::sort(inUse.grades);
    all.push_back(std::move(inUse));
  }
  return all;
}

std::vector<std::string> checkSchoolData(const GradesInUse& inUse) {
  std::vector<std::string> findings;
  for (const int grade : inUse.grades) checkGrade(findings, schoolOf(inUse.building), grade);
  return findings;
}

std::vector<std::string> checkDaysInSession(const GradesInUse& inUse) {
  const SchoolDataRecord& school = schoolOf(inUse.building);
  std::vector<std::string> findings;
  for (const int grade : inUse.grades) {
    const int stored = schoolDataOf(school, grade).SchoolGradeData03;
    const int days = DaysInSession(inUse.building, grade, school.YearCapture);
    if (stored && stored != days)  // checkGrade refuses 0 where it is wrong
      findings.push_back(
          Fmt("Grade %s - Instructional days are %d, but Special Days give %d.  Choose Adjust Days in Session.",
              gradeText(grade).c_str(), stored, days));
  }
  return findings;
}

std::vector<std::string> checkNumbersAndBirthDates(std::vector<RunStudent> students) {
  constexpr int yearOfNoDate = 1900;
  constexpr std::size_t digits = 13;
  const auto numberOf = [](const RunStudent& student) { return Str_TrimTrailing(student.summary->MarssAlternateID); };
  std::ranges::stable_sort(students, {}, numberOf);
  std::vector<std::string> findings;
  for (std::size_t n = 0; n < students.size(); ++n) {
    const StudentSummaryRecord& student = *students[n].summary;
    const std::string number = numberOf(students[n]);
    if (student.BirthYear == yearOfNoDate || BirthDateText(student).empty())
      findings.push_back(Fmt("    Student %d : Birth date is missing.", student.StudentID));
    if (number.size() == digits + 1)
      findings.push_back(
          Fmt("    Student %d : MARSS ID is 1 digit too long.  It must be 13 digits.", student.StudentID));
    else if (number.size() != digits)
      findings.push_back(Fmt("    Student %d : MARSS ID must be 13 digits.", student.StudentID));
    if (n + 1 < students.size() && number == numberOf(students[n + 1]))
      findings.push_back(
          Fmt("    Students %d and %d : Duplicate ID numbers.", student.StudentID, students[n + 1].summary->StudentID));
  }
  return findings;
}

std::vector<std::string> checkEnd(const RunStudent& student, const SchoolCalendar& calendar) {
  if (student.summary->IsMember || student.lines.empty() || student.lines.back().StatusEndDate != 0 ||
      wasMemberOnFirstOf(October, student, calendar))
    return {};
  return {Fmt("Has left, and line %zu has no end date.", student.lines.size())};
}

std::vector<std::string> checkDays(const RunStudent& student) {
  const auto daysOf = [](const MarssStatusLine& line) { return std::pair(line.MembershipDays, line.DaysAttended); };
  const bool isLeftOut = student.summary->IsLeftOutOfAttendance;  // if so, any typed days are right
  const std::vector<MarssStatusLine> now = linesNow(student);
  std::vector<std::string> findings;
  for (std::size_t n = 0; n < now.size(); ++n) {
    const MarssStatusLine& line = student.lines[n];
    if (!lacksDays(line) && (isLeftOut || daysOf(line) == daysOf(now[n]))) continue;
    const char* advice = "Calculate attendance again.";
    if (leftDuring(*student.attendance, now[n]))
      advice =
          "End it on the last day before the student left, begin another at the return, and calculate attendance "
          "again.";
    else if (lacksDays(line) && lacksDays(now[n]))
      advice = n == 0 ? "If the student never came, untick State Report in Edit > Edit Student Data."
                      : "Untick In Use for this line, and calculate attendance again.";
    findings.push_back(
        Fmt("Line %zu has %s.  %s", n + 1, lacksDays(line) ? "no membership days" : "outdated day counts", advice));
  }
  return findings;
}

bool awaitsCalculation(const RunStudent& student) {
  const std::vector<MarssStatusLine> now = linesNow(student);
  for (std::size_t n = 0; n < now.size(); ++n)
    if (lacksDays(student.lines[n]) && !lacksDays(now[n]) && !leftDuring(*student.attendance, now[n])) return true;
  return false;
}

std::vector<std::string> checkStatusLines(const RunStudent& student) {
  std::vector<std::string> findings;
  for (const MarssStatusLine& line : student.lines) checkLine(findings, *student.summary, line);
  for (const int code : {8, 9, 11, 40})
    if (std::ranges::count(student.lines, code, &MarssStatusLine::StatusEndCode) > 1)
      findings.push_back("Can have only one of each of the status end codes 08, 09, 11, or 40.");
  return findings;
}

std::vector<std::string> checkOtherWindows(const RunStudent& student, const SchoolCalendar& calendar) {
  const GeneralStudentRow& general = *student.general;
  const auto isInSpecialEducation = [](auto& line) { return isOfKind(line, LineKind::SpecialEducation); };
  const int resident = general.ResidentDistrict;
  const bool isOnSomeLine = std::ranges::count(student.lines, resident, &MarssStatusLine::ResidentDistrictNumber) > 0;
  const char lunch = student.lunch->LunchStatus;
  const std::string firstDay = MissingFirstDay(*student.contacts, *student.attendance, calendar);
  std::vector<std::string> findings;
  addFindings(findings,
              {{general.IsSpecialEducation && std::ranges::none_of(student.lines, isInSpecialEducation),
                "Special education status is below 4; in Edit > Edit Student Data it is ticked."},
               {student.contacts->Migrant && !isMigrant(general),
                "Migrant is not ticked; in Edit > Edit Student Data it is Yes."},
               {(lunch == 'F' || lunch == 'R') && general.MN_EconomicIndicator == 0,
                Fmt("Economic indicator is 0; in food service meals are %s.", lunch == 'F' ? "free" : "reduced")},
               {resident && resident != StudentDataRuleValue() && !isOnSomeLine,
                Fmt("Resident district is on no status line; in Edit > Edit Student Data it is %d.", resident)},
               {!firstDay.empty(), Fmt("The %s is missing; in Edit > Edit Student Data the entry date is %s.",
                                       firstDay.c_str(), Date_ToText(EntryDateOf(*student.contacts)).c_str())}});
  return findings;
}
}  // namespace marss
