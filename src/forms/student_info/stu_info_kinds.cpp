// Student information forms: emergency cards, registration sheets, letters.
#include "forms/form_items.h"
#include "forms/form_values.h"
#include "forms/kind_rules.h"
#include "forms/student_fields.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/health_fields.h"
#include "session/codes/student_codes.h"
#include "students/student_values.h"

using namespace forms;

namespace {
bool atSchool() { return !Login_IsDistrictLevel(); }
bool withPeriodAttendance() { return atSchool() && MayRead(Right::PeriodAttendance); }

std::string contactText(const FormItem& item) {
  return item.group.field.empty() ? "Any" : "<<" + item.group.field + ">>";
}

using V = const FormValues&;

std::string answer(int yesNoCode) { return yOrN(IsYesCode(yesNoCode)); }
std::string hispanic(V v) {
  const int code = v.student.contacts->EthnicityHispanic;
  if (StateSelector == SouthDakota) return "";
  return inMinnesota() ? answer(code) : YesNoCode().text(code);
}

// clang-format off
constexpr ItemKind kinds[] = {
    {.number = 0, .width = 10, .name = "Text", .text = "Text..."},
    {1, 30, "Line"},
    {2, 10, "Rectangle"},
    {.number = 3, .width = 20, .name = "Contact", .surface = contactText},
    {.number = 4, .width = 20, .name = "Mailing Label", .offered = never},
    {.number = 5, .width = 20, .name = "<<Current Date>>", .fixed = TodayDateText},
    {.number = 6, .width = 10, .name = "<<School Year>>", .fixed = field::schoolYear},
    {7, 10, "<<Student ID>>", "<<Stu ID>>", field::studentId},
    {8, 33, "<<Name (First Last)>>", "<<Name (F L)>>",
     [](V v) { return v.student.summary->FirstName.str() + " " + v.student.summary->LastName.str(); }},
    {9, 12, "<<Name (First)>>", "<<Name (F)>>", [](V v) { return v.student.summary->FirstName.str(); }},
    {10, 33, "<<Name (L,F)>>", {}, field::nameLastFirst},
    {11, 40, "<<Name (L,FM)>>", {}, field::nameLastFirstMiddle},
    {12, 18, "<<Name (Last)>>", "<<Name (L)>>", [](V v) { return v.student.summary->LastName.str(); }},
    {13, 12, "<<Name (Middle)>>", "<<Name (M)>>", [](V v) { return v.student.summary->MiddleName.str(); }},
    {14, 2, "<<Grade>>", "<<Gr>>", field::gradeLevel},
    {15, 2, "<<Sex>>", {}, field::sex},
    {16, 6, "<<Locker>>", {}, field::locker},
    {17, 10, "<<Combination>>", "<<Combin>>", [](V v) { return LockerCombinationText(*v.student.summary); }},
    {18, 3, "<<Bus #>>", "<<Bus>>", field::bus},
    {19, 12, "<<Birth Date>>", {}, field::birthDate},
    {20, 25, "<<Birthplace>>", {}, field::birthplace},
    {21, 25, "<<Birth Country>>", "<<Country>>", field::birthCountry},
    {22, 25, "<<Last Sch Attend>>", {}, [](V v) { return v.student.contacts->LastSchoolAttended.str(); }},
    {23, 12, "<<Entry Date District>>", "<<Entr Dt Dist>>",
     [](V v) { return Date_ToText(v.student.contacts->EntryDateDistrict, true); }},
    {24, 12, "<<Entry Date School>>", "<<Entr Dt Sch>>",
     [](V v) { return Date_ToText(v.student.contacts->EntryDateSchool, true); }},
    {25, 10, "<<Soc Sec #>>", {}, field::socialSecurity},
    {.number = 26, .width = 15, .name = "<<ID #>>",
     .value = field::alternateId, .known = withTwoIds},
    {.number = 27, .width = 15, .name = "<<State ID>>",
     .value = field::alternateId, .known = withOneId},
    {.number = 28, .width = 15, .name = "<<State ID>>",
     .value = field::stateId, .known = withTwoIds},
    {29, 5, "<<Building #>>", "<<Bldg #>>", field::building},
    {30, 9, "<<Resident Dist>>", "<<Res Dist>>", field::residentDistrict},
    {31, 17, "<<Advisor>>", {}, field::advisor},
    {32, 20, "<<Advisor Email>>", {}, field::advisorEmail},
    {33, 7, "<<County>>", {}, field::county},
    {.number = 34, .width = 4, .name = "<<Resident>>", .label = "<<Res>>",
     .value = field::resident, .offered = outsideIowa},
    {35, 5, "<<Transported>>", "<<Tran>>", field::transported},
    {36, 4, "<<Hispanic-Latino>>", "<<Hispan>>", hispanic},
    {37, 4, "<<Am Indian - Alaskan>>", "<<AmInd>>", [](V v) { return answer(v.student.contacts->EthnicityIndian); }},
    {38, 4, "<<Asian>>", {}, [](V v) { return answer(v.student.contacts->EthnicityAsian); }},
    {39, 4, "<<Black - Afr Am>>", "<<Black>>", [](V v) { return answer(v.student.contacts->EthnicityBlack); }},
    {40, 4, "<<Hawaiian - Pacif Isl>>", "<<PacIsl>>", [](V v) { return answer(v.student.contacts->EthnicityPacificIslander); }},
    {41, 4, "<<White>>", {}, [](V v) { return answer(v.student.contacts->EthnicityWhite); }},
    {42, 4, "<<Ethnicity>>", "<<Eth>>", field::ethnicity},
    {43, 20, "Ethnicity Grid"},
    {.number = 44, .width = 20, .name = "<<Home Lang (Num)>>", .label = "<<Hm Lng (Num)>>",
     .value = field::homeLanguage, .offered = inMinnesota},
    {.number = 45, .width = 20, .name = "<<Prim Lang (Num)>>", .label = "<<Pri Lng (Num)>>",
     .value = field::languageNumber, .offered = inIowa},
    {.number = 46, .width = 22, .name = "<<Prim Lang (Alpha)>>", .label = "<<Pri Lng (Alpha)>>",
     .value = field::languageName,
     .offered = inIowa},
    {47, 20, "<<Comment>>", {}, field::comment},
    {48, 20, "<<Student Email1>>", {}, [](V v) { return v.student.contacts->EmailAddress.str(); }},
    {49, 20, "<<Student Email2>>"},
    {50, 20, "<<Username>>", {}, [](V v) { return v.student.contacts->Username.str(); }},
    {51, 20, "<<Password>>", {}, [](V v) { return PasswordText(v.student.contacts->Password); }},
    {52, 12, "<<Graduation Date>>", "<<Grad Date>>", field::graduationDate},
    {.number = 53, .width = 9, .name = "<<Lunch Status>>", .label = "<<Lunch>>",
     .value = field::lunchStatus,
     .right = Right::Sensitive},
    {.number = 54, .width = 4, .name = "<<Economic Indicator>>", .label = "<<Econ Ind>>",
     .value = [](V v) { return std::to_string(v.student.general->MN_EconomicIndicator); },
     .right = Right::Sensitive, .offered = inMinnesota},
    {55, 4, "<<Special Education>>", "<<Spec Ed>>",
     [](V v) { return yOrN(v.student.general->IsSpecialEducation); }},
    {56, 4, "<<504 Plan>>", {}, [](V v) { return yOrN(v.student.general->IsHas504Plan); }},
    {57, 20, "<<Siblings>>", {}, SiblingsText},
    {.number = 58, .width = 20, .name = "<<Health - Other>>", .label = "<<Other>>", .retired = true},
    {.number = 59, .width = 20, .name = "<<Health - Allergies>>", .label = "<<Allergies>>", .retired = true},
    {.number = 60, .width = 20, .name = "<<Health - Conditions>>", .label = "<<Conditions>>", .retired = true},
    {.number = 61, .width = 20, .name = "<<Health - Medications>>", .label = "<<Medications>>", .retired = true},
    {62, 30, CustomFieldKind},
    {.number = 132, .width = 15, .name = "<<Last Physical Date>>", .label = "<<Last Physical>>",
     .value = HealthField_LastPhysicalDate, .right = Right::Health},
    {.number = 133, .width = 15, .name = "<<Last Par Permission Date>>", .label = "<<Last Permission>>",
     .value = HealthField_LastPermissionDate, .right = Right::Health},
    {.number = 134, .width = 28, .name = "<<Health Hist - Conditions>>", .label = "<<Conditions>>",
     .value = HealthField_Conditions, .right = Right::Health},
    {.number = 135, .width = 28, .name = "<<Health Hist - Insurance>>", .label = "<<Insurance>>",
     .value = HealthField_Insurance, .right = Right::Health},
    {.number = 136, .width = 28, .name = "<<Health Hist - Med Em Plan>>", .label = "<<Med Em Plan>>",
     .value = HealthField_MedEmPlan, .right = Right::Health},
    {.number = 137, .width = 28, .name = "<<Health Hist - Medicines>>", .label = "<<Medicines>>",
     .value = HealthField_Medicines, .right = Right::Health},
    {.number = 138, .width = 20, .name = "<<Per Attend - Absences>>",
     .right = Right::PeriodAttendance, .offered = atSchool, .surface = AttendanceItem_SurfaceText},
    {.number = 139, .width = 20, .name = "<<Per Attend - Tardies>>",
     .right = Right::PeriodAttendance, .offered = atSchool, .surface = AttendanceItem_SurfaceText},
    {.number = 140, .width = 20, .name = "<<Per Attend - Abs/Tdy>>",
     .right = Right::PeriodAttendance, .offered = atSchool, .surface = AttendanceItem_SurfaceText},
    {.number = 141, .width = 20, .name = "<<Per Attend - Reasons>>", .label = "<<PA Reasons>>",
     .offered = withPeriodAttendance},
    {.number = 142, .width = 20, .name = "<<AM/PM Attend - Absences>>",
     .right = Right::Attendance, .surface = AttendanceItem_SurfaceText},
    {.number = 143, .width = 20, .name = "<<AM/PM Attend - Tardies>>",
     .right = Right::Attendance, .surface = AttendanceItem_SurfaceText},
    {.number = 144, .width = 20, .name = "<<AM/PM Attend - Abs/Tdy>>",
     .right = Right::Attendance, .offered = never, .surface = AttendanceItem_SurfaceText},
};
// clang-format on
}  // namespace

const FormType StuInfoForms{.title = "Design Student Information Form - %s",
                            .root = "StudentDesignForm",
                            .table = TemplateTable::StudentInfoForms,
                            .settingsKind = 5,
                            .sizeSlot = 46,
                            .kinds = kinds,
                            .text = 0,
                            .line = 1,
                            .rectangle = 2,
                            .mailingLabel = 4,
                            .group = 3,
                            .customField = 62,
                            .mostCustomFields = 70,
                            .gapX = 0.25,
                            .gapY = 0.25,
                            .repeatedTypes = 8};
