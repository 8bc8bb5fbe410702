#include "lists/windows/criteria_dialog.h"

#include <algorithm>
#include <cctype>

#include "lists/windows/field_tree.h"
#include "lists/windows/section_dialog.h"
#include "platform/draw.h"
#include "session/codes/code_items.h"
#include "staff/teachers_rooms.h"

namespace {
constexpr int form = 398;
enum : ItemId {
  sectionsButton = 1061,
  fromItem = 1101,
  toItem = 1102,
  fromLabel = 2501,
  sectionsCount = 2503,
  searchLabel = 2504,
  treeItem = 2601,
  activitiesItem = 2602,
  codeItem = 2701,
  boundsPane = 2901,
  codePane,
  activitiesPane,
  sectionsPane
};

ItemId paneOf(const ListField* field) {
  if (!field || field->id == FieldId::ActiveStatus || HasOwnCriterion(field->id)) return 0;
  if (field->id == FieldId::Activity) return activitiesPane;
  if (field->id == FieldId::CourseSection) return sectionsPane;
  return field->value.kind == FieldKind::Chosen ? codePane : boundsPane;
}

constexpr std::pair<int, ItemId> codeLabels[] = {{FieldId::HealthCategory, 2505},
                                                 {FieldId::RemovalType, 2506},
                                                 {FieldId::RemovalReason, 2507},
                                                 {FieldId::RemovalWeapon, 2508}};

void drawActivity(const CellDraw& cell) {
  if (cell.selected) {
    Text_SetFace(Bold);
    Draw_CheckMark(3, 2);
  }
  Text_Draw(16, 1, cell.data);
}

// None: refused, and the cursor is back in the field, which is now empty.
std::optional<std::string> typedBound(ItemId item, const ListField& field) {
  std::string text = DlgItem_GetText(item);
  const FieldKind kind = field.value.kind;
  const bool isAmount = kind == FieldKind::Decimal;
  const bool isDate = kind == FieldKind::Date;
  const auto isLetter = [](unsigned char c) { return std::isalpha(c) != 0; };
  const bool isNumber = IsCustomField(field.id) ? std::ranges::none_of(text, isLetter)
                                                : Str_Trim(text).empty() || Num_FromDecimal(Str_Trim(text), 6);
  const std::string refusal = NumberBound_Refusal(field, text);
  if (isAmount && !isNumber)
    WarningBox("Enter numeric values only.");
  else if (!refusal.empty())
    WarningBox(refusal);
  else if (!isDate || DateText_Normalize(text))
    return text;
  DlgItem_SetText(item, "");
  DlgItem_SelectText(item);
  return {};
}

class CriteriaDialog {
 public:
  CriteriaDialog(const ListDefinition& list, const ListChoices& choices, const ListCriterion* edited)
      : list_(list),
        choices_(choices),
        edited_(edited),
        startField_(edited ? edited->field : FieldId::FullName),
        tree_(treeItem, choices.fields) {
    for (const ItemId item : {fromItem, toItem}) DlgItem_LimitText(item, LongestBound);
    if (const auto* sections = editedValue<CourseSectionSelection>()) sections_ = *sections;
    fillActivities();
    tree_.select(startField_);
    showPane();
    DlgItem_SelectText(edited && paneOf(shown_) == boundsPane ? fromItem : treeItem);
    Win_Show(dialog_);
  }

  std::optional<ListCriterion> ask() {
    for (;; showPane()) {
      const ItemId hit = Dlg_Modal();
      if (hit == Cancel) return {};
      if (hit == treeItem && Dlg_Event().what == DlgEvent::Hit) acceptField();  // keys may pass over refused ones
      if (hit == sectionsButton) {
        if (!LoadAllTeachersAndRooms()) return {};
        CourseSectionInfoDialog(sections_, SectionsNeeded::None);
      }
      if (hit != OK || tree_.enterCategory() || !acceptField()) continue;
      if (!tree_.selected())
        WarningBox("Please select a field.");
      else if (!isFreelyChosen(*tree_.selected()))
        return {};
      else if (auto criterion = take(*tree_.selected()))
        return criterion;
    }
  }

 private:
  template <class Value>
  const Value* editedValue() const {
    return edited_ ? std::get_if<Value>(&edited_->value) : nullptr;
  }

  void fillActivities() {
    const auto* chosen = editedValue<ChosenActivities>();
    const std::vector<ActivityDef>& all = choices_.activities.active();
    List_AllowMany(activities_);
    List_SetNone(activities_, "No activity is active in this school year.");
    for (const ActivityDef& activity : all) List_AddRow(activities_, activity.ActivityName);
    for (int row = 0; const ActivityDef& activity : all)
      List_SetSelect(activities_, row++, chosen && std::ranges::count(chosen->ids, activity.ActivityID.str()));
  }

