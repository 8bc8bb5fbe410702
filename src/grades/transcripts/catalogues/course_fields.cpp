#include "grades/transcripts/catalogues/course_fields.h"

#include <algorithm>
#include <cmath>

#include "grades/transcripts/transcript_courses.h"
#include "session/codes/code_items.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/state_course_codes.h"

namespace transcripts {
namespace {
using Course = TranscriptCourse;
using CourseFields = std::vector<Field<CourseEdit>>;
using Items = std::initializer_list<ItemId>;

constexpr ItemId nameField = 1101, titleChoice = 2706, firstSubjectLabel = 2714, fromDirectoryNote = 2509,
                 nameLabel = 2502, creditLabel = 2503;
constexpr Items nameAndCreditItems = {nameField, 1105}, captionItems = {2510, 2511},
                countingItems = {2703, 2704, 1001, 1002};
constexpr Items earlyCodeItems = {1102, 2705, 1103, 2706, 1104, 2707, 1106, 2708, 1107, 2709, 1108, 1109, 1110};
constexpr Items identifierItems = {2515, 1115}, providerItems = {2505, 1111, 2710, 2504, 1114},
                accreditationItems = {2501, 1113, 2717};
constexpr int areaMenu = 6600, levelMenu = 6800, originationMenu = 6900, termMenu = 7000, yearMenu = 7100,
              scaleMenu = 7300, accreditationMenu = 9200, titlesOfArea0 = 10000;

// What the three subject codes mean in each course area.
constexpr const char *Blank = "(blank)", *Credit = "Type of Credit", *Studied = "Subject Studied";
const struct {
  std::vector<int> areas;
  std::array<const char*, 3> names;
} subjectFields[] = {{{1, 2, 3, 4, 5, 6, 7, 9, 13, 15, 16, 18, 24, 25, 29},
                      {"Occupational Program", "Applied Experience", "Academic Integration"}},
                     {{8, 30, 31, 32, 33, 34, 35}, {Blank, Blank, Blank}},
                     {{10}, {Credit, "Writing Opportunity", "Prose Mastery"}},
                     {{11}, {Credit, "Auditions", "Primary Emphasis"}},
                     {{12}, {Credit, Blank, "Language Attainment"}},
                     {{14}, {"Graduation Requirement", "Human Physiology", "Human Sexuality"}},
                     {{17}, {Credit, "Lab Experience", "Level of Math"}},
                     {{19}, {"Emphasis/Type of Credit", "Focus", "Production"}},
                     {{20}, {Credit, "Scope of Course", "Calculator/Computer Use"}},
                     {{21}, {Credit, "Branch of Service", Blank}},
                     {{22}, {Studied, Studied, Studied}},
                     {{23}, {Credit, "Health Component", "Human Sexuality"}},
                     {{26}, {Credit, "Doctrine", "Community Service"}},
                     {{27}, {Credit, "Frequency of Writing", "Primary Sources"}},
                     {{28}, {Blank, Blank, "Course Target"}}};

// The codes of an area's titles, in the order of their names. Only agriculture's are known: in the other areas the user
// types a title's code.
std::span<const int> titleCodesOf(int area) {
  static constexpr int agriculture[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 13, 14, 15, 23, 24, 95, 97, 98};
  return area == 1 ? agriculture : std::span<const int>();
}

Field<CourseEdit> titleByName() {
  const auto show = [](const CourseEdit& course) {
    const std::span<const int> codes = titleCodesOf(course.CourseArea);
    std::vector<std::string> names;
    if (!codes.empty()) names = Popup_Menu(titlesOfArea0 + course.CourseArea).items;
    std::erase(names, "(-");
    names.resize(codes.size());
    Combo_Clear(titleChoice);
    for (const std::string& name : names) Combo_Append(titleChoice, name);
    const auto listed = std::ranges::find(codes, course.CourseTitle);
    Combo_SetSelection(titleChoice, listed == codes.end() ? 0 : static_cast<int>(listed - codes.begin()) + 1);
  };
  const auto take = [](CourseEdit& course) {
    if (const auto n = static_cast<std::size_t>(Combo_GetSelection(titleChoice)))
      course.CourseTitle = static_cast<std::uint8_t>(titleCodesOf(course.CourseArea)[n - 1]);
    return true;
  };
  return {.item = titleChoice, .show = show, .take = take};
}

Field<CourseEdit> code(ItemId item, std::uint8_t Course::*member, int highest) {
  return Field_Number(item, member, 0, highest);
}
Field<CourseEdit> codeByName(ItemId item, std::uint8_t Course::*member, int menuId, int first) {
  return Field_Choice(item, member, Popup_Menu(menuId).items, first);
}

CourseFields earlyCodeFields() {
  return {code(1102, &Course::CourseArea, StateSelector == Iowa ? 35 : 29),
          codeByName(2705, &Course::CourseArea, areaMenu, 1),
          code(1103, &Course::CourseTitle, 99),
          titleByName(),
          code(1104, &Course::NcesCourseLevel, 9),
          codeByName(2707, &Course::NcesCourseLevel, levelMenu, 0),
          code(1106, &Course::SequenceTerm, 6),
          codeByName(2708, &Course::SequenceTerm, termMenu, 0),
          code(1107, &Course::SequenceYear, 5),
          codeByName(2709, &Course::SequenceYear, yearMenu, 0),
          code(1108, &Course::Subject1, 9),
          code(1109, &Course::Subject2, 9),
          code(1110, &Course::Subject3, 9),
          codeByName(2710, &Course::CourseSite, originationMenu, 1),
          codeByName(2717, &Course::AccredProgArea, accreditationMenu, 0)};
}

CourseFields laterCodeFields() {
  return {Field_Text(1115, &CourseEdit::identifier, 11), Field_Code(2710, &Course::CourseSite, CourseOrigination_IA),
          Field_Code(2717, &Course::AccredProgArea, AccreditationArea_IA)};
}

void arrange(Items items, bool enabled, bool shown = true) {
  for (const ItemId item : items) {
    DlgItem_Show(item, shown);
    DlgItem_Enable(item, enabled);
  }
}

void arrangeEarlyCodes(const CourseEdit& course, bool enabled) {
  arrange(earlyCodeItems, enabled);
  arrange(providerItems, enabled);
  arrange(accreditationItems, enabled, StateSelector == Iowa);
  DlgItem_Enable(titleChoice, enabled && !titleCodesOf(course.CourseArea).empty());
  const auto* subjects = std::ranges::find_if(
      subjectFields, [&](const auto& row) { return std::ranges::count(row.areas, course.CourseArea) > 0; });
  for (std::size_t n = 0; n < 3; ++n)
    DlgItem_SetTextNoFocus(firstSubjectLabel + static_cast<int>(n),
                           subjects == std::end(subjectFields) ? "" : subjects->names[n] + std::string(":"));
}

// The course table has had these since 2010-11, and some of them for each section since 2011-12.
void arrangeLaterCodes(int year, MayEdit may) {
  const bool inIowa = StateSelector == Iowa, own = may == MayEdit::Everything;
  arrange(identifierItems, own, inIowa);
  for (const Items items : {providerItems, accreditationItems})
    arrange(items, own || (may == MayEdit::Codes && year <= 2010), inIowa && (may != MayEdit::Codes || year <= 2011));
}
}  // namespace

CourseEdit editOf(const TranscriptCourse& course) {
  CourseEdit edit{course, static_cast<int>(std::lround(course.CourseWeight * 1000)), GetInstitutionNumber(course),
                  FormatStateCourseId(course)};
  edit.CourseSite = static_cast<std::uint8_t>(ClampCourseOriginationIndex(course.CourseSite));
  return edit;
}

TranscriptCourse courseOf(const CourseEdit& edit) {
  TranscriptCourse course = edit;
  course.CourseWeight = edit.thousandths / 1000.0;
  SetInstitutionNumber(course, edit.institution);
  if (course.Year >= FirstScedYear) SetScedFieldsFromCode(course, edit.identifier);
  return course;
}

int courseForm(int year) { return year < FirstScedYear ? 235 : 567; }

CourseFields courseFields(int year) {
  CourseFields fields{
      Field_Text(nameField, &Course::CourseName),
      Field_Decimal(1105, &CourseEdit::thousandths, 3, {0, 999'999}, "A credit is a number from 0 to 999.999."),
      Field_Choice(2703, &Course::Divisor, {"1", "2", "3", "4", "5", "6"}),
      codeByName(2704, &Course::GradingScaleType, scaleMenu, 0),
      Field_Check(1001, &Course::IsCourseInGCR),
      Field_Check(1002, &Course::IsCourseInGPA),
      code(1111, &Course::CourseSite, 5),
      Field_Number(1114, &CourseEdit::institution, 0, 999'999),
      code(1113, &Course::AccredProgArea, 9)};
  std::ranges::move(year < FirstScedYear ? earlyCodeFields() : laterCodeFields(), std::back_inserter(fields));
  return fields;
}

void showCourseName(std::string_view name) {
  DlgItem_SetTextNoFocus(nameField, name);
  DlgItem_SetTextNoFocus(nameLabel, name);
}

void arrangeCourseFields(const CourseEdit& course, MayEdit may) {
  const bool own = may == MayEdit::Everything;
  arrange(nameAndCreditItems, own, own);
  arrange(captionItems, true);
  arrange({nameLabel, creditLabel}, true, !own);  // a gray field is hard to read
  DlgItem_SetTextNoFocus(nameLabel, course.CourseName);
  DlgItem_SetTextNoFocus(creditLabel, Num_DecimalText(course.thousandths, 3));
  arrange(countingItems, own);
  DlgItem_SetTextNoFocus(fromDirectoryNote,
                         may == MayEdit::Codes ? "This item is only editable for courses numbered 601 to 999." : "");
  if (course.Year < FirstScedYear)
    arrangeEarlyCodes(course, may != MayEdit::Nothing);
  else
    arrangeLaterCodes(course.Year, may);
}
}  // namespace transcripts
