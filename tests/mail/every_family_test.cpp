// Checks every command that writes to families against plain SQL: whom it reaches, and whom it names as not reached.
#include <regex>
#include <set>

#include "foodservice/balances/notices.h"
#include "forms/report_cards/report_card_run.h"
#include "forms/storage/form_templates.h"
#include "forms/student_info/stu_info_run.h"
#include "grades/midterm/midterm_cards.h"
#include "grades/progress_reports/progress_reports.h"
#include "grades/report_cards/card_school.h"
#include "grades/report_cards/report_cards.h"
#include "grades/transcripts/official/print_transcripts.h"
#include "lists/labels/mailing_labels.h"
#include "mail/messages/send_messages.h"
#include "scheduling/student_forms/student_schedules.h"
#include "scheduling/student_forms/verify_registration.h"
#include "session/right_names.h"
#include "sql/tables/Sql_StudentLunch.h"
#include "support/peer.h"
#include "tools/district/progress_file.h"

namespace {
using testing::UnorderedElementsAreArray;

// Ann and Bo have the same mother. Ann's father lives elsewhere. Cy's parents share a mailbox. Di and Ed have no
// contact, and Flo's grandmother is not "In Mailings". Gil has left.
class EveryFamily : public CardSchool {
 protected:
  EveryFamily() {
    TestDatabase_Make({&names::StudentLunch, &names::StudentLunchTransactions, &names::ContactLunchTransactions,
                       &names::MealPrices_MealDefs, &names::MealPrices_AlaCarteDefs, &names::MealPrices_PricingGroups,
                       &names::CustomFields_TableDescriptions, &names::CustomFields_TableListing,
                       &names::CustomFields_StudentData, &names::Templates_StudentInfoForms,
                       &names::Templates_ReportCardForms, &names::Transcript_Students, &names::Transcript_Courses,
                       &names::Transcript_Grades, &names::Transcript_Base, &names::Transcript_Carnegie});
    for (const int building : {0, 5}) {
      RegisterSysInfoTables(building, CurrentSchoolYear);
      TestDatabase_Make({&names::SysInfo_AdminInfo, &names::SysInfo_DaysCycle});
    }
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    for (std::uint32_t n = 1;
         const char* mailbox : {"mother@x.org", "father@x.org", "cy@x.org", "Cy@x.org", "g@x.org"}) {
      const ContactRecord contact{n, "", "Pat", "Parent", Fmt("%u Elm St", n), "Ely", "MN", "55731", mailbox};
      EXPECT_TRUE(SqlSucceeded(SqlInsert_Contacts(errors, contact)));
      ++n;
    }
    const struct {
      const char* name;
      std::vector<std::uint32_t> contacts;
      bool mailings = true, member = true;
    } children[] = {{"Ann", {1, 2}}, {"Bo", {1}},         {"Cy", {3, 4}},           {"Di", {}},
                    {"Ed", {}},      {"Flo", {5}, false}, {"Gil", {5}, true, false}};
    for (const auto& child : children) {
      const int slot = enroll(child.name, 10, schedule({graded(English, A)}),
                              [&](StudentsRow& row) { row.IsMember = child.member; });
      StudentContactRef links{.StuRefNum = StuRefNumOf(slot)};
      for (std::size_t n = 0; n < child.contacts.size(); ++n)
        links.Slots[n] = {child.contacts[n], true, true, child.mailings, 1};
      EXPECT_TRUE(SqlSucceeded(SqlSave_StudentContactRef(errors, links)));
      EXPECT_TRUE(SqlSucceeded(SqlSave_StudentLunch(errors, links.StuRefNum, {.LunchStatus = 'P', .Balance = -100})));
    }
  }

  ~EveryFamily() override { Preferences = {}; }

