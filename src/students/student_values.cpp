#include "students/student_values.h"

#include <algorithm>

#include "platform/days.h"
#include "session/admin_info.h"
#include "session/codes/student_codes.h"
#include "session/rights.h"
#include "session/session.h"

std::string FormatStudentName_LastFirst(const StudentSummaryRecord& s) {
  return s.LastName.str() + ", " + s.FirstName.str();
}
std::string FormatStudentName_LastFirstM(const StudentSummaryRecord& s) {
  return FormatStudentName_LastFirst(s) + (s.MiddleName.empty() ? "" : " " + s.MiddleName.str());
}
std::string FormatStudentName_Full(const StudentSummaryRecord& s) {
  return FormatStudentName_LastFirst(s) + " " + s.MiddleName.str() + " " + s.SuffixName.str();
}

std::string BirthDateText(const StudentSummaryRecord& s) {
  const bool isFirstDayOf1904 = s.BirthYear == 1904 && s.BirthMonth == 1 && s.BirthDate == 1;  // means no date
  if (s.BirthMonth == 0 || s.BirthDate == 0 || isFirstDayOf1904) return "";
  return Fmt("%02d/%02d/%d", s.BirthMonth, s.BirthDate, s.BirthYear);
}

std::string BirthDateAndAgeText(const StudentSummaryRecord& s) {
  const std::string born = BirthDateText(s);
  return born.empty() ? "" : Fmt("%s (%d)", born.c_str(), Date_AgeInYears(s.BirthMonth, s.BirthDate, s.BirthYear));
}

std::string LockerCombinationText(const StudentSummaryRecord& s) {
  const std::string c = Fmt("%-6s", s.LockerCombination.c_str());
  return c.substr(0, 2) + "/" + c.substr(2, 2) + "/" + c.substr(4);
}

std::string SocialSecurityText(const StudentSummaryRecord& s) {
  const std::string n = s.SocialSecurityNumber.str();
  return n.size() == 9 ? n.substr(0, 3) + "-" + n.substr(3, 2) + "-" + n.substr(5) : n;
}

std::string LunchStatusText(char status, int grade) {
  if (grade == AdultGrade || status == 'A') return "Adult";
  return status == 'F' ? "Free" : status == 'R' ? "Reduced" : "Paid";
}

std::string YearsAsMigrantText(const StudentContactRef& person) {
  const Seconds1904 since = person.MigrantDate, now = Date_Now();
  return since && since <= now ? Fmt("%0.2f years", (now - since) / (365.25 * SecondsPerDay)) : "";
}

std::string PasswordText(std::string_view password) {
  if (MayShowPasswords()) return std::string(password);
  return password.empty() ? " " : "****";
}

namespace {
template <class Texts>
std::string ofAdvisor(const StudentSummaryRecord& s, const Texts TeacherRoomTables::*texts) {
  const AdminInfoRecord* building = AdminInfoOfBuilding(BuildingIndexOfNumber(s.DbBuildingNumber));
  if (!building) return "n/a";
  return s.Homeroom >= 1 && s.Homeroom < (building->*texts).size() ? (building->*texts)[s.Homeroom].str() : "";
}
}  // namespace

std::string AdvisorText(const StudentSummaryRecord& s) { return ofAdvisor(s, &TeacherRoomTables::TeacherNames); }
std::string AdvisorEmailText(const StudentSummaryRecord& s) { return ofAdvisor(s, &TeacherRoomTables::TeacherEmails); }

std::string FormatContactName(const ContactRecord& c) {
  return (c.Title.empty() ? "" : c.Title.str() + " ") + c.FirstName.str() + " " + c.LastName.str();
}
std::string FormatCityStateZip(const ContactRecord& c) {
  return (c.City.empty() ? "" : c.City.str() + ", ") + c.State.str() + "  " + c.Zip.str();
}

const ContactPhone* FindContactPhone(const ContactRecord& c, int kind) {
  const auto phone =
      std::ranges::find_if(c.Phones, [&](const ContactPhone& p) { return p.Type == kind && !p.Number.empty(); });
  return phone == c.Phones.end() ? nullptr : &*phone;
}

namespace {
ContactPhone phoneToCall(const ContactRecord& c, int kind) {
  constexpr int home = 10, cell1 = 30, cell2 = 31;
  const ContactPhone* phone = FindContactPhone(c, kind);
  if (!phone && kind == home) phone = FindContactPhone(c, cell1);
  if (!phone && kind == home) phone = FindContactPhone(c, cell2);
  return phone ? *phone : ContactPhone{};
}
}  // namespace

std::string GetContactPhoneOfKind(const ContactRecord& c, int kind) { return phoneToCall(c, kind).Number.str(); }
std::string GetContactPhoneDescriptionOfKind(const ContactRecord& c, int kind) {
  return phoneToCall(c, kind).Description.str();
}

std::string GetPhoneKindText(int kind) { return PhoneKind().text(kind); }

std::string ContactPhoneText(const ContactPhone& phone) {
  if (phone.Number.empty()) return "";
  return GetPhoneKindText(phone.Type) + ": " + phone.Number.str() +
         (phone.Description.empty() ? "" : " (" + phone.Description.str() + ")");
}
