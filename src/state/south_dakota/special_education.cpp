#include "state/south_dakota/special_education.h"

#include <set>

#include "session/codes/code_items.h"
#include "session/codes/south_dakota_codes.h"
#include "session/read_only.h"
#include "state/student_heading.h"
#include "students/student_values.h"

namespace {
constexpr int form = 250, multipleDisabilities = 6;  // the primary disability 0530
constexpr ItemId firstField = 1101, transportation = 1110, assistiveTechnology = 1112, readOnly = 2715;

struct Student : StudentSummaryRecord, GeneralStudentRow {
  bool operator==(const Student&) const = default;
};
using General = GeneralStudentRow;

struct Item {
  ItemId item;
  std::int16_t General::*member;
};
constexpr Item services[] = {{1101, &General::SD_OccupationalTherapy},   {1102, &General::SD_PhysicalTherapy},
                             {1103, &General::SD_PsychologicalTherapy},  {1104, &General::SD_CounselingServices},
                             {1105, &General::SD_SocialWorkServices},    {1106, &General::SD_AudiologicalServices},
                             {1107, &General::SD_RecreationalTherapy},   {1108, &General::SD_SchoolHealthServices},
                             {1109, &General::SD_SpeechLanguageTherapy}, {1111, &General::SD_OtherTherapyServices},
                             {1113, &General::SD_OrientationAndMobility}};
constexpr Item disabilities[] = {{2711, &General::SD_MultipleDisability1},
                                 {2712, &General::SD_MultipleDisability2},
                                 {2713, &General::SD_MultipleDisability3},
                                 {2718, &General::SD_MultipleDisability4},
                                 {2719, &General::SD_MultipleDisability5}};

char typedLetter(ItemId item) { return Str_UpperCopy(DlgItem_GetText(item)).c_str()[0]; }  // 0: none

Field<General> transportationLetter() {
  return {.item = transportation,
          .show =
              [](const General& general) {
                const auto letter = static_cast<char>(general.SD_Transportation);
                FieldText_Show(transportation, letter ? std::string(1, letter) : "", 1);
              },
          .take =
              [](General& general) {
                if (const char letter = typedLetter(transportation))
                  general.SD_Transportation = static_cast<unsigned char>(letter);
                return true;
              },
          .typed = true};
}

Field<General> assistiveTechnologyLetter() {
  return {.item = assistiveTechnology,
          .show =
              [](const General& general) {
                FieldText_Show(assistiveTechnology, general.SD_AssistedTechServices ? "Y" : "N", 3);
              },
          .take =
              [](General& general) {
                const std::string typed = Str_UpperCopy(DlgItem_GetText(assistiveTechnology));
                const bool isYes = typed == "Y" || typed == "YES";
                if (!isYes && !std::string_view("NO").starts_with(typed)) return false;  // a blank is N
                general.SD_AssistedTechServices = isYes;
                return true;
              },
          .refused = "Enter Y or N.",
          .typed = true};
}

std::vector<Field<Student>> studentFields() {
  std::vector<Field<Student>> fields{transportationLetter(), assistiveTechnologyLetter(),
                                     Field_Code(2701, &General::MN_SpecialEdEvalSetting, SpEdCategory_SD),
                                     Field_Code(2710, &General::SD_InstPgmType, InstructionalProgram_SD),
                                     Field_Code(2709, &StudentSummaryRecord::PrimaryDisability, PrimaryDisability_SD)};
  for (const Item& service : services) fields.push_back(Field_Tenths(service.item, service.member, {0, 999}));
  for (const auto& [item, member] : disabilities) fields.push_back(Field_Code(item, member, MultipleDisability_SD));
  return fields;
}

// The multiple disabilities depend on the primary one, and each on the one before it.
void clearDependants(const Student& before, Student& now) {
  bool clears = before.PrimaryDisability == multipleDisabilities && now.PrimaryDisability != multipleDisabilities;
  for (const auto& [item, member] : disabilities) {
    if (clears) now.*member = 0;
    clears = clears || (before.*member && !(now.*member));
  }
}

void enableDisabilities(const Student& student) {
  bool follows = student.PrimaryDisability == multipleDisabilities;
  for (const auto& [item, member] : disabilities) {
    DlgItem_Enable(item, follows || student.*member);
    follows = student.*member != 0;
  }
}

bool isComplete(const Student& student) {
  if (student.PrimaryDisability != multipleDisabilities) return true;
  std::size_t chosen = 0;
  std::set<int> different;
  for (const auto& [item, member] : disabilities) {
    if (!(student.*member)) continue;
    ++chosen;
    different.insert(student.*member);
  }
  if (chosen >= 2 && different.size() == chosen) return true;
  WarningBox(chosen < 2 ? "If Primary Disability is 0530, then at least two multiple disabilities must be selected."
                        : "There are duplicate multiple disabilities selected.");
  return false;
}
}  // namespace

void SpecialEducationDialog(StudentSummaryRecord& summary, GeneralStudentRow& general, const std::string& whyReadOnly) {
  const bool held = whyReadOnly.empty();
  const DlgScope dialog(form);
  Win_SetTitle(dialog, "Special Education for " + FormatStudentName_LastFirst(summary));
  ReadOnly_Show(readOnly, whyReadOnly);
  ShowStudentHeading(summary, "*Not Included in State Rpt");
  Student student{summary, general};
  Fields<Student> fields(studentFields());
  fields.Show(student);
  enableDisabilities(student);
  Win_Show(dialog);
  DlgItem_SelectText(firstField);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    const Student before = student;
    if (!fields.Accept(hit, student)) continue;
    if (!held && fields.changed) {
      WarningBox(whyReadOnly + "  Your change has not been made.");
      student = before;
      fields.Replace(student);
    } else if (student != before) {
      clearDependants(before, student);
      fields.Update(student);
      enableDisabilities(student);
    }
    if (hit == OK && (!held || isComplete(student))) break;
  }
  summary = student;
  general = student;
}
