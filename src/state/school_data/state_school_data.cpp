#include "state/school_data/state_school_data.h"

#include <algorithm>

#include "attendance/end_of_year_day.h"
#include "grades/transcripts/electronic/optional_fields_dialog.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/nebraska_codes.h"
#include "session/codes/student_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "session/course_table.h"
#include "session/login.h"
#include "state/school_data_dialog.h"
#include "state/south_dakota/sims_data.h"
#include "students/student_values.h"
#include "students/windows/contact_picker.h"

namespace {
using School = SchoolDataRecord;
constexpr ItemId gridItem = 1401, districtItem = 2504;
constexpr int kindergartenGroups = 7;  // KA to KG

// A column of the kindergarten groups.
struct GroupCodes {
  const char* title;
  int width;
  std::int16_t SchoolDataLine::*member;
  const CodeTable& codes;
  std::string (*text)(const CodeList&, int code);
};

std::string description(const CodeList& codes, int code) { return codes.desc(code); }
std::string codeAndDescription(const CodeList& codes, int code) { return codes.text(code) + " " + codes.desc(code); }
std::string instrument(const CodeList& codes, int code) {
  return Fmt("%02d %s", Num_FromText(codes.text(code)), codes.desc(code).c_str());
}

SchoolDataColumn columnOf(const GroupCodes& group) {
  constexpr int menu = 31800;  // filled whenever it opens
  const CodeList& codes = group.codes();
  SchoolDataColumn column = Cell_Menu<SchoolDataRow>(
      {group.title, group.width, Align::Left, [=, &codes](auto& row) { return group.text(codes, row.*group.member); }},
      menu, [=, &codes](SchoolDataRow& row, const std::string& position) {
        row.*group.member = static_cast<std::int16_t>(codes.at(Num_FromText(position)));
        return "";
      });
  column.offer = [=, &codes](const SchoolDataRow& row) {
    std::vector<std::string>& items = Popup_Menu(menu).items;
    items.clear();
    for (const CodeRow& code : codes.rows) items.push_back(group.text(codes, code.code));
    return codes.index(row.*group.member);
  };
  return column;
}

// Iowa, Wisconsin and Nebraska ask what each kindergarten group is.
class GroupsDialog : public SchoolDataDialog {
 public:
  GroupsDialog(int form, Right right, std::vector<GroupCodes> groups, std::string district,
               std::vector<Field<School>> (*fields)() = nullptr)
      : SchoolDataDialog(form, right),
        groups_(std::move(groups)),
        district_(std::move(district)),
        grid_(gridItem, 0, kindergartenGroups, columns()),
        fields_(fields ? fields() : std::vector<Field<School>>()) {}

 protected:
  void Repair(School& school) const override {
    for (SchoolDataLine& line : std::span(school.Lines).first(kindergartenGroups))
      for (const GroupCodes& group : groups_)
        if (!std::ranges::count(group.codes().rows, line.*group.member, &CodeRow::code))
          line.*group.member = static_cast<std::int16_t>(group.codes().standardCode());
  }
  void Show() override {
    DlgItem_SetText(districtItem, district_);
    grid_.Show(data_);
    fields_.Replace(data_);
  }
  bool Accept(ItemId hit) override { return fields_.Accept(hit, data_) && grid_.Accept(hit, data_); }

 private:
  std::vector<SchoolDataColumn> columns() const {
    std::vector<SchoolDataColumn> columns;
    for (const GroupCodes& group : groups_) columns.push_back(columnOf(group));
    return columns;
  }

