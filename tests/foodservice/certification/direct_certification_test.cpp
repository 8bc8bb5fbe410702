#include "foodservice/certification/direct_certification.h"

#include "../lunch_office.h"
#include "foodservice/eligibility/missing_applications.h"

using testing::ElementsAre;

namespace {
constexpr ItemId list = 2601, dateField = 1101, importChoice = 2402;

class Certification : public LunchOffice {
 protected:
  Certification() {
    StateSelector = Wisconsin;
    enroll(born(1, "van der Berg", "Anna Marie"));
    enroll(born(2, "Cole", "Jo"), 'P',
           {{.date = on(10, 1), .amount = -260, .type = 200, .status = 'P'},
            {.date = on(10, 2), .amount = -260, .type = 200, .status = 'P'},
            {.date = on(11, 1), .type = LunchTransType::DirectCertification}});
    StudentSummaryRecord gone = born(3, "Featherstonehaughs", "Jo");
    gone.IsMember = false;
    gone.MiddleName = "lee";
    enroll(gone, 'R');
    enroll(born(4, "Grown", "Jo"), 'A');
  }

  static StudentSummaryRecord born(int number, const char* last, const char* first) {
    StudentSummaryRecord made = TestStudent(number, last);
    made.FirstName = first;
    made.GeneralStateID = Fmt("10%d", number);
    made.BirthYear = 2009;
    made.BirthMonth = 3;
    made.BirthDate = 5;
    return made;
  }

  UiScript& beginImport(const std::string& text) {
    openFile(text);
    return ui.click(importChoice).click(OK).type(dateField, "10/2").click(OK);
  }
  UiScript& listed(Lines rows) {
    return ui.check([=, this] { EXPECT_EQ(ui.rows(list), rows); }).click(OK);
  }
  static Lines summary(int records, int unknown, int created) {
    return {Fmt("Number of records in the import file:  %d", records),
            Fmt("Number of unknown students in the import file:  %d", unknown),
            Fmt("Number of lunch status change records created:  %d", created),
            Fmt("Number of lunch direct certification records created:  %d", created)};
  }

  const std::string anna = "VAN DER BERG\tANNA MARIE\t\t03/05/2009\t1\tS\r\n",
                    cole = "COLE\tJO\t\t03/05/2009\t2\tY\r\n";
};

TEST_F(Certification, WisconsinGetsTheEnrolledChildren) {
  const std::string members = "VAN DER BERG\tANNA MARIE\t \t03/05/2009\t101\r\nCOLE\tJO\t \t03/05/2009\t102\r\n";
  chooseFile().click(OK);
  LaunchDirectCertification();
  EXPECT_EQ(written(), members);
  chooseFile().click(1001).click(OK);
  LaunchDirectCertification();
  EXPECT_EQ(written(), members + "FEATHERSTONEHAU\tJO\tL\t03/05/2009\t103\r\n");

  sqlFault = [](std::string_view text) { return text.find(SqlName(names::StudentLunch)) != text.npos; };
  ui.click(OK).answer("");  // no lunch records, no file
  LaunchDirectCertification();
  sqlFault = {};
}

TEST_F(Certification, ChangesOnlyTheStudentsWhomItCertifies) {
  beginImport("School District\r\n" + anna + cole +
              "FEATHER\tJO\tL\t03/05/2009\t3\tB\r\nNOBODY\tJO\tX\t03/05/2009\t4\tY\r\n");
  listed({"03/05/2009   NOBODY, JO X"});
  listed({"FEATHER, JO   Eligibility Cd is B"});
  ui.check([] { EXPECT_FALSE(SqlDefaultConnection.inTransaction); });
  listed({"VAN DER BERG, ANNA MARIE   Eligibility Cd is S", "COLE, JO   Eligibility Cd is Y"});
  listed(summary(4, 1, 2));
  LaunchDirectCertification();
  EXPECT_THAT(rowsOf(student(1)), ElementsAre("10/02/17 2 F 0.00", "10/02/17 10 - 0.00"));
  EXPECT_THAT(rowsOf(student(2)), ElementsAre("10/01/17 200 P -2.60", "10/02/17 2 F 0.00", "10/02/17 10 - 0.00",
                                              "10/02/17 202 F 0.00", "11/01/17 10 - 0.00 D"));
  EXPECT_EQ(student(2).record(), (StudentLunchRecord{.LunchStatus = 'F', .Balance = -260}));
  EXPECT_EQ(student(3).record().LunchStatus, 'R');
  EXPECT_THAT(rowsOf(student(3)), testing::IsEmpty());

  listed({"3 | 9 | Featherstonehaughs, Jo lee | Reduced"});
  MissingApplicationCheck();
}

TEST_F(Certification, PassesOverAnAccountThatAnotherDeskShows) {
  const auto other = otherDeskHolds(names::StudentLunch, "StuRefNum=2");
  const NoLockWait atOnce;
  beginImport(cole + anna).click(OK).click(OK);
  listed({"COLE, JO   Eligibility Cd is Y  The account is being changed."});
  listed({"VAN DER BERG, ANNA MARIE   Eligibility Cd is S"});
  listed(summary(2, 0, 1));
  LaunchDirectCertification();
  EXPECT_EQ(student(2).record().LunchStatus, 'P');
}

TEST_F(Certification, CountsNobodyWhoWasNotStored) {
  const Lines before = rowsOf(student(2));
  int balances = 0;
  sqlFault = [&](std::string_view text) {
    return text.starts_with("INSERT INTO `" + names::StudentLunch.text() + "` (`") && ++balances == 1;
  };
  beginImport(cole + anna).click(OK).click(OK).answer("Cole, Jo has not been certified.");
  listed({"VAN DER BERG, ANNA MARIE   Eligibility Cd is S"});
  listed(summary(2, 0, 1));
  LaunchDirectCertification();
  EXPECT_EQ(student(1).record().LunchStatus, 'F');

  sqlFault = [](std::string_view text) { return text == "COMMIT"; };
  std::string unknown;
  for (int n = 0; n < 600; ++n) unknown += "NOBODY\tJO\t\t03/05/2009\t4\tY\r";
  beginImport(cole + unknown + "CUT\tOF").answer("Line 602").check([&] {
    EXPECT_EQ(ui.rows(list).size(), 500u);
    EXPECT_EQ(ui.rows(list).back(), "At least 500 unknown students in this file.");
  });
  ui.click(OK).click(OK).answer("").click(OK);
  listed(summary(602, 600, 0));
  LaunchDirectCertification();
  sqlFault = {};
  EXPECT_EQ(rowsOf(student(2)), before);
}
}  // namespace