  Lines query(const std::string& what, const std::string& rest) {
    Lines found;
    const std::string text = "SELECT " + what + " FROM " + SqlName(names::Students) + " s " + rest;
    EXPECT_TRUE(SqlSucceeded(SqlDefaultConnection.rows(errors, text, {}, [&](std::span<const Value> row) {
      found.push_back(row[0].s);
    }))) << errors.message;
    return found;
  }
  Lines reachable(const std::string& what) {
    return query(what, "JOIN " + SqlName(names::StuContactRef) + " l USING(StuRefNum) JOIN " +
                           SqlName(names::Contacts) + " c USING(FamRefNum) WHERE s.IsMember AND l.IsIncludeInMailings");
  }
  Lines unreachable() {
    return query("LastName", "WHERE s.IsMember AND s.DbBuildingNumber=5 AND NOT EXISTS(SELECT 1 FROM " +
                                 SqlName(names::StuContactRef) +
                                 " l WHERE l.StuRefNum=s.StuRefNum AND l.IsIncludeInMailings)");
  }

  // Returns the matches, once per page: on the pages of the mailing, or in the report of families not reached.
  Lines found(const char* pattern, bool notReached) const {
    Lines all;
    const std::regex wanted(pattern);
    for (const Lines& page : ui.printed) {
      if ((page.front().find("Families Not Reached") != std::string::npos) != notReached) continue;
      std::set<std::string> ofPage;
      for (const std::string& line : page)
        for (std::sregex_iterator it(line.begin(), line.end(), wanted), end; it != end; ++it) ofPage.insert(it->str(1));
      all.insert(all.end(), ofPage.begin(), ofPage.end());
    }
    return all;
  }

