#include "lists/labels/custom_labels.h"

#include <algorithm>

#include "lists/definition/list_settings.h"
#include "lists/definition/settings_text.h"
#include "lists/labels/label_criteria.h"
#include "lists/labels/label_designer.h"
#include "platform/dialogs.h"
#include "reports/report_settings.h"
#include "session/preferences.h"
#include "session/school_data.h"
#include "session/session.h"
#include "students/records/student_pictures.h"

namespace {
constexpr int bodyPoints = 9, linesPerInch = 6;  // as in the designer; another line would touch the next label

struct LabelSize {
  LabelSheet sheet;  // from the paper's left edge
  double printedWidth;
};
constexpr LabelSize sizes[] = {
    {{3, 10, 2.75, 1, 0.42}, 2.62}, {{2, 5, 4, 2, 0.59}, 3.5}, {{3, 5, 2.79, 2, 0.44}, 2.11}};
const LabelSize& sizeOf(const CustomLabelDefinition& label) { return sizes[label.size - 1]; }

bool isPhoto(int field) { return field == FieldId::LargePhoto || field == FieldId::SmallPhoto; }
int across(double inches) { return static_cast<int>(inches * PrintJob.pixelsPerInchX); }

void DrawCustomLabel(const CustomLabelDefinition& label, const FieldCatalogue& fields, const RowView& row,
                     const Rect& on) {
  for (const auto& [field, line, inches] : label.items) {
    const int x = on.left + across(inches), y = on.top + (line - 1) * PrintJob.lineHeight;
    const int bottom = y + LinesOfLabelField(field) * PrintJob.lineHeight;
    if (isPhoto(field))
      DrawStudentPicture(*row.student.records.summary,
                         {x, y, x + (field == FieldId::LargePhoto ? 11 : 7) * PrintJob.charWidth, bottom});
    else if (field == FieldId::Comment)
      Text_DrawInBox({x, y, on.right, bottom}, fields[field].text(row));
    else
      Text_Draw(x, y, fields[field].text(row));
  }
}

std::optional<int> askStartPosition(const CustomLabelDefinition& label) {
  if (Preferences.LabelFormType == PinFeedLabels) return 1;
  const LabelSheet& sheet = sizeOf(label).sheet;
  if (label.size == CustomLabelDefinition::Wide) return PickFormType(sheet, Preferences.LabelFormType, false);
  return PickLabelStartPosition(sheet);
}

std::optional<SavedLabel> chooseLabel(const FieldCatalogue& fields) {
  const SettingsChoice choice = ReportSettings_Dialog(SettingsKind::Labels, true);
  if (choice.what == SettingsChoice::Cancelled) return {};
  if (choice.what != SettingsChoice::Chosen) return SavedLabel{};
  const auto text = SettingsText_Fetch(choice.chosen.name);
  const auto label = text ? ReportSettings_ReadLabels(*text, fields) : std::nullopt;
  if (!label) return {};
  return SavedLabel{choice.chosen.name, *label};
}

void GenerateCustomLabels(const CustomLabelDefinition& label, const FieldCatalogue& fields, const ListRun& run) {
  const auto start = askStartPosition(label);
  if (!start) return;
  if (std::ranges::any_of(label.items, isPhoto, &LabelItem::field))
    StudentPicture(*run[0].student.records.summary);  // may ask for the folder, which a page can't do
  const LabelForm form = Preferences.LabelFormType;
  PrintJob_Preview([&] { DrawLabelPages(label, fields, run, form, *start); },
                   {.setup = LabelPageSetup(form, sizeOf(label).sheet, bodyPoints), .title = "Custom Labels"});
}
}  // namespace

ListDefinition ListOfLabels(const CustomLabelDefinition& label, const std::vector<int>& picked, LabelsOf whom) {
  ListDefinition list{
      .sortKeys = {label.sortKeys.begin(), label.sortKeys.end()}, .selectMode = label.selectMode, .picked = picked};
  for (const LabelItem& item : label.items) list.printFields.push_back(item.field);
  if (label.selectMode == ListDefinition::Random) return list;
  list.criteria.push_back({FieldId::ActiveStatus, Bounds{"A", whom == LabelsOf::Active ? "A" : "I"}});
  for (const auto& [field, bounds] : label.selections)
    if (field) list.criteria.push_back({*field, bounds});
  return list;
}

void DrawLabelPages(const CustomLabelDefinition& label, const FieldCatalogue& fields, const ListRun& run,
                    LabelForm form, int start) {
  if (form == PinFeedLabels)
    return PinFeedLabels_Run(run.size(), [&](int n, const Rect& on) { DrawCustomLabel(label, fields, run[n], on); });
  LabelSheet_Run(LabelSheet_FromPaperEdge(sizeOf(label).sheet), start, run.size(), [&](int n, Rect on) {
    on.right = on.left + across(sizeOf(label).printedWidth);
    on.bottom = on.top + static_cast<int>(sizeOf(label).sheet.height * linesPerInch) * PrintJob.lineHeight;
    Draw_Clipped({on.left - 1, on.top - 1, on.right + 1, on.bottom + 1},
                 [&] { DrawCustomLabel(label, fields, run[n], on); });
  });
}

void Office_CustomLabels() {
  auto customFields = ReadSysInfoSchoolData() ? CustomFieldSet::load(true) : std::nullopt;
  if (!customFields) return;
  ListChoices choices{BuildLabelFieldList(std::move(*customFields))};
  if (!choices.fields.addCustomFieldsElsewhere()) return;
  auto saved = chooseLabel(choices.fields);
  if (!saved) return;
  CustomLabelDefinition label = saved->label;
  std::vector<int> picked;
  const auto print = [&] {
    for (const auto& hidden : label.unseenSelections)
      if (hidden && label.selectMode == ListDefinition::Ranges) {
        const ListField& field = choices.fields[*hidden->field];
        ReportSettings_TellHiddenCriterion(field, field.right);
        return false;
      }
    const bool alt = Dlg_Event().alt;
    const auto run = ListRun::make(ListOfLabels(label, picked, alt ? LabelsOf::InactiveToo : LabelsOf::Active), choices,
                                   alt ? ListRun::Contacts::FirstOnly : ListRun::Contacts::All);
    if (run) GenerateCustomLabels(label, choices.fields, *run);
    return run.has_value();
  };
  if (CustomLabelsDesigner(label, choices.fields, [&] { return LeaveLabel(label, *saved, choices.fields); }))
    CustomListCriteriaDialog(label, picked, choices.fields, *saved, print);
}
