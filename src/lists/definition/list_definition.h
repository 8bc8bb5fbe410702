#pragma once
// What a list shows, for whom, and in which order: plain data that the Lists window edits, stored settings keep and a
// ListRun carries out. Choices count from 1, as in stored settings.
#include <array>
#include <string>
#include <variant>
#include <vector>

#include "activities/activity_data.h"
#include "lists/fields/catalogue.h"
#include "reports/unseen.h"
#include "testscores/gender_tally.h"

struct TestCodeEntry;

constexpr std::size_t MaxSortKeys = 4, MaxCriteria = 16;
constexpr int MaxListColumns = 9;

struct Bounds {  // as typed
  std::string from, to;
  bool operator==(const Bounds&) const = default;
};

struct ChosenCode {
  int position = 1;  // among the field's choices
  bool operator==(const ChosenCode&) const = default;
};

struct DaysCountCriterion {
  enum : int { AtMost = 1, AtLeast };
  int comparison = AtLeast;
  std::string howMany = "0";
  int fromDay = 1, toDay = 255;
  int excused = PeriodAttendanceCriterion::Excused;
  bool operator==(const DaysCountCriterion&) const = default;
};

struct TestScoreCriterion : ScoreRange {
  enum : int { All = 1, Best, MostRecent };
  std::string testCode{};  // empty: no test, and no results
  int ritGroup = 1;        // stored, but not used
  Seconds1904 fromDate = 0, toDate = 0;
  int fromGrade = 0, toGrade = 12;
  int testsToQuery = All;
  bool includeSummary = false, includeStudentList = true;
  std::string notOffered{};  // if testCode is empty: a stored code that this workstation doesn't offer

  std::string testName() const;
  bool operator==(const TestScoreCriterion&) const = default;
};

struct GpaCriterion : ScoreRange {
  enum : int { Term = 1, Year, Cumulative };
  int markingSystem = 1, period = 1;
  int calculation = Term;
  bool operator==(const GpaCriterion&) const = default;
};

struct ChosenActivities {
  std::vector<std::string> ids;          // sorted by name
  std::vector<std::string> elsewhere{};  // from other buildings or years: only stored
  bool operator==(const ChosenActivities&) const = default;
};

struct ListCriterion {
  int field = 0;
  std::variant<Bounds, ChosenCode, DaysCountCriterion, PeriodAttendanceCriterion, TestScoreCriterion, GpaCriterion,
               ChosenActivities, CourseSectionSelection>
      value{};
  bool operator==(const ListCriterion&) const = default;
};
ListCriterion NewCriterion(const ListField&);  // with the kind of value that the field has
Right RightToSelect(const ListCriterion&, const FieldCatalogue&);

struct ListSortKey {
  int field = FieldId::Name;
  bool monthFirst = true;  // for the birth date: "mmddyy"; false: "yymmdd"
  bool operator==(const ListSortKey&) const = default;
};

struct ActiveStatusChoice {
  const char* text;
  const char *from, *to;  // the bounds of its criterion
  bool adults;
};
extern const std::array<ActiveStatusChoice, 6> ActiveStatusChoices;

struct ListDefinition {
  enum SelectMode : int { Ranges = 1, Random };

  std::vector<int> printFields{};
  std::vector<ListSortKey> sortKeys{};
  // All must be met, also by picked students. The nth test criterion belongs to the nth test column.
  std::vector<ListCriterion> criteria{};
  // Parts of a stored list that this user may not see or this building doesn't have. With hidden criteria it can't be
  // run: it would list other students.
  Unseen<int> unseenFields{};
  Unseen<ListSortKey> unseenSortKeys{};
  Unseen<ListCriterion> unseenCriteria{};
  int selectMode = Ranges;
  std::vector<int> picked{};     // Random: record numbers
  int columns = MaxListColumns;  // blocks side by side
  bool numberItems = false;

  static ListDefinition standard();  // active students by name

  bool prints(int field) const, sortsBy(int field) const;
  bool hasRoomForSortKey() const { return sortKeys.size() + unseenSortKeys.parts.size() < MaxSortKeys; }
  bool hasRoomForCriterion() const { return criteria.size() + unseenCriteria.parts.size() < MaxCriteria; }
  const ListCriterion* criterionOn(int field) const;  // the first; null: none
  template <class Value>
  const Value* valueOn(int field) const {
    const ListCriterion* criterion = criterionOn(field);
    return criterion ? std::get_if<Value>(&criterion->value) : nullptr;
  }
  std::vector<TestScoreCriterion> tests() const;
  std::vector<int> shownFields() const;  // the print fields, each test column as a field of its own
  std::vector<int> usedFields() const;   // printed, sorted by or selected on

  int activeStatus() const;  // index in ActiveStatusChoices, from 1; 0: no criterion for it
  void setActiveStatus(int choice);
  void removeColumn(std::size_t place);  // with the criterion and the sort key that exist only through it

  bool operator==(const ListDefinition&) const = default;
};

// What the lists of one command can choose from.
struct ListChoices {
  static std::optional<ListChoices> load();  // none: the user has been told

  FieldCatalogue fields{};
  ActivityDefs activities{};
  std::vector<const TestCodeEntry*> tests{};  // those that this workstation uses and the user may see
};

int LargestColumnCount(const ListDefinition&, const FieldCatalogue&);  // that fits across a page
