#include "forms/student_info/health_fields.h"

#include "health/health_codes.h"

namespace forms {
namespace {
using Entry = const HealthHistoryRec&;

std::span<const HealthHistoryRec> entriesOf(const FormValues& v, HealthType type) {
  return v.run->health.of(v.student.summary->StuRefNum, type);
}

std::string latestDate(const FormValues& v, HealthType type) {
  const auto entries = entriesOf(v, type);
  return entries.empty() ? "" : Date_ToText(entries.front().Date, true);
}

// What `begin` says about each entry, and its comment.
std::string joined(const FormValues& v, HealthType type, std::string (*begin)(Entry)) {
  constexpr std::size_t longest = 252, kept = 250;
  std::string text;
  for (Entry entry : entriesOf(v, type)) {
    std::string one = begin(entry);
    Str_AppendTo(one, " ", entry.Comment);
    Str_AppendTo(text, "; ", one);
  }
  return text.size() > longest ? text.substr(0, kept) + "..." : text;
}
}  // namespace

std::string HealthField_LastPhysicalDate(const FormValues& v) { return latestDate(v, HealthType::PhysicalExam); }
std::string HealthField_LastPermissionDate(const FormValues& v) { return latestDate(v, HealthType::ParentPermission); }

std::string HealthField_Conditions(const FormValues& v) {
  return joined(v, HealthType::Condition, [](Entry entry) {
    const int category = Num_FromText(entry.FieldA);
    std::string text = GetHealthConditionCategoryText(category);
    if (category != OtherHealthCategory) Str_AppendTo(text, " ", GetHealthConditionText(Num_FromText(entry.FieldB)));
    return text;
  });
}

std::string HealthField_Insurance(const FormValues& v) {
  return joined(v, HealthType::Insurance, [](Entry) { return std::string(); });
}

std::string HealthField_MedEmPlan(const FormValues& v) {
  return joined(v, HealthType::MedEmPlan, [](Entry entry) { return Date_ToText(entry.Date, true); });
}

std::string HealthField_Medicines(const FormValues& v) {
  return joined(v, HealthType::Medicine, [](Entry entry) {
    const int category = Num_FromText(entry.FieldA);
    return category == OtherHealthCategory ? "" : GetHealthMedicineCategoryText(category);
  });
}

}  // namespace forms