  std::vector<GroupCodes> groups_;
  std::string district_;
  SchoolDataGrid grid_;
  Fields<School> fields_;
};

// Iowa

Field<School> gpaField(ItemId item, float SchoolDataOfBuilding::*gpa) {
  return {.item = item,
          .show = [=](const School& school) { DlgItem_SetTextNoFocus(item, Fmt("%0.3f", school.*gpa)); },
          .take =
              [=](School& school) {
                const auto thousandths = FieldText_Decimal(item, 3);
                if (thousandths) school.*gpa = static_cast<float>(*thousandths) / 1000;
                return thousandths.has_value();
              },
          .refused = "Enter a grade point average, such as 4.000.",
          .typed = true,
          .joined = FieldText_GoesOn};
}

constexpr ItemId maxGpaItem = 1102, minGpaItem = 1103;

std::vector<Field<School>> iowaFields() {
  return {gpaField(maxGpaItem, &School::MaxGpa), gpaField(minGpaItem, &School::MinGpa),
          Field_Check(1001, &School::IsExcessiveGpa)};
}

std::string FormatTranscriptContact_IA(std::uint32_t famRefNum) {
  constexpr int workPhone = 20;
  if (famRefNum == 0) return "No contact specified";
  ContactRecord contact;
  ReadContact(famRefNum, false, contact);
  return Fmt("Name: %s\nTitle: %s\nPhone: %s", FormatContactName(contact).c_str(),
             GetContactPhoneDescriptionOfKind(contact, workPhone).c_str(),
             GetContactPhoneOfKind(contact, workPhone).c_str());
}

class IowaEditSchoolDataDialog : public GroupsDialog {
 public:
  IowaEditSchoolDataDialog()
      : GroupsDialog(
            512, Right::StudentGeneralData,
            {{"Grade Level", 16, &SchoolDataLine::SchoolGradeData01, KGGroupCode, description},
             {"KG Literary Assessment", 0, &SchoolDataLine::SchoolGradeData02, KGLiteracyAssessment_IA, instrument}},
            DistrictNumberText, iowaFields) {}

 private:
  static constexpr ItemId selectContactItem = 1062, optionalFieldsItem = 1063, contactItem = 2704;

  void Show() override {
    GroupsDialog::Show();
    showContact();
  }
  bool IsSound() const override {
    if (data_.MaxGpa >= data_.MinGpa) return true;
    DlgItem_Refuse(maxGpaItem, Fmt("The Maximum GPA must not be below the Minimum GPA, %0.3f.", data_.MinGpa));
    return false;
  }
  bool Accept(ItemId hit) override {
    if (!GroupsDialog::Accept(hit)) return false;
    if (std::uint32_t chosen = 0; hit == selectContactItem && SelectAContactDialog("", chosen)) {
      data_.TranscriptContactRef = chosen;
      showContact();
    }
    if (auto optional = data_.IsOptionalChecked;
        hit == optionalFieldsItem && ETranscriptsOptionalFieldsDialog(optional))
      data_.IsOptionalChecked = optional;
    return true;
  }
  void showContact() const { DlgItem_SetText(contactItem, FormatTranscriptContact_IA(data_.TranscriptContactRef)); }
};

// Wisconsin

std::vector<Field<School>> wisconsinFields() {
  return {Field_Date(1102, &School::ThirdFridayDate, {CurrentSchoolYear}),
          Field_Choice(2704, &School::GradeScale, {GradingScaleNames.begin(), GradingScaleNames.end()}, 0)};
}

GroupsDialog WisconsinEditSchoolDataDialog() {
  return {511,
          Right::StateReporting,
          {{"Grade Level", 28, &SchoolDataLine::SchoolGradeData01, KGGroupCode, codeAndDescription},
           {"Program Schedule", 0, &SchoolDataLine::SchoolGradeData02, KGProgram_WI, codeAndDescription}},
          DistrictNumberText + " / " + DistrictTypeText,
          wisconsinFields};
}

// Nebraska

GroupsDialog NebraskaEditSchoolDataDialog() {
  return {552,
          Right::StudentGeneralData,
          {{"Grade Level", 0, &SchoolDataLine::SchoolGradeData01, KGGroupCode, description}},
          GetStateDistrictCode_NE()};
}

// South Dakota, whose Spring capture day is the End of Year day.

class SimsDialog : public SchoolDataDialog {
 public:
  SimsDialog() : SchoolDataDialog(248, Right::StateReporting) {}

