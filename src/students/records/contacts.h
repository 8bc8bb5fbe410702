#pragma once
// Families: a contact is stored once for the district, and each student has up to ten links to contacts.
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_Contacts.h"

// One record at a time. To edit one, read it with a lock, then write it. A missing record reads as empty, with the
// number 0. If something fails, the user has been told.
Access ReadContact(std::uint32_t famRefNum, bool lock, ContactRecord&);
bool WriteContact(const ContactRecord&);
Access CreateContact(bool lock, ContactRecord&);  // an empty one with a new number, stored right away
bool DeleteContact(std::uint32_t famRefNum);      // but not the links to it or its lunch account
// Call when a contact was chosen: others may have deleted it.
bool ContactIsThere(std::uint32_t famRefNum);

Access ReadStudentContactRef(std::uint32_t stuRefNum, bool lock, StudentContactRef&);
bool WriteStudentContactRef(std::uint32_t stuRefNum, StudentContactRef);
// For windows: with a lock, a student without such a record gets one.
Access ReadOrCreateStudentContactRef(std::uint32_t stuRefNum, bool lock, StudentContactRef&);

// Points every student's links to the contact at another one or, without one, frees them. All are changed, or none.
// False: the user has been told.
bool ReplaceContactOfStudents(std::uint32_t famRefNum, std::uint32_t by = 0);

// Where lookups find contacts: in the database for a student or two, in memory for a report. References are valid until
// the next call.
class ContactSource {
 public:
  virtual ~ContactSource() = default;
  virtual const StudentContactRef& student(std::uint32_t stuRefNum) = 0;  // none: empty
  virtual const ContactRecord* contact(std::uint32_t famRefNum) = 0;      // null: none
  virtual std::vector<ContactLink> links(std::uint32_t famRefNum) = 0;    // in use, by student and slot
};

class SqlContacts : public ContactSource {  // reads each record once; unreadable ones are missing, `errors` says why
 public:
  explicit SqlContacts(SqlErrorList& errors) : errors_(errors) {}
  const StudentContactRef& student(std::uint32_t stuRefNum) override;
  const ContactRecord* contact(std::uint32_t famRefNum) override;
  std::vector<ContactLink> links(std::uint32_t famRefNum) override;

 private:
  SqlErrorList& errors_;
  std::map<std::uint32_t, StudentContactRef> students_;
  std::map<std::uint32_t, ContactRecord> contacts_;
};

class LoadedContacts : public ContactSource {  // everybody's, for one command
 public:
  static std::optional<LoadedContacts> load(SqlErrorList&);
  const StudentContactRef& student(std::uint32_t stuRefNum) override;
  const ContactRecord* contact(std::uint32_t famRefNum) override;
  std::vector<ContactLink> links(std::uint32_t famRefNum) override;

  const std::vector<StudentContactRef>& students() const { return students_; }  // by StuRefNum
  const std::vector<ContactRecord>& contacts() const { return contacts_; }      // by FamRefNum

 private:
  std::vector<StudentContactRef> students_;
  std::vector<ContactRecord> contacts_;
  std::vector<ContactLink> links_;  // by FamRefNum; built on first use
};

struct ContactQuery {
  int type = 0;    // 1 primary ... 7 lunch; 0: any
  int filter = 0;  // 1: those on reports, 2: those who get mail; 0: all
};
struct FoundContact {
  int slot;  // from 0
  ContactSlot link;
  ContactRecord contact;
};
// A student's contacts in the order of their slots, without links to contacts that no longer exist.
std::vector<FoundContact> contactsOf(ContactSource&, std::uint32_t stuRefNum, ContactQuery = {});
std::optional<FoundContact> nthContact(ContactSource&, std::uint32_t stuRefNum, ContactQuery, int n);  // n: from 1
int countContacts(ContactSource&, std::uint32_t stuRefNum, ContactQuery);
std::vector<std::uint32_t> studentsOf(ContactSource&, std::uint32_t famRefNum, int type = 0);  // each once, ascending
