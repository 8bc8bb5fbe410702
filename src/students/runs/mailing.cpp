#include "students/runs/mailing.h"

#include <unordered_set>

#include "platform/text.h"
#include "students/contact_kinds.h"

std::vector<ContactRecord> AddresseesOf(ContactSource& contacts, std::uint32_t stuRefNum) {
  std::vector<ContactRecord> addressees;
  for (const FoundContact& found : contactsOf(contacts, stuRefNum, PrimaryForMailings))
    addressees.push_back(found.contact);
  if (addressees.empty()) addressees.emplace_back();
  return addressees;
}

std::vector<Addressee> AddresseesOf(const StudentRun& run, std::span<const int> students, Siblings siblings) {
  std::vector<Addressee> addressees;
  std::unordered_set<std::uint32_t> served;
  for (const int slot : students) {
    const StudentSummaryRecord* student = run.at(slot).summary;
    for (const ContactRecord& contact : AddresseesOf(run.contacts(), student->StuRefNum))
      if (siblings == Siblings::Each || contact.FamRefNum == 0 || served.insert(contact.FamRefNum).second)
        addressees.push_back({student, contact, slot});
  }
  return addressees;
}

std::string_view WhyUnreached(const ContactRecord& contact) {
  if (contact.FamRefNum == 0) return NoContactInMailings;
  return Str_Trim(contact.Address).empty() ? "The contact has no address" : "";
}
