#include "office/reports/student_sheet.h"

#include <algorithm>

#include "platform/dates.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/student_codes.h"
#include "session/session.h"
#include "session/student_index.h"
#include "session/title_one.h"
#include "students/student_values.h"

namespace {
using Sheet = StudentSheet;
constexpr int AllButMinnesota = -1;

std::string date(Seconds1904 day) { return Date_ToText(day, true); }
std::string text(std::string_view value) { return std::string(value); }
TitleOneFlags titleOne(const Sheet& x) { return Stu_StateReportingFlags(x.student, x.general); }

std::string migrant(const Sheet& x) {
  const bool coded = StateSelector == Iowa && CurrentSchoolYear >= 2008;
  return coded ? std::to_string(x.person.Migrant) : yOrN(x.person.Migrant != 0);
}
std::string isReported(const Sheet& x) { return yOrN(!x.student.IsLeftOutOfStateReports); }

// clang-format off
const SheetValue values[] = {
    {"Student ID#", [](auto& x) { return std::to_string(x.student.StudentID); }, "Student # - ", 1, 4},
    {"", [](auto& x) { return FormatStudentName_Full(x.student); }, "Name - ", 1, 1},
    {"Stu Last Name", [](auto& x) { return text(x.student.LastName); }},
    {"Stu First Name", [](auto& x) { return text(x.student.FirstName); }},
    {"Stu Middle Name", [](auto& x) { return text(x.student.MiddleName); }},
    {"", [](auto& x) { return text(x.person.Username); }, "Username - ", 2, 1},
    {"", [](auto& x) { return PasswordText(x.person.Password); }, "Password - ", 2, 2},
    {"Soc Sec", [](auto& x) { return text(x.student.SocialSecurityNumber); }, "Soc Sec - ", 2, 3},
    {"Email", [](auto& x) { return text(x.person.EmailAddress); }, "Email - ", 3, 1},
    {"ID #", [](auto& x) { return text(x.student.MarssAlternateID); }, "ID # - ", 3, 3},
    {"Birthplace", [](auto& x) { return text(x.person.Birthplace); }, "Birthplace - ", 4, 1},
    {"Grade", [](auto& x) { return GradeCodeText(x.student.Grade); }, "Grade - ", 4, 3},
    {"Last School", [](auto& x) { return text(x.person.LastSchoolAttended); }, "Last School - ", 5, 1},
    {"Building #", [](auto& x) { return std::to_string(x.general.BuildingNumber); }, "Building # - ", 5, 3},
    {"QEL Building #", [](auto& x) { return std::to_string(x.student.DbBuildingNumber); }, "QEL Building - ", 5, 4},
    {"Advisor", [](auto& x) { return AdvisorText(x.student); }, "Advisor - ", 6, 1},
    {"Sex", [](auto& x) { return std::string(1, x.student.Gender ? x.student.Gender : ' '); }, "Sex - ", 6, 3},
    {"Active", [](auto& x) { return yOrN(x.student.IsMember); }, "Active - ", 7, 1},
    {"Birth Date", [](auto& x) { return BirthDateText(x.student); }, "Birth Date - ", 7, 3},
    {"Ranked", [](auto& x) { return yOrN(x.student.IsRanked); }, "Ranked - ", 8, 1},
    {"Entry Date District", [](auto& x) { return date(x.person.EntryDateDistrict); }, "Entry Date - District - ", 8, 3},
    {"Entry Date School", [](auto& x) { return date(x.person.EntryDateSchool); }, "Entry Date - School - ", 9, 3},
    {"In Attendance", [](auto& x) { return yOrN(!x.student.IsLeftOutOfAttendance); }, "In Attendance - ", 9, 1},
    {"Graduation Date", [](auto& x) { return date(x.person.GraduationDate); }, "Graduation Date - ", 10, 3},
    {"In MARSS", isReported, "In MARSS - ", 10, 1, Minnesota},
    {"In SD SIMS", isReported, "In SD SIMS - ", 10, 1, SouthDakota},
    {"In SRI", isReported, "In SRI - ", 10, 1, Iowa},
    {"In WI ISES", isReported, "In WI ISES - ", 10, 1, Wisconsin},
    {"In NE NSSRS", isReported, "In NE NSSRS - ", 10, 1, Nebraska},
    {"Honor Roll", [](auto& x) { return yOrN(!x.general.IsNotInHonorRoll); }, "Honor Roll - ", 9, 2},
    {"Homeless", [](auto& x) { return std::to_string(x.general.Homeless); }, "Homeless - ", 10, 2},
    {"", [](auto& x) { return yOrN(x.student.IsGifted); }, "Gifted - ", 11, 1},
    {"Locker", [](auto& x) { return text(x.student.LockerNumber); }, "Locker - ", 11, 3},
    {"Combin", [](auto& x) { return LockerCombinationText(x.student); }, "Combin - ", 11, 4},
    {"", [](auto& x) { return yOrN(titleOne(x).reading); }, "Title I - ", 12, 1, Minnesota},
    {"", [](auto& x) { return yOrN(titleOne(x).reading); }, "Title I Rdg - ", 12, 1, AllButMinnesota},
    {"", [](auto& x) { return yOrN(titleOne(x).math); }, "Title I Math - ", 12, 2, AllButMinnesota},
    {"", [](auto& x) { return yOrN(x.general.IsTitle3); }, "Title III - ", 12, 3},
    {"", [](auto& x) { return TitleISchoolChoice_IA().text(x.general.Title1SchoolChoiceStatus); },
     "Title I School Choice Status - ", 13, 2, Iowa},
    {"Resident", [](auto& x) { return std::to_string(x.student.ResidentStatus); }, "Resident - ", 13, 3},
    {"Transp", [](auto& x) { return std::to_string(x.student.Transported); }, "Transp - ", 14, 3},
    {"County", [](auto& x) { return Fmt("%-3d", x.student.County); }, "County - ", 15, 3},
    {"Bus", [](auto& x) { return Fmt("%-3d", x.student.BusNumber); }, "Bus - ", 16, 3},
    {"SpEd", [](auto& x) { return yOrN(x.general.IsSpecialEducation); }, "Special Ed - ", 15, 1},
    {"SpEd Date", [](auto& x) { return date(x.general.SpecialEducationDate); }, "Sp Ed Date - ", 15, 2},
    {"IEP", [](auto& x) { return yOrN(x.general.IepValue); }, "IEP - ", 16, 1},
    {"IEP Date", [](auto& x) { return date(x.general.IepDate); }, "IEP Date - ", 16, 2},
    {"ELL", [](auto& x) { return yOrN(x.student.LepPart); }, "ELL - ", 17, 1},
    {"ELL Entry", [](auto& x) { return date(x.student.EllPlacementDate); }, "ELL Entry - ", 17, 2},
    {"ELL Exit", [](auto& x) { return date(x.student.EllExitDate); }, "ELL Exit - ", 17, 3},
    {"Migrant", migrant, "Migrant - ", 18, 1},
    {"Migrant Date", [](auto& x) { return date(x.person.MigrantDate); }, "Migrant Date - ", 18, 2},
    {"Duration", [](auto& x) { return YearsAsMigrantText(x.person); }, "Duration - ", 18, 3},
    {"Immigrant", [](auto& x) { return yOrN(x.person.IsImmigrant); }, "Immigrant - ", 19, 1},
    {"Immigrant Date", [](auto& x) { return date(x.person.ImmigrantDate); }, "Immigrant Date - ", 19, 2},
    {"Immigrated From", [](auto& x) { return text(x.person.ImmigrantFrom); }, "From - ", 19, 3}};
// clang-format on

// The file has three contacts of each kind.
constexpr const char* kinds[] = {"Prim", "Secon", "Emerg", "Doc", "Storm", "Other"};
constexpr int ofEachKind = 3;
// clang-format off
constexpr const char* contactTitles[] = {
    "Type", "Description", "Contact Last Name", "Contact First Name", "Address", "City", "State", "Zip",
    "In Reports", "In Mailings", "Email",
    "Phone 1 Type", "Phone 1", "Phone 1 Desc", "Phone 2 Type", "Phone 2", "Phone 2 Desc",
    "Phone 3 Type", "Phone 3", "Phone 3 Desc", "Phone 4 Type", "Phone 4", "Phone 4 Desc"};
// clang-format on

void addContact(std::vector<std::string>& columns, const FoundContact& found) {
  const auto& [slot, link, c] = found;
  for (const auto& value : {ContactType().label(link.RecordType), link.Description.str(), c.LastName.str(),
                            c.FirstName.str(), c.Address.str(), c.City.str(), c.State.str(), c.Zip.str(),
                            yOrN(link.IsIncludeInReports), yOrN(link.IsIncludeInMailings), c.Email.str()})
    columns.push_back(value);
  for (const ContactPhone& phone : c.Phones) {
    columns.push_back(GetPhoneKindText(phone.Type));
    columns.push_back(phone.Number.str());
    columns.push_back(phone.Description.str());
  }
}
}  // namespace

