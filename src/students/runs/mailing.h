#pragma once
// Mailings to families: whom they reach, and whom they can't.
#include <span>
#include <string_view>
#include <vector>

#include "students/runs/student_run.h"

// A child, and one of the primary contacts who get mail. Without any, the one addressee is nobody, with number 0.
struct Addressee {
  const StudentSummaryRecord* student;
  ContactRecord contact;
  int slot = 0;  // the student's record number
};
enum class Siblings { Each, Together };  // Together: a contact of several children appears only with the first one

std::vector<Addressee> AddresseesOf(const StudentRun&, std::span<const int> students, Siblings = Siblings::Each);
std::vector<ContactRecord> AddresseesOf(ContactSource&, std::uint32_t stuRefNum);  // of one child

std::string_view WhyUnreached(const ContactRecord&);  // by mail; empty: the contact has an address
inline constexpr std::string_view NoContactInMailings = "No contact is \"In Mailings\"";
