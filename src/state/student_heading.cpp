#include "state/student_heading.h"

#include "platform/dialogs.h"
#include "platform/draw.h"
#include "session/rights.h"
#include "students/student_values.h"

namespace {
constexpr ItemId name = 2702, number = 2703, stateNumber = 2704, birthDate = 2705, sex = 2706, socialSecurity = 2707,
                 leftOutNotice = 2708;

void showNotice(ItemId item, std::string text) {
  DlgItem_SetDrawProc(item, [text = std::move(text)](const Rect&) {
    constexpr Color red = 0xB00020;
    Text_SetFontSet("Arial", 90);
    Text_SetFace(Bold);
    Text_SetColor(red);
    if (!text.empty()) Text_Draw(2, 3, text);
  });
  DlgItem_Redraw(item);
}
}  // namespace

void ShowStudentHeading(const StudentSummaryRecord& student, std::string leftOut) {
  DlgItem_SetTextNoFocus(name, FormatStudentName_LastFirstM(student));
  DlgItem_SetTextNoFocus(number, std::to_string(student.StudentID));
  DlgItem_SetTextNoFocus(stateNumber, student.MarssAlternateID);
  DlgItem_SetTextNoFocus(birthDate, BirthDateText(student));
  DlgItem_SetTextNoFocus(sex, std::string(1, student.Gender ? student.Gender : ' '));
  DlgItem_SetTextNoFocus(socialSecurity, ReadableSocialSecurity(student));
  showNotice(leftOutNotice, student.IsLeftOutOfStateReports ? std::move(leftOut) : "");
}

std::string ReadableSocialSecurity(const StudentSummaryRecord& student) {
  return MayRead(Right::StudentGeneralData) ? student.SocialSecurityNumber.str() : "";
}
