#include "students/records/custom_fields.h"

#include <algorithm>
#include <utility>

#include "platform/alerts.h"
#include "session/ensure_tables.h"
#include "sql/locks.h"
#include "sql/queries.h"

namespace {
constexpr std::int16_t yearSpecific = 1;
constexpr const char* unreadable = "Error reading Custom Field file.";

auto keyOf(const CustomFieldValue& v) { return std::pair(v.CustomFieldNum, v.StuRefNum); }

bool failed(const char* text, const SqlErrorList& e) {
  DisplaySqlError(text, e);
  return false;
}
bool warned(const char* text, const SqlErrorList& e) {  // with these words, not the server's
  DisplaySqlError(text, e, SqlTextAlone);
  return false;
}

bool appliesTo(int year, const CustomFieldDescription& f) { return f.Permanence != yearSpecific || f.Year == year; }

// One row for each field of the year, and no others. Rows that stay keep their marks and positions.
Rc completeListing(SqlErrorList& e) {
  std::vector<CustomFieldDescription> fields;
  std::vector<CustomFieldListing> before, listing;
  Rc rc = SqlFetchAll_CustomFields_TableDescriptions(e, fields);
  if (SqlSucceeded(rc)) rc = SqlFetchAll_CustomFields_TableListing(e, before);
  if (!SqlSucceeded(rc)) return rc;
  for (const CustomFieldDescription& field : fields) {
    const auto row = std::ranges::find(before, field.CustomFieldNum, &CustomFieldListing::CustomFieldNum);
    if (appliesTo(CurrentSchoolYear, field))
      listing.push_back(row != before.end() ? *row : CustomFieldListing{field.CustomFieldNum});
  }
  return std::ranges::is_permutation(listing, before) ? rc : SqlWriteAll_CustomFields_TableListing(e, listing);
}
}  // namespace

bool EnsureCustomFieldTables() {
  for (TableName* table :
       {&names::CustomFields_TableDescriptions, &names::CustomFields_StudentData, &names::CustomFields_TableListing})
    if (SqlEnsureTableExists(*table) == 0) return false;
  return true;
}

bool SyncCustomFieldListing() {
  SqlErrorList e;
  AllOrNothing writing;
  const bool isDone = SqlSucceeded(SqlLockAllRows(e, names::CustomFields_TableListing)) &&
                      SqlSucceeded(completeListing(e)) && SqlSucceeded(writing.commit(e));
  return isDone || warned("Unable to get a list of Custom Fields for this year.", e);
}

std::optional<std::vector<DefinedCustomField>> CustomFieldsOfYear(int year) {
  std::vector<DefinedCustomField> defined;
  if (Login_IsDistrictLevel()) return defined;
  SqlErrorList e;
  std::vector<CustomFieldDescription> fields;
  std::vector<CustomFieldListing> listing;
  if (!SqlSucceeded(SqlFetchAll_CustomFields_TableDescriptions(e, fields))) {
    failed(unreadable, e);
    return std::nullopt;
  }
  const TableName::Switch ofYear(names::CustomFields_TableListing,
                                 names::CustomFields_TableListing.made(year, LoggedInBuilding()));
  if (!SqlSucceeded(SqlFetchAll_CustomFields_TableListing(e, listing))) {
    if (year != CurrentSchoolYear && SqlStateToErrorCode(e) == SqlCode::NoSuchTable)
      warned("An error occurred opening a Custom Fields Year Specific file for the previous year.", e);
    else
      failed("An error occurred reading a Custom Fields Year Specific record.", e);
    return {};
  }

  std::erase_if(fields, [&](const auto& f) { return !appliesTo(year, f); });
  std::ranges::stable_sort(
      fields, [](const auto& a, const auto& b) { return Str_CompareNoCase(a.ColumnName, b.ColumnName) < 0; });
  for (const CustomFieldListing& entry : listing) {
    const auto field = std::ranges::find(fields, entry.CustomFieldNum, &CustomFieldDescription::CustomFieldNum);
    if (!entry.IsCurrentYear || field == fields.end()) continue;
    defined.push_back({*field, true});
    fields.erase(field);
  }
  for (const CustomFieldDescription& field : fields) defined.push_back({field});
  return defined;
}