std::vector<SheetValue> SheetValues() {
  std::vector<SheetValue> here;
  for (const SheetValue& v : values)
    if (v.state == 0 || v.state == StateSelector || (v.state == AllButMinnesota && StateSelector != Minnesota))
      here.push_back(v);
  return here;
}

std::vector<std::string> SheetHeadings() {
  std::vector<std::string> headings;
  for (const SheetValue& v : SheetValues())
    if (*v.heading) headings.push_back(v.heading);
  for (const char* kind : kinds)
    for (int n = 1; n <= ofEachKind; ++n)
      for (const char* title : contactTitles) headings.push_back(Fmt("%s %s %d", title, kind, n));
  return headings;
}

std::vector<std::string> SheetColumns(const StudentSheet& sheet) {
  std::vector<std::string> columns;
  for (const SheetValue& v : SheetValues())
    if (*v.heading) columns.push_back(v.text(sheet));
  for (int kind = 1; kind <= static_cast<int>(std::size(kinds)); ++kind) {
    int written = 0;
    for (const FoundContact& contact : sheet.contacts)
      if (contact.link.RecordType == kind && written < ofEachKind) {
        addContact(columns, contact);
        ++written;
      }
    columns.insert(columns.end(), static_cast<std::size_t>(ofEachKind - written) * std::size(contactTitles), " ");
  }
  return columns;
}
