#include "forms/student_info/stu_info_designer.h"

#include <algorithm>

#include "attendance/period_list_dialog.h"
#include "forms/designer/form_designer.h"
#include "forms/designer/form_grids.h"
#include "forms/student_info/attendance_blocks.h"
#include "forms/student_info/contact_block.h"
#include "forms/student_info/contact_fields.h"
#include "platform/dialogs.h"
#include "platform/popups.h"
#include "session/rights.h"
#include "students/records/custom_fields.h"

namespace {
constexpr ItemId firstField = 1001, labels = 1040, lines = 1041, kinds = 2401, contactType = 2701;
constexpr int contactTypeMenu = 25162, contactTypes = 18;

// The user chooses phones by position or by type: only one of the two sets of fields is used.
constexpr std::size_t byPlace = 16, byType = 26, cityLine = 35, city = 36, zip = 38;
bool isPhone(std::size_t field, bool ofPlace) { return ofPlace ? field < byPlace : field >= byPlace && field < byType; }
bool isDefault(std::size_t field) {
  constexpr std::string_view rare[] = {"Password", "Mailings", "Reports"};
  return field >= byPlace && field <= cityLine && std::ranges::count(rare, ContactBlockFields[field].name) == 0;
}

class ContactChoices {
 public:
  ContactChoices() {
    Popup_Menu(contactTypeMenu).items.clear();
    for (int type = 0; type < contactTypes; ++type)
      Popup_Menu(contactTypeMenu).items.push_back(forms::ContactTypeName(type));
    for (std::size_t n = 0; n < ContactBlockFields.size(); ++n) choices_.fields.push_back(isDefault(n));
    Radio_Check(kinds, 1);
    show();
  }

  std::optional<ContactBlockChoices> ask() {
    Win_Show(dialog_);
    for (;;) {
      const ItemId hit = Dlg_Modal();
      if (hit == Cancel) return {};
      choices_.labels = DlgItem_GetCheck(labels);
      choices_.lines = DlgItem_GetCheck(lines);
      if (hit == OK) return choices_;
      if (hit == contactType) {
        Popup_TrackAtItem(contactType, entry_);
        choices_.type = entry_ - 1;
      }
      if (hit == kinds || hit == kinds + 1) choosePhones(hit != kinds);
      if (hit >= firstField && hit < labels) toggle(static_cast<std::size_t>(hit - firstField));
      show();
    }
  }

 private:
  void choosePhones(bool ofPlace) {
    for (std::size_t n = 0; n < byType; ++n) choices_.fields[n] = isPhone(n, ofPlace);
    ofPlace_ = ofPlace;
  }
  void toggle(std::size_t field) {  // one line for city, state and zip, or separate fields
    choices_.fields[field] = DlgItem_GetCheck(firstField + static_cast<ItemId>(field));
    if (field == cityLine) std::fill(choices_.fields.begin() + city, choices_.fields.end(), false);
    if (field >= city && field <= zip) choices_.fields[cityLine] = false;
  }
  void show() const {
    for (std::size_t n = 0; n < choices_.fields.size(); ++n) {
      const ItemId item = firstField + static_cast<ItemId>(n);
      DlgItem_Show(item, n >= byType || isPhone(n, ofPlace_));
      DlgItem_SetCheck(item, choices_.fields[n]);
    }
    DlgItem_SetCheck(labels, choices_.labels);
    DlgItem_SetCheck(lines, choices_.lines);
    Popup_Show(contactType, contactTypeMenu, entry_);
  }

  DlgScope dialog_{510};
  ContactBlockChoices choices_;
  bool ofPlace_ = false;
  int entry_ = 1;
};

bool placeContactBlock(FormEditor& editor, const Rect& drop) {
  const auto choices = ContactChoices().ask();
  if (choices) editor.addAll({drop.left, drop.top}, ContactBlock(*choices, editor.newGroup()));
  return choices.has_value();
}
bool placeReasons(FormEditor& editor, const Rect& drop) {
  const FormItem legend{.kind = forms::ReasonsLegendKind, .rect = {0, 0, 432, 94}, .alignment = AlignedLeft};
  editor.addAll({drop.left, drop.top}, std::span(&legend, 1));
  return true;
}
template <int kind>
bool placeSummary(FormEditor& editor, const Rect& drop) {
  FormItem summary{.kind = kind, .alignment = AlignedLeft};
  PeriodAttendanceCriterion criterion = forms::CriterionOf(summary, GetTodaysDayNumber());
  if (!PAListOptionsDialog(criterion, forms::IsPeriodSummary(summary))) return false;
  forms::SetCriterion(summary, criterion);
  summary.rect = {0, 0, 432, criterion.IncludeStudentDetail ? 212 : drop.height()};
  editor.addAll({drop.left, drop.top}, std::span(&summary, 1));
  return true;
}
constexpr KindActions actions[] = {
    {.kind = 3, .place = placeContactBlock},   {.kind = 43, .place = forms::PlaceEthnicityGrid},
    {.kind = 138, .place = placeSummary<138>}, {.kind = 139, .place = placeSummary<139>},
    {.kind = 140, .place = placeSummary<140>}, {.kind = 141, .place = placeReasons},
    {.kind = 142, .place = placeSummary<142>}, {.kind = 143, .place = placeSummary<143>}};
}  // namespace

void DesignStudentInfoForms() {
  if (!MayChange(Right::Attendance)) return Alert_ReadOnlyRights();
  const auto customFields = CustomFieldSet::load(false);
  if (!customFields) return;
  Form form(StuInfoForms);
  form.customFields = &*customFields;
  DesignForms(form, actions, FormsOf::AllBuildings);
}
