#pragma once
// What a building's students should master in the open school year. Subject areas contain standards and result symbols.
// Benchmarks belong to a standard and to one of the groups that all areas share. Standards and benchmarks have
// instances, each for a grade level or a course. Results are given for instances.
#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "sql/save_lock.h"
#include "sql/tables/Sql_SB.h"

using SBId = FixedText<5>;
SBId SBKey::*SBKind_Id(SBKind);            // where keys have this kind's own ID
SBKey SBKey_Parent(SBKind, const SBKey&);  // only the IDs above a definition of this kind
// Compares as the tables do: letter case matters only for standards and benchmarks.
bool SBKey_IsSame(const SBKey&, const SBKey&);

// An instance's ID is "G" and the grade level, or "C" and the course number: G007, C305.
struct SBInstance {
  bool course = false;
  int number = 0;
  static SBInstance of(const SBId&);
  SBId id() const;
};
// These take course names from allCourses: load it first.
std::string SBInstance_Name(const SBId&);   // "Grade 7", "ALGEBRA I"
std::string SBInstance_Label(const SBId&);  // "Grade 7", "305 ALGEBRA I"
std::string SBInstance_Path(const SBKey&);  // "MA S1 B1, Grade 7"

// All definitions as they were when read. What it returns is valid until it is destroyed or something is replaced.
class SBDefinitions {
 public:
  struct Family {  // everything of one kind under one parent
    SBKey parent;
    std::vector<SBDefinition> members;
  };

  // Only that parent's, in the order of SortSBDefinitions. Ignores IDs that such a parent doesn't have.
  std::span<const SBDefinition> list(SBKind, const SBKey& parent = {}) const;
  std::span<const SBDefinition> all(SBKind kind) const { return of(kind); }  // family after family
  const SBDefinition* find(SBKind, const SBKey&) const;                      // null: there is none
  std::string title(SBKind, const SBKey&) const;                             // ID and text; empty when there is none
  void dropUnknownInstance(SBKey&, bool ofStandard) const;                   // the instance may come from another key

  bool load(SBKind);                            // false: the user has been told
  void set(SBKind, std::vector<SBDefinition>);  // in memory only
  // Replaces them in the database, all or none, and then here. What others have changed there since stays, unless the
  // user agrees. False: nothing has changed, and the user knows.
  bool replace(SBKind, std::span<const Family>);

 private:
  const std::vector<SBDefinition>& of(SBKind kind) const { return kinds_[static_cast<std::size_t>(kind)]; }
  std::array<std::vector<SBDefinition>, 7> kinds_;
};
// A family: by ID, ignoring case; symbols by cutoff, highest first.
void SortSBDefinitions(SBKind, std::span<SBDefinition>);
// Why an area's sorted symbols can't be stored: too many, a repeated cutoff, or none for 0 percent. Empty: they can.
constexpr std::size_t MostSBSymbols = 150;
std::vector<std::string> SBSymbols_Refusals(std::span<const SBDefinition> symbols);

// Creates the year's tables if they are missing: call it outside of transactions and OneMoment.
std::optional<SBDefinitions> LoadSBDefinitions();                      // none: the user has been told
bool CheckSBDefinitionsExist(const SBDefinitions&);                    // areas, groups and symbols; the user is told
bool CheckSBDefinitionsExist(const SBDefinitions&, SBKind oneOfThem);  // only this one of the three

// For commands that change many definitions or results: one at a time, and no window saves any in between. Take it
// before reading them. Not held: the user may not make changes, or has been told who else has it.
class SBEditLock {
 public:
  SBEditLock();
  bool held() const { return lock_ && lock_->held(); }

 private:
  std::optional<SaveLock> lock_;
};
