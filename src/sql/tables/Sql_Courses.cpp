#include "sql/tables/Sql_Courses.h"

#include "sql/tables/named_columns.h"

namespace {
namespace courses {
struct Row : NewCoursesStruct {
  std::int16_t CourseNum = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(CourseNum),
                                        COLUMN_AS("CourseName", StoredName),
                                        COLUMN(Weight),
                                        COLUMN(GradCreditVal),
                                        COLUMN(GpaVal),
                                        COLUMN(IsHonorRoll),
                                        COLUMN(IsReportCard),
                                        COLUMN(IsTermExam),
                                        COLUMN(IsYearSem1Gr),
                                        COLUMN(IsTermGrade),
                                        COLUMN(IsSubTerm1Gr),
                                        COLUMN(IsSubTerm2Gr),
                                        COLUMN(IsSubTerm3Gr),
                                        COLUMN(GradeLevelFlag),
                                        COLUMN(BlockLength),
                                        COLUMN(GradingScale),
                                        COLUMN(CourseTermType),
                                        COLUMN(ScedCode),
                                        COLUMN(CourseComment),
                                        COLUMN(LongCourseName),
                                        COLUMN(AltCourseID),
                                        COLUMN(CourseType),
                                        COLUMN(AccredProgramArea),
                                        COLUMN(CourseSite),
                                        COLUMN(CommonCourseNumber),
                                        COLUMN(CourseDeliveryMethod),
                                        COLUMN(FTE),
                                        COLUMN(CollegeCode),
                                        COLUMN(CollegeCreditEarned),
                                        COLUMN(CourseLevel),
                                        COLUMN(StandardAddressed),
                                        COLUMN(SequenceNumber),
                                        COLUMN(IsGradRequirement),
                                        COLUMN(IsEndOfCourse),
                                        COLUMN(IsAp),
                                        COLUMN(IsIb),
                                        COLUMN(CollegeCourseCode),
                                        COLUMN(PerkinsTechnicalSkillsAssessments),
                                        COLUMN(SubjectArea),
                                        COLUMN(Calendar),
                                        COLUMN(AcademicYear),
                                        COLUMN(RecordType),
                                        COLUMN(IsAcademicServiceLearning),
                                        COLUMN(Equivalency),
                                        COLUMN(WorldLanguage),
                                        COLUMN(SequenceLimit),
                                        AddedLater{COLUMN(AltEdProgram)}});
const Table<Row> T{names::Courses, columns, {1}};
}  // namespace courses

namespace sections {
struct Row : CourseSectionRec {
  std::int16_t CourseNum = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(CourseNum),
                                        COLUMN(SectionID),
                                        COLUMN(IsInUse),
                                        COLUMN(TermCode),
                                        COLUMN(Period),
                                        COLUMN(DaysMet, Sql::Integer),
                                        COLUMN(Teacher),
                                        COLUMN(Room),
                                        COLUMN(Capacity),
                                        COLUMN(EligibleTerms),
                                        COLUMN(EligiblePeriods, Sql::Integer),
                                        COLUMN(InstitutionProviding),
                                        COLUMN(DeliveryMethod),
                                        COLUMN(FteForSupplementalWeighting),
                                        COLUMN(ClassroomType),
                                        COLUMN(DualEnrollCredit),
                                        COLUMN(IsDistanceEducation),
                                        COLUMN(IsVirtualOnlineEducation),
                                        COLUMN(BilingualEsl),
                                        COLUMN(IsProjectBased),
                                        COLUMN(PrimaryTeacherRole),
                                        COLUMN(AdditionalTeacher1),
                                        COLUMN(AdditionalTeacher2),
                                        COLUMN(AdditionalTeacher3),
                                        COLUMN(AdditionalTeacherRole1),
                                        COLUMN(AdditionalTeacherRole2),
                                        COLUMN(AdditionalTeacherRole3),
                                        COLUMN(InstructionMinutesPerTerm),
                                        COLUMN(InstructionLanguage),
                                        COLUMN(IsMarkingIndicator),
                                        COLUMN(PartTimeOpenEnrollmentDistrict),
                                        COLUMN(IsTeacherOfRecord_Primary),
                                        COLUMN(IsTeacherOfRecord_AddTeach1),
                                        COLUMN(IsTeacherOfRecord_AddTeach2),
                                        COLUMN(IsTeacherOfRecord_AddTeach3)});
const Table<Row> T{names::CourseSections, columns, {1, 2}};
}  // namespace sections

