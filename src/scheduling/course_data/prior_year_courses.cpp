#include "scheduling/course_data/prior_year_courses.h"

#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "reports/result_list.h"
#include "session/codes/minnesota_codes.h"
#include "session/course_table.h"
#include "session/login.h"
#include "session/rights.h"
#include "sql/ensure.h"
#include "sql/tables/Sql_DatabaseVersion.h"
#include "sql/tables/last_year.h"

namespace {
using Course = NewCoursesStruct;
constexpr int form = 570;
constexpr ItemId availableText = 2501, notAvailableText = 2502;
constexpr std::size_t longestChangeText = 200;
constexpr DatabaseVersion oldestVersion{0, 1, 1};
constexpr char title[] = "Import Course Data from Prior Year";

struct CourseImportSummary {
  int matching = 0;
  std::vector<std::string> unmatched, updated;  // lines of the two lists
};

template <class T>
bool fillEmpty(T& now, const T& before) {
  if (now != T() || before == T()) return false;
  now = before;
  return true;
}

int fillSections(Course& course, const Course& last) {
  int filled = 0;
  for (CourseSectionRec& now : course.Sections)
    for (const CourseSectionRec& before : last.Sections)
      if (now.IsInUse && before.IsInUse && now.SectionID == before.SectionID)
        filled += fillEmpty(now.InstructionMinutesPerTerm, before.InstructionMinutesPerTerm) +
                  fillEmpty(now.InstructionLanguage, before.InstructionLanguage) +
                  fillEmpty(now.IsMarkingIndicator, before.IsMarkingIndicator) +
                  fillEmpty(now.DeliveryMethod, before.DeliveryMethod);
  return filled;
}

std::string fillCourse(Course& course, Course last) {  // what was filled
  if (Str_Trim(course.ScedCode).empty()) course.ScedCode = {};
  last.ScedCode = Str_Trim(last.ScedCode).empty() ? "" : Str_TrimTrailing(last.ScedCode);
  for (const auto member : {&Course::SequenceNumber, &Course::SequenceLimit})
    if (ClampCourseSequence(last.*member) == 1) last.*member = 0;

  std::string changes;
  const auto fill = [&](const char* name, auto member, const std::string& text) {
    if (fillEmpty(course.*member, last.*member)) changes += Fmt("%s=%s ", name, text.c_str());
  };
  const auto text = [&](const char* name, auto member) { fill(name, member, (last.*member).str()); };
  const auto number = [&](const char* name, auto member) { fill(name, member, std::to_string(last.*member)); };
  text("StateCourseCode", &Course::ScedCode);
  text("LongCourseName", &Course::LongCourseName);
  text("CollegeCode", &Course::CollegeCode);
  text("CollegeCourseCode", &Course::CollegeCourseCode);
  fill("CollegeCreditEarned", &Course::CollegeCreditEarned, Num_DecimalText(last.CollegeCreditEarned, 3));
  number("CourseLevel", &Course::CourseLevel);
  number("StandardAddressed", &Course::StandardAddressed);
  number("Calendar", &Course::Calendar);
  number("AcademicYear", &Course::AcademicYear);
  number("RecordType", &Course::RecordType);
  number("SequenceNumber", &Course::SequenceNumber);
  number("SequenceLimit", &Course::SequenceLimit);
  number("IsGradRequirement", &Course::IsGradRequirement);
  number("IsEndOfCourse", &Course::IsEndOfCourse);
  if (const int filled = fillSections(course, last)) changes += Fmt("SectionFieldsUpdated=%d", filled);
  return changes.size() > longestChangeText ? changes.substr(0, longestChangeText - 3) + "..." : changes;
}

CourseImportSummary ImportCourseDataPriorYear_Copy(const std::vector<Course>& lastYear) {  // into allCourses
  CourseImportSummary summary;
  for (int number = 1; number < CourseCount; ++number) {
    Course& course = allCourses[number];
    if (Str_Trim(lastYear[number].StoredName).empty() || Str_Trim(course.StoredName).empty()) continue;
    if (course.StoredName != lastYear[number].StoredName) {
      summary.unmatched.push_back(Fmt("%03d %s", number, course.StoredName.c_str()));
      continue;
    }
    ++summary.matching;
    if (const std::string changes = fillCourse(course, lastYear[number]); !changes.empty())
      summary.updated.push_back(
          Fmt("Updated course: %03d  %s:  %s", number, course.CourseName.c_str(), changes.c_str()));
  }
  return summary;
}

bool ImportCourseDataPriorYearDialog() {
  const DlgScope dialog(form);
  DlgItem_Hide(StateSelector == Minnesota ? notAvailableText : availableText);
  Win_Show(dialog);
  for (;;)
    if (const ItemId hit = Dlg_Modal(); hit == OK || hit == Cancel) return hit == OK;
}

bool ImportCourseDataPriorYear_CheckVersion() {
  const int year = CurrentSchoolYear - 1;
  SqlErrorList errors;
  DatabaseVersion version;
  const Rc rc = SqlFetchByYear_DatabaseVersion(errors, version, year);
  if (!SqlSucceededOrNoData(rc))
    DisplaySqlError("", errors);
  else if (SqlIsNoData(rc) || !TableExists(names::Courses.made(year, LoggedInBuilding())))
    WarningBox(Fmt("The database has no courses of this building for %d-%d.", year, year + 1));
  else if (DatabaseVersionNewer(oldestVersion, version))
    WarningBox(Fmt("Please update your database to %d.%02d for year %d before importing.", oldestVersion.MajorVersion,
                   oldestVersion.MinorVersion, year));
  else
    return true;
  return false;
}

bool ImportCourseDataPriorYear_Confirm() {
  const int year = CurrentSchoolYear;
  const std::string question = Fmt(
      "This process updates/overwrites the %02d-%02d course directory with the most recent information from the end "
      "of the %02d-%02d school year.  This will import from the current logged in building.  Proceed?",
      year % 100, (year + 1) % 100, (year - 1) % 100, year % 100);
  return Alert_Question(Alert::YesNo, {question}) == Answer::Yes;
}

std::optional<CourseImportSummary> importUnderLock() {
  SqlErrorList errors;
  if (!SqlSucceededOrTold(SqlBackupTable(errors, names::Courses), errors, "Error creating backup.")) return {};
  AllOrNothing importing;
  std::vector<Course> lastYear;
  if (!LockCourseData() || !LoadCourseData() ||
      !InMem_InitLastYearCoursesMem(CurrentSchoolYear, LoggedInBuilding(), lastYear))
    return {};
  std::vector<Course> before = allCourses;
  CourseImportSummary summary = ImportCourseDataPriorYear_Copy(lastYear);
  if (!summary.updated.empty() && WriteCourseData() && importing.keep()) return summary;
  allCourses = std::move(before);
  if (!summary.updated.empty()) WarningBox("An error occurred writing to the course directory file.");
  summary.updated.clear();
  return summary;
}

void show(const CourseImportSummary& summary) {
  ResultList unmatched{.title = title,
                       .text = "Course with no exact match:",
                       .printedTitle = "  Courses not imported due to mismatch (name and number).",
                       .fileName = "ImportCourseDataPriorYear NotImported",
                       .rows = summary.unmatched,
                       .none = "All courses matched up between years."};
  if (!unmatched.rows.empty())
    unmatched.whenShown = [] {
      WarningBox(
          "The listed courses did not have an exact match (name and number) between years and therefore were not "
          "considered for importing.");
    };
  RunResultList(unmatched);
  std::vector<std::string> rows{Fmt("Number of courses in current year: %d", summary.matching),
                                Fmt("Course records with no exact match: %zu", summary.unmatched.size()),
                                Fmt("Updated course records: %zu", summary.updated.size())};
  rows.insert(rows.end(), summary.updated.begin(), summary.updated.end());
  RunResultList({.title = title,
                 .text = "Summary of course import:",
                 .printedTitle = "  Summary of course data import.",
                 .rows = rows});
}
}  // namespace

void ImportCourseDataPriorYear() {
  if (!Login_IsOneSchool() || !ImportCourseDataPriorYearDialog() || StateSelector != Minnesota) return;
  if (!MayChange(Right::StateReporting) || !MayChange(Right::Schedules))
    return WarningBox(
        "Your user account does not have Make Change access to state reporting and/or schedules information.  See "
        "FILE->WHO AM I for more information.");
  if (!ImportCourseDataPriorYear_CheckVersion() || !ImportCourseDataPriorYear_Confirm()) return;
  if (const std::optional<CourseImportSummary> summary = importUnderLock()) show(*summary);
}
