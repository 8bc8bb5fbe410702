#include "scheduling/course_list/directory_files.h"

#include "platform/alerts.h"
#include "platform/joined.h"
#include "reports/file_layout.h"
#include "scheduling/report_options.h"
#include "scheduling/section_texts.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/minnesota_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "session/rights.h"

namespace scheduling {
namespace {
using namespace values;
using Course = NewCoursesStruct;
using Section = CourseSectionRec;

struct FileColumn {
  const char* title;
  DirectoryValue value;
};
using Columns = std::vector<FileColumn>;

std::string subjectArea(const DirectoryRow& row) {
  return Fmt("%d-%s", row.record().SubjectArea, SubjectArea().desc(row.record().SubjectArea).c_str());
}
std::string daysMet(int course, int section) { return cycleDaysText(GetSectionDaysMet(course, section)); }
std::string teacherNumber(int course, int section) { return num(GetSectionTeacher(course, section).value_or(0)); }
std::string roomNumber(int course, int section) { return num(GetSectionRoom(course, section).value_or(0)); }

Columns stateCourseColumns() {
  switch (StateSelector) {
    case Iowa:
      return {{"SCED Code", text(&Course::ScedCode)},
              {"Common Course Number", text(&Course::CommonCourseNumber)},
              {"Accreditation Program Area", code(&Course::AccredProgramArea, AccreditationArea_IA, &CodeList::desc)},
              {"Course Origination", origination}};
    case Minnesota:
      return {{"State Course Code", text(&Course::ScedCode)},
              {"Course Level", code(&Course::CourseLevel, CourseLevel, &CodeList::desc)},
              {"Standard Addressed", code(&Course::StandardAddressed, StandardAddressed, &CodeList::desc)},
              {"Sequence Number", sequence(&Course::SequenceNumber)},
              {"Sequence Limit", sequence(&Course::SequenceLimit)},
              {"College Course Code", text(&Course::CollegeCourseCode)},
              {"College Code", text(&Course::CollegeCode)},
              {"College Course Credits", collegeCredit},
              {"AP Indicator", flag(&Course::IsAp, " ")},
              {"IB indicator", flag(&Course::IsIb, " ")},
              {"Grad Requirement Indicator", flag(&Course::IsGradRequirement, " ")},
              {"End of Course Indicator", flag(&Course::IsEndOfCourse, " ")},
              {"Academic Year", figure(&Course::AcademicYear)},
              {"Calendar", figure(&Course::Calendar)},
              {"Record Type", figure(&Course::RecordType)},
              {"Subject Area", subjectArea},
              {"Perkins TSA", perkinsTest}};
    case Wisconsin:
      return {{"CWCS Course Code", text(&Course::ScedCode)},
              {"Alternative Education Program", code(&Course::AltEdProgram, AltEdProgram_WI)},
              {"Equivalency", code(&Course::Equivalency, CourseEquivalency_WI)},
              {"World Language", code(&Course::WorldLanguage, WorldLanguage_WI)},
              {"Academic Service Learning", flag(&Course::IsAcademicServiceLearning, " ")},
              {"College Course Credits", collegeCredit}};
    default: return {{"State Course Code", text(&Course::ScedCode)}};
  }
}

Columns stateSectionColumns() {
  switch (StateSelector) {
    case Iowa:
      return {{"Delivery Method", ofSection(FormatSectionDeliveryMethodDesc)},
              {"Institution Providing", ofSection(FormatInstitutionProviding)},
              {"FTE for Supplemental Weighting", ofSection(FormatSupplementalFte)}};
    case Minnesota:
      return {{"Instruction Method", ofSection(FormatSectionInstructionMethod)},
              {"Marking Indicator", flag(&Section::IsMarkingIndicator, "N")},
              {"Instruction Minutes Per Term", ofSection(FormatInstructionMinutes)},
              {"Instruction Language", ofSection(FormatInstructionLanguage)}};
    case Nebraska:
      return {{"Controlling District", ofSection(FormatInstitutionProviding)},
              {"Dual Enrollment", code(&Section::DualEnrollCredit, CollegeCredit_WI)}};
    case Wisconsin:
      return {{"Classroom Type", code(&Section::ClassroomType, SingleMultiple_WI)},
              {"Dual Enrollment Credit", code(&Section::DualEnrollCredit, CollegeCredit_WI)},
              {"Distance Education", flag(&Section::IsDistanceEducation, "N")},
              {"Virtual Online Eduction", flag(&Section::IsVirtualOnlineEducation, "N")},  // readers expect this typo
              {"Bilingual ESL", code(&Section::BilingualEsl, BilingualProgram_WI)},
              {"Project Based", flag(&Section::IsProjectBased, "N")},
              {"Academic Service Learning", flag(&Course::IsAcademicServiceLearning, "N")},
              {"PTOE District", text(&Section::PartTimeOpenEnrollmentDistrict)}};
    default: return {};
  }
}

Columns shortCourseColumns(const char* termTitle) {
  return {{"Course Num", number}, {"Course Name", name}, {"Credit", weight}, {termTitle, termFamily}};
}

Columns courseColumns() {
  return Joined<Columns>({shortCourseColumns(StateSelector == Iowa ? "Duration" : "Term Type"),
                          {{"Long Course Name", text(&Course::LongCourseName)}},
                          stateCourseColumns(),
                          {{"Alternate Course ID", text(&Course::AltCourseID)}}});
}

Columns sectionColumns() {
  const Columns common{{"Section ID", ofSection(sectionID)},
                       {"Course Num", number},
                       {"Course Name", name},
                       {"Weight", weight},
                       {"Term", term},
                       {"Period", ofSection(FormatSectionPeriod)},
                       {"Days", ofSection(daysMet)},
                       {"Teacher Num", ofSection(teacherNumber)},
                       {"Teacher Name", ofSection(assignedTeacherName)},
                       {"Room Num", ofSection(roomNumber)},
                       {"Room Name", ofSection(assignedRoomName)}};
  return Joined<Columns>({common, stateSectionColumns(), {{"Duration", termFamily}}});
}

bool writeFile(const char* fileName, const Columns& layout, const std::vector<DirectoryRow>& rows) {
  std::vector<ListColumn<DirectoryRow>> columns;
  for (const FileColumn& column : layout) columns.push_back({column.title, 0, {}, column.value});
  return WriteTextFile(columns, rows, fileName, "\r", IoErrorCreatingTextFile);
}

bool writeFiles(const std::vector<DirectoryRow>& courses, const Columns& ofCourses) {
  std::vector<DirectoryRow> sections;
  for (const DirectoryRow& course : courses)
    std::ranges::copy_if(sectionsOf(course), std::back_inserter(sections), isScheduled);
  const Columns ofTeachers{{"Teacher Num", ofSection(teacherNumber)}, {"Section ID", ofSection(sectionID)}};
  return writeFile("CourseDir.txt", ofCourses, offeredCourses(courses)) &&
         writeFile("SectionList.txt", sectionColumns(), sections) &&
         writeFile("TeachersAndSections.txt", ofTeachers, sections);
}
}  // namespace

void ExportCourseDirectory(const std::vector<DirectoryRow>& courses) {
  if (writeFiles(courses, courseColumns()))
    WarningBox("The Course Data, Section Data, and Teacher-Section files were successfully exported.");
}
}  // namespace scheduling

bool ExportsMenu_CourseDirectory() {
  using namespace scheduling;
  return MayRead(Right::Schedules) && loadCoursesAndTeachers() &&
         writeFiles(directoryOf(CourseOrder::Name, &Course::CourseName), shortCourseColumns("Duration"));
}
