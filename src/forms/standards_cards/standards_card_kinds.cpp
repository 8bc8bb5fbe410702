// Report cards of standards and benchmarks.
#include "forms/card_items.h"
#include "forms/form_items.h"
#include "forms/form_values.h"
#include "forms/kind_rules.h"
#include "forms/standards_cards/course_fields.h"
#include "forms/student_fields.h"
#include "session/course_table.h"
#include "standards/sb_definitions.h"

using namespace forms;

namespace {
SBKind kindOf(const SBItemReference& sb) { return sb.isStandard ? SBKind::Standard : SBKind::Benchmark; }

std::string definitionName(const Form& form, const FormItem& item) {
  const SBDefinition* found = form.definitions ? form.definitions->find(kindOf(item.sb), item.sb) : nullptr;
  return found ? found->text.str() : "??";
}

std::string resultOf(const FormValues& v, const FormItem& item) { return ResultText(*v.card, item.sb); }
std::string commentOf(const FormValues& v, const FormItem& item) { return ResultComment(*v.card, item.sb); }

// The first benchmark of the same group under one of the standards that follow in the area. False: there is none.
bool stepToNextStandard(const SBDefinitions& definitions, SBKey& key) {
  const auto standards = definitions.list(SBKind::Standard, key);
  auto at = std::ranges::find(standards, key.standard, [](const SBDefinition& d) { return d.key.standard; });
  while (at != standards.end() && ++at != standards.end()) {
    SBKey next = key;
    next.standard = at->key.standard;
    const auto benchmarks = definitions.list(SBKind::Benchmark, next);
    if (benchmarks.empty()) continue;
    next.benchmark = benchmarks.front().key.benchmark;
    key = next;
    return true;
  }
  return false;
}

// Right: the next term. Down: the next one in its area, with the same instance if that has it; benchmarks stay in their
// group.
bool stepDefinition(const Form& form, FormItem& copy, bool right) {
  SBItemReference& sb = copy.sb;
  if (right) {
    sb.term = NextTermCode(sb.term);
    return true;
  }
  const auto family = form.definitions ? form.definitions->list(kindOf(sb), sb) : std::span<const SBDefinition>{};
  if (family.empty()) return false;
  const auto id = SBKind_Id(kindOf(sb));
  auto at = std::ranges::find(family, sb.*id, [&](const SBDefinition& d) { return d.key.*id; });
  if (at == family.end()) at = family.begin();
  if (++at != family.end())
    sb.*id = at->key.*id;
  else if (sb.isStandard || !stepToNextStandard(*form.definitions, sb))
    return false;
  form.definitions->dropUnknownInstance(sb, sb.isStandard);
  return true;
}

std::string firstCourseName(const Form&, const FormItem& item) {
  const std::vector<int>& numbers = item.courses.numbers;
  return numbers.empty() ? "" : CourseNameFirstPart(allCourses[numbers.front()].StoredName);
}
std::string courseGradeLabel(const FormItem& item) { return item.courses.term.str(); }
std::string courseCommentLabel(const FormItem& item) {
  return item.courses.term.empty() ? "" : item.courses.term.str() + " Comment";
}
std::string coursesOf(const Form&, const FormItem& item) {
  std::string names;
  for (const int number : item.courses.numbers)
    Str_AppendTo(names, ", ", Str_TrimTrailing(allCourses[number].StoredName.str()));
  return names;
}
bool stepCourseTerm(const Form&, FormItem& copy, bool right) {
  if (right) copy.courses.term = NextTermCode(copy.courses.term);
  return true;
}

// clang-format off
constexpr ItemKind kinds[] = {
    {.number = 1, .width = 10, .name = "Text", .text = "Text..."},
    {2, 30, "Line"},
    {3, 10, "Rectangle"},
    {.number = 4, .width = 10, .name = "<<School Year>>", .fixed = field::schoolYear},
    {5, 10, "<<Student ID>>", "<<Stu ID>>", field::studentId},
    {6, 33, "<<Name (L,F)>>", {}, field::nameLastFirst},
    {7, 40, "<<Name (L,FM)>>", {}, field::nameLastFirstMiddle},
    {8, 2, "<<Grade>>", "<<Gr>>", field::gradeLevel},
    {9, 2, "<<Sex>>", {}, field::sex},
    {10, 6, "<<Locker>>", {}, field::locker},
    {11, 3, "<<Bus #>>", "<<Bus>>", field::bus},
    {12, 12, "<<Birth Date>>", {}, field::birthDate},
    {13, 10, "<<Soc Sec #>>", {}, field::socialSecurity},
    {.number = 14, .width = 15, .name = "<<ID #>>",
     .value = field::alternateId, .known = withTwoIds},
    {.number = 15, .width = 15, .name = "<<State ID>>",
     .value = field::alternateId, .known = withOneId},
    {.number = 16, .width = 15, .name = "<<State ID>>",
     .value = field::stateId, .known = withTwoIds},
    {17, 5, "<<Building #>>", "<<Bldg #>>", field::building},
    {18, 9, "<<Resident Dist>>", "<<Res Dist>>", field::residentDistrict},
    {19, 17, "<<Advisor>>", {}, field::advisor},
    {20, 20, "<<Advisor Email>>", {}, field::advisorEmail},
    {.number = 21, .width = 50, .name = "<<Benchmark>>", .lookUp = definitionName, .step = stepDefinition},
    {.number = 22, .width = 2, .name = "<<Benchmark Result>>", .surface = ResultLabel, .whose = ResultOwner, .step = stepDefinition,
     .chosen = resultOf, .result = true},
    {.number = 23, .width = 30, .name = "<<Benchmark Comment>>", .surface = CommentLabel, .whose = ResultOwner, .step = stepDefinition,
     .chosen = commentOf},
    {.number = 24, .width = 50, .name = "<<Standard>>", .lookUp = definitionName, .step = stepDefinition},
    {.number = 25, .width = 2, .name = "<<Standard Result>>", .surface = ResultLabel, .whose = ResultOwner, .step = stepDefinition,
     .chosen = resultOf, .result = true},
    {.number = 26, .width = 30, .name = "<<Standard Comment>>", .surface = CommentLabel, .whose = ResultOwner, .step = stepDefinition,
     .chosen = commentOf},
    {.number = 27, .width = 2, .name = "<<Attendance>>", .surface = AttendanceLabel, .whose = AttendanceCounted, .step = StepAttendance,
     .chosen = AttendanceCellText},
    {28, 25, "Attendance Grid Qtrs"},
    {29, 25, "Attendance Grid Tris"},
    {.number = 30, .width = 16, .name = "<<Course Name>>", .lookUp = firstCourseName, .chosen = CourseField_Name},
    {.number = 31, .width = 2, .name = "<<Course Grade>>", .surface = courseGradeLabel, .whose = coursesOf, .step = stepCourseTerm,
     .chosen = CourseField_Grade},
    {.number = 32, .width = 16, .name = "<<Course Teacher>>", .label = "Teacher", .whose = coursesOf, .chosen = CourseField_Teacher},
    {.number = 33, .width = 32, .name = "<<Course Comment>>", .surface = courseCommentLabel, .whose = coursesOf, .step = stepCourseTerm,
     .chosen = CourseField_Comment},
};
// clang-format on
}  // namespace

const FormType SnBForms{.title = "Design Standards and Benchmarks Report Card - %s",
                        .root = "SnB_ReportCardForm",
                        .table = TemplateTable::StandardsBenchmarkForms,
                        .settingsKind = 4,
                        .sizeSlot = 42,
                        .kinds = kinds,
                        .text = 1,
                        .line = 2,
                        .rectangle = 3,
                        .attendance = 27};
