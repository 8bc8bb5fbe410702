#pragma once
// Values of students and contacts as text for lists, labels, forms, windows and files.
#include <string>
#include <string_view>

#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Students.h"

std::string FormatStudentName_LastFirst(const StudentSummaryRecord&);   // "Smith, Ann"
std::string FormatStudentName_LastFirstM(const StudentSummaryRecord&);  // "Smith, Ann Marie"
std::string FormatStudentName_Full(const StudentSummaryRecord&);  // with the suffix; a missing part leaves its blank
std::string BirthDateText(const StudentSummaryRecord&);           // "03/05/2009"; empty: none, or 1/1/1904
std::string BirthDateAndAgeText(const StudentSummaryRecord&);     // "03/05/2009 (8)"
std::string LockerCombinationText(const StudentSummaryRecord&);   // "12/34/56"
std::string SocialSecurityText(const StudentSummaryRecord&);      // "123-45-6789"; a shorter one as it is
std::string LunchStatusText(char status, int grade = 0);          // "Adult" for adults, whatever the status
std::string YearsAsMigrantText(const StudentContactRef&);         // "2.50 years"; empty: no date, or a future one
inline std::string yOrN(bool yes) { return yes ? "Y" : "N"; }
std::string PasswordText(std::string_view);  // for users who may not see it: "****", or a blank if there is none

// The advisor is a teacher of the student's building: load the teachers first. "n/a": that building is not open.
std::string AdvisorText(const StudentSummaryRecord&), AdvisorEmailText(const StudentSummaryRecord&);

std::string FormatContactName(const ContactRecord&);                   // "Mrs. Eve Smith"
std::string FormatCityStateZip(const ContactRecord&);                  // "Ely, MN  55731"
const ContactPhone* FindContactPhone(const ContactRecord&, int kind);  // null: no number of this kind
// The same, but a cell phone replaces a missing home phone. Empty: none.
std::string GetContactPhoneOfKind(const ContactRecord&, int kind);
std::string GetContactPhoneDescriptionOfKind(const ContactRecord&, int kind);
std::string GetPhoneKindText(int kind);             // "Home"; an unknown kind: "Unknown"
std::string ContactPhoneText(const ContactPhone&);  // "Work 1: 555-0100 (mornings)"; empty: no number
