#pragma once
// Families: a contact is stored once for the district, and each student has ten links to contacts. Members are named
// after their columns.
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "sql/connection.h"

struct ContactPhone {
  std::int16_t Type = 0;  // 10 home, 11 unlisted, 20 and 21 work, 30 and 31 cell, 40 fax, 255 other
  FixedText<16> Number;   // empty: no phone, whatever its type
  FixedText<14> Description;
  bool operator==(const ContactPhone&) const = default;
};

struct ContactRecord {
  std::uint32_t FamRefNum = 0;  // the key; 0: no contact
  FixedText<12> Title;
  FixedText<18> FirstName, LastName;
  FixedText<28> Address;
  FixedText<20> City;
  FixedText<2> State;
  FixedText<10> Zip;
  FixedText<40> Email;
  FixedText<12> SupervisorPassword;  // for the families' online program: never logged, masked on the screen
  std::array<ContactPhone, 4> Phones;
  Seconds1904 DateStamp = 0;
  bool operator==(const ContactRecord&) const = default;
};

// A student's link to a contact.
struct ContactSlot {
  std::uint32_t FamRefNum = 0;  // 0: an empty slot
  bool IsUsed = false, IsIncludeInReports = false, IsIncludeInMailings = false;
  std::int16_t RecordType = 6;  // 1 primary, 2 secondary, 3 emergency, 4 doctor, 5 storm, 6 other, 7 lunch
  FixedText<16> Description;    // the contact's relation to the student
  bool operator==(const ContactSlot&) const = default;
};

// A student's links and other personal data.
struct StudentContactRef {
  std::uint32_t StuRefNum = 0;
  std::array<ContactSlot, 10> Slots;
  FixedText<254> Comments;
  FixedText<25> Birthplace, LastSchoolAttended;
  Seconds1904 GraduationDate = 0, EntryDateDistrict = 0, MigrantDate = 0, ImmigrantDate = 0;
  FixedText<2> BirthCountry;
  std::uint8_t BirthState = 0;  // Wisconsin's code
  Seconds1904 EntryDateSchool = 0, ImmigrantFirstEnrollDate = 0;
  std::uint8_t EthnicityHispanic = 1, EthnicityIndian = 1, EthnicityAsian = 1;  // 0 unset, 1 no, 2 yes
  std::uint8_t EthnicityBlack = 1, EthnicityPacificIslander = 1, EthnicityWhite = 1;
  bool IsImmigrant = false;
  std::int8_t Migrant = 0, AtRisk = 0, CprCourseCompletion = 0;
  FixedText<16> Username;
  FixedText<8> Password;  // like SupervisorPassword
  FixedText<50> EmailAddress;
  FixedText<20> ImmigrantFrom;
  std::int16_t GradYear = 0;
  bool operator==(const StudentContactRef&) const = default;
};

Rc SqlLoadAll_Contacts(SqlErrorList&, std::vector<ContactRecord>&);
Rc SqlFetchByFamRefNum_Contacts(SqlErrorList&, ContactRecord&, std::uint32_t famRefNum,
                                bool lock);                            // no row: success, empty record
Rc SqlInsert_Contacts(SqlErrorList&, const ContactRecord&);            // never replaces one: SqlCode::DuplicateKey
Rc SqlInsert_Contacts(SqlErrorList&, std::span<const ContactRecord>);  // all of them or none
Rc SqlSave_Contacts(SqlErrorList&, const ContactRecord&);
Rc SqlDelete_Contacts(SqlErrorList&, std::uint32_t famRefNum);

struct ContactName {
  std::uint32_t FamRefNum = 0;
  FixedText<18> FirstName, LastName;
};
Rc SqlGetFamRefNumsByName_Contacts(SqlErrorList&, std::vector<ContactName>&);  // all contacts, sorted by name
// Numbers that a new contact must not get: somebody's rows still use them, even if the contact is gone.
Rc SqlFetchTakenFamRefNums(SqlErrorList&, std::vector<std::uint32_t>& ascending);

// A student's links and personal data. Links that are not in use read as empty.
Rc SqlFetchStudent_StuContactRef(SqlErrorList&, StudentContactRef&, std::uint32_t stuRefNum, bool& found, bool lock);
Rc SqlSave_StudentContactRef(SqlErrorList&, const StudentContactRef&);              // all or nothing
Rc SqlInsert_StudentContactRef(SqlErrorList&, std::span<const StudentContactRef>);  // for new students, all or none
Rc SqlLoadAll_StuContactRef(SqlErrorList&, std::vector<StudentContactRef>&);        // every student's, by StuRefNum

struct ContactLink : ContactSlot {
  std::uint32_t StuRefNum = 0;
  std::int16_t FamilyNumber = 0;  // the slot, counted from 1
};
Rc SqlFetchByFamRefNum_StuContactRef(SqlErrorList&, std::vector<ContactLink>&, std::uint32_t famRefNum);  // by student

// Changes that a parent asked for, written by the families' online program. An empty text is a request, too.
struct IncomingContactSubmission {
  std::int32_t AutoSequenceID = 0;
  std::uint32_t FamRefNum = 0;
  FixedText<19> Version;
  FixedText<15> Title;
  FixedText<21> FirstName, LastName;
  FixedText<31> Address;
  FixedText<23> City;
  FixedText<5> State;
  FixedText<13> Zip;
  FixedText<43> Email;
  std::array<FixedText<19>, 4> Phone;
  std::array<std::int16_t, 4> PhoneType{};
  std::array<FixedText<17>, 4> Description;
  FixedText<299> Comment;
};
// The next with a higher AutoSequenceID; 100: there is none.
Rc SqlFetchByAutoSequenceID_IncomingContactSubmissions(SqlErrorList&, IncomingContactSubmission&, std::int32_t after);
Rc SqlDeleteByAutoSequenceID_IncomingContactSubmissions(SqlErrorList&, std::int32_t autoSequenceID);
