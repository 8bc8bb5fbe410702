#include "lists/fields/catalogue.h"

#include <algorithm>
#include <stdexcept>

#include "students/state_values.h"

namespace {
constexpr int anyState = 0;
struct Category {
  std::string_view name;
  int onlyIn = anyState, notIn = anyState;
};
// clang-format off
constexpr Category categories[] = {
    {"General"}, {"Activities"}, {"Attendance"}, {"Course Sections"}, {"Custom Fields"}, {"ELL/LEP"},
    {"Enrollment History", Iowa}, {"Entry"}, {"GPA"}, {"Health History"}, {"Lunch"}, {"MARSS", Minnesota},
    {"NSSRS", Nebraska}, {"Period Attendance"}, {"Race-Ethnicity"}, {"Removals", anyState, Wisconsin}, {"Spec Ed"},
    {"SRI", Iowa}, {"Test Scores"}, {"Title I/III"}, {"WSLS/ISES", Wisconsin}, {"Contact Primary"},
    {"Contact Secondary"}, {"Contact Emergency"}, {"Contact Doctor"}, {"Contact Storm"}, {"Contact Lunch"},
    {"Contact Other"}, {"Internal Data"}};

// The fields that lists don't offer: "14-16" are three.
constexpr std::string_view neverOffered = "2 15 35-36 51 60 62-64 194 196-197 200 202-204 224 237-239 241-243 257 427-435";
constexpr std::pair<int, std::string_view> notOfferedIn[] = {
    {Minnesota,   "12 14-16 20-24 33 35-51 55 59 79-90 94-95 97 99-106 109-113 120-124 127-129 131 136 140 144 193-246 "
                  "261-299"},
    {SouthDakota, "11-12 14-16 20-24 33 35-51 55 59 67 78-80 82 84-90 94-95 97 99-106 109-113 120-129 131 136 140 144 "
                  "193-246 260-299"},
    {Iowa,        "0 4 10-11 14-16 20-23 33 53 55 58 67 78-80 82 84 87-88 90-91 94-96 100-106 109-113 120-126 131 "
                  "260-276"},
    {Wisconsin,   "11 14-16 20-23 33 35-51 55 58 67 78-91 94 97 99 101-102 104-105 109-113 121-124 127-129 136 140 144 "
                  "193-246 260-266 277-306"},
    {Nebraska,    "11-12 17 35-51 58 67 78 85-86 89 95 97 99-100 106 114 117-120 125-127 131 136 140 144 193-225 228-246 "
                  "260 267-299"}};
// clang-format on

constexpr bool isOfBuildings(int id) {
  return IsPeriodField(id) || id == FieldId::Activity || id == FieldId::CourseSection;
}

void leaveOut(std::vector<int>& fields, std::string_view ranges) {
  for (const std::string& range : Str_Split(ranges, ' ')) {
    const std::vector<std::string> ends = Str_Split(range, '-');
    const int first = Num_FromText(ends.front()), last = Num_FromText(ends.back());
    std::erase_if(fields, [=](int id) { return id >= first && id <= last; });
  }
}

std::vector<int> offeredFields(int customFields) {
  constexpr int firstRace = 70, lastRace = 77;
  std::vector<int> fields;
  for (int id = 0; id < NumListFields; ++id) {
    if (IsCustomField(id) && id - FieldId::FirstCustom >= customFields) continue;
    if (id < firstRace || id > lastRace || ListFieldAppliesToState(id)) fields.push_back(id);
  }
  leaveOut(fields, neverOffered);
  if (Login_IsDistrictLevel()) std::erase_if(fields, isOfBuildings);
  for (const auto& [state, ranges] : notOfferedIn)
    if (state == StateSelector) leaveOut(fields, ranges);
  return fields;
}
}  // namespace

std::string ListField::displayName() const {
  if (id == FieldId::Advisor) return heading;
  if (id == FieldId::Name) return name + " (L,F)";
  std::string shown = name;
  if (const std::size_t doubled = shown.find("&&"); doubled != shown.npos && !IsCustomField(id))
    shown.erase(doubled, 1);
  return shown;
}

std::string ListField::text(const RowView& view) const {
  return of && view.row.ordinal(*of) == 0 ? "" : value.text(view);
}

bool ListField::isHere() const { return id < NumListFields && !(Login_IsDistrictLevel() && isOfBuildings(id)); }
bool ListField::mayShow() const { return isHere() && (right == Right::Passwords || MayRead(right)); }
bool ListField::maySelectOrSort() const {
  return isHere() && (right == Right::Passwords ? MayShowPasswords() : MayRead(right));
}

FieldCatalogue::FieldCatalogue(CustomFieldSet customFields) : offered(offeredFields(customFields.inUse())) {
  lists::FieldRows rows;
  rows.fields.reserve(NumListFields);
  lists::addStudentFields(rows);
  lists::addHealthFields(rows);
  lists::addCustomFields(rows, std::move(customFields));
  lists::addStateFields(rows);
  lists::addRecordFields(rows);
  fields_ = std::move(rows.fields);
}

const ListField* FieldCatalogue::find(std::string_view name) const {
  const ListField* custom = nullptr;  // a built-in field of the same name comes first
  for (const int id : offered) {
    const ListField& field = (*this)[id];
    if (field.name != name) continue;
    if (!IsCustomField(id)) return &field;
    if (!custom) custom = &field;
  }
  return custom;
}

const ListField* FieldCatalogue::findElsewhere(std::string_view name) const {
  const auto found =
      std::ranges::find_if(fields_, [&](const ListField& field) { return !field.isHere() && field.name == name; });
  return found == fields_.end() ? nullptr : &*found;
}

bool FieldCatalogue::addCustomFieldsElsewhere() {
  const auto names = CustomFieldNamesOfAllBuildings();
  if (!names) return false;
  for (const std::string& name : *names) {
    if (find(name) || findElsewhere(name)) continue;
    const int id = static_cast<int>(fields_.size());
    fields_.push_back({.id = id, .name = name, .heading = name, .value = lists::nothing()});
  }
  return true;
}

std::vector<std::string_view> ListFieldCategories() {
  std::vector<std::string_view> names;
  for (const Category& category : categories)
    if ((category.onlyIn == anyState || category.onlyIn == StateSelector) && category.notIn != StateSelector)
      names.push_back(category.name);
  return names;
}

namespace lists {

void FieldRows::category(std::string_view name, Right right, std::optional<SubRecord> of) {
  next_.category = name;
  next_.right = right;
  next_.of = of;
}

ListField& FieldRows::add(int id, std::string name, std::string heading, int width, FieldValue value) {
  if (id != std::ssize(fields)) throw std::logic_error("The list field " + name + " is out of its place.");
  ListField& field = fields.emplace_back(next_);
  field.id = id;
  field.heading = heading.empty() ? name : std::move(heading);
  field.name = std::move(name);
  field.width = width;
  field.value = std::move(value);
  return field;
}

}  // namespace lists
