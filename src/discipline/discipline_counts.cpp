#include "discipline/discipline_counts.h"

#include <algorithm>
#include <unordered_map>

namespace discipline {
bool Match::operator()(const DisciplineRec& record) const {
  return violations.has(record.ViolationCode) && ((field != Second && consequences.has(record.ConsequenceCode1)) ||
                                                  (field != First && consequences.has(record.ConsequenceCode2)));
}

Totals TotalsOf(std::vector<DisciplineRec> records) {
  std::ranges::sort(records, {}, &DisciplineRec::RecordNum);
  Totals totals;
  std::unordered_map<std::string, std::size_t> placeOfPerson;
  for (const DisciplineRec& record : records) {
    ++totals.violations[record.ViolationCode];
    ++totals.consequences[record.ConsequenceCode1];
    ++totals.consequences[record.ConsequenceCode2];
    const std::string person = Str_Trim(record.ReportingPerson);
    const auto [place, isNew] = placeOfPerson.try_emplace(Str_UpperCopy(person), totals.persons.size());
    if (isNew) totals.persons.emplace_back(person, 0);
    ++totals.persons[place->second].second;
  }
  return totals;
}
}  // namespace discipline
