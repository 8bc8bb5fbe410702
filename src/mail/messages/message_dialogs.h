#pragma once
// Window: who gets a message, and what it says. False: canceled.
#include <filesystem>

#include "students/windows/which_addressees.h"

struct MessageRecipients {
  bool primaryContact = true, eliminateDuplicates = true, student = false;
  bool operator==(const MessageRecipients&) const = default;
};
bool SendMessagesDialog(AddresseeSelection&, MessageRecipients&);

struct MessageDraft {
  enum Format { Text = 1, Html };
  std::string subject{}, text{};
  Format format = Text;
  std::vector<std::filesystem::path> attachments{};
  bool hasReachedSome = false;
};
bool EditMessageDialog(MessageDraft&);  // the sender's address stays in the preferences

std::string AttachmentName(const std::filesystem::path&);
