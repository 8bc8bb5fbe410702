#include "students/custom_fields.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "session/ensure_tables.h"
#include "session/session.h"

namespace {
auto key(const CustomFieldValue& value) { return std::tuple(value.CustomFieldNum, value.StuRefNum); }

// A field whose definition is lost keeps its place: lists and labels know fields by their place.
std::vector<CustomFieldDescription> fieldsInUse(const std::vector<CustomFieldListing>& listing,
                                                const std::vector<CustomFieldDescription>& descriptions) {
  std::vector<CustomFieldDescription> fields;
  for (const CustomFieldListing& listed : listing) {
    if (!listed.IsCurrentYear || fields.size() == CustomFieldSet::Most) continue;
    const auto found = std::ranges::find(descriptions, listed.CustomFieldNum, &CustomFieldDescription::CustomFieldNum);
    fields.push_back(found != descriptions.end() ? *found : CustomFieldDescription{listed.CustomFieldNum});
  }
  return fields;
}

bool readValues(SqlErrorList& e, const std::vector<CustomFieldDescription>& fields,
                std::vector<CustomFieldValue>& values) {
  std::vector<std::int64_t> numbers;
  for (const CustomFieldDescription& field : fields) numbers.push_back(field.CustomFieldNum);
  return numbers.empty() || SqlSucceeded(SqlFetch_CustomFields_StudentData(e, values, numbers));
}
}  // namespace

CustomFieldSet::CustomFieldSet(std::vector<CustomFieldDescription> inUse, std::vector<CustomFieldValue> values)
    : fields_(std::move(inUse)), values_(std::move(values)) {
  std::ranges::sort(values_, {}, key);
}

std::optional<CustomFieldSet> CustomFieldSet::load(bool withValues) {
  if (Login_IsDistrictLevel()) return CustomFieldSet({});
  for (TableName* table :
       {&names::CustomFields_StudentData, &names::CustomFields_TableDescriptions, &names::CustomFields_TableListing})
    if (SqlEnsureTableExists(*table) == 0) return {};
  SqlErrorList e;
  std::vector<CustomFieldListing> listing;
  if (!SqlSucceeded(SqlFetchAll_CustomFields_TableListing(e, listing))) {
    DisplaySqlError("An error occurred reading a Custom Fields Year Specific record.", e);
    return {};
  }
  std::vector<CustomFieldDescription> descriptions;
  std::vector<CustomFieldValue> values;
  if (SqlSucceeded(SqlFetchAll_CustomFields_TableDescriptions(e, descriptions)))
    if (auto fields = fieldsInUse(listing, descriptions); !withValues || readValues(e, fields, values))
      return CustomFieldSet(std::move(fields), std::move(values));
  DisplaySqlError("Error reading Custom Field file.", e);
  return {};
}

int CustomFieldSet::entryOf(int customFieldNum) const {
  const auto found = std::ranges::find(fields_, customFieldNum, &CustomFieldDescription::CustomFieldNum);
  return found == fields_.end() ? -1 : static_cast<int>(found - fields_.begin());
}

std::string_view CustomFieldSet::value(int entry, std::uint32_t stuRefNum) const {
  const auto wanted = std::tuple(field(entry).CustomFieldNum, stuRefNum);
  const auto found = std::ranges::lower_bound(values_, wanted, {}, key);
  return found == values_.end() || key(*found) != wanted ? std::string_view{} : found->DataField.view();
}
