#include "scheduling/course_list/expanded_list.h"

#include "scheduling/schedule_rows.h"
#include "scheduling/section_texts.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/minnesota_codes.h"
#include "session/codes/wisconsin_codes.h"

namespace scheduling {
namespace {
using namespace values;
using Course = NewCoursesStruct;
using Section = CourseSectionRec;

struct Place {
  int at;  // characters from the left margin
  const char* heading;
  DirectoryValue value;
  Align align = Align::Right;
  int chars = 0;  // a longer value is shortened
};
using Places = std::vector<Place>;

// A section takes two lines.
struct Layout {
  int section, term, period;  // where these end in the first line; the teacher follows
  Places first, second;
};

std::string sequenceAndLimit(const DirectoryRow& row) {
  return sequence(&Course::SequenceNumber)(row) + " / " + sequence(&Course::SequenceLimit)(row);
}

std::optional<Layout> layoutOfState() {
  switch (StateSelector) {
    case Iowa:
      return Layout{45,
                    55,
                    65,
                    {{97, "SCED Cd", text(&Course::ScedCode)}},
                    {{37, "Common Crs CD", text(&Course::CommonCourseNumber)},
                     {47, "DelMeth", ofSection(FormatSectionDeliveryMethod)},
                     {57, "APA", code(&Course::AccredProgramArea, AccreditationArea_IA)},
                     {67, "CrsOrig", originationCode},
                     {77, "InstPrCrs", ofSection(FormatInstitutionProviding)},
                     {87, "SuppWgt", ofSection(FormatSupplementalFte)}}};
    case Minnesota:
      return Layout{42,
                    48,
                    55,
                    {{84, "State Crs Cd", text(&Course::ScedCode)},
                     {90, "Level", code(&Course::CourseLevel, CourseLevel)},
                     {99, "Standard", code(&Course::StandardAddressed, StandardAddressed)},
                     {112, "Seq Num/Lim", sequenceAndLimit}},
                    {{14, "Col Crs Cd", text(&Course::CollegeCourseCode)},
                     {23, "Col Code", text(&Course::CollegeCode)},
                     {32, "Col Cred", collegeCredit},
                     {37, "GRI", flag(&Course::IsGradRequirement, "")},
                     {43, "EOCI", flag(&Course::IsEndOfCourse, "")},
                     {51, "AcadYr", figure(&Course::AcademicYear)},
                     {55, "Cal", figure(&Course::Calendar)},
                     {61, "Type", figure(&Course::RecordType)},
                     {63, "Perk_TSA", perkinsTest, Align::Left, 15},
                     {87, "I_Method", ofSection(FormatSectionInstructionMethodCode)},
                     {96, "Mark Ind", flag(&Section::IsMarkingIndicator, "N")},
                     {105, "I_Minutes", ofSection(FormatInstructionMinutes)},
                     {112, "I_Lang", ofSection(FormatInstructionLanguage)}}};
    case Wisconsin:
      return Layout{45,
                    55,
                    65,
                    {{97, "CWCS Crs Cd", text(&Course::ScedCode)},
                     {111, "ClsTyp", code(&Section::ClassroomType, SingleMultiple_WI)}},
                    {{16, "DualEn", code(&Section::DualEnrollCredit, CollegeCredit_WI)},
                     {25, "DistEd", flag(&Section::IsDistanceEducation, "N")},
                     {34, "VrOnEd", flag(&Section::IsVirtualOnlineEducation, "N")},
                     {43, "BilESL", code(&Section::BilingualEsl, BilingualProgram_WI)},
                     {52, "ProjBs", flag(&Section::IsProjectBased, "N")},
                     {61, "AcSrLn", flag(&Course::IsAcademicServiceLearning, "N")},
                     {70, "Equiv", code(&Course::Equivalency, CourseEquivalency_WI)},
                     {79, "WldLang", code(&Course::WorldLanguage, WorldLanguage_WI)},
                     {88, "AltEd", code(&Course::AltEdProgram, AltEdProgram_WI)},
                     {97, "ColCred", collegeCredit},
                     {106, "PTOED", text(&Section::PartTimeOpenEnrollmentDistrict)}}};
    case Nebraska:
      return Layout{45,
                    52,
                    59,
                    {{89, "NSSRS Crs Cd", text(&Course::ScedCode)}},
                    {{99, "CntlDist", ofSection(FormatInstitutionProviding)},
                     {111, "DualEn", code(&Section::DualEnrollCredit, CollegeCredit_WI)}}};
    default: return {};
  }
}

ReportLine lineOf(const Places& places, const DirectoryRow& row) {
  ReportLine line{""};
  for (const Place& place : places) line.texts.push_back({place.value(row), place.at, place.align, Plain, place.chars});
  return line;
}

ReportLine headingsOf(const Places& places) {
  ReportLine line{""};
  for (const Place& place : places) line.texts.push_back({place.heading, place.at, place.align, Bold});
  return line;
}

Report listWithSections(const std::vector<DirectoryRow>& courses, const Layout& layout, ReportDescription description) {
  const Places ofCourse{{3, "#", number}, {5, "Course Name", name, Align::Left}};
  Places first = ofCourse;
  first.insert(first.end(), {{35, "Alt ID", text(&Course::AltCourseID)},
                             {layout.section, "Sect ID", figure(&Section::SectionID)},
                             {layout.term, "Term", term},
                             {layout.period, "Period", ofSection(FormatSectionPeriod)},
                             {layout.period + 2, "Teacher", ofSection(assignedTeacherName), Align::Left}});
  first.insert(first.end(), layout.first.begin(), layout.first.end());

  description.titles.insert(description.titles.end(),
                            {" ", headingsOf(first), headingsOf(layout.second), ReportRule::Black});
  description.setup.bodyPoints = 8;  // for lines of 112 characters
  if (!courses.empty()) description.none.clear();
  Report report(std::move(description));
  for (const DirectoryRow& course : courses) {
    std::vector<DirectoryRow> sections = sectionsOf(course);
    if (sections.empty()) report.line(lineOf(ofCourse, course));
    if (StateSelector == Nebraska && !sections.empty()) sections.erase(sections.begin() + 1, sections.end());
    for (const DirectoryRow& section : sections) {
      if (!isScheduled(section)) continue;
      report.together([&] {
        report.line(lineOf(first, section));
        report.line(lineOf(layout.second, section));
      });
      report.gap(0.25);
    }
  }
  return report;
}
}  // namespace

Report expandedCourseList(const std::vector<DirectoryRow>& courses, ReportDescription description) {
  if (const auto layout = layoutOfState()) return listWithSections(courses, *layout, std::move(description));
  TableReport<DirectoryRow> report({{"#", 3, Align::Right, number},
                                    {"Course Name", 19, Align::Left, name},
                                    {"Long Course Name", 36, Align::Left, text(&Course::LongCourseName)},
                                    {"Alt ID", 12, Align::Right, text(&Course::AltCourseID)},
                                    {"State Crs Cd", 12, Align::Right, text(&Course::ScedCode)}},
                                   std::move(description));
  report.add(courses);
  return report;
}
}  // namespace scheduling
