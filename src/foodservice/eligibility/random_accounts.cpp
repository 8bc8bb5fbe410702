#include "foodservice/eligibility/random_accounts.h"

#include "foodservice/eligibility/free_and_reduced.h"
#include "platform/alerts.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace {
using namespace foodservice;

void previewAccounts(const std::string& title, std::span<const AccountKey> accounts, ContactSource& contacts) {
  const auto kindOf = [](const AccountKey& account) {
    return account.kind == AccountKey::Family ? "Family" : "Student";
  };
  const auto nameOf = [&](const AccountKey& account) {
    if (account.kind == AccountKey::Student)
      return FormatStudentName_LastFirstM(MemoryList[static_cast<std::size_t>(MemList_FindStudent(account.ref))]);
    const ContactRecord* contact = contacts.contact(account.ref);
    return contact ? FormatContactName(*contact) : Fmt("Family Ref Num %u", account.ref);
  };
  TableReport<AccountKey> report({{"Family or Student", 20, Align::Right, kindOf},
                                  {"", 3, Align::Left, [](const AccountKey&) { return ""; }},
                                  {"Name", 50, Align::Left, nameOf}},
                                 {.name = title, .none = "No family is listed."});
  report.add(accounts);
  report.preview();
}

AccountKey accountToVerify(const RunStudent& student) {
  for (const int type : {LunchContactType, PrimaryContactType})
    if (const std::uint32_t family = FindContactOfType(*student.contacts, type)) return familyAccount(family);
  return studentAccount(*student.summary);
}

// Also true if the note has been deleted.
bool HasDeclinedHawki(std::span<const LunchRow> rows) {
  return std::ranges::count(rows, LunchTransType::DeclinedHawki, &LunchRow::type) > 0;
}

constexpr FileField<ContactRecord> requestFields[] = {
    {1, 0, Pad::Cut, [](const ContactRecord& c) { return c.FirstName.str(); }},
    {2, 0, Pad::Cut, [](const ContactRecord& c) { return c.LastName.str(); }},
    {3, 0, Pad::Cut, [](const ContactRecord& c) { return c.Address.str(); }},
    {5, 0, Pad::Cut, [](const ContactRecord& c) { return c.City.str(); }},
    {6, 0, Pad::Cut, [](const ContactRecord& c) { return c.State.str(); }},
    {7, 0, Pad::Cut, [](const ContactRecord& c) { return c.Zip.str(); }}};
constexpr FileLayout<ContactRecord> requestLine{8, requestFields};
static_assert(sound(requestLine, Join::Tab));

bool writeRequests(std::span<const AccountKey> families, ContactSource& contacts) {
  const std::optional<fs::path> path = AskOutputFile("hawkiInsuranceRequests", "Create file named:");
  if (!path) return false;
  FileWriter file(Join::Tab, "\r");
  for (const AccountKey& family : families) {
    if (const ContactRecord* contact = contacts.contact(family.ref))
      file.add(requestLine, *contact);
    else
      Sound_Beep();
  }
  return file.save(*path, "I/O Error.  Error opening file.");
}
}  // namespace

void RandomFreeReducedSample() {
  const std::optional<FreeAndReduced> all = FreeAndReduced::load();
  if (!all) return;
  std::vector<AccountKey> accounts;
  for (const RunStudent& student : all->students)
    if (student.summary->IsMember && !all->has(studentAccount(*student.summary), {LunchTransType::DirectCertification}))
      accounts.push_back(accountToVerify(student));
  accounts = ShuffleSampleAccounts(accounts);
  const int count = static_cast<int>(accounts.size()), drawn = SampleCountFor(count);
  if (drawn == 0) return WarningBox(Fmt("There were only %d Free/Reduced accounts.", count));
  accounts.resize(static_cast<std::size_t>(drawn));
  previewAccounts(Fmt("Random 3%% (%d) of %d Free/Reduced accounts", drawn, count), accounts, all->run.contacts());
}

void HawkiInsuranceRequests() {
  const std::optional<FreeAndReduced> all = FreeAndReduced::load();
  if (!all) return;
  std::vector<AccountKey> families;
  for (const RunStudent& student : all->students)
    if (const std::uint32_t family = LunchContactOf(*student.contacts); family && student.summary->IsMember)
      families.push_back(familyAccount(family));
  families = ShuffleSampleAccounts(families);
  const std::size_t eligible = families.size();
  std::erase_if(families, [&](const AccountKey& family) { return HasDeclinedHawki(all->ledger.of(family)); });
  if (eligible == 0) return WarningBox("There were no Free/Reduced accounts.");
  if (writeRequests(families, all->run.contacts()))
    previewAccounts(Fmt("hawk-i Insurance Requests (%zu) of %zu eligible", families.size(), eligible), families,
                    all->run.contacts());
}
