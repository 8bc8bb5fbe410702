// Fields that schools add to their students' data.
#include "sample.h"
#include "sql/tables/Sql_CustomFields.h"

namespace {
struct Field {
  const char* name;
  std::int16_t type, length;  // 1 text, 2 numeric, 3 date
  bool thisYear;
  int lowest, highest, percent;  // grades, and how many of them have a value
  std::string (*value)(Sample&);
};
std::string plate(Sample& sample) { return Fmt("%03d", sample.random.from(1, 240)); }
std::string shirt(Sample& sample) {
  static constexpr const char* sizes[] = {"M", "S", "L", "XL", "XS"};
  return sample.random.commonOf(sizes);
}
std::string photo(Sample& sample) { return sample.random.percent(93) ? "Yes" : "No"; }
std::string signedOn(Sample& sample) {
  return Date_ToText(sample.days[static_cast<std::size_t>(sample.random.below(12))]);
}
std::string afterSchool(Sample& sample) {
  static constexpr const char* ways[] = {"Bus", "Picked Up", "Walks", "After-School Care"};
  return sample.random.commonOf(ways);
}
std::string laptop(Sample& sample) { return Fmt("%05d", sample.random.from(20'000, 39'999)); }

constexpr Field fields[] = {
    {"Handbook Signed", 3, 10, true, 0, 12, 88, signedOn}, {"Photo Release", 1, 3, false, 0, 12, 96, photo},
    {"After School", 1, 20, false, 0, 5, 98, afterSchool}, {"T-Shirt Size", 1, 3, false, 6, 12, 80, shirt},
    {"Laptop Number", 2, 5, true, 6, 12, 97, laptop},      {"Parking Permit", 2, 3, true, 10, 12, 35, plate}};
}  // namespace

static bool addCustomFields(Sample& sample) {
  AllOrNothing writing;
  for (const School& school : sample.schools) {
    RegisterBuildingTables(school.number, sample.order.year);
    const std::vector<int> students = Sample_StudentsOf(sample, school);
    std::vector<CustomFieldListing> listing;
    std::vector<CustomFieldValue> values;
    for (const Field& field : fields) {
      if (field.lowest > school.highest || field.highest < school.lowest) continue;
      const auto number = static_cast<std::int16_t>(listing.size() + 1);
      listing.push_back({number, true, number});
      const auto year = static_cast<std::int16_t>(field.thisYear ? sample.order.year : 0);
      const CustomFieldDescription description{number,     year,         field.name,
                                               field.type, field.length, std::int16_t(field.thisYear ? 1 : 2)};
      if (!SqlSucceeded(SqlSave_CustomFields_TableDescriptions(sample.errors, description))) return false;
      for (const int student : students) {
        const StudentsRow& s = sample.students[static_cast<std::size_t>(student)];
        if (s.Grade >= field.lowest && s.Grade <= field.highest && sample.random.percent(field.percent))
          values.push_back({number, s.StuRefNum, field.value(sample)});
      }
    }
    if (!SqlSucceeded(SqlWriteAll_CustomFields_TableListing(sample.errors, listing)) ||
        !SqlSucceeded(SqlSave_CustomFields_StudentData(sample.errors, values)))
      return false;
  }
  return SqlSucceeded(writing.commit(sample.errors));
}

const SampleStep step{"custom fields", {"enrollment"}, addCustomFields};
