#pragma once
// What one list reads from the database: only the tables that its fields need, each in a few statements.
#include <optional>

#include "attendance/attendance_tally.h"
#include "lists/run/test_results.h"

namespace lists {

struct ListData {
  static std::optional<ListData> load(const ListDefinition&, const FieldCatalogue&);  // none: the user has been told

  StudentRun students;
  ByStuRefNum<HealthHistoryRec> health{};
  ByStuRefNum<StudentActivityRec> activities{};
  std::optional<AttendanceTally> attendance{};
  PeriodMarks marks{};
  std::vector<std::optional<double>> gpas{};  // by record number, as the list's criterion asks for them
  TestResults tests{};
};

}  // namespace lists
