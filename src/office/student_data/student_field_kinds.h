#pragma once
// Window: kinds of fields that only Edit Student Data has.
#include <array>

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

constexpr int UncutDigits = 9;  // a number that is too long is refused: cut, it would be another one, and be accepted

// What is refused gives way to the value that the field had.
template <class Rec>
Field<Rec> PutBack(Field<Rec> field) {
  field.take = [take = field.take, show = field.show](Rec& r) { return take(r) || (show(r), false); };
  return field;
}

template <class Rec>
Field<Rec> Field_Not(ItemId item, bool Rec::*member) {  // a member that says the opposite of the box
  return {.item = item,
          .show = [=](const Rec& r) { DlgItem_SetCheck(item, !(r.*member)); },
          .take = [=](Rec& r) { return r.*member = !DlgItem_GetCheck(item), true; }};
}

inline Field<Person> Field_Yes(ItemId item, std::uint8_t Person::*member) {
  return {.item = item,
          .show = [=](const Person& r) { DlgItem_SetCheck(item, IsYesCode(r.*member)); },
          .take = [=](Person& r) { return r.*member = BoolToYesNoCode(DlgItem_GetCheck(item)), true; }};
}

template <std::size_t N>
Field<Summary> Field_Name(ItemId item, FixedText<N> Summary::*member) {
  Field<Summary> field = Field_Text(item, member);
  field.take = [=](Summary& r) { return r.*member = Str_TrimLeading(DlgItem_GetText(item)), true; };
  return field;
}

template <class Rec, std::integral T>
Field<Rec> Field_NumberOrBlank(ItemId item, T Rec::*member, IntRange range, std::string refused = {}) {
  Field<Rec> field = Field_Ranges(item, member, {{0, 0}, range}, std::move(refused));
  field.show = [=](const Rec& r) { FieldText_Show(item, r.*member ? std::to_string(r.*member) : ""); };
  return field;
}

// A code of few digits. What can't be one becomes `instead`, with a beep; where 0 is no code, a blank changes nothing.
template <class Rec, std::integral T>
Field<Rec> Field_Digits(ItemId item, T Rec::*member, int digits, IntRange range, int instead) {
  return {
      .item = item,
      .show = [=](const Rec& r) { DlgItem_LimitText(item, digits), FieldText_Show(item, std::to_string(r.*member)); },
      .take =
          [=](Rec& r) {
            if (range.low > 0 && DlgItem_GetText(item).empty()) return true;
            std::int64_t number = 0;
            const bool accepted =
                FieldText_Number(item, number) && InRanges(std::array{range}, static_cast<int>(number));
            if (!accepted) Sound_Beep();
            return r.*member = static_cast<T>(accepted ? number : instead), true;
          },
      .typed = true};
}

Field<General> Field_Program(ItemId, FixedText<3> General::*);  // digits that are kept as text
Field<Summary> Field_BirthDate(ItemId, const DateRule&);
Field<Summary> Field_Grade(ItemId);
Field<Summary> Field_Sex(ItemId);
Field<Summary> Field_Bus(ItemId);
Field<Summary> Field_StateId(ItemId, int longest);
Field<StudentRecords> Field_ReferenceNumber(ItemId, const FieldSwitches&);
Field<Person> Field_Password(ItemId);  // grey, and "xxxx", for users who may not change it
Field<Summary> Field_Advisor(ItemId);  // teachers of the student's building
Field<Summary> Field_Building(ItemId);
Field<Summary> Field_AdultPriceGroup(ItemId);  // students have that of their grade
Field<StudentRecords> Field_TitleOne(ItemId, bool TitleOneFlags::*, void (*store)(General&, bool));
Field<Summary> Field_EllStatus(ItemId);
Field<Summary> Field_LanguageCode(ItemId), Field_Language(ItemId);  // the same, typed and chosen
Field<General> Field_NativeLanguage(ItemId);
Field<StudentRecords> Field_KindergartenLiteracy(ItemId);

const CodeList& KindergartenGroups();
int IowaKindergartenKind(const Summary&);  // 1 preschool, 2 kindergarten; 0: another grade or state
}  // namespace student_fields
