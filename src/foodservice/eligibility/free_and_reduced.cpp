#include "foodservice/eligibility/free_and_reduced.h"

#include <set>

#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"

namespace foodservice {

std::optional<FreeAndReduced> FreeAndReduced::load() {
  if (!MayRead(Right::Sensitive) || !OpenFoodService()) return {};
  const OneMoment together;
  std::optional<StudentRun> run = StudentRun::load(Rows::Contacts | Rows::Lunch);
  std::optional<LunchLedger> ledger =
      run ? LunchLedger::load(LunchLedger::Students | LunchLedger::StatusNotes | LunchLedger::Families) : std::nullopt;
  if (!ledger) return {};
  FreeAndReduced all{std::move(*run), std::move(*ledger), {}};
  all.students = all.run.students(Who::Building);
  std::erase_if(all.students,
                [](const RunStudent& s) { return s.lunch->LunchStatus != 'F' && s.lunch->LunchStatus != 'R'; });
  std::ranges::sort(all.students, CompareStudents_Name, &RunStudent::slot);
  return all;
}

bool FreeAndReduced::has(AccountKey account, std::initializer_list<int> types) const {
  return std::ranges::any_of(ledger.of(account),
                             [&](const LunchRow& row) { return !row.deleted && std::ranges::count(types, row.type); });
}

std::vector<AccountKey> ShuffleSampleAccounts(const std::vector<AccountKey>& accounts) {
  // The random numbers of the C standard's example, so that an auditor can repeat a draw.
  auto state = static_cast<std::uint32_t>(static_cast<std::int16_t>(Date_Now()));
  std::set<AccountKey> seen;
  std::multimap<std::uint32_t, AccountKey> byDraw;
  for (const AccountKey& account : accounts) {
    if (!seen.insert(account).second) continue;
    state = state * 1103515245 + 12345;
    byDraw.emplace(state >> 16 & 0x7fff, account);
  }
  std::vector<AccountKey> shuffled;
  for (const auto& [draw, account] : byDraw) shuffled.push_back(account);
  return shuffled;
}

int SampleCountFor(int accounts) { return static_cast<int>(static_cast<float>(accounts * 0.03) + 0.99); }

}  // namespace foodservice
