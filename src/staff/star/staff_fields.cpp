#include "staff/star/staff_fields.h"

#include "session/codes/student_codes.h"
#include "session/session.h"

namespace staff {
namespace {
constexpr ItemId firstRaceBox = 1024;
constexpr int teacherChoices = 1600;
const std::vector<IntRange> districtTypes{{1, 1}, {3, 3}, {5, 7}, {50, 53}, {61, 62}, {70, 70}, {83, 83}};

// One of the letters, in either case. With a blank among them, it may be empty.
template <class Record>
Field<Record> letter(ItemId item, FixedText<1> Record::*member, std::string_view letters, const char* refused) {
  Field<Record> field = Field_Text(item, member);
  field.take = [=](Record& record) {
    std::string typed = Str_UpperCopy(DlgItem_GetText(item));
    if (typed.empty()) typed = " ";
    if (letters.find(typed) == letters.npos) return false;
    record.*member = std::string_view(typed);
    return true;
  };
  field.refused = refused;
  return field;
}

template <class Record>
Field<Record> sixDigits(ItemId item, std::int32_t Record::*member, int lowest) {
  DlgItem_LimitText(item, 6);
  return Field_Number(item, member, lowest, 999'999);
}

Field<StaffPerson> raceBox(ItemId item, std::int16_t StaffPerson::*flag) {
  return {.item = item,
          .show = [=](const StaffPerson& person) { DlgItem_SetCheck(item, IsYesCode(person.*flag)); },
          .take =
              [=](StaffPerson& person) {
                person.*flag = BoolToYesNoCode(DlgItem_GetCheck(item));
                return true;
              }};
}

Field<StaffPerson> birthDate(ItemId item) {
  constexpr int longest = 10;
  Field<StaffPerson> field = Field_Text(item, &StaffPerson::Birthdate, longest);
  field.take = [=](StaffPerson& person) {
    const std::optional<std::string> date = StaffBirthDate(DlgItem_GetText(item));
    if (date) person.Birthdate = *date;
    return date.has_value();
  };
  field.why = [=] { return FieldText_DateRefusal(item, BirthDateRule, {}); };
  return field;
}

// Both kinds of staff have the same items from the Social Security number on.
template <class Record>
std::vector<Field<Record>> withPerson(ItemId lastName, std::vector<Field<Record>> fields) {
  using Person = StaffPerson;
  fields.insert(fields.end(),
                {Field_Text(lastName, &Person::StaffLastName), Field_Text(lastName + 1, &Person::StaffFirstName),
                 Field_Text(lastName + 2, &Person::StaffMiddleName), Field_Text(1106, &Person::SSN), birthDate(1107),
                 Field_Number(1108, &Person::EthnicityNum, 1, 5), letter(1109, &Person::Gender, "FM", "Enter F or M."),
                 letter(1110, &Person::FullOrPartTime, "FP", "Enter F for full time or P for part time.")});
  for (ItemId item = firstRaceBox; const auto flag : StaffEthnicityFlags) fields.push_back(raceBox(item++, flag));
  return fields;
}

StaffPerson newPerson() {
  StaffPerson person{.Gender = "F", .FullOrPartTime = "F", .EthnicityNum = 5};
  for (const auto flag : StaffEthnicityFlags) person.*flag = BoolToYesNoCode(flag == &StaffPerson::EthnicityWhite);
  return person;
}

std::int16_t districtNumber() { return static_cast<std::int16_t>(Num_FromText(StateDistrictNumberText)); }
std::int8_t districtType() { return static_cast<std::int8_t>(Num_FromText(DistrictTypeText)); }
}  // namespace

std::vector<Field<LicensedStaffRec>> LicensedFields() {
  using Staff = LicensedStaffRec;
  const std::vector<IntRange> endings{{0, 0}, {21, 26}, {28, 30}, {46, 47}, {49, 52}, {54, 54}, {57, 57}, {59, 60}};
  // clang-format off
  return withPerson<Staff>(1102, {
      sixDigits(1105, &Staff::FileFolderNum, 0),
      Field_Ranges(1111, &Staff::NewLicStaffNum, {{0, 6}, {8, 8}}),
      Field_Ranges(1112, &Staff::InacTerminateNum, endings),
      Field_Number(1114, &Staff::BaseSalaryNum, 0, 999'999),
      Field_Ranges(1115, &Staff::HighEducLvlNum, {{1, 14}, {98, 99}}),
      Field_Number(1116, &Staff::WeeksWorkedNum, 0, 265),
      Field_Number(1117, &Staff::YrsSuperNum, 0, 99),
      Field_Number(1118, &Staff::YrsPrincNum, 0, 99),
      Field_Number(1119, &Staff::YrsClassTeacherNum, 0, 99),
      Field_Number(1120, &Staff::YrsOtherNum, 0, 99),
      letter(1121, &Staff::OutOfDistAssg, "NY", "Enter Y or N."),
      Field_Check(1001, &Staff::QELTeacher),
      Field_Choice(2701, &Staff::QELTeacherNum, Popup_Menu(teacherChoices).items, 0).when(&Staff::QELTeacher)});
  // clang-format on
}

std::vector<Field<NonlicensedStaffRec>> NonlicensedFields() {
  using Staff = NonlicensedStaffRec;
  // clang-format off
  return withPerson<Staff>(1103, {
      Field_Ranges(1111, &Staff::NewNonLicStaffNum, {{0, 0}, {20, 20}}),
      sixDigits(1112, &Staff::EmployClassNum, 990'000),
      Field_Number(1113, &Staff::HrsPerWkNum, 1, 50),
      Field_Number(1114, &Staff::DistOfContrNum, 1, 9999),
      Field_Ranges(1115, &Staff::DistContrTypNum, districtTypes),
      Field_Number(1116, &Staff::SchlOfAssignNum, 0, 999)});
  // clang-format on
}

std::vector<Field<StaffAssignmentRec>> AssignmentFields() {
  using Assignment = StaffAssignmentRec;
  return {Field_Number(1102, &Assignment::DistOfServNum, 1, 9999),
          Field_Ranges(1103, &Assignment::DistOfServType, districtTypes),
          Field_Number(1104, &Assignment::SchoolNumber, 0, 999),
          sixDigits(1105, &Assignment::AssignCode, 1),
          Field_Ranges(1106, &Assignment::GradeLevel, {{0, 12}, {15, 19}, {23, 25}, {30, 30}, {37, 37}, {99, 99}}),
          letter(1107, &Assignment::TeachingMode, " ITXA", "Enter I, T, X or A, or nothing."),
          Field_Number(1108, &Assignment::PeriodsPerWeek, 1, 70),
          Field_Number(1109, &Assignment::PeriodLength, 0, 999),
          Field_Number(1110, &Assignment::NumberOfPupils, 0, 999)};
}

LicensedStaffRec NewLicensedStaff() {
  LicensedStaffRec staff{newPerson()};
  staff.HighEducLvlNum = 3;
  staff.WeeksWorkedNum = 180;
  staff.OutOfDistAssg = "N";
  return staff;
}

NonlicensedStaffRec NewNonlicensedStaff() {
  NonlicensedStaffRec staff{newPerson()};
  staff.DistOfContrNum = districtNumber();
  staff.DistContrTypNum = districtType();
  return staff;
}

StaffAssignmentRec NewAssignment(int licensedStaff) {
  return {.ParentStaffRecNum = static_cast<std::int16_t>(licensedStaff),
          .DistOfServNum = districtNumber(),
          .DistOfServType = districtType(),
          .GradeLevel = 99,
          .SchoolNumber = static_cast<std::int16_t>(LoggedInBuilding())};
}
}  // namespace staff
