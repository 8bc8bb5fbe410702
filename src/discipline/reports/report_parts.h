#pragma once
// Window: what the discipline reports share: the dates in their dialogs, and a record on paper.
#include <unordered_map>

#include "discipline/discipline_records.h"
#include "platform/fields.h"
#include "reports/table_report.h"

namespace discipline {
// Two radio buttons, "All" and "From:", and the two days.
class PeriodItems {
 public:
  explicit PeriodItems(ItemId all);
  bool accept(ItemId hit);  // false: a day was refused; ignore the hit
  const DisciplinePeriod& period() const { return period_; }

 private:
  ItemId all_;
  DisciplinePeriod period_;
  Fields<DisciplinePeriod> days_;
};

using RecordsByStudent = std::unordered_map<std::uint32_t, std::vector<DisciplineRec>>;  // by StuRefNum
std::optional<RecordsByStudent> LoadRecordsByStudent(const DisciplineQuery&);

struct RecordStyle {
  bool comments = false;
  Face violation = Plain, consequence1 = Plain, consequence2 = Plain;
};
constexpr int NumberColumn = 4, ConsequenceColumn = 60;  // where the record's number and the right-hand labels end
void AddRecord(Report&, const DisciplineRec&, int number, const DisciplineCodeTables&, const RecordStyle&);
}  // namespace discipline
