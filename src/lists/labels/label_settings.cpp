#include <algorithm>
#include <utility>

#include "lists/definition/criterion_texts.h"
#include "lists/definition/list_settings.h"
#include "lists/definition/settings_text.h"
#include "lists/labels/label_definition.h"
#include "platform/alerts.h"

namespace {
constexpr std::string_view fullNameWithoutComma = "Name (LFM)";

class LabelReader {
 public:
  explicit LabelReader(const FieldCatalogue& fields) : fields_(fields) {}

  CustomLabelDefinition read(const std::vector<SettingsRecord>& records) {
    for (const auto& [key, slot, value] : records)
      if (!(slot ? readNumbered(key, *slot, value) : readPlain(key, value)))
        WarningBox("Unknown record type in Report Settings file.");
    hideRefused();
    if (lacksFields_) ReportSettings_TellUnavailable();
    return label_;
  }

 private:
  std::optional<int> fieldNamed(std::string_view name) {
    const ListField* field = name == fullNameWithoutComma ? &fields_[FieldId::FullName] : fields_.find(name);
    if (!field && name != "None") lacksFields_ = true;
    if (!field) field = fields_.findElsewhere(name);
    return field ? std::optional(field->id) : std::nullopt;
  }

  bool readPlain(const std::string& key, const std::string& value) {
    if (key == "LabelSize")
      label_.size = std::clamp<int>(Num_FromText(value), CustomLabelDefinition::Address, CustomLabelDefinition::Narrow);
    else if (key == "LabelPick")
      readItem(value);
    else
      return false;
    return true;
  }

  // "Bus #,2,1.500". A custom field's name may contain commas.
  void readItem(const std::string& value) {
    constexpr int lastLine = 12, widestLabel = 4;
    const std::vector<std::string> parts = Str_Split(value, ',');
    if (parts.size() < 3 || label_.items.size() == MaxLabelItems) return;
    const std::string &line = parts[parts.size() - 2], &inches = parts.back();
    if (const auto field = fieldNamed(value.substr(0, value.size() - line.size() - inches.size() - 2)))
      label_.items.push_back({*field, std::clamp(Num_FromText(line), 1, lastLine),
                              std::clamp<double>(LeadingNumber(inches).value_or(0), -widestLabel, widestLabel)});
  }

  bool readNumbered(const std::string& key, int slot, const std::string& value) {
    if (key == "Select" && slot == 0) {
      label_.selectMode = value == "Ranges" ? ListDefinition::Ranges : ListDefinition::Random;
      return true;
    }
    if (slot != 1 && slot != 2) return false;
    ListSortKey& sortKey = label_.sortKeys[static_cast<std::size_t>(slot - 1)];
    LabelSelection& selection = label_.selections[static_cast<std::size_t>(slot - 1)];
    if (key == "Sort")
      sortKey.field = fieldNamed(value).value_or(CustomLabelDefinition::FirstSortField);
    else if (key == "Birthdate")
      sortKey.monthFirst = value == "mmddyy";
    else if (key == "Select")
      selection.field = fieldNamed(value);
    else if (key == "From")
      selection.bounds.from = value;
    else if (key == "To")
      selection.bounds.to = value;
    else
      return false;
    return true;
  }

  void hideRefused() {
    label_.unseenItems.takeFrom(label_.items, [&](const LabelItem& item) { return !fields_[item.field].mayShow(); });
    lacksFields_ |= !label_.unseenItems.parts.empty();
    const auto hide = [&](auto& seen, auto& unseen) {
      lacksFields_ = true;
      unseen = std::exchange(seen, {});
    };
    for (std::size_t slot = 0; slot < label_.selections.size(); ++slot) {
      if (ListSortKey& key = label_.sortKeys[slot]; !fields_[key.field].maySelectOrSort()) {
        hide(key, label_.unseenSortKeys[slot]);
        key.field = CustomLabelDefinition::FirstSortField;
      }
      if (LabelSelection& selection = label_.selections[slot];
          selection.field && !fields_[*selection.field].maySelectOrSort())
        hide(selection, label_.unseenSelections[slot]);
    }
  }

  const FieldCatalogue& fields_;
  CustomLabelDefinition label_;
  bool lacksFields_ = false;
};
}  // namespace

std::string ReportSettings_WriteLabels(const CustomLabelDefinition& seen, const FieldCatalogue& fields) {
  CustomLabelDefinition label = seen;
  label.items = seen.unseenItems.with(seen.items);
  for (std::size_t slot = 0; slot < label.selections.size(); ++slot) {
    label.sortKeys[slot] = seen.unseenSortKeys[slot].value_or(seen.sortKeys[slot]);
    label.selections[slot] = seen.unseenSelections[slot].value_or(seen.selections[slot]);
  }
  std::vector<SettingsRecord> records;
  for (int slot = 1; const ListSortKey& key : label.sortKeys) {
    records.push_back({"Sort", slot, fields[key.field].name});
    if (key.field == FieldId::BirthDate) records.push_back({"Birthdate", slot, BirthDateOrderText(key)});
    ++slot;
  }
  const bool byRanges = label.selectMode == ListDefinition::Ranges;
  records.push_back({"Select", 0, byRanges ? "Ranges" : "Random"});
  for (int slot = 0; const auto& [field, bounds] : label.selections) {
    records.push_back({"Select", ++slot, field ? fields[*field].name : "None"});
    if (!field) continue;
    records.push_back({"From", slot, bounds.from});
    records.push_back({"To", slot, bounds.to});
  }
  records.push_back({"LabelSize", {}, std::to_string(label.size)});
  for (const auto& [field, line, inches] : label.items) {
    const std::string name = field == FieldId::FullName ? std::string(fullNameWithoutComma) : fields[field].name;
    records.push_back({"LabelPick", {}, Fmt("%s,%d,%.03f", name.c_str(), line, inches)});
  }
  return SettingsText_Write(SettingsKind::Labels, records);
}

std::optional<CustomLabelDefinition> ReportSettings_ReadLabels(std::string_view text, const FieldCatalogue& fields) {
  const auto records = SettingsText_Read(text);
  if (!records) return {};
  const bool cutAtLineEnd = text.ends_with('\r') && !std::ranges::count(*records, "LabelPick", &SettingsRecord::key);
  if (cutAtLineEnd) SettingsText_TellDamaged();
  return LabelReader(fields).read(*records);
}
