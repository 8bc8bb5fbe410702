#include "forms/report_cards/report_card_designer.h"

#include "forms/designer/form_designer.h"
#include "forms/designer/form_grids.h"
#include "forms/designer/item_choosers.h"
#include "forms/report_cards/class_table.h"
#include "platform/fields.h"
#include "standards/sb_definitions.h"
#include "students/records/custom_fields.h"

using namespace forms;

namespace {
bool askClassFields(ClassFieldChoice& choice) {
  using C = ClassFieldChoice;
  const DlgScope dialog(518);
  Fields<C> fields({Field_Choice(2701, &C::scheme, {"Qtr Qtr Sem", "Hex Hex Tri", "Hex Hex Hex Sem"}, QtrQtrSem),
                    Field_Check(1001, &C::courseName), Field_Check(1002, &C::teacher), Field_Check(1003, &C::grades),
                    Field_Check(1004, &C::comment)});
  fields.Show(choice);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    fields.Accept(hit, choice);
    if (hit == OK || hit == Cancel) return hit == OK;
  }
}

bool placeClassTable(FormEditor& editor, const Rect& drop) {
  ClassFieldChoice choice;
  if (!askClassFields(choice)) return false;
  editor.addAll({drop.left, drop.top}, ClassTable(choice, editor.newGroup()));
  return true;
}

bool askClassResult(const Form& form, FormItem& item) {
  if (!IsClassResult(item) && !IsClassResultComment(item)) return false;
  const SBDefinitions* known = form.definitions;
  if (known && !known->all(SBKind::SubjectArea).empty() && !known->all(SBKind::BenchmarkGroup).empty())
    return PickSBReference(*known, item.sb, SBAsk::ResultInCourse);
  WarningBox(
      "Standards and Benchmark definitions are not complete.  Access to Standards and Benchmarks form items are "
      "temporarily disabled.");
  return false;
}

// Adds another field to the row of the class table that it was dropped on.
bool placeInRow(FormEditor& editor, const Rect& drop, std::string_view field) {
  FormItem item = editor.styled(ReportCardForms.group, drop);
  item.group = editor.boxAround(drop)->group;
  item.group.field = field;
  item.sb.isStandard = field.starts_with("STD");
  if (!IsLine(ReportCardForms, item) && !askClassResult(editor.form(), item)) return false;
  editor.add(std::move(item));
  return true;
}

bool askAttendance(const Form&, FormItem& item) { return PickAttendanceCriteria(item.attendance, WholeYear::Offered); }

// clang-format off
constexpr KindActions actions[] = {
    {.kind = 3, .ask = askClassResult, .place = placeClassTable},
    {.kind = 29, .place = PlaceEthnicityGrid},
    {.kind = 94, .ask = askAttendance},
    {.kind = 95, .place = PlaceAttendanceGrid<GridOf::Quarters>},
    {.kind = 96, .place = PlaceAttendanceGrid<GridOf::Trimesters>},
    {.kind = 98, .place = [](FormEditor& e, const Rect& at) { return placeInRow(e, at, "BEN_RESULT"); }, .inBox = true},
    {.kind = 99, .place = [](FormEditor& e, const Rect& at) { return placeInRow(e, at, "BEN_COMMENT"); }, .inBox = true},
    {.kind = 100, .place = [](FormEditor& e, const Rect& at) { return placeInRow(e, at, "STD_RESULT"); }, .inBox = true},
    {.kind = 101, .place = [](FormEditor& e, const Rect& at) { return placeInRow(e, at, "STD_COMMENT"); }, .inBox = true},
    {.kind = 104, .place = [](FormEditor& e, const Rect& at) { return placeInRow(e, at, "LINE"); }, .inBox = true},
};
// clang-format on
}  // namespace

void RunDesignReportCardForms() {
  const auto customFields = CustomFieldSet::load(false);
  if (!customFields) return;
  const auto definitions = MayRead(Right::StandardsAndBenchmarks) ? LoadSBDefinitions() : std::nullopt;
  Form form(ReportCardForms);
  form.customFields = &*customFields;
  form.definitions = definitions ? &*definitions : nullptr;  // all other items can be designed without them
  DesignForms(form, actions, FormsOf::ThisBuilding);
}