  void showPane() {
    DlgItem_SetText(sectionsCount, Fmt("%zu course sections selected", sections_.sections.size()));
    const ListField* field = tree_.selected();
    if (field && field == shown_) return;
    shown_ = field;
    for (const ItemId pane : {boundsPane, codePane, activitiesPane, sectionsPane})
      DlgItem_Show(pane, pane == paneOf(field));
    if (paneOf(field) == boundsPane) {
      const bool contains = field->value.kind == FieldKind::Contains;
      DlgItem_Show(fromLabel, !contains);
      DlgItem_Show(searchLabel, contains);
      DlgItem_Show(toItem, !contains);
      const auto* own = field->id == startField_ ? editedValue<Bounds>() : nullptr;
      const auto& [from, to] = own ? *own : Bounds{FirstBound(field->value.kind), ""};
      DlgItem_SetTextNoFocus(fromItem, from);
      DlgItem_SetTextNoFocus(toItem, to);
    }
    if (paneOf(field) == codePane) {
      std::vector<std::string> texts;
      for (const lists::FieldChoice& choice : field->value.choices) texts.push_back(choice.offered);
      Combo_Fill(codeItem, texts);
      const auto* chosen = field->id == startField_ ? editedValue<ChosenCode>() : nullptr;
      Combo_SetSelection(codeItem, chosen ? chosen->position : 1);
      for (const auto& [id, label] : codeLabels) DlgItem_Show(label, id == field->id);
    }
  }

  // False: the user has been told, and the field that the dialog began with is selected.
  bool acceptField() {
    const ListField* field = tree_.selected();
    if (!field || (edited_ && field->id == startField_)) return true;
    if (list_.criterionOn(field->id))
      WarningBox("This item is already selected.");
    else if (!field->maySelectOrSort())
      WarningBox("You currently do not have sufficient privileges for this item.");
    else
      return true;
    tree_.select(startField_);
    return false;
  }

  static bool isFreelyChosen(const ListField& field) {
    if (HasOwnCriterion(field.id))
      WarningBox("To add this item to the selection criteria, add it from the Choices list to the To Print list.");
    if (field.id == FieldId::ActiveStatus)
      WarningBox("To add this item to the selection criteria, select an option from the Active Status menu below.");
    return paneOf(&field) != 0;
  }

  std::optional<ListCriterion> take(const ListField& field) const {
    if (paneOf(&field) == sectionsPane) return ListCriterion{field.id, sections_};
    if (paneOf(&field) == codePane) return ListCriterion{field.id, ChosenCode{Combo_GetSelection(codeItem)}};
    if (paneOf(&field) == activitiesPane) {
      ChosenActivities chosen;
      if (const auto* before = editedValue<ChosenActivities>()) chosen.elsewhere = before->elsewhere;
      for (const int row : List_SelectedRows(activities_))
        chosen.ids.push_back(choices_.activities.active()[static_cast<std::size_t>(row)].ActivityID.str());
      return ListCriterion{field.id, chosen};
    }
    const auto from = typedBound(fromItem, field);
    if (!from) return {};
    const auto to = field.value.kind == FieldKind::Contains ? "" : typedBound(toItem, field);
    if (!to) return {};
    return ListCriterion{field.id, Bounds{*from, *to}};
  }

  const DlgScope dialog_{form};
  const ListDefinition& list_;
  const ListChoices& choices_;
  const ListCriterion* edited_;
  const int startField_;
  FieldTree tree_;
  CellList activities_{activitiesItem, drawActivity};
  CourseSectionSelection sections_;
  const ListField* shown_ = nullptr;  // whose pane is shown
};
}  // namespace

std::optional<ListCriterion> SelectionCriteriaDialog(const ListDefinition& list, const ListChoices& choices,
                                                     const ListCriterion* edited) {
  return CriteriaDialog(list, choices, edited).ask();
}

std::string NumberBound_Refusal(FieldKind kind, std::string_view typed, std::string_view advice) {
  const std::string text = Str_Trim(typed);
  if (text.empty() || IsBound(kind, text)) return "";
  return Refusal_Text(
      text, kind == FieldKind::Grade ? "Enter a grade from 0 to 12, KG, or A for adults." : std::string(advice));
}

std::string NumberBound_Refusal(const ListField& field, std::string_view typed) {
  return NumberBound_Refusal(
      field.value.kind, typed,
      field.id == FieldId::Advisor ? "Enter the advisor's number, as in Teachers / Rooms." : "Enter a number.");
}

bool DateText_Normalize(std::string& typed) {
  Seconds1904 date = 0;
  if (Date_FromField(typed, CriterionDateRule(), date) <= Typed::Valid) return true;
  WarningBox("Enter dates as mm/dd/yy or mm/dd/yyyy.");
  return false;
}
