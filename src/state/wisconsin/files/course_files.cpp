// Window: the sections of a semester with their teachers (WCL), and what each student has earned in them (WSL).
#include <algorithm>
#include <cctype>
#include <map>

#include "grades/gpa/gpa.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/progress.h"
#include "reports/grading_period.h"
#include "scheduling/section_tally.h"
#include "session/codes/wisconsin_codes.h"
#include "session/rights.h"
#include "staff/teachers_rooms.h"
#include "state/wisconsin/files/wisconsin_file.h"
#include "state/wisconsin/wisconsin_commands.h"

namespace wisconsin {
namespace {
constexpr Kind courseFile{
    "WCL", SequenceNumber::ISES_ISL, "CW1", "06", "Creating CWCS Course and Teacher File (WCL) file...", "ISL "};
constexpr Kind studentFile{"WSL", SequenceNumber::ISES_ISL, "CW1", "04", "Creating CWCS Student File (WSL) file...",
                           "ISL "};

using Line = std::vector<std::string>;

// The lines of a file, by the building that is reported to the state and by term.
struct Collection {
  TermType semester;
  const StudentRun& run;
  const std::vector<std::int32_t>& buildings;
  std::vector<Student> students = {};  // of the building whose courses are loaded
  std::map<std::pair<std::int32_t, TermType>, std::vector<Line>> lines = {};
};

struct GradedTerm {
  GradeColumn column;
  TermType term;
  int divisor;
  std::string identifier;  // "045.02.S1"
};

// Returns the graded terms within the semester; none if the course has no state code.
std::vector<GradedTerm> gradedTerms(int course, int section, TermType semester) {
  const auto sectionTerm = static_cast<TermType>(GetSectionTerm(course, section).value_or(Term::None));
  if (sectionTerm == Term::None || Str_Trim(allCourses[course].ScedCode).empty()) return {};
  const CountedColumns counted = countedColumns(Counting::ThroughTerm, Term::Sem2, sectionTerm, allCourses[course]);
  std::vector<GradedTerm> terms;
  for (int n = 0; n < counted.count; ++n)
    if (const TermType term = counted.term[n]; TermEndsWithin(semester, term))
      terms.push_back(
          {counted.column[n], term, counted.divisor, Fmt("%03d.%02d.%s", course, section, TermShortNames[term])});
  return terms;
}

// Courses and teachers

std::string CleanCourseTitle_WI(std::string_view name) {
  constexpr std::string_view signs = R"(~`&+-_|[];:\)";
  std::string title = Str_Trim(name);
  std::ranges::replace_if(
      title,
      [&](unsigned char c) { return c > 127 || (!std::isalnum(c) && signs.find(static_cast<char>(c)) == signs.npos); },
      ' ');
  return title;
}

Line teacherLine(int number, int role) {
  const TeacherDemographic& teacher = CurrentAdminInfo->TeacherDemographics.at(number);
  return {"05", TeacherRole_WI().text(role), Str_TrimTrailing(teacher.FileFolder),
          number ? Str_TrimTrailing(teacher.LastName) : "",
          number ? Str_TrimTrailing(CurrentAdminInfo->TeacherFormerLastNames.at(number)) : ""};
}

void addSection(std::vector<Line>& lines, int number, int sectionNumber, const std::string& identifier) {
  const NewCoursesStruct& course = allCourses[number];
  const CourseSectionRec& section = course.Sections[sectionNumber - 1];
  const std::string collegeCredit = CollegeCredit_WI().text(section.DualEnrollCredit);
  lines.push_back({"03", identifier, SingleMultiple_WI().text(section.ClassroomType), collegeCredit,
                   yOrN(section.IsDistanceEducation), yOrN(section.IsVirtualOnlineEducation),
                   BilingualProgram_WI().text(section.BilingualEsl), yOrN(section.IsProjectBased)});
  lines.push_back({"04", course.ScedCode.str(),
                   CleanCourseTitle_WI(collegeCredit == "NA" ? course.CourseName.view() : course.LongCourseName.view()),
                   yOrN(course.IsAcademicServiceLearning), CourseEquivalency_WI().text(course.Equivalency),
                   WorldLanguage_WI().text(course.WorldLanguage), AltEdProgram_WI().text(course.AltEdProgram)});
  lines.push_back(teacherLine(GetSectionTeacher(number, sectionNumber).value_or(0), section.PrimaryTeacherRole));
  const std::pair<int, int> further[] = {{section.AdditionalTeacher1, section.AdditionalTeacherRole1},
                                         {section.AdditionalTeacher2, section.AdditionalTeacherRole2},
                                         {section.AdditionalTeacher3, section.AdditionalTeacherRole3}};
  for (const auto& [teacher, role] : further)
    if (teacher >= 1 && teacher <= 99) lines.push_back(teacherLine(teacher, role));
}

void collectSections(Collection& collection) {
  const std::vector<int> byName = BuildCourseSortIndex(CourseOrder::Name);
  for (const std::int32_t building : collection.buildings) {
    const SectionTally tally = BuildSectionTallyFiltered(collection.run, building);
    for (const int course : byName)
      for (const int section : ListActiveSectionsSorted(course)) {
        if (SectionTally_Get(course, section, tally) == 0) continue;
        for (const GradedTerm& graded : gradedTerms(course, section, collection.semester))
          addSection(collection.lines[{building, graded.term}], course, section, graded.identifier);
      }
  }
}

// Students

std::string GetCompletionStatusText_WI(int grade) {
  if (grade % 100 == 1) return "I";
  const GradeValueRow& value = GradeValueOf(grade);
  const std::string name = Str_TrimTrailing(value.Name);
  if (name == "F" || name == "P") return name;
  const std::string status = GetCompletionStatusCode_WI(value.Name);
  return !status.empty() ? status : value.IsCredit ? "P" : "F";
}

std::string GetGradeEarnedOrValueText_WI(int grade, const NewCoursesStruct& course) {
  constexpr int neverInGpa = 13;
  if (GpaStartGrade(course) == neverInGpa) return "NA";
  const std::string code = GetGradeEarnedCode_WI(GradeValueOf(grade).Name);
  return !code.empty() ? code : Fmt("%0.3f", GetGradeValueByScale(grade, CurrentAdminInfo->SchoolData.GradeScale));
}

std::string creditText(double credit) {  // two thirds are 0.666
  return credit < 1 ? Num_DecimalText(static_cast<int>((credit + 0.000001) * 1000), 3) : Fmt("%0.3f", credit);
}

Line gradeLine(const Student& s, const ScheduleSlot& slot, const GradedTerm& graded, int grade) {
  const NewCoursesStruct& course = allCourses[slot.course];
  const bool earnsCredit = s.summary->Grade >= CreditStartGrade(course) && GradeValueOf(grade).IsCredit;
  const std::string otherDistrict = course.Sections[slot.section - 1].PartTimeOpenEnrollmentDistrict.str();
  return {"03",
          graded.identifier,
          Str_TrimTrailing(s.summary->GeneralStateID),
          entryDateOf(s),
          gradeOrGroupOf(s),
          GetCompletionStatusText_WI(grade),
          creditText(earnsCredit ? static_cast<double>(course.Weight) / graded.divisor : 0),
          Num_DecimalText(earnsCredit ? course.CollegeCreditEarned : 0, 3),
          GetGradeEarnedOrValueText_WI(grade, course),
          otherDistrict.empty() ? "NA" : otherDistrict,
          ""};
}

void collectGrades(Collection& collection) {
  for (const Student& s : collection.students) {
    if (!s.hasBuilding()) continue;
    for (const ScheduleSlot& slot : s.grades->slots) {
      if (!isFiled(slot)) continue;
      for (const GradedTerm& graded : gradedTerms(slot.course, slot.section, collection.semester))
        if (const int grade = gradeIn(slot.first, graded.column))
          collection.lines[{s.general->BuildingNumber, graded.term}].push_back(gradeLine(s, slot, graded, grade));
    }
  }
}

// The run

std::optional<TermType> CWCSSelectTermDialog_WI() {
  constexpr PeriodItems items{.popup = 2701, .firstRadio = 2401};
  constexpr int semesters = 2;
  const DlgScope dialog(576);
  int period = 1;
  GradingPeriod_Show(items, semesters, period);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (hit == OK) return GradingPeriodToTermType(semesters, period);
    int system = semesters;
    GradingPeriod_Accept(items, hit, system, period);
    if (system == semesters) continue;
    GradingPeriod_Show(items, semesters, period);
    WarningBox(
        "Please select only Semester 1 or Semester 2.  All other terms within the semester time envelope will be "
        "included as well.");
  }
}

void exportCourses(const Kind& kind, const char* collectionName, unsigned rows, void (*collect)(Collection&)) {
  const auto semester = beginReport() ? CWCSSelectTermDialog_WI() : std::nullopt;
  const auto run = semester && LoadAllTeachersAndRooms() ? loadStudents(rows) : std::nullopt;
  if (!run) return;
  const std::vector<Student> students = reportedStudents(*run);
  StateFile file(kind, students);
  {
    const Progress progress(kind.creating, 1);
    Collection collection{*semester, *run, file.buildings()};
    const auto collectThose = [&](const std::vector<Student>& ofBuilding) {
      collection.students = ofBuilding;
      collect(collection);
    };
    if (!withCoursesOfEachBuilding(students, collectThose)) return;
    for (const auto& [place, lines] : collection.lines) {
      file.addBuilding(place.first, {collectionName, num(springYear()), CourseTerm_WI().text(place.second)});
      for (const Line& line : lines) file.lines.add(line);
    }
  }
  file.save();
}
}  // namespace
}  // namespace wisconsin

void ExportCWCSCourseFileCommand_WI() {
  using namespace wisconsin;
  exportCourses(courseFile, "WCT", Rows::General | Rows::Schedules, collectSections);
}

void ExportCWCSStudentFileCommand_WI() {
  using namespace wisconsin;
  if (!MayRead(Right::Grades)) return;
  exportCourses(studentFile, "WS", Rows::General | Rows::Schedules | Rows::Contacts, collectGrades);
}
