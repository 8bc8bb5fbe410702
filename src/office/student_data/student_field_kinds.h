#pragma once
// Window: kinds of fields that only Edit Student Data has.
#include "office/student_data/edited_student.h"
#include "office/student_data/student_fields.h"
#include "platform/fields.h"
#include "session/codes/code_table.h"
#include "session/codes/student_codes.h"
#include "session/title_one.h"

namespace student_fields {
using Summary = StudentSummaryRecord;
using General = GeneralStudentRow;
using Person = StudentContactRef;

inline Field<Person> Field_Yes(ItemId item, std::uint8_t Person::*member) {
  return {.item = item,
          .show = [=](const Person& r) { DlgItem_SetCheck(item, IsYesCode(r.*member)); },
          .take =
              [=](Person& r) {
                r.*member = BoolToYesNoCode(DlgItem_GetCheck(item));
                return true;
              }};
}

Field<General> Field_Program(ItemId, FixedText<3> General::*);  // digits that are kept as text
Field<Summary> Field_BirthDate(ItemId);
Field<Summary> Field_Grade(ItemId);
Field<Summary> Field_Sex(ItemId);
Field<Summary> Field_Bus(ItemId);
Field<Summary> Field_SocialSecurity(ItemId);     // 477-55-1234 is stored as 477551234
Field<Summary> Field_LockerCombination(ItemId);  // and 5-8-31 as 050831
Field<Summary> Field_StateId(ItemId, int longest);
Field<StudentRecords> Field_ReferenceNumber(ItemId, const FieldSwitches&);
Field<Person> Field_Password(ItemId);  // gray, and "xxxx", for users who may not change it
Field<Summary> Field_Advisor(ItemId);  // teachers of the student's building
Field<Summary> Field_Building(ItemId);
Field<Summary> Field_AdultPriceGroup(ItemId);  // students have their grade's
Field<StudentRecords> Field_TitleOne(ItemId, bool TitleOneFlags::*, void (*store)(General&, bool));
Field<Summary> Field_EllStatus(ItemId);
Field<Summary> Field_LanguageCode(ItemId), Field_Language(ItemId);  // the same, typed and chosen
Field<General> Field_NativeLanguage(ItemId);
int PlaceOfLanguage(const Summary&);  // index in the languages offered; 0: unknown
Field<StudentRecords> Field_KindergartenLiteracy(ItemId);

const CodeList& KindergartenGroups();
constexpr int IowaPreschool = 1, IowaKindergarten = 2;
int IowaKindergartenKind(const Summary&);  // one of these; 0: another grade or state
}  // namespace student_fields