 private:
  struct Values {
    int fall = 0, december = 0, schedule = 0, kindergartenDays = 0, otherDays = 0, nonInstructionalDays = 0;
    bool operator==(const Values&) const = default;
  };
  static constexpr IntRange fallDays{1, 50}, decemberDays{25, 85}, schedules{1, 4};
  static constexpr ItemId buildingItem = 2502;

  Field<Values> dayField(ItemId item, ItemId date, int Values::*day, IntRange days) const {
    Combo_Append(item, "0");
    for (int n = days.low; n <= days.high; ++n) Combo_Append(item, std::to_string(n));
    return {.item = item,
            .show =
                [=, this](const Values& values) {
                  Combo_SetSelection(item, values.*day ? values.*day - days.low + 2 : 1);
                  SetDayNameItemText(values.*day, date, calendar());
                },
            .take =
                [=, this](Values& values) {
                  const int position = Combo_GetSelection(item);
                  values.*day = position > 1 ? days.low + position - 2 : 0;
                  SetDayNameItemText(values.*day, date, calendar());
                  return true;
                }};
  }
  static Field<Values> countField(ItemId item, int Values::*days) {
    return Field_Number(item, days, 0, SchoolDayCount);
  }

  void Repair(School& school) const override {
    const auto keepWithin = [](auto& value, IntRange range, char instead) {
      if (!InRanges({&range, 1}, value)) value = instead;
    };
    keepWithin(sims::fallDay(school), fallDays, 0);
    keepWithin(sims::decemberDay(school), decemberDays, 0);
    keepWithin(sims::kindergartenSchedule(school), schedules, sims::halfDayEveryDay);
  }
  void Show() override {
    DlgItem_SetText(buildingItem, LoggedInBuildingText);
    DlgItem_SetText(districtItem, StateDistrictNumberText);
    values_ = {sims::fallDay(data_),          sims::decemberDay(data_), sims::kindergartenSchedule(data_),
               sims::kindergartenDays(data_), sims::otherDays(data_),   sims::nonInstructionalDays(data_)};
    fields_.Replace(values_);
  }
  bool Accept(ItemId hit) override {
    if (!fields_.Accept(hit, values_)) return false;
    sims::fallDay(data_) = static_cast<std::int16_t>(values_.fall);
    sims::decemberDay(data_) = static_cast<std::int16_t>(values_.december);
    sims::kindergartenSchedule(data_) = static_cast<char>(values_.schedule);
    sims::kindergartenDays(data_) = static_cast<std::int16_t>(values_.kindergartenDays);
    sims::otherDays(data_) = static_cast<std::int16_t>(values_.otherDays);
    sims::nonInstructionalDays(data_) = static_cast<std::int16_t>(values_.nonInstructionalDays);
    return true;
  }

  Values values_;
  Fields<Values> fields_{
      {dayField(2702, 2506, &Values::fall, fallDays), dayField(2703, 2507, &Values::december, decemberDays),
       Field_Choice(2704, &Values::schedule,
                    {"Half day every day", "Full day every day", "Full day every Other day", "Full day half Year"}),
       countField(1101, &Values::kindergartenDays), countField(1102, &Values::otherDays),
       countField(1103, &Values::nonInstructionalDays)}};
};
}  // namespace

bool HasSchoolDataInEditMenu() {
  return StateSelector == Iowa || StateSelector == Wisconsin || StateSelector == Nebraska;
}

void EditSchoolDataCommand() {
  if (StateSelector == Iowa) IowaEditSchoolDataDialog().Run();
  if (StateSelector == Wisconsin) WisconsinEditSchoolDataDialog().Run();
  if (StateSelector != Nebraska) return;
  if (!Login_IsOneSchool())  // nothing reads the district's own copy
    return WarningBox("Each building has its own school data. Open that building to edit them.");
  NebraskaEditSchoolDataDialog().Run();
}

void SIMSEditSchoolDataDialog_SD() { SimsDialog().Run(); }
