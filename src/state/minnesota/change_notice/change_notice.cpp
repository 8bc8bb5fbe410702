#include "state/minnesota/change_notice/change_notice.h"

#include "mail/smtp.h"
#include "platform/alerts.h"
#include "session/school_calendar.h"
#include "session/student_index.h"
#include "sql/names.h"
#include "sql/save_lock.h"
#include "state/minnesota/marss_values.h"
#include "students/records/grad_standards.h"

namespace marss {
namespace {
bool addTests(ChangeNotice& notice) {
  const StudentSummaryRecord& student = notice.student;
  const auto year = LoadGradStandardsInfo() ? GetStudentGradStandardYear(student.StuRefNum) : std::nullopt;
  const auto results = year ? ReadGradStandardsRecord(student.StuRefNum, BstRecord) : std::nullopt;
  if (!results) return false;
  notice.graduationYear = *year ? Fmt("%04d", *year) : "    ";
  for (const StandardsBasicRow& row : *results) {
    if (row.BasicTest == 'W' && SkipWrittenCompositionTest(*year, student.Grade)) continue;
    notice.tests.push_back({std::string(1, row.BasicTest), row.TestName.str(), Date_ToText(row.TestDate, true),
                            row.BasicResult == BasicResult::NT ? "" : FormatScoreTenths(row.TestScore, true),
                            BstResultToText(row.BasicResult)});
  }
  return true;
}

// Replaces each "{}" in the markup with the next value.
void append(std::string& html, std::string_view markup, std::initializer_list<std::string_view> values) {
  for (const std::string_view value : values) {
    const std::size_t place = markup.find("{}");
    html += markup.substr(0, place);
    Html_Append(html, value);
    markup.remove_prefix(place + 2);
  }
  html += markup;
}

constexpr const char* plainTable = "<table width='99%' border='0' cellspacing='2' cellpadding='0'>\r";
constexpr const char* ruledTable = "<table width='99%' border='1' cellspacing='2' cellpadding='0'>\r";

void appendTitles(std::string& html) {
  html += "<html>\r<div align='center'>\r";
  html += plainTable;
  html +=
      "<tr><td><div align='center'>\rNOTIFICATION OF CHANGE IN STUDENT ENROLLMENT</div></td></tr>\r"
      "<tr><td><div align='center'>\rREQUEST FOR STATE REPORTING NUMBER AND</div></td></tr>"
      "<tr><td><div align='center'>\rGRADUATION BASIC STANDARDS INFORMATION</div></td></tr></table><br>";
  html += plainTable;
  append(html,
         "<tr><td>Method of Transmittal</td><td><div align='center'>\rDate of Transmittal</div></td>"
         "<td><div align='center'>\rNumber of Pages</div></td></tr>\r"
         "<tr><td>\rE-Mail\r</td><td><div align='center'>\r{}</div></td><td><div align='center'>1\r</div></td></tr>"
         "</table>\r",
         {Date_ToText(Date_Now(), true)});
}

void appendContact(std::string& html, const MarssContactRecord& contact) {  // leaves its table open
  html += plainTable;
  append(html,
         "<tr><td><u>MARSS Contact Person</u></td><td></td><td><u>District Name</u></td><td></td></tr>"
         "<tr><td>{}</td><td></td><td>{}</td><td></td></tr>"
         "<tr><td><u>District Number</u></td><td><u>District Type</u></td><td><u>Telephone Number</u></td>"
         "<td><u>FAX Number</u></td></tr>"
         "<tr><td>{}</td><td>{}</td><td>{}</td><td>{}</td></tr>",
         {contact.ContactName, contact.DistrictName, contact.DistrictNumber, contact.Type, contact.Phone, contact.Fax});
}

void appendDistricts(std::string& html, const ChangeNotice& notice) {
  html += "<br><div align='center'>PRIOR DISTRICT INFORMATION</div>";
  appendContact(html, notice.prior);
  html += "</table><br><div align='center'>TRANSFER DISTRICT INFORMATION</div>";
  appendContact(html, notice.transfer);
  append(html,
         "<tr><td><u>Address</u></td><td><u>City</u></td><td><u>State</u></td><td><u>Zip</u></td></tr>"
         "<tr><td>{}</td><td>{}</td><td>{}</td><td>{}</td></tr></table>",
         {notice.transfer.Address, notice.transfer.City, notice.transfer.State, notice.transfer.Zip});
}

void appendStudent(std::string& html, const ChangeNotice& notice) {
  html += "<div align='center'>\r";
  html += ruledTable;
  append(html,
         "<tr><td>STUDENT NAME<br>(Last, First, Middle)</td><td>STATE<br>REPORTING<br>Number</td><td>BIRTH DATE</td>"
         "<td>STUDENT<br>GRADE<br>LEVEL</td><td>STATE<br>AID<br>CODE</td><td>STATUS<br>START<br>DATE</td>"
         "<td>GRADUATION<br>STANDARDS<br>YEAR</td></tr>"
         "<tr><td>{}</td><td>{}</td><td>{}</td><td>{}</td><td>{}</td><td>{}</td><td>{}</td></tr></table>",
         {notice.name, notice.stateNumber, notice.birthDate, Fmt("%2d", notice.student.Grade), notice.aidCode,
          notice.startDate, notice.graduationYear});
}

void appendTests(std::string& html, const ChangeNotice& notice) {
  html += "<br><br>";
  html += ruledTable;
  html +=
      "<tr><td>BASIC<br>STANDARD<br>SUBJECT<br>(R, M, W)</td><td>TEST NAME<br>& VERSION</td><td>TEST<br>DATE</td>"
      "<td>TEST<br>SCORE</td><td>RESULT /<br>LEVEL</td></tr>";
  for (const NoticeTest& test : notice.tests)
    append(html, "<tr><td>{}</td><td>{}</td><td>{}</td><td>{}</td><td>{}</td></tr>",
           {test.subject, test.name, test.date, test.score, test.result});
  html +=
      "</table><br>GRADUATION BASIC STANDARDS DATA ARE REQUIRED FOR ALL STUDENTS WITH A GRADUATION STANDARD YEAR OF "
      "2000 OR GREATER";
}

Rc replaceContact(SqlErrorList& errors, const MarssContactRecord& contact) {
  AllOrNothing writing;
  std::vector<MarssContactRecord> stored;
  Rc rc = SqlFetchAll_MarssContacts(errors, stored);
  for (const MarssContactRecord& old : stored)
    if (SqlSucceeded(rc) && Num_FromText(old.DistrictNumber) == Num_FromText(contact.DistrictNumber))
      rc = TableOf(names::MarssContacts)->remove(errors, {"DistrictNumber=?", {Arg(old.DistrictNumber.view())}});
  if (SqlSucceeded(rc)) rc = SqlInsert_MarssContacts(errors, contact);
  return SqlSucceeded(rc) ? writing.commit(errors) : rc;
}
}  // namespace

std::optional<ChangeNotice> makeChangeNotice(int recordNumber, const MarssContactRecord& prior,
                                             const MarssContactRecord& transfer) {
  const std::uint32_t chosen = StuRefNumOf(recordNumber);
  if (!MemList_Follow()) return {};
  if (StuRefNumOf(recordNumber) != chosen) {
    WarningBox("This student has been deleted by another user.");
    return {};
  }
  ChangeNotice notice{.prior = prior,
                      .transfer = transfer,
                      .student = MemoryList.at(recordNumber),
                      .isReceiving = Num_FromText(transfer.DistrictNumber) == ownDistrict()};
  const StudentSummaryRecord& student = notice.student;
  if (student.IsLeftOutOfStateReports) {
    WarningBox(
        "To include this student in MARSS reporting, please check the 'MARSS' checkbox on the student's general data "
        "screen.");
    return {};
  }
  std::vector<MarssStatusLine> lines;
  if (ReadMarssRecord(recordNumber, false, lines) == Access::Failed) {
    WarningBox("I/O Error.  Error reading MARSS record.");
    return {};
  }
  const auto calendar = SchoolCalendar::load();
  if (!calendar || !addTests(notice)) return {};
  notice.name = student.LastName.str() + ", " + student.FirstName.str() + ", " + student.MiddleName.str();
  notice.birthDate = Fmt("%2d/%02d/%d", student.BirthMonth, student.BirthDate, student.BirthYear);
  if (notice.isReceiving) {
    lines.resize(1);
    notice.aidCode = Fmt("%2d", lines[0].StateAidCategory);
    notice.startDate = Fmt("%6s", Date_ToText(calendar->date(lines[0].StatusStartDate)).c_str());
  } else {
    notice.stateNumber = student.MarssAlternateID.str();
  }
  return notice;
}

std::string BuildNotifyChangeHtml(const ChangeNotice& notice) {
  std::string html;
  appendTitles(html);
  appendDistricts(html, notice);
  html.append("<br>").append(NoticeRequest).append("<br>");
  appendStudent(html, notice);
  appendTests(html, notice);
  return html;
}

bool EmailNotifyChangeForm(const ChangeNotice& notice) {
  const std::string sender = Str_Trim(notice.prior.Email);
  const bool isSent = SmtpSendMessage({.recipients = Str_Trim(notice.transfer.Email),
                                       .sender = sender,
                                       .senderName = sender,
                                       .recipientName = notice.transfer.ContactName.str(),
                                       .subject = "MARSS Notification Of Change",
                                       .parts = {mail::textPart(BuildNotifyChangeHtml(notice), true)}});
  WarningBox(isSent ? "Notification of Change Emailed Successfully"
                    : "Error emailing Notification of Change Form.  Please try again.");
  return isSent;
}

std::vector<MarssContactRecord> LoadMarssContacts() {
  std::vector<MarssContactRecord> contacts;
  SqlErrorList errors;
  if (!SqlSucceeded(SqlFetchAll_MarssContacts(errors, contacts)))
    DisplaySqlError("Error reading the contacts of districts.", errors);
  return contacts;
}

const MarssContactRecord* FindMarssContact(const std::vector<MarssContactRecord>& contacts, int districtNumber) {
  const MarssContactRecord* found = nullptr;
  for (const MarssContactRecord& contact : contacts)
    if (districtNumber != 0 && Num_FromText(contact.DistrictNumber) == districtNumber) found = &contact;
  return found;
}

bool SaveMarssContact(const MarssContactRecord& contact, const MarssContactRecord& read) {
  const auto readLatest = [&]() -> std::optional<MarssContactRecord> {
    SqlErrorList errors;
    std::vector<MarssContactRecord> contacts;
    Rc rc = SqlLockAllRows(errors, names::MarssContacts);
    if (SqlSucceeded(rc)) rc = SqlFetchAll_MarssContacts(errors, contacts);
    if (!SqlSucceededOrTold(rc, errors, "Error reading the contacts of districts.")) return {};
    const MarssContactRecord* stored = FindMarssContact(contacts, Num_FromText(contact.DistrictNumber));
    return stored ? *stored : MarssContactRecord{.DistrictNumber = contact.DistrictNumber};
  };
  using Contact = MarssContactRecord;
  const auto join = [&](const Contact& latest, Overlap& both) {
    return JoinParts(latest, read, contact, both, &Contact::ContactName, &Contact::DistrictName, &Contact::Type,
                     &Contact::Phone, &Contact::Fax, &Contact::Address, &Contact::City, &Contact::State, &Contact::Zip,
                     &Contact::Email, &Contact::StartDate);
  };
  const auto write = [](SqlErrorList& errors, const Contact& joined, auto&) { return replaceContact(errors, joined); };
  const std::string what = "the contact of district " + contact.DistrictNumber.str();
  return SaveJoined({}, readLatest, join, write, what, "Error saving the contact of a district.").has_value();
}
}  // namespace marss
