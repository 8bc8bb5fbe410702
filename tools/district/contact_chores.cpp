// Work on contacts that waits for the office: changes that parents have sent, and contacts that were entered twice.
#include <algorithm>

#include "sample.h"
#include "sql/queries.h"

namespace {
bool submit(Sample& sample, const ContactRecord& wished, const char* note) {
  std::string columns = "DateTime,FamRefNum,Version,Title,FirstName,LastName,Address,City,State,Zip,Email,Comment";
  std::vector<Value> values = {Arg_DateTime(Sample_Time(sample, 20, 17, 22)), Arg(wished.FamRefNum), Arg("1.0")};
  for (const std::string_view text :
       std::initializer_list<std::string_view>{wished.Title, wished.FirstName, wished.LastName, wished.Address,
                                               wished.City, wished.State, wished.Zip, wished.Email, note})
    values.push_back(Arg(text));
  for (int n = 1; const ContactPhone& phone : wished.Phones) {
    columns += Fmt(",Phone%d,PhoneType%d,Description%d", n, n, n);
    values.insert(values.end(), {Arg(phone.Number.view()), Arg(phone.Type), Arg(phone.Description.view())});
    ++n;
  }
  std::string marks = "?";
  for (std::size_t n = 1; n < values.size(); ++n) marks += ",?";
  return SqlSucceeded(SqlExecDefault(
      sample.errors,
      "INSERT INTO " + SqlName(names::IncomingContactSubmissions) + " (" + columns + ") VALUES (" + marks + ")",
      values));
}

// Nine of ten contacts were last changed in the 400 days before school began. The others have no date.
bool stampContacts(Sample& sample) {
  return SqlSucceeded(SqlExecDefault(sample.errors,
                                     "UPDATE " + SqlName(names::Contacts) +
                                         " SET DateStamp=? - INTERVAL CRC32(FamRefNum)%400 DAY"
                                         " WHERE CRC32(FamRefNum)%10<>0",
                                     std::array{Arg_DateTime(Sample_Time(sample, 1, 8, 15))}));
}

bool addChores(Sample& sample) {
  std::vector<ContactRecord> contacts;
  if (!stampContacts(sample) || !SqlSucceeded(SqlLoadAll_Contacts(sample.errors, contacts))) return false;
  if (contacts.size() < 10) return true;
  std::ranges::sort(contacts, {}, &ContactRecord::FamRefNum);
  const auto family = [&](std::size_t tenth) { return contacts[contacts.size() * tenth / 10]; };

  ContactRecord moved = family(3), newPhone = family(5);
  moved.Address = "418 Birch Lane";
  newPhone.Phones[1] = {30, "555-0142", "after 3 pm"};
  std::array copies{family(7), family(9)};
  for (std::uint32_t number = contacts.back().FamRefNum; ContactRecord & copy : copies) copy.FamRefNum = ++number;
  return submit(sample, moved, "We moved across town last weekend.  Does the bus stop change?") &&
         submit(sample, newPhone, "Please call my new cell phone first.") &&
         submit(sample, family(6), "Everything is still right.") &&
         SqlSucceeded(SqlInsert_Contacts(sample.errors, copies));
}
}  // namespace

const SampleStep step{"contact chores", {"students"}, addChores};