namespace star {
struct Row {
  std::int16_t CourseNum = 0;
  std::int32_t AssignCode = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(CourseNum), COLUMN(AssignCode)});
const Table<Row> T{names::StarCodes, columns, {1}};
}  // namespace star

namespace perkins {
struct Row {
  std::int16_t CourseNum = 0;
  std::int32_t ProgramCode = 0;
  std::uint8_t CourseCode = 0;
};
constexpr auto columns = Numbered<Row>({COLUMN(CourseNum), COLUMN(ProgramCode), COLUMN(CourseCode)});
const Table<Row> T{names::PerkinsCodes, columns, {1}};
}  // namespace perkins

template <class T>
auto* placeOf(std::span<T> courses, std::int16_t number) {  // null: none
  return number >= 1 && static_cast<std::size_t>(number) < courses.size() ? &courses[static_cast<std::size_t>(number)]
                                                                          : nullptr;
}

Rc fetchCourses(SqlErrorList& e, std::span<NewCoursesStruct> courses, const Pick& pick) {
  return courses::T.each(e, pick, [&](const courses::Row& r) {
    auto* to = placeOf(courses, r.CourseNum);
    if (!to) return;
    *to = r;
    to->CourseName = to->StoredName;
  });
}
}  // namespace

Rc SqlFetchAll_Courses(SqlErrorList& e, std::span<NewCoursesStruct> courses) { return fetchCourses(e, courses, {}); }
Rc SqlFetchNames_Courses(SqlErrorList& e, std::span<NewCoursesStruct> courses) {
  return fetchCourses(e, courses, {.only = {1, 2}});
}

Rc SqlFetchAll_CourseSections(SqlErrorList& e, std::span<NewCoursesStruct> courses) {
  const Cond hasPlace = sections::T.ge(2, {.i = 1}) && sections::T.le(2, {.i = 60});  // the member is narrower
  return sections::T.each(e, {.where = hasPlace}, [&](const sections::Row& r) {
    if (auto* to = placeOf(courses, r.CourseNum)) to->Sections.at(r.SectionID - 1u) = r;
  });
}

Rc SqlWriteAll_Courses(SqlErrorList& e, std::span<const NewCoursesStruct> courses) {
  std::vector<courses::Row> rows;
  rows.reserve(courses.size());
  for (std::size_t n = 1; n < courses.size(); ++n) rows.push_back({courses[n], static_cast<std::int16_t>(n)});
  return courses::T.update(e, rows);
}

Rc SqlWriteAll_CourseSections(SqlErrorList& e, std::span<const NewCoursesStruct> courses) {
  std::vector<sections::Row> rows;
  for (std::size_t n = 1; n < courses.size(); ++n)
    for (const auto& s : courses[n].Sections)
      if (s.IsInUse) rows.push_back({s, static_cast<std::int16_t>(n)});
  return sections::T.replace(e, {}, rows);
}

Rc SqlFetchAll_StarCodes(SqlErrorList& e, StarCodeTable& codes) {
  codes = {};
  return star::T.each(e, {}, [&](const star::Row& r) {
    if (r.CourseNum >= 0 && r.CourseNum < 600) codes[static_cast<std::size_t>(r.CourseNum)] = r.AssignCode;
  });
}

Rc SqlWriteAll_StarCodes(SqlErrorList& e, const StarCodeTable& codes) {
  std::vector<star::Row> rows;
  for (std::int16_t n = 0; const auto code : codes) {
    if (code != 0) rows.push_back({n, code});
    ++n;
  }
  return star::T.replace(e, {}, rows);
}

Rc SqlFetchAll_PerkinsCodes(SqlErrorList& e, PerkinsCodeTable& codes) {
  codes = {};
  return perkins::T.each(e, {}, [&](const perkins::Row& r) {
    if (r.CourseNum >= 0 && r.CourseNum < 600)
      codes[static_cast<std::size_t>(r.CourseNum)] =
          (static_cast<std::uint32_t>(r.ProgramCode) & 0xFFFFFF) | static_cast<std::uint32_t>(r.CourseCode) << 24;
  });
}

Rc SqlWriteAll_PerkinsCodes(SqlErrorList& e, const PerkinsCodeTable& codes) {
  std::vector<perkins::Row> rows;
  for (std::int16_t n = 0; const auto code : codes) {
    if (code != 0)
      rows.push_back({n, static_cast<std::int32_t>(code & 0xFFFFFF), static_cast<std::uint8_t>(code >> 24)});
    ++n;
  }
  return perkins::T.replace(e, {}, rows);
}
