#include "health/health_categories.h"

#include <algorithm>
#include <iterator>

#include "health/health_codes.h"
#include "health/health_history.h"
#include "session/preferences.h"

namespace {
struct Category {
  int recordType;
  const char *name, *tagA = "", *tagB = "";
};
constexpr int lastWithSides = 4;
// clang-format off
constexpr Category builtIn[] = {
    {1, "Vision Far", "L:", "R:"},    {2, "Vision Near", "L:", "R:"},
    {3, "Hearing", "L:", "R:"},       {4, "Tympanogram", "L:", "R:"},
    {5, "Height/Weight", "H:", "W:"}, {6, "Mantoux", "M:"},
    {7, "Dental", "D:"},              {8, "Physical Exam"},
    {9, "Body Mass Index", "BMI:"},   {10, "Scoliosis", "Scr:", "St:"},
    {13, "Parent Permission"},        {15, "Med Em Plan"},
    {19, "Insurance"},                {21, "Condition", "Cat:", "Con:"},
    {22, "Medicine", "Med:"},         {23, "Exemption", "Ex:"},
    {24, "Blood Lead", "N:", "T:"}};
// clang-format on

const Category* builtInCategory(int recordType) {
  const auto found = std::ranges::find(builtIn, recordType, &Category::recordType);
  return found == std::end(builtIn) ? nullptr : found;
}

const HealthHistoryCategory& preferenceAt(int position) {
  return Preferences.HealthHistoryCategories[static_cast<std::size_t>(position - 1)];
}
}  // namespace

int GetHealthHistoryCategoryType(int position) {
  if (position < 1 || position > HealthCategoryCount) position = 1;
  const bool ownOrder = preferenceAt(1).RecordType != 0;
  return ownOrder ? preferenceAt(position).RecordType : position;
}

int HealthCategoryPosition(int recordType) {
  for (int position = 1; recordType != 0 && position <= HealthCategoryCount; ++position)
    if (GetHealthHistoryCategoryType(position) == recordType) return position;
  return 0;
}

std::string GetHealthHistoryCategoryName(int recordType) {
  const int position = HealthCategoryPosition(recordType);
  if (position == 0) return "";
  if (!preferenceAt(position).Name.empty()) return preferenceAt(position).Name.str();
  const Category* category = builtInCategory(recordType);
  return category ? category->name : Fmt("Category %d", recordType);
}

bool GetHealthCategoryOrientation(int recordType) {
  const int position = HealthCategoryPosition(recordType);
  return position != 0 && recordType <= lastWithSides && preferenceAt(position).LeftRight;
}

HealthFieldTexts GetHealthFieldTags(int recordType) {
  const Category* category = builtInCategory(recordType);
  if (!category) return {};
  if (GetHealthCategoryOrientation(recordType)) return {category->tagB, category->tagA};
  return {category->tagA, category->tagB};
}

HealthFieldTexts HealthRowDisplayTexts(const HealthHistoryRec& entry) {
  if (GetHealthCategoryOrientation(entry.RecordType)) return {entry.FieldB.str(), entry.FieldA.str()};
  const int code = Num_FromText(entry.FieldA);
  switch (HealthType{entry.RecordType}) {
    case HealthType::Condition:
      return {GetHealthConditionCategoryText(code), GetHealthConditionText(Num_FromText(entry.FieldB))};
    case HealthType::Medicine: return {GetHealthMedicineCategoryText(code), ""};
    case HealthType::Exemption: return {GetHealthExemptionText(code), entry.FieldB.str()};
    default: return {entry.FieldA.str(), entry.FieldB.str()};
  }
}
