#pragma once
// Fields that a building defines for its students. Up to 70 are in use in a school year, in the building's own order.
// At a district login there are none. If something fails, the user has been told.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "session/session.h"
#include "sql/tables/Sql_CustomFields.h"

constexpr int MaxCustomFields = 70;

// The fields in use. An entry is a field's index, from 0, by which lists and labels know it.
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

// Of all buildings, whether or not this year uses them: shared lists may name them.
std::optional<std::vector<std::string>> CustomFieldNamesOfAllBuildings();

// The same fields as load(), of the building whose tables are open, also at a district login.
Rc FetchCustomFieldsInUse(SqlErrorList&, std::vector<CustomFieldDescription>&);

// One student's values by entry, in full length, for editing. Writes only the given ones, all or none.
bool ReadStudentCustomValues(const CustomFieldSet&, std::uint32_t stuRefNum, std::vector<std::string>&);
bool WriteStudentCustomValues(const CustomFieldSet&, std::uint32_t stuRefNum,
                              const std::vector<std::optional<std::string>>&);

// For the editor of definitions.
bool EnsureCustomFieldTables();  // call before an AllOrNothing
bool SyncCustomFieldListing();   // picks up all-year fields made or deleted in another year
struct DefinedCustomField {
  CustomFieldDescription field;
  bool inUse = false;
  bool operator==(const DefinedCustomField&) const = default;
};
// All fields of the year: those in use in their order, then the others by name.
std::optional<std::vector<DefinedCustomField>> CustomFieldsOfYear(int year = CurrentSchoolYear);
bool WriteCustomFieldsInUse(const std::vector<DefinedCustomField>&);  // which are in use, and their order
bool SaveCustomFieldDescription(CustomFieldDescription&);             // a new one (number 0) gets a number
bool DeleteCustomField(std::int16_t customFieldNum);                  // with the values of all years
