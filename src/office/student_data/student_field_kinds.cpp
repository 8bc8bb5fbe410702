#include "office/student_data/student_field_kinds.h"

#include <algorithm>
#include <utility>

#include "session/admin_info.h"
#include "session/codes/code_items.h"
#include "session/codes/ell_homeless_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/iso_languages.h"
#include "session/codes/language_codes.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "session/title_one.h"
#include "sql/tables/Sql_MealPrices.h"
#include "students/state_values.h"

namespace student_fields {
namespace {
// A combo box whose entries stand for 0, 1, 2 and so on.
template <class Rec, std::integral T>
Field<Rec> Field_Place(ItemId item, T Rec::*member, std::function<void(const Rec&)> fill) {
  return {.item = item,
          .show =
              [=](const Rec& r) {
                fill(r);
                Combo_SetSelection(item, r.*member + 1);
              },
          .take =
              [=](Rec& r) {
                if (const int n = Combo_GetSelection(item)) r.*member = static_cast<T>(n - 1);
                return true;
              }};
}

int fillPriceGroups(ItemId item) {  // returns their number
  SqlErrorList e;
  MealPricesRecord prices;
  if (!SqlSucceeded(SqlFetchAll_MealPrices_PricingGroups(e, prices))) DisplaySqlError("Error reading meal prices.", e);
  for (const PricingGroup& g : prices.PricingGroups) Combo_Append(item, Fmt("Grades %d to %d", g.FromGrade, g.ToGrade));
  return static_cast<int>(prices.PricingGroups.size());
}

// Digits that are usually typed with two separators, and stored without them.
template <std::size_t N>
Field<Summary> fieldOfDigits(ItemId item, FixedText<N> Summary::*member, std::string (*stored)(std::string typed)) {
  Field<Summary> field = Field_Text(item, member, N + 2);
  field.take = [=](Summary& r) {
    const std::string text = stored(DlgItem_GetText(item));
    if (text.size() <= N) r.*member = text;
    return text.size() <= N;
  };
  field.refused = Fmt("No more than %d digits fit here.", static_cast<int>(N));
  return field;
}
}  // namespace

Field<General> Field_Program(ItemId item, FixedText<3> General::*member) {
  Field<General> field = Field_Text(item, member);
  field.show = [=](const General& r) { DlgItem_SetTextNoFocus(item, r.*member); };
  field.take = [=](General& r) {
    std::int64_t number = 0;
    if (!FieldText_Number(item, number) || number < 0 || number > 999) return false;
    r.*member = number ? std::to_string(number) : "";
    return true;
  };
  field.refused = "Enter a number from 0 to 999.";
  return Field_PutBack(field);
}

Field<Summary> Field_BirthDate(ItemId item) {
  const auto date = [](const Summary& r) {
    return r.BirthMonth && r.BirthDate ? Date_RecordToSeconds({r.BirthYear, r.BirthMonth, r.BirthDate}) : 0;
  };
  return {.item = item,
          .show = [=](const Summary& r) { DlgItem_SetTextNoFocus(item, Date_FieldText(date(r))); },
          .take =
              [=](Summary& r) {
                Seconds1904 typed = 0;
                if (FieldText_Date(item, BirthDateRule, typed) > Typed::Valid) return false;
                const DateTimeFields day = typed ? Date_SecondsToRecord(typed) : DateTimeFields{r.BirthYear};
                r.BirthYear = day.year;
                r.BirthMonth = static_cast<std::uint8_t>(day.month);
                r.BirthDate = static_cast<std::uint8_t>(day.day);
                return true;
              },
          .typed = true,
          .why =
              [=] {
                return FieldText_DateRefusal(item, BirthDateRule, "Birth date must be mm/dd/yy or mm/dd/yyyy format.");
              }};
}

Field<Summary> Field_Grade(ItemId item) {
  return {.item = item,
          .show = [=](const Summary& r) { FieldText_Show(item, GradeCodeText(r.Grade), 2); },
          .take =
              [=](Summary& r) {
                const std::string text = DlgItem_GetText(item);
                std::int64_t number = 0;
                const bool isAdult = Str_CompareNoCase(text, "A") == 0;
                if (!isAdult && (!FieldText_Number(item, number) || number < 0 || number > 12)) return false;
                r.Grade = static_cast<std::uint8_t>(isAdult ? AdultGrade : number);
                return true;
              },
          .refused = "Grade level must be between 0 and 12 or 'A'.",
          .typed = true};
}

Field<Summary> Field_Sex(ItemId item) {
  return {.item = item,
          .show =
              [=](const Summary& r) {
                FieldText_Show(item, r.Gender == 'M' || r.Gender == 'F' ? std::string(1, r.Gender) : "", 1);
              },
          .take =
              [=](Summary& r) {
                const std::string text = Str_UpperCopy(DlgItem_GetText(item));
                if (text.empty()) return true;
                if (text != "M" && text != "F") return false;
                r.Gender = text[0];
                return true;
              },
          .refused = "Enter M or F.",
          .typed = true};
}

Field<Summary> Field_Bus(ItemId item) {
  return Field_Number(item, &Summary::BusNumber, 0, 255, "Please enter any number from 0 to 255 in the Bus # field.");
}

Field<Summary> Field_SocialSecurity(ItemId item) {
  constexpr std::size_t withSigns = std::size("477-55-1234") - 1;
  return fieldOfDigits(item, &Summary::SocialSecurityNumber, [](std::string typed) {
    if (typed.size() == withSigns) std::erase_if(typed, [](char c) { return c == '-' || c == ' '; });
    return typed;
  });
}

Field<Summary> Field_LockerCombination(ItemId item) {
  return fieldOfDigits(item, &Summary::LockerCombination, [](std::string typed) {
    std::string digits;
    std::ranges::replace_if(
        typed, [](char c) { return c == '/' || c == ' '; }, '-');
    const std::vector<std::string> numbers = Str_Split(typed, '-');
    for (const std::string& number : numbers)
      if (number.size() <= 2 && Str_IsDigits(number)) digits += Fmt("%02d", Num_FromText(number));
    return numbers.size() == 3 && digits.size() == 6 ? digits : typed;
  });
}

Field<Summary> Field_StateId(ItemId item, int longest) {
  return {.item = item,
          .show = [=](const Summary& r) { FieldText_Show(item, r.GeneralStateID, longest); },
          .take =
              [=](Summary& r) {
                const std::string text = Str_Trim(DlgItem_GetText(item));
                if (!text.empty() && (text[0] < '0' || text[0] > '9')) return false;  // it would be read as empty
                r.GeneralStateID = text;
                return true;
              },
          .refused = "The State ID must begin with a digit.",
          .typed = true};
}

Field<Person> Field_Password(ItemId item) {
  const bool mayEdit = AdministratorLoggedIn || MayChange(Right::Passwords) || CurrentAdminInfo->IsSecurityDisabled;
  if (mayEdit) return Field_Text(item, &Person::Password);
  return {.item = item,
          .show =
              [=](const Person& r) {
                DlgItem_Enable(item, false);
                DlgItem_SetTextNoFocus(item, r.Password.empty() ? "" : "xxxx");
              },
          .take = [](Person&) { return true; }};
}

Field<StudentRecords> Field_ReferenceNumber(ItemId item, const FieldSwitches& switches) {
  const auto typed = [=]() -> std::uint32_t {  // 0: no such number
    const std::string text = DlgItem_GetText(item);
    const std::int64_t number = Num_FromDecimal(text, 0).value_or(0);
    return std::in_range<std::uint32_t>(number) && std::to_string(number) == text ? static_cast<std::uint32_t>(number)
                                                                                  : 0;
  };
  const auto why = std::make_shared<std::string>();
  return {.item = item,
          .show = [=](const StudentRecords& r) { DlgItem_SetTextNoFocus(item, std::to_string(r.refNum())); },
          .take =
              [=, &own = switches.storedRefNumber](StudentRecords& r) {
                const std::uint32_t number = typed();
                if (number && (number == own || !MemList_FindStudent(number))) {
                  r.setRefNum(number);
                  return true;
                }
                *why = number ? "This Reference # is already in use."
                              : "The Reference # must be a positive # less than 4294967296.";
                r.setRefNum(own);  // not an earlier one that was typed
                return false;
              },
          .typed = true,
          .shown = [&switches](const StudentRecords& r) { return switches.changesRefNumber && r.refNum(); },
          .why = [=] { return *why; },
          .putBack = true};
}

constexpr CodeRow kindergartens[] = {{0, "", "KG"}, {1, "", "KA"}, {2, "", "KB"}, {3, "", "KC"},
                                     {4, "", "KD"}, {5, "", "EC"}, {6, "", "HK"}};
const CodeList& KindergartenGroups() {
  static constexpr CodeList groups{.rows = kindergartens};
  return groups;
}

Field<Summary> Field_Advisor(ItemId item) {
  using Names = std::vector<std::string>;
  return Field_Place<Summary>(
      item, &Summary::Homeroom, [item, filled = std::optional<Names>()](const Summary& r) mutable {
        const AdminInfoRecord* building = AdminInfoOfBuilding(BuildingIndexOfNumber(r.DbBuildingNumber));
        Names names{"Unknown building."};
        if (building) names.assign(building->TeacherNames.begin(), building->TeacherNames.end());
        while (!names.empty() && Str_RemoveBlanks(names.back()).empty()) names.pop_back();
        if (filled != names) Combo_Fill(item, *(filled = std::move(names)));
      });
}

Field<Summary> Field_Building(ItemId item) {
  const auto shown = [](const Summary& r) { return std::max(BuildingIndexOfNumber(r.DbBuildingNumber), 0); };
  return {.item = item,
          .show =
              [=, filled = false](const Summary& r) mutable {
                if (!std::exchange(filled, true)) FillBuildingCombo(item, false);
                Combo_SetSelection(item, shown(r));
              },
          .take =
              [=](Summary& r) {
                const int n = Combo_GetSelection(item);
                if (n && n != shown(r)) r.DbBuildingNumber = BuildingNumberAt(n);
                return true;
              }};
}

Field<Summary> Field_AdultPriceGroup(ItemId item) {
  Field<Summary> field = Field_Place<Summary>(item, &Summary::AdultPriceGroupID, {});
  field.show = [item, groups = -1](const Summary& r) mutable {
    if (r.Grade != AdultGrade) return;
    if (groups < 0) groups = fillPriceGroups(item);
    Combo_SetSelection(item, r.AdultPriceGroupID < groups ? r.AdultPriceGroupID + 1 : 1);  // as meals are priced
  };
  return std::move(field).when([](const Summary& r) { return r.Grade == AdultGrade; });
}

// A building's settings may decide who takes part in a whole grade.
Field<StudentRecords> Field_TitleOne(ItemId item, bool TitleOneFlags::*flag, void (*store)(General&, bool)) {
  return {.item = item,
          .show = [=](const StudentRecords& r) { DlgItem_SetCheck(item, Stu_StateReportingFlags(r, r).*flag); },
          .take =
              [=](StudentRecords& r) {
                store(r, DlgItem_GetCheck(item));
                return true;
              }};
}

Field<Summary> Field_EllStatus(ItemId item) {
  return Field_Place<Summary>(item, &Summary::LepPart, [item, filled = false](const Summary&) mutable {
    if (!std::exchange(filled, true)) Combo_Fill(item, ELLStatus());
  });
}

Field<Summary> Field_LanguageCode(ItemId item) {  // empty if unknown
  return {.item = item,
          .show =
              [=](const Summary& r) {
                FieldText_Show(
                    item, StateSelector == Iowa ? LanguageIsoCodeOfStudent(r).value_or("") : LanguageNumberText(r), 4);
              },
          .take =
              [=](Summary& r) {
                const std::string code = DlgItem_GetText(item);
                if (!IsLanguageCode(code)) return false;
                SetStudentLanguageFromText(code, r);
                return true;
              },
          .refused = LanguageCodeRefusal(),
          .typed = true};
}

int PlaceOfLanguage(const Summary& r) { return IsoLanguages().indexOfText(LanguageIsoCodeOfStudent(r).value_or("")); }

Field<Summary> Field_Language(ItemId item) {
  const auto box = std::make_shared<CodeBox>(item);
  return {.item = item,
          .show = [=](const Summary& r) { box->Show(IsoLanguages(), PlaceOfLanguage(r)); },
          .take =
              [=](Summary& r) {
                if (const int chosen = Combo_GetSelection(item); chosen && chosen != PlaceOfLanguage(r))
                  SetStudentLanguageFromIsoCode(IsoLanguages().text(IsoLanguages().at(chosen)), r);
                return true;
              }};
}

Field<General> Field_NativeLanguage(ItemId item) {
  Field<General> field = Field_Text(item, &General::NativeLanguage);
  field.refused = LanguageCodeRefusal();
  field.take = [item, take = field.take](General& r) { return IsLanguageCode(DlgItem_GetText(item)) && take(r); };
  if (StateSelector == Minnesota)
    field.show = [=](const General& r) {
      FieldText_Show(item, r.NativeLanguage.empty() ? "" : Fmt("%03d", Num_FromText(r.NativeLanguage)), 3);
    };
  return field;
}

int IowaKindergartenKind(const Summary& s) {
  return StateSelector == Iowa ? GetKGGroupCode_Student(s, CurrentAdminInfo->SchoolData) : 0;
}

Field<StudentRecords> Field_KindergartenLiteracy(ItemId item) {
  const auto box = std::make_shared<CodeBox>(item);
  return {.item = item,
          .show =
              [=](const StudentRecords& r) {
                const int code = GetEffectiveCode_KGLiteracyAssessment_IA(r.KindergartenLiteracyAssessment, r,
                                                                          CurrentAdminInfo->SchoolData);
                box->Show(KGLiteracyAssessment_IA(), KGLiteracyAssessment_IA().index(code));
              },
          .take =
              [=](StudentRecords& r) {
                if (int code; box->Choose(code)) r.KindergartenLiteracyAssessment = static_cast<std::uint8_t>(code);
                return true;
              },
          .shown = [](const StudentRecords& r) { return IowaKindergartenKind(r) == IowaKindergarten; }};
}
}  // namespace student_fields
