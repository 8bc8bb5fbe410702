#include "scheduling/course_data/course_fields.h"

#include <algorithm>

#include "platform/typed_number.h"
#include "session/admin_info.h"
#include "session/codes/code_items.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/minnesota_codes.h"
#include "session/codes/test_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "session/course_table.h"
#include "session/district_rules.h"

namespace scheduling {
namespace {
using Course = NewCoursesStruct;
using CourseField = Field<Course>;
constexpr ItemId stateCodeLabel = 2505, cumulativeStart = 2702, minnesotaFields = 581, noStateFields = 2530,
                 stateBox = 2532;

const std::vector<std::string> startGrades = {"None", "12", "11", "10", "9", "8", "7",
                                              "6",    "5",  "4",  "3",  "2", "1", "0"};

CourseField weight(ItemId item) {
  return {.item = item,
          .show = [=](const Course& c) { DlgItem_SetTextNoFocus(item, Fmt("%0.3f", c.Weight)); },
          .take =
              [=](Course& c) {
                const auto millionths = Num_FromTyped(DlgItem_GetText(item), {0, 999'999'999}, 6);
                if (millionths) c.Weight = static_cast<float>(*millionths / 1e6);
                return millionths.has_value();
              },
          .refused = "Enter a weight from 0 to 999.999, such as 0.5.",
          .typed = true,
          .joined = FieldText_GoesOn};
}

CourseField termType(ItemId item) {
  static constexpr std::pair<TermType, const char*> types[] = {
      {Term::None, " "},          {Term::Year, "Year - Sem"}, {Term::YrTri, "Year - Tri"}, {Term::Sem1, "Semesters"},
      {Term::Tri1, "Trimesters"}, {Term::Qtr1, "Quarters"},   {Term::Hex1, "Six Weeks"}};
  for (const auto& [type, text] : types) Combo_Append(item, text);
  const auto entryOf = [](const Course& c) {
    const auto* found = std::ranges::find(types, c.CourseTermType, &std::pair<TermType, const char*>::first);
    return found == std::end(types) ? 1 : static_cast<int>(found - types) + 1;
  };
  return Field_PutBack<Course>(
      {.item = item,
       .show = [=](const Course& c) { Combo_SetSelection(item, entryOf(c)); },
       .take =
           [=](Course& c) {
             const int entry = Combo_GetSelection(item);
             if (entry == 0 || entry == entryOf(c)) return true;
             if (std::ranges::any_of(c.Sections, &CourseSectionRec::IsInUse)) return false;
             c.CourseTermType = types[entry - 1].first;
             return true;
           },
       .refused = "Please delete any existing sections before changing the course term type."});
}

CourseField blockLength(ItemId item) {
  std::vector<std::string> lengths;
  for (int periods = 1; periods <= LastPeriodNumber; ++periods) lengths.push_back(std::to_string(periods));
  return Field_Choice(item, &Course::BlockLength, lengths, 0);
}

// GpaVal is 0 for a course that does not count, otherwise the entry of its cumulative start.
CourseField countsInGpa(ItemId item) {
  return {.item = item,
          .show = [=](const Course& c) { DlgItem_SetCheck(item, c.GpaVal != 0); },
          .take =
              [=](Course& c) {
                c.GpaVal = DlgItem_GetCheck(item) ? std::max<int>(c.GpaVal, 1) : 0;
                return true;
              }};
}
CourseField cumulativeStartGrade() {
  CourseField field = Field_Choice(cumulativeStart, &Course::GpaVal, startGrades);
  field.show = [](const Course& c) {
    Combo_SetSelection(cumulativeStart, std::max<int>(c.GpaVal, 1));
    DlgItem_Enable(cumulativeStart, c.GpaVal != 0);
  };
  return field;
}

CourseField collegeCredits(ItemId item) {
  return Field_PutBack(Field_Decimal(item, &Course::CollegeCreditEarned, 3, {0, 32767}));
}

CourseField sequence(ItemId item, std::uint8_t Course::*member) {
  return Field_PutBack(Field_Number(item, member, 1, 16, "Must be number between 1 and 16."));
}

const char* stateCodeCaption() {  // null: courses have no such code
  if (StateSelector == Wisconsin) return "CWCS Course Code";
  if (StateSelector == Nebraska) return "Course Code";
  if (StateSelector == Minnesota) return "State Course Code";
  if (District_HasSubjectAreaCodes()) return "Subject Area Code";
  return StateSelector == Iowa ? "SCED Code" : nullptr;
}
}  // namespace

std::vector<Field<NewCoursesStruct>> CourseFields() {
  const bool always = true, iowa = StateSelector == Iowa, wisconsin = StateSelector == Wisconsin,
             minnesota = StateSelector == Minnesota;
  const char* const stateCode = stateCodeCaption();
  const std::pair<bool, CourseField> all[] = {
      {always, Field_Text(CourseNameItem, &Course::StoredName)},
      {always, weight(1102)},
      {always, termType(2705)},
      {always, blockLength(2703)},
      {always, Field_Choice(2704, &Course::GradingScale, {GradingScaleNames.begin(), GradingScaleNames.end()}, 0)},
      {always, Field_Text(1103, &Course::AltCourseID)},
      {always, Field_Text(1104, &Course::LongCourseName)},
      {always, Field_Choice(2701, &Course::GradCreditVal, startGrades, 0)},
      {always, countsInGpa(1001)},
      {always, cumulativeStartGrade()},
      {always, Field_Check(1002, &Course::IsHonorRoll)},
      {always, Field_Check(1003, &Course::IsReportCard)},
      {stateCode != nullptr, Field_Text(1105, &Course::ScedCode)},
      {iowa, Field_Code(2711, &Course::AccredProgramArea, AccreditationArea_IA)},
      {iowa, Field_Code(2710, &Course::CourseType, CourseOrigination_IA)},
      {iowa, Field_Text(1107, &Course::CommonCourseNumber)},
      {wisconsin, Field_Code(2723, &Course::Equivalency, CourseEquivalency_WI)},
      {wisconsin, Field_Code(2724, &Course::WorldLanguage, WorldLanguage_WI)},
      {wisconsin, Field_Code(2722, &Course::AltEdProgram, AltEdProgram_WI)},
      {wisconsin, Field_Check(1008, &Course::IsAcademicServiceLearning)},
      {wisconsin || minnesota, collegeCredits(1117)},
      {minnesota, Field_Text(1112, &Course::CollegeCourseCode)},
      {minnesota, Field_Text(1113, &Course::CollegeCode)},
      {minnesota, Field_Code(2738, &Course::RecordType, McccRecordType)},
      {minnesota, Field_PutBack(Field_Number(1131, &Course::AcademicYear, 0, 255))},
      {minnesota, Field_PutBack(Field_Number(1132, &Course::Calendar, 0, 255))},
      {minnesota, Field_Code(2733, &Course::CourseLevel, CourseLevel)},
      {minnesota, Field_Code(2734, &Course::StandardAddressed, StandardAddressed)},
      {minnesota, Field_Code(2735, &Course::PerkinsTechnicalSkillsAssessments, CourseTestCode)},
      {minnesota, sequence(1136, &Course::SequenceNumber)},
      {minnesota, sequence(1137, &Course::SequenceLimit)},
      {minnesota, Field_Check(1033, &Course::IsEndOfCourse)},
      {minnesota, Field_Check(1034, &Course::IsGradRequirement)},
  };
  if (stateCode) DlgItem_SetText(stateCodeLabel, stateCode);
  DlgItem_Show(stateBox, stateCode != nullptr);
  DlgItem_Show(minnesotaFields, minnesota);
  DlgItem_Show(noStateFields, !minnesota);
  std::vector<CourseField> fields;
  for (const auto& [isShown, field] : all) {
    DlgItem_Show(field.item, isShown);
    if (isShown) fields.push_back(field);
  }
  return fields;
}
}  // namespace scheduling
