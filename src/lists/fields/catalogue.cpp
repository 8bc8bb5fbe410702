#include "lists/fields/catalogue.h"

#include <algorithm>
#include <stdexcept>

#include "session/district_rules.h"

namespace {
constexpr int anyState = 0;
struct Category {
  std::string_view name;
  int onlyIn = anyState;  // elsewhere only stored lists know its fields
};
// clang-format off
constexpr Category categories[] = {
    {"General"}, {"Activities"}, {"Attendance"}, {"Course Sections"}, {"Custom Fields"}, {"ELL/LEP"},
    {"Enrollment History"}, {"Entry"}, {"GPA"}, {"Health History"}, {"Lunch"}, {"MARSS", Minnesota}, {"NSSRS"},
    {"Period Attendance"}, {"Race-Ethnicity"}, {"Removals"}, {"Spec Ed"}, {"SRI", Iowa}, {"Test Scores"},
    {"Title I/III"}, {"WSLS/ISES"}, {"Contact Primary"}, {"Contact Secondary"}, {"Contact Emergency"},
    {"Contact Doctor"}, {"Contact Storm"}, {"Contact Lunch"}, {"Contact Other"}, {"Internal Data"}};
// clang-format on

constexpr bool isOfBuildings(int id) {
  return IsPeriodField(id) || id == FieldId::Activity || id == FieldId::CourseSection;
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

KeyRange ListField::range(std::string_view from, std::string_view to) const {
  const bool takesAll = of && IsNumber(value.kind) && from.empty() && to.empty();
  return takesAll ? KeyRange(FieldKind::None, "", "") : value.range(from, to);
}

bool ListField::isHere() const { return id < NumListFields && !(Login_IsDistrictLevel() && isOfBuildings(id)); }
bool ListField::mayShow() const { return isHere() && (right == Right::Passwords || MayRead(right)); }
bool ListField::maySelectOrSort() const {
  return isHere() && (right == Right::Passwords ? MayShowPasswords() : MayRead(right));
}

FieldCatalogue::FieldCatalogue(CustomFieldSet customFields, bool ofLabels) {
  lists::FieldRows rows(ofLabels);
  rows.fields.reserve(NumListFields);
  lists::addStudentFields(rows);
  lists::addHealthFields(rows);
  lists::addCustomFields(rows, std::move(customFields));
  lists::addStateFields(rows);
  lists::addRecordFields(rows);
  fields_ = std::move(rows.fields);
  offered = std::move(rows.offered);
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
    if (category.onlyIn == anyState || category.onlyIn == StateSelector) names.push_back(category.name);
  return names;
}

namespace lists {

void FieldRows::category(std::string_view name, Right right, std::optional<SubRecord> of) {
  next_.category = name;
  next_.right = right;
  next_.of = of;
}

ListField& FieldRows::add(int id, std::string name, std::string heading, int width, OfferedIn in, FieldValue value) {
  if (id != std::ssize(fields)) throw std::logic_error("The list field " + name + " is out of its place.");
  ListField& field = fields.emplace_back(next_);
  field.id = id;
  field.heading = heading.empty() ? name : std::move(heading);
  field.name = std::move(name);
  field.width = width;
  field.value = std::move(value);
  const unsigned here = 1u << StateSelector | (District_IsInNorthDakota() ? ND : 0);
  if ((ofLabels ? in.labels : in.lists) & here && field.isHere()) offered.push_back(id);
  return field;
}

FieldValue FieldRows::sameAs(std::string_view name) const {
  const auto found = std::ranges::find(fields, name, &ListField::name);
  return fields.at(static_cast<std::size_t>(found - fields.begin())).value;
}

}  // namespace lists
