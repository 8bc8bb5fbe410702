#pragma once
// What a building's students should master in the open school year. Subject areas hold standards and result symbols.
// Benchmarks lie under a standard and under one of the groups that all areas share. Standards and benchmarks have
// instances, one for a grade level or a course, and those are what results are given for.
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
SBKey SBKey_Parent(SBKind, const SBKey&);  // the IDs that a definition of this kind lies under, and no others
// As the tables have it: only standards and benchmarks differ by letter case.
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

// All definitions, as they were when they were read. What it gives lasts until it ends or something is replaced.
class SBDefinitions {
 public:
  struct Family {  // everything of one kind under one parent
    SBKey parent;
    std::vector<SBDefinition> members;
  };

  // Exactly that parent's, in the order of SortSBDefinitions. IDs that the parent doesn't have are not looked at.
  std::span<const SBDefinition> list(SBKind, const SBKey& parent = {}) const;
  std::span<const SBDefinition> all(SBKind kind) const { return of(kind); }  // family after family
  const SBDefinition* find(SBKind, const SBKey&) const;                      // null: there is none
  std::string title(SBKind, const SBKey&) const;                             // ID and text; empty when there is none
  void dropUnknownInstance(SBKey&, bool ofStandard) const;                   // which another one's key may have brought

  bool load(SBKind);                            // false: the user has been told
  void set(SBKind, std::vector<SBDefinition>);  // in memory only
  // In the database, all or none of them, and then here. What others have done there since it was read stays, unless
  // the user agrees. False: nothing has changed, and he knows.
  bool replace(SBKind, std::span<const Family>);

 private:
  const std::vector<SBDefinition>& of(SBKind kind) const { return kinds_[static_cast<std::size_t>(kind)]; }
  std::array<std::vector<SBDefinition>, 7> kinds_;
};
void SortSBDefinitions(SBKind,
                       std::span<SBDefinition>);  // a family: by ID in any case; symbols from the highest cutoff
// Why an area's symbols, sorted, can't be stored: two have one cutoff, or none is for 0 percent. Empty: they can.
constexpr std::size_t MostSBSymbols = 150;
std::vector<std::string> SBSymbols_Refusals(std::span<const SBDefinition> symbols);

// Makes the year's tables where they are missing: call it outside of transactions and of OneMoment.
std::optional<SBDefinitions> LoadSBDefinitions();                      // none: the user has been told
bool CheckSBDefinitionsExist(const SBDefinitions&);                    // areas, groups and symbols; the user is told
bool CheckSBDefinitionsExist(const SBDefinitions&, SBKind oneOfThem);  // only this one of the three

// For commands that change many definitions or results: one at a time, and no window saves any meanwhile. Take it
// before they are read. It is not held when the user may not make changes, or has been told who else has it.
class SBEditLock {
 public:
  SBEditLock();
  bool held() const { return lock_ && lock_->held(); }

 private:
  std::optional<SaveLock> lock_;
};
