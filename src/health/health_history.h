#pragma once
// The health office's entries about all students, for the code that prints them.
#include <optional>
#include <span>
#include <vector>

#include "sql/tables/Sql_HealthHistory.h"
#include "sql/tables/student_rows.h"

enum class HealthType : std::uint8_t {  // the record types that are used elsewhere
  PhysicalExam = 8,
  ParentPermission = 13,
  MedEmPlan = 15,
  Insurance = 19,
  Condition = 21,  // FieldA: its category; FieldB: the condition
  Medicine = 22,   // FieldA: its category
  Exemption = 23   // FieldA: its reason
};

class HealthHistory {
 public:
  static std::optional<HealthHistory> load(std::span<const HealthType>);  // none: the user has been told
  explicit HealthHistory(std::vector<HealthHistoryRec> = {});

  // In the order they were entered, but exams and permissions with the latest first.
  std::span<const HealthHistoryRec> of(std::uint32_t stuRefNum, HealthType) const;

 private:
  std::vector<HealthHistoryRec> entries_;
};

// Entries of all types, each student's in the order they were entered. None: the user has been told.
std::optional<ByStuRefNum<HealthHistoryRec>> ListHealthHistory_Load();
int CountHealthAlertRows(std::span<const HealthHistoryRec>);  // emergency plans, and conditions that are an alert
