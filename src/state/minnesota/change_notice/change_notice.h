#pragma once
// The Notification of Change in Student Enrollment, which goes to another district when a student moves.
#include <optional>
#include <string>
#include <vector>

#include "sql/tables/Sql_Marss.h"
#include "sql/tables/Sql_Students.h"

namespace marss {
struct NoticeTest {
  std::string subject, name, date, score, result;
};

struct ChangeNotice {
  MarssContactRecord prior, transfer;
  StudentSummaryRecord student;
  bool isReceiving = false;  // we are the transfer district, and ask for the student's number and tests
  // As the form shows them. What the other district is asked for, or knows best, is empty.
  std::string name, stateNumber, birthDate, aidCode, startDate, graduationYear;
  std::vector<NoticeTest> tests;
  bool isEmailed = false;
};

// None: the user has been told why not.
std::optional<ChangeNotice> makeChangeNotice(int recordNumber, const MarssContactRecord& prior,
                                             const MarssContactRecord& transfer);
std::string BuildNotifyChangeHtml(const ChangeNotice&);
bool EmailNotifyChangeForm(const ChangeNotice&);  // either way the user is told

inline constexpr char NoticeRequest[] =
    "I have provided you with this student's name, birth date, grade level, state aid code, and status start date.  "
    "Please provide me with the student's State Reporting Number and Graduation Basic Standards data if applicable.  "
    "Please verify that the status start date I have recorded does not overlap with the status end date you have.";

// Contacts are stored by district number: "625" is "0625". These tell the user when they fail.
std::vector<MarssContactRecord> LoadMarssContacts();
const MarssContactRecord* FindMarssContact(const std::vector<MarssContactRecord>&, int districtNumber);
// Merges what others have stored since it was `read`. No `read`: a new contact.
bool SaveMarssContact(const MarssContactRecord&, const MarssContactRecord& read = {});
}  // namespace marss
