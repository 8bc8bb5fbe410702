#include "mail/messages/message_dialogs.h"

#include "mail/mail_message.h"
#include "platform/fields.h"
#include "platform/files.h"
#include "platform/popups.h"
#include "session/preferences.h"

namespace {
constexpr ItemId duplicatesItem = 1002;

constexpr ItemId replyToItem = 1101, subjectItem = 1102, messageItem = 2703, formats = 2401, attachButton = 1061,
                 removeButton = 1062, attachmentsItem = 2508;
constexpr int longestSubject = 255, longestMessage = 2000;
constexpr std::size_t mostAttachments = 20, longestNames = 255;

void ShowAttachmentNames(const MessageDraft& draft) {
  std::string names;
  for (const fs::path& file : draft.attachments) Str_AppendTo(names, ", ", AttachmentName(file));
  DlgItem_SetText(attachmentsItem, names.size() > longestNames ? names.substr(0, longestNames - 3) + "..." : names);
  DlgItem_Enable(attachButton, draft.attachments.size() < mostAttachments);
  DlgItem_Enable(removeButton, !draft.attachments.empty());
}

void takeOff(MessageDraft& draft) {
  constexpr int menu = 35901;
  std::vector<std::string>& names = Popup_Menu(menu).items;
  names.clear();
  for (const fs::path& file : draft.attachments) names.push_back(AttachmentName(file));
  const int taken = names.size() == 1 ? 1 : Popup_OpenAt(removeButton, {}, menu, 0);
  if (taken > 0) draft.attachments.erase(draft.attachments.begin() + taken - 1);
}

bool take(ItemId item, std::string& text, const char* missing) {
  text = DlgItem_GetText(item);
  if (!text.empty()) return true;
  WarningBox(missing);
  DlgItem_SelectText(item);
  return false;
}

bool confirmDrop(const MessageDraft& draft) {
  const std::string text = DlgItem_GetText(messageItem);
  return text.empty() || (draft.hasReachedSome && text == draft.text) ||
         Alert_Warning(Alert::DiscardChanges, {"the message"}) == Answer::Yes;
}

bool takeDraft(MessageDraft& draft) {
  std::string replyTo;
  if (!take(replyToItem, replyTo, "Please specify a Reply To Address.")) return false;
  if (!mail::isAddress(Str_Trim(replyTo))) {
    DlgItem_Refuse(replyToItem, mail::NoReplyToAddress);
    return false;
  }
  Preferences.ReplyToAddress = replyTo;
  draft.format = static_cast<MessageDraft::Format>(Radio_Get(formats, 2));
  return take(subjectItem, draft.subject, "Please specify a subject.") &&
         take(messageItem, draft.text, "Please enter a message.");
}
}  // namespace

std::string AttachmentName(const fs::path& file) { return Text_FromUtf8(file.filename().string()); }

bool SendMessagesDialog(AddresseeSelection& selection, MessageRecipients& recipients) {
  const DlgScope dialog(360);
  WhichAddressees which(selection);
  Fields<MessageRecipients> fields({Field_Check(1001, &MessageRecipients::primaryContact),
                                    Field_Check(duplicatesItem, &MessageRecipients::eliminateDuplicates),
                                    Field_Check(1003, &MessageRecipients::student)});
  fields.Show(recipients);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    which.Accept(hit);
    fields.Accept(hit, recipients);
    recipients.eliminateDuplicates &= recipients.primaryContact;
    fields.Show(recipients);
    DlgItem_Enable(duplicatesItem, recipients.primaryContact);
    if (hit != OK || !which.Complete()) continue;
    if (recipients.primaryContact || recipients.student) return true;
    WarningBox("Please check the Email Primary Contact or Email Student checkbox.");
  }
}

bool EditMessageDialog(MessageDraft& draft) {
  const DlgScope dialog(359);
  FieldText_Show(replyToItem, Preferences.ReplyToAddress, decltype(Preferences.ReplyToAddress)::Max);
  FieldText_Show(subjectItem, draft.subject, longestSubject);
  FieldText_Show(messageItem, draft.text, longestMessage);
  Radio_Check(formats, draft.format);
  ShowAttachmentNames(draft);
  DlgItem_SelectText(replyToItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel && confirmDrop(draft)) return false;
    if (hit == OK && takeDraft(draft)) return true;
    if (hit == removeButton) takeOff(draft);
    if (hit == attachButton)
      if (const auto file = AskInputFile("Select a file to attach:")) draft.attachments.push_back(*file);
    if (hit == removeButton || hit == attachButton) ShowAttachmentNames(draft);
  }
}