bool WriteCustomFieldsInUse(const std::vector<DefinedCustomField>& defined) {
  SqlErrorList e;
  std::vector<CustomFieldListing> before, listing;
  Rc rc = SqlFetchAll_CustomFields_TableListing(e, before);
  for (std::int16_t place = 1; const DefinedCustomField& d : defined) {
    const auto former = std::ranges::find(before, d.field.CustomFieldNum, &CustomFieldListing::CustomFieldNum);
    const std::int16_t formerPlace = former == before.end() ? std::int16_t{0} : former->SortOrder;
    listing.push_back({d.field.CustomFieldNum, d.inUse, d.inUse ? place++ : formerPlace});
  }
  if (SqlSucceeded(rc)) rc = SqlWriteAll_CustomFields_TableListing(e, listing);
  return SqlSucceeded(rc) || failed("There was a problem writing a Custom Fields Year Specific record.", e);
}

bool SaveCustomFieldDescription(CustomFieldDescription& field) {
  SqlErrorList e;
  CustomFieldDescription saved = field;
  saved.Year = field.Permanence == yearSpecific ? CurrentSchoolYear : std::int16_t{0};
  AllOrNothing saving;
  Rc rc = 0;
  if (field.CustomFieldNum == 0) {
    std::uint32_t next = 0;
    rc = SqlGetNextKey(e, next, names::CustomFields_TableDescriptions, "CustomFieldNum");
    saved.CustomFieldNum = static_cast<std::int16_t>(next);
  }
  if (SqlSucceeded(rc)) rc = SqlSave_CustomFields_TableDescriptions(e, saved);
  if (!SqlSucceeded(rc)) return warned("Unable to write header description information.", e);
  if (!SqlSucceeded(completeListing(e)) || !SqlSucceeded(saving.commit(e)))
    return failed("Unable to write header table information.", e);
  field = saved;
  return true;
}

bool DeleteCustomField(std::int16_t customFieldNum) {
  SqlErrorList e;
  return SqlSucceeded(SqlDelete_CustomFields(e, customFieldNum)) ||
         failed("There was a problem deleting a custom field.", e);
}

CustomFieldSet::CustomFieldSet(std::vector<CustomFieldDescription> inUse, std::vector<CustomFieldValue> values)
    : fields_(std::move(inUse)), values_(std::move(values)) {
  std::ranges::sort(values_, {}, keyOf);
}

Rc FetchCustomFieldsInUse(SqlErrorList& e, std::vector<CustomFieldDescription>& inUse) {
  std::vector<CustomFieldListing> listing;
  std::vector<CustomFieldDescription> defined;
  Rc rc = SqlFetchAll_CustomFields_TableListing(e, listing);
  if (SqlSucceeded(rc)) rc = SqlFetchAll_CustomFields_TableDescriptions(e, defined);
  for (const CustomFieldListing& listed : listing) {
    if (!listed.IsCurrentYear || inUse.size() == MaxCustomFields) continue;
    const auto field = std::ranges::find(defined, listed.CustomFieldNum, &CustomFieldDescription::CustomFieldNum);
    // A new year's listing starts as a copy of last year's, including fields that were only for that year.
    if (field != defined.end() && !appliesTo(CurrentSchoolYear, *field)) continue;
    // A field whose definition is lost keeps its index, or all after it would change theirs.
    inUse.push_back(field != defined.end() ? *field : CustomFieldDescription{listed.CustomFieldNum});
  }
  return rc;
}

