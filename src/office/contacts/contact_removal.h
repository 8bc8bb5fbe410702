#pragma once
// Deletes a contact with the family's lunch account, unless that has transfers or a balance, or last year's balance has
// not been carried over.
#include <cstdint>
#include <string>

// `called` completes messages: "this contact", "contact 'Mrs. Eve Smith'". False: the user has been told why not.
bool MayDeleteContact(std::uint32_t famRefNum, const std::string& called);

// Deletes the account, the contact and the students' links to it, or nothing, as part of an open transaction. Checks
// this year's account again, under a lock: money may have come while the user was deciding. Last year's is not checked
// again, because duplicates have already given their deposits to the contact that stays.
enum class ContactDeletion { Done, AccountFailed, ContactFailed };  // the user has been told of a failure
ContactDeletion DeleteContactWithLunchAccount(std::uint32_t famRefNum, const std::string& called = "this contact");

// In Iowa, schools may also name this contact in electronic transcripts. If `by` is 0 they then name nobody, rather
// than the next family that gets the number.
bool ReplaceTranscriptContact(std::uint32_t famRefNum, std::uint32_t by = 0);
