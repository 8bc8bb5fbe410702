#pragma once
// Fields that a building defines for its students, up to 70 of them in use in a school year, in an order of its own. At
// a district login there are none. When something fails the user has been told.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "session/session.h"
#include "sql/tables/Sql_CustomFields.h"

constexpr int MaxCustomFields = 70;

// Those in use. An entry is a field's place, from 0, by which lists and labels know it.
class CustomFieldSet {
 public:
  static std::optional<CustomFieldSet> load(bool withValues);
  explicit CustomFieldSet(std::vector<CustomFieldDescription> inUse, std::vector<CustomFieldValue> values = {});

  int inUse() const { return static_cast<int>(fields_.size()); }
  const CustomFieldDescription& field(int entry) const { return fields_.at(static_cast<std::size_t>(entry)); }
  int entryOf(int customFieldNum) const;                             // -1: not in use
  std::string_view value(int entry, std::uint32_t stuRefNum) const;  // cut to the field's length; none: empty

 private:
  std::vector<CustomFieldDescription> fields_;
  std::vector<CustomFieldValue> values_;  // by field and student
};

// Of any building, whether or not this year uses them: what the buildings share may name them.
std::optional<std::vector<std::string>> CustomFieldNamesOfAllBuildings();

// One student's values by entry, whole: for those who edit them. Those that are given are written, all or none.
bool ReadStudentCustomValues(const CustomFieldSet&, std::uint32_t stuRefNum, std::vector<std::string>&);
bool WriteStudentCustomValues(const CustomFieldSet&, std::uint32_t stuRefNum,
                              const std::vector<std::optional<std::string>>&);

// For the editor of definitions.
bool EnsureCustomFieldTables();  // before an AllOrNothing
bool SyncCustomFieldListing();   // with fields of all years that were made or deleted in another year
struct DefinedCustomField {
  CustomFieldDescription field;
  bool inUse = false;
  bool operator==(const DefinedCustomField&) const = default;
};
// All that the year knows: those in use in their order, then the others by name.
std::optional<std::vector<DefinedCustomField>> CustomFieldsOfYear(int year = CurrentSchoolYear);
bool WriteCustomFieldsInUse(const std::vector<DefinedCustomField>&);  // which are in use, and their order
bool SaveCustomFieldDescription(CustomFieldDescription&);             // a new one, of number 0, gets a number
bool DeleteCustomField(std::int16_t customFieldNum);                  // with the values of all years
