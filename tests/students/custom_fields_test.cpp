#include "students/records/custom_fields.h"

#include <gtest/gtest.h>

#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
class CustomFieldsTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    SqlDefaultConnection.setLockWait(e, 30);  // the server may still be counting the last test's rows
    for (const TableName* table :
         {&names::CustomFields_TableDescriptions, &names::CustomFields_TableListing, &names::CustomFields_StudentData})
      ASSERT_EQ(SqlDefaultConnection.run(e, "DROP TABLE IF EXISTS `" + table->text() + "`"), 0) << e.message;
    SqlDefaultConnection.setLockWait(e, 3);
  }
  std::int16_t define(const char* name, std::int16_t length = 30, std::int16_t permanence = 1) {
    CustomFieldDescription field{.ColumnName = name, .Length = length, .Permanence = permanence};
    EXPECT_TRUE(SaveCustomFieldDescription(field));
    return field.CustomFieldNum;
  }
  std::vector<DefinedCustomField> defined(int year = CurrentSchoolYear) {
    const auto fields = CustomFieldsOfYear(year);
    EXPECT_TRUE(fields);
    return fields.value_or(std::vector<DefinedCustomField>{});
  }
  static std::string text(const std::vector<DefinedCustomField>& fields) {  // "Bus Locker | Art"
    std::string names;
    for (bool inUse = true; const DefinedCustomField& f : fields) {
      if (std::exchange(inUse, f.inUse) != f.inUse) names += "| ";
      names += f.field.ColumnName.str() + " ";
    }
    return names;
  }
  TestDistrict open;
  SqlErrorList e;
};

TEST_F(CustomFieldsTest, ABuildingOrdersWhatItUses) {
  const auto none = CustomFieldSet::load(true);  // creates the tables
  ASSERT_TRUE(none);
  EXPECT_EQ(none->inUse(), 0);
  EXPECT_EQ(define("Locker"), 1);
  define("bus", 4);
  define("Art", 30, 2);
  EXPECT_EQ(text(defined()), "| Art bus Locker ");

  auto fields = defined();
  fields = {fields[2], fields[1], fields[0]};
  fields[0].inUse = fields[1].inUse = true;
  ASSERT_TRUE(WriteCustomFieldsInUse(fields));
  EXPECT_EQ(text(defined()), "Locker bus | Art ");

  auto set = CustomFieldSet::load(false);
  ASSERT_TRUE(set && set->inUse() == 2);
  EXPECT_EQ(set->entryOf(2), 1);
  EXPECT_EQ(set->entryOf(3), -1);
  ASSERT_TRUE(WriteStudentCustomValues(*set, 7, {"12", "Number 5"}));
  ASSERT_TRUE(WriteStudentCustomValues(*set, 8, {"", "x"}));
  set = CustomFieldSet::load(true);
  EXPECT_EQ(set->value(0, 7), "12");
  EXPECT_EQ(set->value(1, 7), "Numb");  // cut to the field's length
  EXPECT_EQ(set->value(0, 8), "");
  EXPECT_EQ(set->value(0, 9), "");
  std::vector<std::string> values;
  ASSERT_TRUE(ReadStudentCustomValues(*set, 7, values));
  EXPECT_EQ(values, (std::vector<std::string>{"12", "Number 5"}));

  ASSERT_TRUE(DeleteCustomField(1));
  EXPECT_EQ(text(defined()), "bus | Art ");
  EXPECT_EQ(define("New"), 4);
}

TEST_F(CustomFieldsTest, AYearKnowsItsOwnFieldsAndThoseOfAllYears) {
  ASSERT_TRUE(EnsureCustomFieldTables());
  define("Trip");
  define("Art", 30, 2);
  {
    UiScript ui;
    ui.answer("An error occurred opening a Custom Fields Year Specific file for the previous year.");
    EXPECT_FALSE(CustomFieldsOfYear(2016));
  }
  SqlDefaultConnection.run(
      e, "CREATE TABLE `005_1617_CustomFields_TableListing` LIKE `005_1718_CustomFields_TableListing`");
  EXPECT_EQ(text(defined(2016)), "| Art ");

  auto fields = defined();
  for (DefinedCustomField& f : fields) f.inUse = true;
  ASSERT_TRUE(WriteCustomFieldsInUse(fields));
  SqlDefaultConnection.run(e, "UPDATE `" + names::CustomFields_TableDescriptions.text() +
                                  "` SET Year=2016 WHERE Permanence=1");  // as in a copy of that year's listing
  const auto set = CustomFieldSet::load(true);
  ASSERT_TRUE(set && set->inUse() == 1);
  EXPECT_EQ(set->field(0).ColumnName, "Art");
  SqlDefaultConnection.run(e, "DROP TABLE `005_1617_CustomFields_TableListing`");
}

TEST(CustomFields, BelongToBuildings) {
  const TestDistrict open(TestDistrict::District);
  EXPECT_EQ(CustomFieldSet::load(true)->inUse(), 0);
}
}  // namespace
