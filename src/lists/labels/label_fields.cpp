#include <algorithm>

#include "lists/labels/label_definition.h"
#include "session/codes/iowa_codes.h"
#include "session/session.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace {
using namespace lists;
using Summary = StudentSummaryRecord;
using General = GeneralStudentRow;

struct OfferedIn {
  std::vector<int> states;  // none: all
  std::vector<int> fields;
};
const OfferedIn offeredIn[] = {
    {{}, {3,   5,   6,   7,   8,   9,   13,  18,  29,  30,  31,  32,  34,  35,  36,  52,
          54,  56,  57,  61,  65,  66,  68,  92,  93,  98,  107, 108, 114, 115, 116, 117,
          118, 119, 130, 132, 133, 134, 135, 137, 138, 139, 141, 142, 143, 206, 444}},
    {{Minnesota, SouthDakota, Wisconsin, Nebraska}, {0, 4, 53, 96}},
    {{Minnesota, SouthDakota, Wisconsin}, {10}},
    {{Minnesota}, {11, 78}},
    {{Minnesota, SouthDakota, Iowa, Wisconsin}, {17}},
    {{Iowa, Wisconsin, Nebraska}, {24, 59}},
    {{Minnesota, SouthDakota}, {58}},
    {{SouthDakota, Iowa, Nebraska}, {81, 83}},
    {{Minnesota, SouthDakota, Nebraska}, {91}},
    {{Wisconsin}, {131}},
    {{Iowa}, {2, 12, 37, 51, 86, 89, 97, 136, 140, 193, 194, 195, 196, 201, 205, 210, 224, 245, 246}}};

std::vector<int> offeredFields(const FieldCatalogue& fields, int customFields) {
  constexpr int firstRace = 70, lastRace = 75;
  std::vector<int> offered;
  for (const auto& [states, ids] : offeredIn)
    if (states.empty() || std::ranges::count(states, StateSelector))
      offered.insert(offered.end(), ids.begin(), ids.end());
  for (int id = 0; id < NumListFields; ++id) {
    const bool isRace = id >= firstRace && id <= lastRace && ListFieldAppliesToState(id);
    const bool isCustom = IsCustomField(id) && id - FieldId::FirstCustom < customFields;
    if (isRace || isCustom || (fields[id].of && IsContact(*fields[id].of))) offered.push_back(id);
  }
  std::ranges::sort(offered);
  return offered;
}

FieldValue numberOrDot(Integer stored) {
  return number(stored).shownAs({stored.rows, [=](const RowView& view) {
                                   return stored(view) ? std::to_string(stored(view)) : std::string(".");
                                 }});
}

std::string nameWithMiddle(const Summary& student) { return Str_TrimTrailing(FormatStudentName_LastFirstM(student)); }

void showAsOnLabels(FieldCatalogue& fields) {
  fields[FieldId::FullName].value.text = nameWithMiddle;
  fields[51].value =
      number(&General::PreschoolStandards).shownAs(descOf(PKProgramStandards_IA, &General::PreschoolStandards));
  fields[224].value = fields[51].value;
  fields[97].value = number(&General::IepValue);
  if (!State_IsMnSdOrNe()) fields[114].value = number(&Summary::LepPart);
  fields[117].value = numberOrDot(&Summary::LepProgram);
  fields[118].value = numberOrDot(&Summary::LepAssessment);
  fields[119].value = numberOrDot(&Summary::LepProfLevel);
  fields[135].value = numberOrDot(&General::Homeless);
  fields[142].value = yesNo(&StudentContactRef::Migrant);
}
}  // namespace

int LinesOfLabelField(int field) {
  if (field == LargePhotoField) return 6;
  return field == SmallPhotoField || field == FieldId::Comment ? 4 : 1;
}

FieldCatalogue BuildLabelFieldList(CustomFieldSet customFields) {
  std::vector<int> lengths;
  for (int entry = 0; entry < std::min(customFields.inUse(), NumCustomListFields); ++entry)
    lengths.push_back(customFields.field(entry).Length);
  FieldCatalogue fields(std::move(customFields));
  for (int id = FieldId::FirstCustom; const int length : lengths) fields[id++].width = length;  // there is no heading
  fields.offered = offeredFields(fields, static_cast<int>(lengths.size()));
  showAsOnLabels(fields);
  return fields;
}