  static Form formWithLabel(const FormType& type) {
    Form form(type);
    form.name = "Card";
    form.items = {{.kind = type.mailingLabel, .rect = {90, 100, 300, 150}}};
    EXPECT_EQ(WriteTemplate(form, "Card", false), Stored::Yes);
    return form;
  }
};

TEST_F(EveryFamily, GetsItsLetterOrIsNamed) {
  const StudentSelection everybody{.from = 1, .to = 999};
  const auto printBoth = [&] {  // the mailing, and whom it did not reach
    print();
    print();
  };
  const fs::path folder = fs::temp_directory_path() / "qel every family";
  const struct {
    const char* name;
    bool once;  // one for a contact of several children
    std::function<void()> run;
    bool byMail = true;  // otherwise it goes home with the child, or to a college, and shows the address
  } mailings[] = {{"Mailing Labels", true,
                   [&] {
                     ui.type(1101, "1").type(1102, "999").click(OK).click(1001).click(OK).click(OK);
                     printBoth();
                     Office_MailingLabels();
                   }},
                  {"Student Information Forms", true,
                   [&] {
                     formWithLabel(StuInfoForms);
                     ui.click(1063).row(2601, 0).click(1061).type(1101, "1").type(1102, "999").click(1002).click(OK);
                     printBoth();
                     PrintStudentInfoForms();
                   }},
                  {"Report Card Forms", false,
                   [&] {
                     formWithLabel(ReportCardForms);
                     ui.type(1102, "1").type(1103, "999").click(OK);
                     printBoth();
                     RunPrintReportCardForms();
                   }},
                  {"Report Cards", false,
                   [&] {
                     format([](RCFormatOptions& options) { options.FormHeight = FormHeight::WithAddress; });
                     ui.type(1102, "1").type(1103, "999").click(OK);
                     printBoth();
                     RunReportCards();
                   }},
                  {"Midterm Report Cards", false,
                   [&] {
                     Preferences.FormHeight = FormHeight::WithAddress;
                     ui.type(1102, "1").type(1103, "999").click(OK);
                     printBoth();
                     RunMidtermReportCards();
                   }},
                  {"Progress Reports", false,
                   [&] {
                     fs::create_directories(folder);
                     std::vector<ProgressBody> bodies;
                     for (int n = 1; n <= 7; ++n)
                       bodies.push_back({n, Fmt("V2\t%d\t2\t2\tQtr 2\t0\t0\t01\tHi", n), "Quiz"});
                     File_Replace(folder / "00501.pr7", ProgressFile_Bytes(Date_Today(), {}, bodies));
                     ui.type(1102, "1").type(1103, "999").system("folder", folder.string()).click(OK).click(Cancel);
                     ui.answer("Do you wish to print this batch", "Yes");
                     printBoth();
                     RunPrintProgressReports();
                   }},
                  {"Student Schedules", false,
                   [&] {
                     printBoth();
                     scheduling::PrintStudentSchedules({everybody, {}, scheduling::FormSize::LetterWithAddress});
                   }},
                  {"Verify Registration", false,
                   [&] {
                     ui.type(1101, "1").type(1102, "999").click(OK);
                     print();
                     VerifyRegistrationCommand();
                   },
                   false},
                  {"Official Transcripts", false,
                   [&] {
                     ui.type(1101, "1").type(1102, "999").click(OK).click(2402).click(OK).answer("Transcript Courses");
                     print();
                     PrintTranscriptsCommand();
                   },
                   false},
                  {"Low Balance Notices", false, [&] {
                     printBoth();
                     BuildLowBalanceNotices({{.selectBy = foodservice::BalanceChoice::AllAccounts},
                                             foodservice::NoticeOptions::WithAddress});
                   }}};
  for (const auto& mailing : mailings) {
    SCOPED_TRACE(mailing.name);
    ui.printed.clear();
    mailing.run();
    EXPECT_THAT(found("(\\d Elm St)", false),
                UnorderedElementsAreArray(reachable(mailing.once ? "DISTINCT Address" : "Address")));
    EXPECT_THAT(found("(\\w+), Jo", true), UnorderedElementsAreArray(mailing.byMail ? unreachable() : Lines()));
  }
  fs::remove_all(folder);
}

TEST_F(EveryFamily, GetsItsEmailOnceOrIsNamed) {
  const auto answer = [text = false](const std::string& line) mutable -> std::string {
    if (text && line != ".") return "";
    text = line == "DATA";
    return text ? "354 Go on\r\n" : "250 OK\r\n";
  };
  const auto addressees = [](Peer& peer) {
    Lines all;
    for (const std::string& line : peer.heard())
      if (line.starts_with("RCPT To:<") && line.find("office@") == line.npos)
        all.push_back(line.substr(9, line.size() - 10));
    return all;
  };
  const auto use = [&](const Peer& peer) {
    AdminInfoRow row;
    row.SmtpServer = Fmt("localhost:%d", peer.port());
    EXPECT_TRUE(SqlSucceeded(SqlWriteAll_SysInfo_AdminInfo(errors, row)));
  };
  const Lines mailboxes = reachable("DISTINCT LOWER(Email)");

  Peer forMessages({answer, "220 Hello\r\n"});
  use(forMessages);
  ui.type(1101, "1").type(1102, "999").click(OK).type(1101, "office@x.org").type(1102, "Hi").type(2703, "Hi").click(OK);
  print();
  SendEmailMessagesCommand();
  EXPECT_THAT(addressees(forMessages), UnorderedElementsAreArray(mailboxes));
  Lines named;
  for (const std::string& line : ui.printed.at(0))
    if (line.ends_with("\"In Mailings\"")) named.push_back(line.substr(6, line.find(',') - 6));
  EXPECT_THAT(named, UnorderedElementsAreArray(unreachable()));

  Peer forNotices({answer, "220 Hello\r\n"});
  use(forNotices);
  foodservice::NoticeOptions options{{.selectBy = foodservice::BalanceChoice::AllAccounts},
                                     foodservice::NoticeOptions::WithAddress};
  options.email = true;
  options.replyTo = "office@x.org";
  ui.printed.clear();
  ui.click(OK).answer("sent to 4 families by e-mail", "Yes");
  print();
  print();
  BuildLowBalanceNotices(options);
  Lines twice = mailboxes;  // the notices of two children differ
  twice.push_back("mother@x.org");
  EXPECT_THAT(addressees(forNotices), UnorderedElementsAreArray(twice));
  EXPECT_THAT(found("(\\w+), Jo", true), UnorderedElementsAreArray(unreachable()));
}
}  // namespace
