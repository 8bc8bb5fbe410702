#pragma once
// The open building's activities, and who takes part in them. When something fails the user has been told.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sql/tables/Sql_Activities.h"
#include "sql/tables/student_rows.h"

class ActivityDefs {
 public:
  static std::optional<ActivityDefs> load();
  ActivityDefs() = default;
  ActivityDefs(std::vector<ActivityDef>, const std::vector<ActivityYearDef>&);

  const std::vector<ActivityDef>& active() const { return active_; }  // in the open school year, by name
  std::string nameOf(std::string_view activityID) const;              // empty: no such activity

 private:
  std::vector<ActivityDef> all_, active_;
};

// The records of the open school year, each student's in the order of their IDs.
std::optional<ByStuRefNum<StudentActivityRec>> SelectStudentActivities();
