#include "lists/labels/label_criteria.h"

#include <algorithm>

#include "lists/windows/criteria_dialog.h"
#include "lists/windows/picked_students.h"
#include "platform/fields.h"
#include "reports/report_settings.h"

namespace {
constexpr int form = 239, birthDateOrders = 3200, selectModes = 9600;
enum : ItemId { saveButton = 1062, modeItem = 2708, rangesPane = 2901, randomPane };
struct SlotItems {
  ItemId sortKey, birthDateOrder, selection, from, to, fromLabel, toLabel;
};
constexpr SlotItems slots[] = {{2701, 2705, 2703, 1101, 1102, 2501, 2502}, {2702, 2706, 2704, 1103, 1104, 2503, 2504}};
constexpr PickedItems pickedItems{.find = 1105, .students = 2601, .add = 1061, .picked = 2602, .remove = 1063};

std::string entryText(const ListField& field) {
  if (field.id == FieldId::Name) return "Name L,F";
  if (field.id == FieldId::FullName) return "Name L,FM";
  return field.id == FieldId::Advisor ? field.name : field.displayName();
}

bool save(const CustomLabelDefinition& label, SavedLabel& saved, const FieldCatalogue& fields) {
  const std::string text = ReportSettings_WriteLabels(label, fields);
  const auto store = [&](const std::string& name, bool replace, bool) {
    return SaveSetting(SettingsKind::Labels, name, text, replace);
  };
  const auto name = ReportSettings_SaveDialog(SettingsKind::Labels, saved.name, store);
  if (name) saved = {*name, label};
  return name.has_value();
}

class CriteriaDialog {
 public:
  CriteriaDialog(CustomLabelDefinition& label, std::vector<int>& picked, const FieldCatalogue& fields,
                 SavedLabel& saved)
      : label_(label), picked_(picked), fields_(fields), saved_(saved) {
    for (const int id : fields.offered)
      if (fields[id].maySelectOrSort()) choices_.push_back(id);
    for (std::size_t slot = 0; slot < std::size(slots); ++slot) fill(slot);
    showMode();
    show();
    Win_Show(dialog_);
  }

  void run(const std::function<bool()>& print) {
    for (;; show()) {
      const ItemId hit = Dlg_Modal();
      if (hit == Cancel && LeaveLabel(label_, saved_, fields_, [this] { return takeBounds(); })) return;
      if (students_) students_->Accept(hit);
      if (hit == OK && takeBounds() && print() && label_ == saved_.label) return;
      if (hit == saveButton && takeBounds()) save(label_, saved_, fields_);
      if (hit == modeItem && Popup_TrackAtItem(modeItem, label_.selectMode)) showMode();
      for (std::size_t slot = 0; slot < std::size(slots); ++slot) accept(hit, slot);
    }
  }

 private:
  int positionOf(int field) const {
    return static_cast<int>(std::ranges::find(choices_, field) - choices_.begin()) + 1;
  }
  std::optional<int> fieldAt(int position) const {
    return position < 1 ? std::nullopt : std::optional(choices_[static_cast<std::size_t>(position - 1)]);
  }

  void fill(std::size_t slot) {
    const SlotItems& items = slots[slot];
    const auto& [field, bounds] = label_.selections[slot];
    Combo_Append(items.selection, "None");
    for (const int id : choices_)
      for (const ItemId item : {items.sortKey, items.selection}) Combo_Append(item, entryText(fields_[id]));
    Combo_SetSelection(items.sortKey, positionOf(label_.sortKeys[slot].field));
    Combo_SetSelection(items.selection, field ? positionOf(*field) + 1 : 1);
    FieldText_Show(items.from, bounds.from, LongestBound);
    FieldText_Show(items.to, bounds.to, LongestBound);
  }

