#include "testscores/import/import_dialog.h"

#include "session/codes/code_items.h"
#include "session/codes/test_codes.h"

namespace testscores {
namespace {
using enum TestImportType;
using Context = TestImportContext;
constexpr int form = 335, idKinds = 4, scoreTypeBoxes = 10, firstTestKind = 5, testingYears = 4;
constexpr ItemId firstNameBox = 1001, lastNameBox = 1002, birthDateBox = 1003, firstScoreTypeBox = 1005,
                 firstTestKindBox = 1026, dateField = 1101, firstIdKind = 2401, monthAndYearText = 2503,
                 testKindGroup = 2504, notesText = 2506, dibelsGroup = 2509;
constexpr int ritOption = 0, goalsOption = 1;  // of NWEA

Field<Context> optionField(ItemId item, int option) {
  return {.item = item,
          .show = [=](const Context& context) { DlgItem_SetCheck(item, context.options[option]); },
          .take =
              [=](Context& context) {
                context.options[option] = DlgItem_GetCheck(item);
                return true;
              }};
}

std::vector<Field<Context>> fieldsOf() {
  std::vector<std::string> formats, years;
  for (const CodeRow& format : TestImportFormat().rows) formats.push_back(format.label);
  for (int year = CurrentSchoolYear; year > CurrentSchoolYear - testingYears; --year)
    years.push_back(Fmt("%d-%d", year, year + 1));
  std::vector<Field<Context>> fields{
      Field_Choice(2701, &Context::type, formats),
      Field_Check(firstNameBox, &Context::matchFirstName),
      Field_Check(lastNameBox, &Context::matchLastName),
      Field_Check(birthDateBox, &Context::matchBirthDate),
      Field_Check(1004, &Context::matchStudentID),
      Field_Radio(firstIdKind, idKinds, &Context::idKind),
      Field_Date(dateField, &Context::testingDate, {CurrentSchoolYear},
                 "Test date must be mm/dd/yy or mm/dd/yyyy format."),
      Field_Choice(2708, &Context::testingYear, years, 0)};  // while the dialog is open: how many years ago
  for (int option = 0; option < scoreTypeBoxes; ++option)
    fields.push_back(optionField(firstScoreTypeBox + option, option));
  for (int option = firstTestKind; option < std::ssize(ImportOptions()); ++option)
    fields.push_back(optionField(firstTestKindBox + option - firstTestKind, option));
  return fields;
}

void SetImportScoreTypeChoices(Context& context) {
  const ImportTypeEntry& entry = EntryOf(context.type);
  context.matchFirstName = context.matchLastName = context.type != MnDsr && context.type != Nwea;
  if (!IsOfIowaTests(context.type)) context.matchBirthDate = false;
  if (context.type == MnDsr) context.matchStudentID = true;
  context.idKind = entry.idKind;

  DlgItem_SetText(notesText, TestImportFormat().second(static_cast<int>(context.type)));
  DlgItem_Enable(firstNameBox, context.type != MnDsr);
  DlgItem_Enable(lastNameBox, context.type != MnDsr);
  DlgItem_Enable(birthDateBox, entry.birthDate != BirthDateInFile::None);
  DlgItem_Show(monthAndYearText, entry.birthDate == BirthDateInFile::MonthAndYear);
  DlgItem_Show(testKindGroup, context.type == MnDsr);
  DlgItem_Show(dibelsGroup, context.type == Dibels);
  for (int option = 0; option < scoreTypeBoxes; ++option) {
    const bool exists = option < std::ssize(entry.scoreTypes);
    DlgItem_Show(firstScoreTypeBox + option, exists);
    if (exists) DlgItem_SetText(firstScoreTypeBox + option, entry.scoreTypes[option]);
  }
}

void enableChoices(Context& context) {
  for (int n = 0; n < idKinds; ++n) {
    const auto kind = static_cast<ImportIDKind>(n + 1);
    const bool isStateId = kind == ImportIDKind::IdNumber && StateSelector == Minnesota &&
                           (IsOfIowaTests(context.type) || context.type == Nwea);  // and offered under that name
    DlgItem_Enable(firstIdKind + n,
                   context.matchStudentID && std::ranges::count(EntryOf(context.type).idKinds, kind) && !isStateId);
  }
  const bool goalsLackRit = context.type == Nwea && !context.options[ritOption];
  if (goalsLackRit) context.options[goalsOption] = false;
  DlgItem_Enable(firstScoreTypeBox + goalsOption, !goalsLackRit);
}

const char* whatIsMissing(const Context& context) {
  const bool byDateOrId = context.matchBirthDate || context.matchStudentID;
  const bool remindsOfBoxes =
      context.type == Act || context.type == Explore || context.type == Plan || IsOfIowaTests(context.type);
  if (remindsOfBoxes && !byDateOrId && !context.matchFirstName && !context.matchLastName)
    return "Please check at least one selection criteria checkbox.";
  if (context.type == Dibels && !context.testingDate) return "Please specify the testing date.";
  const auto scoreTypes = std::span(context.options).first(EntryOf(context.type).scoreTypes.size());
  if (!(byDateOrId || (context.matchFirstName && context.matchLastName)) || !std::ranges::count(scoreTypes, true))
    return "Please specify the student matching criteria.";
  return nullptr;
}
}  // namespace

bool ImportTestScoresDialog(TestImportContext& context) {
  const DlgScope dialog(form);
  Fields<Context> fields(fieldsOf());
  context.testingDate = 0;
  context.testingYear = 0;
  SetImportScoreTypeChoices(context);
  enableChoices(context);
  fields.Show(context);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return false;
    const TestImportType type = context.type;
    if (!fields.Accept(hit, context)) continue;
    if (context.type != type) {
      std::fill_n(context.options.begin(), scoreTypeBoxes, false);
      SetImportScoreTypeChoices(context);
    }
    enableChoices(context);
    fields.Update(context);
    if (hit != OK) continue;
    const char* missing = whatIsMissing(context);
    if (!missing) break;
    WarningBox(missing);
  }
  context.testingYear = CurrentSchoolYear - context.testingYear;
  return true;
}
}  // namespace testscores
