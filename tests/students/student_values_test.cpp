#include "students/student_values.h"

#include <gtest/gtest.h>

#include "session/admin_info.h"
#include "session/rights.h"
#include "support/district.h"

namespace {
TEST(StudentValues, AsTexts) {
  StudentSummaryRecord s{.LastName = "Smith",
                         .FirstName = "Ann",
                         .LockerCombination = "1234",
                         .SocialSecurityNumber = "123456789",
                         .BirthYear = 2009,
                         .BirthMonth = 3,
                         .BirthDate = 5};
  EXPECT_EQ(FormatStudentName_LastFirstM(s), "Smith, Ann");
  EXPECT_EQ(FormatStudentName_Full(s), "Smith, Ann  ");
  s.MiddleName = "Marie";
  s.SuffixName = "Jr.";
  EXPECT_EQ(FormatStudentName_LastFirstM(s), "Smith, Ann Marie");
  EXPECT_EQ(FormatStudentName_Full(s), "Smith, Ann Marie Jr.");
  EXPECT_EQ(LockerCombinationText(s), "12/34/  ");
  EXPECT_EQ(SocialSecurityText(s), "123-45-6789");
  s.SocialSecurityNumber = "12345";
  EXPECT_EQ(SocialSecurityText(s), "12345");
  EXPECT_EQ(BirthDateText(s), "03/05/2009");
  s.BirthDate = 0;
  EXPECT_EQ(BirthDateText(s), "");
  s.BirthYear = 1904;
  s.BirthMonth = s.BirthDate = 1;
  EXPECT_EQ(BirthDateText(s), "");
  EXPECT_EQ(LunchStatusText('F', 98) + LunchStatusText('F') + LunchStatusText(0), "AdultFreePaid");
}

TEST(StudentValues, TheAdvisorTeachesInTheStudentsBuilding) {
  const TestDistrict open;
  AdminInfoOfBuilding(1)->TeacherNames[3] = "Ms. Olson";
  EXPECT_EQ(AdvisorText({.DbBuildingNumber = 5, .Homeroom = 3}), "Ms. Olson");
  EXPECT_EQ(AdvisorText({.DbBuildingNumber = 5}), "");
  EXPECT_EQ(AdvisorText({.DbBuildingNumber = 12, .Homeroom = 3}), "n/a");
}

TEST(StudentValues, PasswordsAreForThoseWhoMaySeeThem) {
  const TestDistrict open;
  EXPECT_EQ(PasswordText("secret") + PasswordText(""), "**** ");
  SessionPrivileges.Passwords = 2;
  EXPECT_EQ(PasswordText("secret") + PasswordText(""), "secret");
  SessionPrivileges = {};
}

TEST(ContactValues, AsTexts) {
  ContactRecord c{
      .Title = "Mrs.", .FirstName = "Eve", .LastName = "Smith", .City = "Ely", .State = "MN", .Zip = "55731"};
  EXPECT_EQ(FormatContactName(c), "Mrs. Eve Smith");
  EXPECT_EQ(FormatCityStateZip(c), "Ely, MN  55731");
  c.Title = "";
  c.City = "";
  EXPECT_EQ(FormatContactName(c), "Eve Smith");
  EXPECT_EQ(FormatCityStateZip(c), "MN  55731");
}

TEST(ContactValues, ACellPhoneStandsInForTheHomePhone) {
  const ContactRecord c{
      .Phones = {{{10, "", "no number"}, {31, "555-0131", "nights"}, {20, "555-0120", ""}, {7, "1", ""}}}};
  EXPECT_EQ(GetContactPhoneOfKind(c, 10), "555-0131");
  EXPECT_EQ(GetContactPhoneDescriptionOfKind(c, 10), "nights");
  EXPECT_EQ(FindContactPhone(c, 10), nullptr);
  EXPECT_EQ(GetContactPhoneOfKind(c, 21), "");
  EXPECT_EQ(ContactPhoneText(c.Phones[0]), "");
  EXPECT_EQ(ContactPhoneText(c.Phones[1]), "Cell 2: 555-0131 (nights)");
  EXPECT_EQ(ContactPhoneText(c.Phones[3]), "Unknown: 1");
}
}  // namespace