  void accept(ItemId hit, std::size_t slot) {
    const SlotItems& items = slots[slot];
    ListSortKey& key = label_.sortKeys[slot];
    LabelSelection& selection = label_.selections[slot];
    if (hit == items.sortKey) key.field = fieldAt(Combo_GetSelection(hit)).value_or(key.field);
    if (int order = key.monthFirst ? 1 : 2; hit == items.birthDateOrder && Popup_TrackAtItem(hit, order))
      key.monthFirst = order == 1;
    if (hit == items.from || hit == items.to)
      selection.bounds = {DlgItem_GetText(items.from), DlgItem_GetText(items.to)};
    if (hit != items.selection || fieldAt(Combo_GetSelection(hit) - 1) == selection.field) return;
    selection = {fieldAt(Combo_GetSelection(hit) - 1)};
    if (selection.field) selection.bounds.from = FirstBound(fields_[*selection.field].value.kind);
    DlgItem_SetTextNoFocus(items.from, selection.bounds.from);
    DlgItem_SetTextNoFocus(items.to, "");
    show();
    if (selection.field) DlgItem_SelectText(items.from);
  }

  bool takeBounds() {
    for (std::size_t slot = 0; slot < std::size(slots) && !students_; ++slot) {
      auto& [field, bounds] = label_.selections[slot];
      if (field && !(takeBound(*field, slots[slot].from, bounds.from) && takeBound(*field, slots[slot].to, bounds.to)))
        return false;
    }
    return true;
  }

  bool takeBound(int field, ItemId item, std::string& bound) const {  // false: it was refused, and is empty
    const FieldKind kind = fields_[field].value.kind;
    const bool isNoAmount = kind == FieldKind::Decimal && !bound.empty() && !Str_IsDigits(bound);
    const std::string refusal = isNoAmount ? "Enter numeric values only." : NumberBound_Refusal(fields_[field], bound);
    if (!refusal.empty()) WarningBox(refusal);
    const bool valid = refusal.empty() && (kind != FieldKind::Date || DateText_Normalize(bound));
    if (!valid) bound.clear();
    DlgItem_SetTextNoFocus(item, bound);
    if (!valid) DlgItem_SelectText(item);
    return valid;
  }

  void showMode() {
    const bool random = label_.selectMode == ListDefinition::Random;
    Popup_Show(modeItem, selectModes, label_.selectMode);
    DlgItem_Show(rangesPane, !random);
    DlgItem_Show(randomPane, random);
    students_.reset();
    picked_.clear();
    if (!random) return;
    students_.emplace(pickedItems, picked_);
    DlgItem_SelectText(pickedItems.find);
  }

  void show() {
    for (std::size_t slot = 0; const SlotItems& items : slots) {
      DlgItem_Show(items.sortKey, !label_.unseenSortKeys[slot]);
      DlgItem_Show(items.selection, !label_.unseenSelections[slot]);
      Popup_Show(items.birthDateOrder, birthDateOrders, label_.sortKeys[slot].monthFirst ? 1 : 2);
      DlgItem_Show(items.birthDateOrder, label_.sortKeys[slot].field == FieldId::BirthDate);
      for (const ItemId item : {items.fromLabel, items.from, items.toLabel, items.to})
        DlgItem_Show(item, label_.selections[slot].field.has_value());
      ++slot;
    }
    DlgItem_Enable(saveButton, label_ != saved_.label && MayChangeSettings(SettingsKind::Labels));
  }

  const DlgScope dialog_{form};
  CustomLabelDefinition& label_;
  std::vector<int>& picked_;
  const FieldCatalogue& fields_;
  SavedLabel& saved_;
  std::vector<int> choices_;  // the fields that this user may sort and select by
  std::optional<PickedStudents> students_;
};
}  // namespace

bool LeaveLabel(const CustomLabelDefinition& label, SavedLabel& saved, const FieldCatalogue& fields,
                const std::function<bool()>& take) {
  CustomLabelDefinition before = saved.label;
  before.selectMode = label.selectMode;  // only for one print: picked students are not saved anyway
  const bool isUnsaved = label != before && MayChangeSettings(SettingsKind::Labels);
  return AskSaveChanges(isUnsaved, [&] { return take() && save(label, saved, fields); }) != Leaving::Stay;
}

void CustomListCriteriaDialog(CustomLabelDefinition& label, std::vector<int>& picked, const FieldCatalogue& fields,
                              SavedLabel& saved, const std::function<bool()>& print) {
  CriteriaDialog(label, picked, fields, saved).run(print);
}
