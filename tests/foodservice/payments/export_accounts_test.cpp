#include "foodservice/payments/export_accounts.h"

#include "../lunch_office.h"

using foodservice::PaymentService;

namespace {
class AccountExport : public LunchOffice {
 protected:
  AccountExport() {
    DistrictNameText = "Ely";
    StudentSummaryRecord gone = TestStudent(4, "Young");
    gone.IsMember = false;
    gone.Gender = 'M';
    enroll(TestStudent(1, "Zed", 3), 'P', {{.amount = 100}});
    enroll(TestStudent(2, "Abel", 98));
    enroll(TestStudent(3, "adams"), 'P', {{.amount = -5}});
    enroll(gone);
    addFamily(1234, "Doe", {{.amount = -1250}, {.amount = 900, .deleted = true}});
    addFamily(77, "Roe");
    link(1, {{77, 1}, {1234, 7}});
    link(2, {{1234, 7}});
    link(3, {});
    link(4, {{77, 1}});
  }

  std::string exported(PaymentService service) {
    chooseFile().answer("Account information has been exported.");
    ExportPaymentAccounts(service);
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    return written();
  }
};

TEST_F(AccountExport, RevTrakGetsAFamilyOnce) {
  EXPECT_EQ(
      exported(PaymentService::RevTrak),
      R"("QEL","3","adams","Jo","-0.05","09/20/17"," "," ","","","","","","","0815","S3")"
      "\r\n"
      R"("QEL","1234","Doe","Jane","-12.50","09/20/17"," "," ","1 Main St","Town","IA","50001","555-0100","j@x.org","pw","F1234")"
      "\r\n");
}

TEST_F(AccountExport, RSchoolTodayGetsEveryStudentWithAContact) {
  const std::string home = R"("1 Main St","Town","IA","50001",)",
                    roe = R"("5","Ely","Jane","Roe",)" + home + R"("555-0100","j@x.org",)",
                    end = R"("09/20/2017","14:05:09",,"pw")";
  const std::string lines[] = {
      R"("1234","1","Zed","Jo","F",)" + home + R"("3","E",)" + roe + R"("1.00","-12.50",)" + end,
      R"("1234","2","Abel","Jo","F",)" + home + R"("98","E","5","Ely","","","","","","","","","0.00","-12.50",)" + end,
      R"("77","4","Young","Jo","M",)" + home + R"("9","W",)" + roe + R"("0.00","0.00",)" + end};
  EXPECT_EQ(exported(PaymentService::RSchoolToday), lines[0] + "\r\n" + lines[1] + "\r\n" + lines[2] + "\r\n");
  DistrictNumber = 1368;
  EXPECT_THAT(exported(PaymentService::RSchoolToday), testing::EndsWith(lines[2] + ",\"4\"\r\n"));
}

TEST_F(AccountExport, TellsWhyThereIsNoFile) {
  ui.system("file", "/nowhere/file").answer("Error creating TEXT file.");
  ExportPaymentAccounts(PaymentService::RevTrak);
  link(3, {{99, 7}});
  ui.answer("The lunch contact of adams, Jo (family 99)");
  ExportPaymentAccounts(PaymentService::RevTrak);
  SessionPrivileges.Passwords = static_cast<std::uint8_t>(RightLevel::NoAccess);
  ui.answer("does not have access to Passwords");
  ExportPaymentAccounts(PaymentService::RSchoolToday);
}
}  // namespace
