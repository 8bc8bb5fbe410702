#pragma once
// Window: what a MARSS list shows, of which students and in which order, and the text that saves these choices.
#include <array>
#include <optional>
#include <vector>

#include "reports/unseen.h"
#include "state/minnesota/lists/list_fields.h"
#include "state/minnesota/marss_values.h"

namespace marss {
enum class MarssListCriterion {
  Ranges = 1,
  Random,
  Nonresidents,
  SpecialEducation,
  PostSecondary,
  AidCategoryNotZero,
  PercentNot100
};
struct CriterionInfo {
  const char *name, *printed;
  LineKind lines;
};
extern const std::array<CriterionInfo, 7> Criteria;
inline const CriterionInfo& infoOf(MarssListCriterion criterion) { return Criteria[static_cast<int>(criterion) - 1]; }

enum class BirthOrder { MonthFirst = 1, YearFirst };

struct ListSort {
  int field = ListFieldId::Name;
  BirthOrder birthOrder = BirthOrder::MonthFirst;
  bool operator==(const ListSort&) const = default;
};
struct ListRange {
  int field = ListFieldId::None;
  FixedText<13> from, to;
  bool operator==(const ListRange&) const = default;
};

constexpr int MostListColumns = 9;
struct MarssListOptions {
  std::vector<int> printed;  // fields, which may repeat
  std::array<ListSort, 2> sorts;
  MarssListCriterion criterion = MarssListCriterion::Ranges;
  std::array<ListRange, 2> ranges;
  // What this user may not see of a saved list. With a hidden range it can't be printed: it would show more students.
  Unseen<int> unseenPrinted;
  std::array<std::optional<ListSort>, 2> unseenSorts;
  std::array<std::optional<ListRange>, 2> unseenRanges;
  int columns = MostListColumns;  // side by side on the page
  bool numbered = false, onlyMostRecent = false;
  bool operator==(const MarssListOptions&) const = default;
};

struct MarssList {
  MarssListOptions options;
  std::vector<int> picked;  // record numbers for the Random criterion; not saved
  std::string name;         // of the saved settings in use
};

std::vector<ListRange> rangesInUse(const MarssListOptions&);
int columnLimit(const MarssListOptions&);
bool showsEveryLine(const MarssListOptions&);  // unless the user wants only the most recent one

std::string settingsText(const MarssListOptions&);
bool readSettingsText(std::string_view, MarssListOptions&);  // false: the user has been told that it can't be used
}  // namespace marss