std::optional<CustomFieldSet> CustomFieldSet::load(bool withValues) {
  if (Login_IsDistrictLevel()) return CustomFieldSet({});
  if (!EnsureCustomFieldTables()) return {};
  SqlErrorList e;
  std::vector<CustomFieldDescription> inUse;
  std::vector<CustomFieldValue> values;
  Rc rc = FetchCustomFieldsInUse(e, inUse);
  std::vector<std::int64_t> numbers;
  for (const CustomFieldDescription& field : inUse) numbers.push_back(field.CustomFieldNum);
  if (SqlSucceeded(rc) && withValues) rc = SqlFetch_CustomFields_StudentData(e, values, numbers);
  if (!SqlSucceeded(rc)) {
    failed(unreadable, e);
    return std::nullopt;
  }
  return CustomFieldSet(std::move(inUse), std::move(values));
}

std::optional<std::vector<std::string>> CustomFieldNamesOfAllBuildings() {
  std::vector<std::string> names;
  for (int building = 1; building < BuildingCount; ++building) {
    TableName& table = names::CustomFields_TableDescriptions;
    const TableName::Switch ofBuilding(table, table.made(CurrentSchoolYear, BuildingNumberAt(building)));
    SqlErrorList e;
    std::vector<CustomFieldDescription> fields;
    if (SqlSucceeded(SqlFetchAll_CustomFields_TableDescriptions(e, fields))) {
      for (const CustomFieldDescription& field : fields) names.push_back(field.ColumnName.str());
    } else if (SqlStateToErrorCode(e) != SqlCode::NoSuchTable) {  // created with the first field
      failed(unreadable, e);
      return std::nullopt;
    }
  }
  return names;
}

int CustomFieldSet::entryOf(int customFieldNum) const {
  const auto field = std::ranges::find(fields_, customFieldNum, &CustomFieldDescription::CustomFieldNum);
  return field == fields_.end() ? -1 : static_cast<int>(field - fields_.begin());
}

std::string_view CustomFieldSet::value(int entry, std::uint32_t stuRefNum) const {
  const CustomFieldDescription& f = field(entry);
  const std::pair key(f.CustomFieldNum, stuRefNum);
  const auto value = std::ranges::lower_bound(values_, key, {}, keyOf);
  if (value == values_.end() || keyOf(*value) != key) return "";
  return value->DataField.view().substr(0, f.Length > 0 ? static_cast<std::size_t>(f.Length) : std::string_view::npos);
}

bool ReadStudentCustomValues(const CustomFieldSet& set, std::uint32_t stuRefNum, std::vector<std::string>& values) {
  SqlErrorList e;
  std::vector<CustomFieldValue> stored;
  if (!SqlSucceeded(SqlFetchByStuRefNum_CustomFields_StudentData(e, stored, stuRefNum)))
    return warned("Unable to read a custom field record.  Please call QEL.", e);
  values.assign(static_cast<std::size_t>(set.inUse()), "");
  for (const CustomFieldValue& value : stored)
    if (const int entry = set.entryOf(value.CustomFieldNum); entry >= 0)
      values[static_cast<std::size_t>(entry)] = value.DataField;
  return true;
}

bool WriteStudentCustomValues(const CustomFieldSet& set, std::uint32_t stuRefNum,
                              const std::vector<std::optional<std::string>>& values) {
  SqlErrorList e;
  std::vector<CustomFieldDescription> defined;
  if (!SqlSucceeded(SqlFetchAll_CustomFields_TableDescriptions(e, defined))) return failed(unreadable, e);
  std::vector<CustomFieldValue> rows;
  for (int entry = 0; const auto& value : values) {
    const CustomFieldDescription& field = set.field(entry++);
    if (!value) continue;
    // The typed value was meant for the field of this name.
    const auto now = std::ranges::find(defined, field.CustomFieldNum, &CustomFieldDescription::CustomFieldNum);
    if (now == defined.end() || now->ColumnName != field.ColumnName) {
      WarningBox(
          Fmt("Someone else has changed or deleted the custom field \"%s\". Nothing has been saved. Please open this "
              "window again.",
              field.ColumnName.c_str()));
      return false;
    }
    rows.push_back({field.CustomFieldNum, stuRefNum, *value});
  }
  return SqlSucceeded(SqlSave_CustomFields_StudentData(e, rows)) ||
         failed("An error occurred while writing Custom Field data.", e);
}
