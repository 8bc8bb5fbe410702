#include "students/custom_fields.h"

#include <gtest/gtest.h>

#include <array>

#include "sql/names.h"
#include "support/database.h"
#include "support/district.h"

TEST(CustomFields, ThoseInUseInTheirOrder) {
  TestDatabase_Open();
  const TestDistrict district;
  TestDatabase_Make(
      {&names::CustomFields_TableDescriptions, &names::CustomFields_TableListing, &names::CustomFields_StudentData});
  SqlErrorList e;
  for (const std::int16_t n : {1, 2, 3})
    SqlSave_CustomFields_TableDescriptions(e, {.CustomFieldNum = n, .ColumnName = "Field " + std::to_string(n)});
  SqlWriteAll_CustomFields_TableListing(e,
                                        std::array<CustomFieldListing, 3>{{{1, true, 2}, {2, false, 0}, {3, true, 1}}});
  SqlSave_CustomFields_StudentData(
      e, std::array<CustomFieldValue, 3>{{{1, 70000, "Bus"}, {3, 70000, "Car"}, {1, 5, "Foot"}}});
  {
    const auto fields = CustomFieldSet::load(true);
    ASSERT_TRUE(fields);
    ASSERT_EQ(fields->inUse(), 2);
    EXPECT_EQ(fields->field(0).ColumnName, "Field 3");
    EXPECT_EQ(fields->entryOf(1), 1);
    EXPECT_EQ(fields->entryOf(2), -1);
    EXPECT_EQ(fields->value(1, 70000), "Bus");
    EXPECT_EQ(fields->value(0, 5), "");
  }
  const TestDistrict whole(TestDistrict::District);
  EXPECT_EQ(CustomFieldSet::load(true)->inUse(), 0);
}
