#pragma once
// The custom fields that the open building uses this year, in the order that it gave them.
#include <optional>
#include <string_view>
#include <vector>

#include "sql/tables/Sql_CustomFields.h"

class CustomFieldSet {
 public:
  static constexpr int Most = 70;

  // None: the tables can't be read, and the user has been told. The district as a whole has no custom fields.
  static std::optional<CustomFieldSet> load(bool withValues);
  explicit CustomFieldSet(std::vector<CustomFieldDescription> inUse, std::vector<CustomFieldValue> values = {});

  int inUse() const { return static_cast<int>(fields_.size()); }
  const CustomFieldDescription& field(int entry) const { return fields_[static_cast<std::size_t>(entry)]; }
  int entryOf(int customFieldNum) const;  // -1: not in use
  std::string_view value(int entry, std::uint32_t stuRefNum) const;

 private:
  std::vector<CustomFieldDescription> fields_;
  std::vector<CustomFieldValue> values_;  // sorted by field and student
};
