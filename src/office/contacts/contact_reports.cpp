#include "office/contacts/contact_reports.h"

#include <algorithm>

#include "platform/private_file.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/codes/code_items.h"
#include "session/codes/student_codes.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "students/runs/student_run.h"
#include "students/student_values.h"

namespace {
using Contact = ContactRecord;
using Columns = std::vector<ListColumn<Contact>>;

std::string addressOf(const Contact& contact) { return contact.Address.str(); }

Columns addressAnd(std::string title, std::function<std::string(const Contact&)> text) {
  return {{"Contact Name", 29, Align::Left, FormatContactName},
          {"Address", 22, Align::Left, addressOf},
          {"City, State Zip", 22, Align::Left, FormatCityStateZip},
          {std::move(title), 16, Align::Left, std::move(text)}};
}

bool byName(const Contact& a, const Contact& b) {
  const int last = Str_CompareNoCase(a.LastName, b.LastName);
  return (last ? last : Str_CompareNoCase(a.FirstName, b.FirstName)) < 0;
}

template <class Choice>
bool ask(int form, Choice& choice, const std::function<std::vector<Field<Choice>>()>& fieldsOf,
         const std::function<bool()>& isComplete = {}) {
  const DlgScope dialog(form);
  const std::vector<Field<Choice>> table = fieldsOf();
  Fields<Choice> fields(table);
  fields.Show(choice);
  DlgItem_SelectText(table.front().item);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    if (fields.Accept(hit, choice) && hit == OK && (!isComplete || isComplete())) return true;
  }
}

// The record numbers of the open building's active students who have such a link, once for each link.
std::vector<int> studentsLinkedTo(const Contact& contact, int type, const StudentRun& run) {
  std::vector<int> students;
  for (const ContactLink& link : run.contacts().links(contact.FamRefNum)) {
    const int slot = link.RecordType == type ? MemList_FindStudent(link.StuRefNum) : 0;
    const StudentSummaryRecord& student = *run.at(slot).summary;
    if (IsActiveStudentInBuilding(student) && student.IsMember) students.push_back(slot);
  }
  std::ranges::sort(students, StudentListOrder);
  return students;
}

ReportLine studentLine(const StudentSummaryRecord& student) {
  const bool withAdvisor = District_ContactReportShowsAdvisors() && student.Homeroom;
  return {{.text = FormatStudentName_Full(student), .at = 8, .chars = 24},
          {"Grade: " + GradeCodeText(student.Grade), 34},
          {withAdvisor ? AdvisorText(student) : "", 48}};
}

void ExportContacts(const std::vector<Contact>& contacts, const std::function<std::string(const Contact&)>& phone) {
  const PrivateFiles privately;
  const Columns columns{
      {"FamRefNum", 0, {}, [](const Contact& contact) { return std::to_string(contact.FamRefNum); }},
      {"Fam Name", 0, {}, FormatContactName},
      {"Address", 0, {}, addressOf},
      {"CSZ", 0, {}, FormatCityStateZip},
      {"Phone", 0, {}, phone},
      {"Email", 0, {}, [](const Contact& contact) { return contact.Email.str(); }},
      {"Password", 0, {}, [](const Contact& contact) { return PasswordText(contact.SupervisorPassword); }}};
  WriteTextFile(columns, contacts, "Contacts.tab", "\r", IoErrorCreatingTextFile);
}

std::optional<Seconds1904> askCutoff() {
  constexpr ItemId item = 1101;
  constexpr const char* otherYear = "This date is not valid for the current school year.";
  struct Choice {
    Seconds1904 date = 0;
    bool operator==(const Choice&) const = default;
  } choice{Date_Now()};
  const DateRule rule{.year = CurrentSchoolYear,
                      .blank = false,
                      .rollOver = true,
                      .first = CurrentSchoolYear - 1,
                      .last = CurrentSchoolYear + 1};
  const auto takeDate = [&] {  // also checks today's date, if nothing was typed
    if (FieldText_Date(item, rule, choice.date) == Typed::Valid) return true;
    DlgItem_Refuse(item, otherYear);
    return false;
  };
  const auto fields = [&] { return std::vector{Field_Date(item, &Choice::date, rule, "", otherYear)}; };
  return ask<Choice>(320, choice, fields, takeDate) ? std::optional(choice.date) : std::nullopt;
}
}  // namespace

void PrintContactDirectoryRun(const PrintDirectorySettings& settings) {
  const auto run = MemList_Follow() ? StudentRun::load(Rows::Contacts) : std::nullopt;
  if (!run || (District_ContactReportShowsAdvisors() && !LoadAllTeachersAndRooms())) return;
  const std::vector<Contact>& stored = run->contacts().contacts();
  std::vector<std::reference_wrapper<const Contact>> contacts(stored.begin(), stored.end()), listed;
  std::ranges::stable_sort(contacts, byName);

  const auto phone = [&](const Contact& contact) { return GetContactPhoneOfKind(contact, settings.phoneKind); };
  TableReport<Contact> report(
      addressAnd(PhoneKind().label(settings.phoneKind) + " Phone", phone),
      {.name = "Directory",
       .titles = {Fmt("Directory of %s Contacts", ContactType().label(settings.contactType).c_str())},
       .none = "No active student has a contact of this type.",
       .textFile = [&] {
         ExportContacts({listed.begin(), listed.end()}, phone);
       }});
  for (const Contact& contact : contacts) {
    const std::vector<int> students = studentsLinkedTo(contact, settings.contactType, *run);
    if (students.empty()) continue;
    listed.push_back(contact);
    report.together([&] {
      report.add(contact);
      for (const int slot : students) report.line(studentLine(*run->at(slot).summary));
    });
    report.gap(0.5);
  }
  report.preview();
}

void PrintContactDirectory() {
  using Settings = PrintDirectorySettings;
  Settings settings;
  const auto fields = [] {
    return std::vector{Field_Code(2701, &Settings::contactType, ContactType),
                       Field_Code(2702, &Settings::phoneKind, PhoneKind)};
  };
  if (ask<Settings>(281, settings, fields)) PrintContactDirectoryRun(settings);
}

void ContactModificationReport() {
  const auto cutoff = askCutoff();
  if (!cutoff) return;
  SqlErrorList e;
  std::vector<Contact> contacts;
  if (!SqlSucceeded(SqlLoadAll_Contacts(e, contacts)))
    return DisplaySqlError("An error occurred reading Contacts data.", e);
  std::erase_if(contacts, [&](const Contact& contact) { return contact.DateStamp >= *cutoff; });
  std::ranges::stable_sort(contacts, byName);

  const auto modified = [](const Contact& contact) {
    return contact.DateStamp ? Date_ToText(contact.DateStamp) : "Unknown";
  };
  TableReport<Contact> report(addressAnd("Modified Date", modified),
                              {.name = "Contact Modification Report",
                               .titles = {"Contacts Modified Before: " + Date_ToText(*cutoff)},
                               .none = "No contact was last modified before this date."});
  report.add(contacts);
  report.preview();
}
