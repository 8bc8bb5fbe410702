#include "mail/messages/send_messages.h"

#include <algorithm>
#include <unordered_set>

#include "mail/messages/message_dialogs.h"
#include "mail/smtp.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/files.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "students/contact_kinds.h"
#include "students/student_values.h"

namespace {
constexpr std::size_t mostWithoutQuestion = 20;

struct Attempt {
  enum Outcome { NotTried, Failed, Sent };
  const StudentSummaryRecord* student;
  ContactRecord contact;  // of a message to the student: the first one
  bool isContact;
  std::string address;
  Outcome outcome = NotTried;
};

std::vector<Attempt> attemptsFor(const StudentRun& run, const std::vector<int>& students,
                                 const MessageRecipients& recipients) {
  std::vector<Attempt> attempts;
  std::unordered_set<std::uint32_t> families;
  for (const int slot : students) {
    const RunStudent student = run.at(slot);
    std::vector<FoundContact> contacts = contactsOf(run.contacts(), student.summary->StuRefNum, PrimaryForMailings);
    if (contacts.empty()) contacts.emplace_back();
    if (recipients.student)
      attempts.push_back({student.summary, contacts.front().contact, false, Str_Trim(student.contacts->EmailAddress)});
    for (const FoundContact& found : contacts)
      if (recipients.primaryContact &&
          (!recipients.eliminateDuplicates || families.insert(found.contact.FamRefNum).second))
        attempts.push_back({student.summary, found.contact, true, Str_Trim(found.contact.Email)});
  }
  return attempts;
}

// None: a file can't be read. The user knows, and it is no longer attached.
std::optional<MailMessage> compose(MessageDraft& draft) {
  const bool html = draft.format == MessageDraft::Html;
  const std::string sender = Str_Trim(Preferences.ReplyToAddress);
  MailMessage message{.sender = sender,
                      .senderName = sender,
                      .subject = draft.subject,
                      .parts = {mail::textPart(html ? "<br>" + draft.text : draft.text, html)}};
  for (const fs::path& file : std::vector(draft.attachments)) {
    std::string bytes;
    if (File_ReadAll(file, bytes) != noErr) {
      WarningBox("The attachment \"" + AttachmentName(file) +
                 "\" cannot be read and was taken off.  No e-mails have been sent.");
      std::erase(draft.attachments, file);
      return {};
    }
    if (!bytes.empty()) message.parts.push_back(mail::attachment(AttachmentName(file), bytes));
  }
  return message;
}

void send(MailRun& run, MailMessage message, std::vector<Attempt>& attempts) {
  const int count = static_cast<int>(attempts.size());
  Progress progress("Sending e-mail messages...", count, true);
  if (!message.sender.empty()) {
    MailMessage copy = message;
    copy.recipients = copy.recipientName = message.sender;
    copy.parts.insert(copy.parts.begin(), mail::textPart("This is a copy of the email you sent."));
    run.send(copy);
  }
  for (int n = 0; Attempt & attempt : attempts) {
    if (!progress.Set(n, Fmt("Sending %d of %d...", n + 1, count))) return;
    ++n;
    message.recipients = attempt.address;
    message.recipientName = attempt.isContact
                                ? FormatContactName(attempt.contact)
                                : attempt.student->FirstName.str() + " " + attempt.student->LastName.str();
    attempt.outcome = !mail::addresses(attempt.address).empty() && run.send(message) ? Attempt::Sent : Attempt::Failed;
  }
}

std::string familyName(const Attempt& attempt) {
  if (attempt.outcome == Attempt::Sent) return FormatContactName(attempt.contact);
  return attempt.contact.FirstName.str() + " " + attempt.contact.LastName.str();
}

std::string statusOf(const Attempt& attempt) {
  if (attempt.outcome == Attempt::Sent)
    return attempt.isContact ? "Contact emailed Successfully" : "Student emailed Successfully";
  if (attempt.address.empty()) return attempt.isContact ? "(No Contact email address)" : "(No Student email address)";
  return attempt.outcome == Attempt::Failed ? "(Unknown Error)" : "(Stopped)";
}

TableReport<Attempt> section(const char* title, const char* lastColumn, const std::vector<Attempt>& attempts) {
  TableReport<Attempt> report(
      {{"StuID", 9, Align::Left, [](const Attempt& row) { return std::to_string(row.student->StudentID); }},
       {"Student Name", 18, Align::Left, [](const Attempt& row) { return FormatStudentName_LastFirst(*row.student); }},
       {"Family Name", 20, Align::Left, familyName},
       {"Email Address", 26, Align::Left, &Attempt::address},
       {lastColumn, 23, Align::Left, statusOf}},
      {.name = "Send Email Messages", .titles = {title}, .none = "  Nobody."});
  report.add(attempts);
  return report;
}

void PrintSendEmailReport(const std::vector<Attempt>& attempts) {
  std::vector<Attempt> reached, missed;
  for (const Attempt& attempt : attempts) (attempt.outcome == Attempt::Sent ? reached : missed).push_back(attempt);
  constexpr const char* emailed = "  Listed names were emailed.";
  TableReport<Attempt> report = section("  Listed names were NOT emailed.", "Problem", missed);
  report.rule(ReportRule::Double);
  report.gap();
  report.line(emailed);
  report.append(section(emailed, "Status", reached));
  report.preview();
}

// Stay: nobody was reached, and the user may try again with what was typed.
Then BuildAndSendEmails(MessageDraft& draft, std::vector<Attempt> attempts) {
  MailRun run;
  const auto message = compose(draft);
  if (!message || !run.start()) return Then::Stay;
  send(run, *message, attempts);
  PrintSendEmailReport(attempts);
  const auto hasAddress = [](const Attempt& attempt) { return !attempt.address.empty(); };
  const bool reachedNobody = !std::ranges::count(attempts, Attempt::Sent, &Attempt::outcome);
  return reachedNobody && std::ranges::any_of(attempts, hasAddress) ? Then::Stay : Then::Close;
}
}  // namespace

void SendEmailMessagesCommand() {
  AddresseeSelection selection;
  selection.students.levels = false;
  MessageRecipients recipients;
  if (!LoadCourseData() || !SendMessagesDialog(selection, recipients)) return;
  const auto run = StudentRun::load(selection.rows());
  if (!run) return;
  const std::vector<int> students = selection.select(*run, "No students matched the selection criteria.");
  if (students.empty()) return;
  const std::string question = Fmt("You are about to email %zu messages. Do you wish to proceed?", students.size());
  if (students.size() > mostWithoutQuestion && Alert_Question(Alert::YesNo, {question}) != Answer::Yes) return;

  MessageDraft draft;
  while (EditMessageDialog(draft))
    if (BuildAndSendEmails(draft, attemptsFor(*run, students, recipients)) == Then::Close) return;
}
