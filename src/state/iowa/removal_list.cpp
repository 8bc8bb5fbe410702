#include "state/iowa/removal_list.h"

#include <tuple>

#include "session/codes/iowa_codes.h"
#include "state/iowa/removal_dialog.h"
#include "state/iowa/student_history.h"
#include "state/record_list.h"

namespace {
using Row = NumberedRemoval;

std::string numberOf(const Row& r) { return std::to_string(r.number); }
std::string dateOf(const Row& r) { return Date_ToText(r.Date); }
std::string daysOf(const Row& r) { return Num_DecimalText(r.LengthInDays, 1); }
std::string typeOf(const Row& r) { return RemovalType_IA().desc(r.Type); }
std::string reasonOf(const Row& r) { return RemovalReason_IA().desc(r.Reason); }
std::string weaponOf(const Row& r) { return WeaponType_IA().desc(r.WeaponType); }
template <bool RemovalRecord::*Flag>
std::string yesNo(const Row& r) {
  return r.*Flag ? "Y" : "N";
}

using Columns = std::vector<ListColumn<Row>>;
// clang-format off
const Columns printed{{"#", 3, Align::Right, numberOf},
                      {"Date", 8, Align::Left, dateOf},
                      {"Type of removal", 24, Align::Left, typeOf},
                      {"Reason for removal", 31, Align::Left, reasonOf},
                      {"Number of\nDays removed", 13, Align::Right, daysOf},
                      {"Weapon\nType", 15, Align::Left, weaponOf},
                      {"Injury", 6, Align::Left, yesNo<&RemovalRecord::IsInjuryIndicator>},
                      {"Unsafe\nChoice", 7, Align::Left, yesNo<&RemovalRecord::IsUnsafeChoice>}};
const Columns filed{{"Date", 0, {}, dateOf},
                    {"Type", 0, {}, typeOf},
                    {"Reason", 0, {}, reasonOf},
                    {"Number of Days", 0, {}, daysOf},
                    {"Weapon", 0, {}, weaponOf},
                    {"Injury", 0, {}, yesNo<&RemovalRecord::IsInjuryIndicator>},
                    {"Received Services", 0, {}, yesNo<&RemovalRecord::IsEdServedDuringExpulsion>}};
// clang-format on

bool before(const RemovalRecord& a, const RemovalRecord& b) {
  return std::tie(a.Date, a.Type) < std::tie(b.Date, b.Type);
}
}  // namespace

// clang-format off
const Columns RemovalColumns{{"#", 3, Align::Right, numberOf},
                     {"Date", 9, Align::Left, dateOf},
                     {"Type", 18, Align::Left, [](auto& r) { return RemovalType_IA().label(r.Type); }},
                     {"Reason", 0, Align::Left, [](auto& r) { return RemovalReason_IA().label(r.Reason); }},
                     {"Days", 6, Align::Right, daysOf},
                     {"Wpn", 5, Align::Center, [](auto& r) { return std::string(1, r.WeaponType); }},
                     {"Unsafe", 6, Align::Center, yesNo<&RemovalRecord::IsUnsafeChoice>},
                     {"Behavior Incident #", 9, Align::Right, [](auto& r) { return r.ID ? std::to_string(r.ID) : ""; }}};
// clang-format on

std::string RemovalToDelete(const RemovalRecord& r) { return "the removal of " + Date_ToText(r.Date); }

std::vector<Row> NumberRemovals(const std::vector<RemovalRecord>& removals) {
  std::vector<Row> rows;
  for (const RemovalRecord& r : removals) rows.push_back({r, static_cast<int>(rows.size()) + 1});
  return rows;
}

bool EditRemovalsDialog(std::vector<RemovalRecord>& removals, const StudentSummaryRecord& student) {
  const auto print = [&](const std::vector<Row>& rows) {
    StudentHistory<Row>{"Removal", printed, filed}.preview(student, rows);
  };
  const RecordList<RemovalRecord, Row> list{.form = 365,
                                            .columns = RemovalColumns,
                                            .none = "No removals",
                                            .most = MaxRemovals,
                                            .tooMany = "A maximum of %d Removals are allowed per student.",
                                            .before = before,
                                            .fresh = NewRemoval(),
                                            .dialog = EditARemovalDialog,
                                            .toDelete = RemovalToDelete,
                                            .print = print};
  return list.edit(removals);
}
