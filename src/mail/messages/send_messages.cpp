#include "mail/messages/send_messages.h"

#include <algorithm>

#include "mail/messages/message_dialogs.h"
#include "mail/smtp.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "platform/files.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/course_table.h"
#include "session/preferences.h"
#include "session/student_index.h"
#include "students/runs/mailing.h"
#include "students/student_values.h"

namespace {
constexpr std::size_t mostWithoutQuestion = 20;

struct Attempt {
  enum Outcome { Waiting, Refused, Sent };
  const StudentSummaryRecord* student;
  ContactRecord contact;  // of a message to the student: the first one
  bool isContact;
  std::string address;
  Outcome outcome = Waiting;
  std::string problem{};  // also for a message that went out: the addresses that did not take it
};

struct Mailing {
  std::vector<Attempt> attempts;
  bool eachMailboxOnce = false;  // otherwise once for each student
  MailRun run{};                 // knows who has the message, in case it is sent in several rounds

  std::ptrdiff_t sent() const { return std::ranges::count(attempts, Attempt::Sent, &Attempt::outcome); }
  std::ptrdiff_t left() const {
    return std::ranges::count_if(
        attempts, [](const Attempt& attempt) { return attempt.outcome != Attempt::Sent && !attempt.address.empty(); });
  }
};

Mailing mailingTo(const StudentRun& run, const std::vector<int>& students, const MessageRecipients& recipients) {
  Mailing mailing{.eachMailboxOnce = recipients.eliminateDuplicates};
  std::vector<Addressee> families;
  if (recipients.primaryContact)
    families = AddresseesOf(run, students, recipients.eliminateDuplicates ? Siblings::Together : Siblings::Each);
  auto family = families.begin();
  for (const int slot : students) {
    const RunStudent student = run.at(slot);
    if (recipients.student)
      mailing.attempts.push_back({student.summary, AddresseesOf(run.contacts(), student.summary->StuRefNum).front(),
                                  false, Str_Trim(student.contacts->EmailAddress)});
    for (; family != families.end() && family->slot == slot; ++family)
      mailing.attempts.push_back({student.summary, family->contact, true, Str_Trim(family->contact.Email)});
  }
  return mailing;
}

// Typed line breaks stay. A text with tags that break lines was laid out by its writer.
std::string htmlOf(const std::string& text) {
  const std::string upper = Str_UpperCopy(text);
  const bool laidOut = std::ranges::any_of(
      std::initializer_list<const char*>{"<BR", "<P>", "<P ", "<DIV", "<TABLE", "<LI", "<H1", "<H2", "<H3", "<PRE"},
      [&](const char* tag) { return upper.find(tag) != upper.npos; });
  std::string html = "<br>";
  for (const char c : text) {
    if (c == '\n' && !laidOut) html += "<br>";
    html += c;
  }
  return html;
}

// None: a file can't be read. The user knows, and it is no longer attached.
std::optional<MailMessage> compose(MessageDraft& draft) {
  const bool html = draft.format == MessageDraft::Html;
  const std::string sender = Str_Trim(Preferences.ReplyToAddress);
  MailMessage message{.sender = sender,
                      .senderName = sender,
                      .subject = draft.subject,
                      .parts = {mail::textPart(html ? htmlOf(draft.text) : draft.text, html)}};
  for (const fs::path& file : std::vector(draft.attachments)) {
    std::string bytes;
    if (File_ReadAll(file, bytes) != noErr) {
      WarningBox("The attachment \"" + AttachmentName(file) +
                 "\" cannot be read and was removed.  No e-mails have been sent.");
      std::erase(draft.attachments, file);
      return {};
    }
    if (!bytes.empty()) message.parts.push_back(mail::attachment(AttachmentName(file), bytes));
  }
  return message;
}

void send(Mailing& mailing, MailMessage message) {
  MailRun& run = mailing.run;
  const int count = static_cast<int>(mailing.attempts.size());
  Progress progress("Sending e-mail messages...", count, true);
  MailMessage copy = message;
  copy.recipients = copy.recipientName = message.sender;
  copy.once = "copy";
  copy.parts.insert(copy.parts.begin(), mail::textPart("This is a copy of the email you sent."));
  int n = 0;
  const auto goOn = [&] { return progress.Set(n); };
  run.send(copy, goOn);
  for (Attempt& attempt : mailing.attempts) {
    if (run.hopeless() || !progress.Set(n, Fmt("Sending %d of %d...", n + 1, count))) return;
    ++n;
    if (attempt.outcome == Attempt::Sent || attempt.address.empty()) continue;
    message.once = mailing.eachMailboxOnce ? "all" : std::to_string(attempt.student->StuRefNum);
    message.recipients = attempt.address;
    message.recipientName = attempt.isContact
                                ? FormatContactName(attempt.contact)
                                : attempt.student->FirstName.str() + " " + attempt.student->LastName.str();
    attempt.outcome = run.send(message, goOn) ? Attempt::Sent : run.mayPass() ? Attempt::Waiting : Attempt::Refused;
    attempt.problem = run.problem();
  }
}

std::string familyName(const Attempt& attempt) {
  if (attempt.outcome == Attempt::Sent) return FormatContactName(attempt.contact);
  return attempt.contact.FirstName.str() + " " + attempt.contact.LastName.str();
}

std::string statusOf(const Attempt& attempt) {
  if (attempt.outcome == Attempt::Sent) {
    const char* status = attempt.isContact ? "Contact emailed Successfully" : "Student emailed Successfully";
    return attempt.problem.empty() ? status : "Emailed, but not to " + attempt.problem;
  }
  if (attempt.isContact && attempt.contact.FamRefNum == 0) return std::string(NoContactInMailings);
  if (attempt.address.empty()) return attempt.isContact ? "(No Contact email address)" : "(No Student email address)";
  return attempt.problem.empty() ? "(Not sent yet)" : attempt.problem;
}

TableReport<Attempt> section(const char* title, const char* lastColumn, const std::vector<Attempt>& attempts) {
  TableReport<Attempt> report(
      {{"StuID", 9, Align::Left, [](const Attempt& row) { return std::to_string(row.student->StudentID); }},
       {"Student Name", 18, Align::Left, [](const Attempt& row) { return FormatStudentName_LastFirst(*row.student); }},
       {"Family Name", 20, Align::Left, familyName},
       {"Email Address", 26, Align::Left, &Attempt::address, "", LongText::Wrap},
       {lastColumn, 23, Align::Left, statusOf, "", LongText::Wrap}},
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

// Stay: what was typed, and its attachments, are needed again for the remaining recipients.
Then BuildAndSendEmails(MessageDraft& draft, Mailing& mailing) {
  const auto message = compose(draft);
  if (!message || !mailing.run.start()) return Then::Stay;
  send(mailing, *message);
  mailing.run.tell();
  PrintSendEmailReport(mailing.attempts);
  const bool isWanted = std::ranges::any_of(mailing.attempts, [](const Attempt& attempt) {
    return attempt.outcome == Attempt::Waiting && !attempt.address.empty();
  });
  if (mailing.left() == 0 || (mailing.sent() > 0 && !isWanted)) return Then::Close;
  draft.hasReachedSome = mailing.sent() > 0;
  if (draft.hasReachedSome)
    WarningBox(Fmt("%d of %d messages have been sent.  The message is shown again.  OK sends it only to the others.",
                   static_cast<int>(mailing.sent()), static_cast<int>(mailing.sent() + mailing.left())));
  return Then::Stay;
}
}  // namespace

void SendEmailMessagesCommand() {
  AddresseeSelection selection;
  selection.students.levels = false;
  MessageRecipients recipients;
  if (!LoadCourseData() || !SendMessagesDialog(selection, recipients) || !RefreshMemoryList()) return;
  const auto run = StudentRun::load(selection.rows());
  if (!run) return;
  const std::vector<int> students = selection.select(*run, "No students matched the selection criteria.");
  if (students.empty()) return;
  const std::string question = Fmt("You are about to email %zu messages. Do you wish to proceed?", students.size());
  if (students.size() > mostWithoutQuestion && Alert_Question(Alert::YesNo, {question}) != Answer::Yes) return;

  Mailing mailing = mailingTo(*run, students, recipients);
  if (mailing.left() == 0) {  // before the user writes a message in vain
    WarningBox("None of the people you chose has an e-mail address.  The report lists them.");
    return PrintSendEmailReport(mailing.attempts);
  }
  MessageDraft draft;
  while (EditMessageDialog(draft))
    if (BuildAndSendEmails(draft, mailing) == Then::Close) return;
}
