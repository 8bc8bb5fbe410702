#pragma once
// Fields that a building defines for its students. Definitions and values belong to the building and stay for all
// years; a year's listing says which of them are in use, and in which order.
#include <cstdint>
#include <span>
#include <vector>

#include "sql/connection.h"

struct CustomFieldDescription {
  std::int16_t CustomFieldNum = 0;
  std::int16_t Year = 0;        // of a year-specific field: the first year of its school year; otherwise 0
  FixedText<30> ColumnName;     // as shown
  std::int16_t DataType = 1;    // 1 text, 2 numeric, 3 date ("mm/dd/yy")
  std::int16_t Length = 0;      // the longest value, in characters
  std::int16_t Permanence = 1;  // 1 year-specific, 2 year-independent
  bool operator==(const CustomFieldDescription&) const = default;
};
struct CustomFieldListing {
  std::int16_t CustomFieldNum = 0;
  bool IsCurrentYear = false;  // in use
  std::int16_t SortOrder = 0;
  bool operator==(const CustomFieldListing&) const = default;
};
struct CustomFieldValue {
  std::int16_t CustomFieldNum = 0;
  std::uint32_t StuRefNum = 0;
  FixedText<31> DataField;
  bool operator==(const CustomFieldValue&) const = default;
};

Rc SqlFetchAll_CustomFields_TableDescriptions(SqlErrorList&, std::vector<CustomFieldDescription>&);  // by number
Rc SqlSave_CustomFields_TableDescriptions(SqlErrorList&, const CustomFieldDescription&);
Rc SqlDelete_CustomFields(SqlErrorList&, std::int16_t customFieldNum);  // with its place in the listing and all values

Rc SqlFetchAll_CustomFields_TableListing(SqlErrorList&, std::vector<CustomFieldListing>&);  // by SortOrder
Rc SqlWriteAll_CustomFields_TableListing(SqlErrorList&, std::span<const CustomFieldListing>);

Rc SqlFetch_CustomFields_StudentData(SqlErrorList&, std::vector<CustomFieldValue>&,
                                     std::span<const std::int64_t> customFieldNums);
Rc SqlFetchByStuRefNum_CustomFields_StudentData(SqlErrorList&, std::vector<CustomFieldValue>&, std::uint32_t stuRefNum);
Rc SqlSave_CustomFields_StudentData(SqlErrorList&, std::span<const CustomFieldValue>);  // all of them or none
