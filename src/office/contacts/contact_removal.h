#pragma once
// A contact goes with the family's lunch account, unless that account still matters.
#include <cstdint>
#include <string>

// `called` completes messages: "this contact", "contact 'Mrs. Eve Smith'". False: the user has been told why not.
bool MayDeleteContact(std::uint32_t famRefNum, const std::string& called);

// The account, the contact and the students' links to it: all of them or nothing, as a part of an open transaction.
// MayDeleteContact is asked once more, under a lock: money may have come while the user was making up their mind.
enum class ContactDeletion { Done, AccountFailed, ContactFailed };  // the user has been told of a failure
ContactDeletion DeleteContactWithLunchAccount(std::uint32_t famRefNum, const std::string& called = "this contact");

// In Iowa a contact may also be the one whom schools name in electronic transcripts. Without another one they name
// nobody, rather than the next family that gets the number.
bool ReplaceTranscriptContact(std::uint32_t famRefNum, std::uint32_t by = 0);
