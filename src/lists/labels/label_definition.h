#pragma once
// A custom label: which fields are where on it, for whom it is printed, and in which order.
#include "lists/definition/list_definition.h"

constexpr std::size_t MaxLabelItems = 50;

struct LabelItem {
  int field = 0;
  int line = 1;       // its first line, from 1
  double inches = 0;  // from the label's left edge
  bool operator==(const LabelItem&) const = default;
};
constexpr int LinesOfLabelField(int field) {
  return field == FieldId::LargePhoto ? 6 : field == FieldId::SmallPhoto || field == FieldId::Comment ? 4 : 1;
}

struct LabelSelection {
  std::optional<int> field{};
  Bounds bounds{};
  bool operator==(const LabelSelection&) const = default;
};

struct CustomLabelDefinition {
  enum Size : int { Address = 1, Wide, Narrow };  // 2.6 by 1, 3.5 by 2 and 2.7 by 2 inches
  static constexpr int FirstSortField = FieldId::Advisor;

  int size = Address;
  std::vector<LabelItem> items{};
  std::array<ListSortKey, 2> sortKeys{{{FirstSortField}, {FirstSortField}}};
  int selectMode = ListDefinition::Ranges;
  std::array<LabelSelection, 2> selections{};  // not for picked students
  // Parts of stored labels that this user may not see or this building doesn't have. With a hidden selection they can't
  // be printed: other students would get labels.
  Unseen<LabelItem> unseenItems{};
  std::array<std::optional<ListSortKey>, 2> unseenSortKeys{};
  std::array<std::optional<LabelSelection>, 2> unseenSelections{};

  bool operator==(const CustomLabelDefinition&) const = default;
};

inline FieldCatalogue BuildLabelFieldList(CustomFieldSet customFields = CustomFieldSet({})) {
  return FieldCatalogue(std::move(customFields), true);
}

std::string ReportSettings_WriteLabels(const CustomLabelDefinition&, const FieldCatalogue&);
// Leaves out what isn't offered here; what this user may not see is unseen. The user is told of both, or why it failed.
std::optional<CustomLabelDefinition> ReportSettings_ReadLabels(std::string_view text, const FieldCatalogue&);
