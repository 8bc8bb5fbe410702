#include "sql/tables/Sql_CustomFields.h"

#include "sql/tables/Sql_DeletedNumbers.h"
#include "sql/tables/named_columns.h"
#include "sql/tables/student_rows.h"

namespace {
constexpr auto descriptionColumns = Numbered<CustomFieldDescription>(
    {COLUMN(CustomFieldNum), COLUMN(Year), COLUMN(ColumnName), COLUMN(DataType), COLUMN(Length), COLUMN(Permanence)});
const Table<CustomFieldDescription> Descriptions{names::CustomFields_TableDescriptions, descriptionColumns, {1}};

constexpr auto listingColumns =
    Numbered<CustomFieldListing>({COLUMN(CustomFieldNum), COLUMN(IsCurrentYear), COLUMN(SortOrder)});
const Table<CustomFieldListing> Listing{names::CustomFields_TableListing, listingColumns, {1}};

constexpr auto valueColumns =
    Numbered<CustomFieldValue>({COLUMN(CustomFieldNum), COLUMN(StuRefNum),
                                col<&CustomFieldValue::DataField, CustomFieldValue>(1, "DataField", Sql::VarChar, 31)});
const Table<CustomFieldValue> Values{names::CustomFields_StudentData, valueColumns, {1, 2}};

Cond field(std::int16_t customFieldNum) { return {"CustomFieldNum=?", {Arg(customFieldNum)}}; }
}  // namespace

Rc SqlFetchAll_CustomFields_TableDescriptions(SqlErrorList& e, std::vector<CustomFieldDescription>& fields) {
  return Descriptions.all(e, {.order = "CustomFieldNum"}, fields);
}
Rc SqlSave_CustomFields_TableDescriptions(SqlErrorList& e, const CustomFieldDescription& changed) {
  return Descriptions.save(e, changed);
}
Rc SqlDelete_CustomFields(SqlErrorList& e, std::int16_t customFieldNum) {
  AllOrNothing deleting;
  Rc rc = Values.remove(e, field(customFieldNum));
  if (SqlSucceeded(rc)) rc = Listing.remove(e, field(customFieldNum));
  if (SqlSucceeded(rc)) rc = SqlRemoveNumbered(e, Descriptions, field(customFieldNum));
  return SqlSucceeded(rc) ? deleting.commit(e) : rc;
}

Rc SqlFetchAll_CustomFields_TableListing(SqlErrorList& e, std::vector<CustomFieldListing>& listing) {
  return Listing.all(e, {.order = "SortOrder,CustomFieldNum"}, listing);
}
Rc SqlWriteAll_CustomFields_TableListing(SqlErrorList& e, std::span<const CustomFieldListing> listing) {
  return Listing.replace(e, {}, listing);
}

Rc SqlFetch_CustomFields_StudentData(SqlErrorList& e, std::vector<CustomFieldValue>& values,
                                     std::span<const std::int64_t> customFieldNums) {
  return Values.all(e, {.where = Values.isAny(1, customFieldNums)}, values);
}
Rc SqlFetchByStuRefNum_CustomFields_StudentData(SqlErrorList& e, std::vector<CustomFieldValue>& values,
                                                std::uint32_t stuRefNum) {
  return Values.all(e, {.where = OfStudent(stuRefNum)}, values);
}
Rc SqlSave_CustomFields_StudentData(SqlErrorList& e, std::span<const CustomFieldValue> values) {
  return Values.save(e, values);
}
