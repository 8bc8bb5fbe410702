#pragma once
// The open building's activities and special commendations, and who takes part in them. IDs that differ in case are
// different. When something fails the user has been told.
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
  const std::vector<ActivityYearDef>& years() const { return years_; }  // also of IDs that no activity has any more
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
// The records of the open school year, each student's in the order of their IDs.
std::optional<ByStuRefNum<StudentActivityRec>> SelectStudentActivities();

void SortStudentActivities(StudentActivities&, const ActivityDefs&);  // the latest year first, then by name
std::string RosterNameOf(const StudentActivityRec&);                  // "Smith, Ann Marie"; empty: no such student
void SortRoster(StudentActivities&);                                  // by that name

// Takes out records whose activity is gone, and commendations that are gone or no longer belong to their activity.
// Answers what the user is to be told; nothing: all are as they were.
std::vector<std::string> DropInvalidActivities(StudentActivities&, const ActivityDefs&,
                                               std::span<const CommendationDef>);

// What every command begins with: the right to read, and a building.
bool RefersTo(const StudentActivityRec&, const ActivityDef&);
bool RefersTo(const StudentActivityRec&, const CommendationDef&);

bool MayOpenActivities();
bool CheckSomeActivityIsActive(const ActivityDefs&);  // false: none is, in the open school year

// Many users change activities at the same time: what was done here to `stored` goes into what others have left by now,
// whole or not at all, and then `now` is what is stored. Where two have changed the same the user is asked; also where
// what he has deleted has got records since. `toldOf`: those that had some when he deleted them.
bool MayChangeActivities();
bool SaveActivityYear(int year, const ActivityYear& stored, ActivityYear& now,
                      const std::set<FixedText<4>>& toldOf = {});
bool SaveActivityTies(const ActivityDef& stored, ActivityDef& now);  // without an ID: another desk has deleted it
bool SaveCommendations(const std::vector<CommendationDef>& stored, std::vector<CommendationDef>& now,
                       const std::set<FixedText<3>>& toldOf = {});
bool SaveStudentActivities(std::uint32_t stuRefNum, const StudentActivities& stored, StudentActivities& now);
bool SaveActivityRoster(std::string_view activityID, const StudentActivities& stored, StudentActivities& now);
