#pragma once
// The open building's activities and special commendations, and who takes part in them. IDs that differ in case are
// different. The user is told when something fails.
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "sql/tables/Sql_Activities.h"
#include "sql/tables/student_rows.h"

constexpr std::size_t MaxCommendations = 12;  // of an activity, and of a student's record

// By name, then by ID, whatever their case.
void SortActivityDefs(std::vector<ActivityDef>&);
void SortCommendationDefs(std::vector<CommendationDef>&);

struct ActivityYear {
  std::vector<ActivityDef> activities;  // all of them
  std::vector<ActivityYearDef> active;  // in that school year
  bool operator==(const ActivityYear&) const = default;
};

class ActivityDefs {
 public:
  static std::optional<ActivityDefs> load();
  ActivityDefs() = default;
  ActivityDefs(std::vector<ActivityDef>, std::vector<ActivityYearDef>);

  const std::vector<ActivityDef>& all() const { return all_; }          // by name
  const std::vector<ActivityDef>& active() const { return active_; }    // in the open school year, by name
  const std::vector<ActivityYearDef>& years() const { return years_; }  // includes IDs that no activity has anymore
  const ActivityDef* find(std::string_view activityID) const;
  const ActivityYearDef* inYear(std::string_view activityID, int year) const;  // null: not active then
  ActivityYear ofYear(int year) const;
  std::string nameOf(std::string_view activityID) const;  // empty: no such activity

 private:
  std::vector<ActivityDef> all_, active_;
  std::vector<ActivityYearDef> years_;
};

std::optional<std::vector<CommendationDef>> GetCommendationDefs();  // by name
// Those with these IDs, in the order of the list.
std::vector<CommendationDef> CommendationsAmong(std::span<const CommendationDef>, std::span<const FixedText<3>> ids);

using StudentActivities = std::vector<StudentActivityRec>;
std::optional<StudentActivities> ReadAllStudentActivities();
std::optional<StudentActivities> ReadStudentActivities(std::uint32_t stuRefNum);
std::optional<StudentActivities> ReadActivityYearRoster(std::string_view activityID);  // of the open school year
// The records of the open school year, each student's by activity ID.
std::optional<ByStuRefNum<StudentActivityRec>> SelectStudentActivities();

void SortStudentActivities(StudentActivities&, const ActivityDefs&);  // the latest year first, then by name
std::string RosterNameOf(const StudentActivityRec&);                  // "Smith, Ann Marie"; empty: no such student
void SortRoster(StudentActivities&);                                  // by that name

// Removes records whose activity is gone, and commendations that are gone or no longer belong to their activity.
// Returns what to tell the user; empty: nothing was removed.
std::vector<std::string> DropInvalidActivities(StudentActivities&, const ActivityDefs&,
                                               std::span<const CommendationDef>);

bool RefersTo(const StudentActivityRec&, const ActivityDef&);
bool RefersTo(const StudentActivityRec&, const CommendationDef&);

bool MayOpenActivities();  // every command begins with this: the right to read, and a building
bool CheckSomeActivityIsActive(const ActivityDefs&);  // false: none is, in the open school year

// Many users change activities at the same time: what was changed here in `stored` is merged into the latest data, all
// or none, and `now` becomes what is stored. The user is asked if others have changed the same, or if something deleted
// here has gotten records since. `toldOf`: those whose records the user was already told of.
bool MayChangeActivities();
bool SaveActivityYear(int year, const ActivityYear& stored, ActivityYear& now,
                      const std::set<FixedText<4>>& toldOf = {});
bool SaveActivityTies(const ActivityDef& stored, ActivityDef& now);  // without an ID: another user has deleted it
bool SaveCommendations(const std::vector<CommendationDef>& stored, std::vector<CommendationDef>& now,
                       const std::set<FixedText<3>>& toldOf = {});
bool SaveStudentActivities(std::uint32_t stuRefNum, const StudentActivities& stored, StudentActivities& now);
bool SaveActivityRoster(std::string_view activityID, const StudentActivities& stored, StudentActivities& now);
