#include "health/health_history.h"

#include <algorithm>
#include <utility>

#include "platform/alerts.h"
#include "session/ensure_tables.h"

namespace {
std::pair<std::uint32_t, HealthType> keyOf(const HealthHistoryRec& entry) {
  return {entry.StuRefNum, HealthType{entry.RecordType}};
}

bool before(const HealthHistoryRec& a, const HealthHistoryRec& b) {
  if (keyOf(a) != keyOf(b)) return keyOf(a) < keyOf(b);
  const HealthType type{a.RecordType};
  return (type == HealthType::PhysicalExam || type == HealthType::ParentPermission) && a.Date > b.Date;
}

bool ensureTable() {
  if (SqlEnsureTableExists(names::HealthHistory)) return true;  // a lost table is not created again
  WarningBox("The Health History table is not available.  Please tell your administrator.");
  return false;
}

bool readOrTold(Rc rc, SqlErrorList& e) { return SqlSucceededOrTold(rc, e, "Error reading Health History data."); }
}  // namespace

std::optional<HealthHistory> HealthHistory::load(std::span<const HealthType> types) {
  if (!ensureTable()) return {};
  std::vector<std::int64_t> numbers;
  for (const HealthType type : types) numbers.push_back(static_cast<std::int64_t>(type));
  SqlErrorList e;
  std::vector<HealthHistoryRec> entries;
  if (!readOrTold(SqlFetchByRecordType_HealthHistory(e, entries, numbers), e)) return {};
  return HealthHistory(std::move(entries));
}

HealthHistory::HealthHistory(std::vector<HealthHistoryRec> entries) : entries_(std::move(entries)) {
  std::ranges::stable_sort(entries_, before);
}

std::span<const HealthHistoryRec> HealthHistory::of(std::uint32_t stuRefNum, HealthType type) const {
  return std::ranges::equal_range(entries_, std::pair(stuRefNum, type), {}, keyOf);
}

std::optional<ByStuRefNum<HealthHistoryRec>> ListHealthHistory_Load() {
  SqlErrorList e;
  std::vector<HealthHistoryRec> entries;
  if (!ensureTable() || !readOrTold(SqlFetchAll_HealthHistory(e, entries), e)) return {};
  ByStuRefNum<HealthHistoryRec> students;
  for (const HealthHistoryRec& entry : entries)
    if (entry.RecordType != 0) students[entry.StuRefNum].push_back(entry);
  return students;
}

int CountHealthAlertRows(std::span<const HealthHistoryRec> entries) {
  return static_cast<int>(std::ranges::count_if(entries, [](const HealthHistoryRec& entry) {
    constexpr int healthAlert = 1;
    const HealthType type{entry.RecordType};
    return type == HealthType::MedEmPlan ||
           (type == HealthType::Condition && Num_FromText(entry.FieldA) == healthAlert);
  }));
}
