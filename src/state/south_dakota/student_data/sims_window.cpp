// Window: what South Dakota asks about a student beyond the general data: the status, and some codes.
#include <algorithm>

#include "attendance/end_of_year_day.h"
#include "platform/typed_number.h"
#include "session/codes/code_items.h"
#include "session/codes/entry_codes.h"
#include "session/codes/language_codes.h"
#include "session/codes/south_dakota_codes.h"
#include "session/draft.h"
#include "sql/tables/join_students.h"
#include "state/sensitive_field.h"
#include "state/south_dakota/sims_data.h"
#include "state/south_dakota/special_education.h"
#include "state/student_heading.h"
#include "students/records/student_change.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace sims {
namespace {
constexpr ItemId lepItem = 1001, specialEducationItem = 1062, languageItem = 1103, startItem = 1111, endItem = 1112,
                 exitItem = 1116, lastStatusItem = 1118, endDateItem = 2503, noStatusItem = 2504, gradeItem = 2713,
                 readOnlyItem = 2715;

struct Record : Summary, General, SimsRow {
  bool hasStatus = false;
  bool operator==(const Record&) const = default;
};

// A typed field. `take` gets the text and returns whether it is accepted.
Field<Record> typedField(ItemId item, int longest, std::function<std::string(const Record&)> text,
                         std::function<bool(Record&, std::string)> take, std::string refused) {
  return {.item = item,
          .show = [=](const Record& r) { FieldText_Show(item, text(r), longest); },
          .take = [=](Record& r) { return take(r, Str_Trim(DlgItem_GetText(item))); },
          .refused = std::move(refused),
          .typed = true};
}

std::optional<std::string> dateFrom(std::string typed) {
  Seconds1904 date = 0;
  if (Date_FromField(typed, {CurrentSchoolYear}, date) > Typed::Valid) return {};
  return Date_ToText(date);
}

// A date up to the first day of school means the day the student came, so students who came later can't have it.
Field<Record> startDateField(const SchoolCalendar& calendar) {
  const auto take = [&calendar](Record& r, std::string typed) {
    General wanted;
    const std::optional<std::string> date = dateFrom(std::move(typed));
    if (!date) return false;
    wanted.SD_StatusStartDate = *date;
    const std::string start = startDateOf(wanted, SimsRow(r), calendar);
    if (!date->empty() && start != *date) return false;
    r.SD_StatusStartDate = start;
    return true;
  };
  Field<Record> field = typedField(
      startItem, 10, [](auto& r) { return r.SD_StatusStartDate.str(); }, take, "");
  field.why = [] {
    return dateFrom(Str_Trim(DlgItem_GetText(startItem)))
               ? "In attendance, this student came later than that.  The status must start on the day of entry.  "
                 "Please use the Edit Attendance screen to change it."
               : "Enter a date as month/day/year, such as 9/15/17.";
  };
  return field;
}

std::optional<int> dayFrom(const std::string& typed, const SchoolCalendar& calendar) {
  if (const std::optional<int> day = Num_FromTyped(typed, {0, SchoolDayCount})) return day;
  const Seconds1904 date = Date_FromTyped(typed, CurrentSchoolYear).value_or(0);
  const int day = calendar.onOrAfter(date);
  return date && calendar.date(day) == date ? std::optional(day) : std::nullopt;
}

Field<Record> endDayField(const SchoolCalendar& calendar) {
  const auto take = [&calendar](Record& r, const std::string& typed) {
    const std::optional<int> day = dayFrom(typed, calendar);
    if (day) r.StatusEndDate = static_cast<std::int16_t>(*day);
    return day.has_value();
  };
  return typedField(
      endItem, 10, [](auto& r) { return num(r.StatusEndDate); }, take,
      "Enter the number of a school day, up to 255, or its date, such as 5/25/18.");
}

bool takeExitCode(Record& r, const std::string& typed) {
  constexpr int highest = 23;
  const bool none = typed.empty() || typed[0] == 'N' || typed[0] == 'n';
  const std::optional<int> code = none ? 0 : Num_FromTyped(typed, {0, 99});
  if (!code || (*code > highest && std::ranges::count(WithdrawalCode().rows, *code, &CodeRow::code) == 0)) return false;
  r.StatusEndCode = static_cast<std::uint8_t>(*code);
  return true;
}

Field<Record> daysField(ItemId item, std::int16_t SimsRow::*days) { return Field_Tenths(item, days, {0, 32650}); }

std::vector<Field<Record>> fieldsOfWindow(const SchoolCalendar& calendar) {
  constexpr int highestDistrict = 99999;
  return {startDateField(calendar),
          endDayField(calendar),
          Field_Number(1113, &General::ResidentDistrict, 0, highestDistrict),
          Field_Number(1114, &General::AttendingDistrict, 0, highestDistrict),
          Field_Number(1115, &SimsRow::PercentEnrolled, 0, 999),
          typedField(
              exitItem, 2, [](auto& r) { return r.StatusEndCode ? num(r.StatusEndCode) : "N"; }, takeExitCode,
              "Enter an exit code from 1 to 23 or one that Drop Student offers, or N for none."),
          daysField(1117, &SimsRow::DaysAttended),
          daysField(1118, &SimsRow::MembershipDays),
          Field_Code(2701, &Summary::Race, Race_SD),
          Field_Sensitive(Field_Code(2709, &General::MN_EconomicIndicator, MealEligibility_SD)),
          Field_Code(2710, &General::IA_GradFollowupLocation, GraduateStatus_SD),
          Field_Code(2711, &General::SD_EnrollmentStatus, EnrollmentStatus_SD),
          Field_Number(1104, &Summary::County, 0, 99),
          Field_Check(lepItem, &Summary::LepPart),
          typedField(
              languageItem, 2, [](auto& r) { return LanguageLettersOfStudent(r); },
              [](auto& r, const std::string& typed) { return SetStudentLanguageFromLetters(typed, r); },
              "Enter the two letters of a language, such as ES, or nothing.")
              .when([](auto& r) { return r.LepPart != 0; })};
}

std::optional<Record> read(int recordNumber, bool lock, const SchoolCalendar& calendar) {
  Record r;
  if (ReadStudentRecord_Whole(recordNumber, lock, r, r) == Access::Failed) return {};
  if (const std::string why = WhyGone(r); !why.empty()) {
    WarningBox(why);
    return {};
  }
  SqlErrorList e;
  std::optional<SimsRow> status;
  if (!SqlSucceededOrTold(SqlFetchByStuRefNum_Sims(e, status, r.StuRefNum, lock), e, "Error reading to SDSIMS table."))
    return {};
  static_cast<SimsRow&>(r) = status.value_or(SimsRow{});
  r.hasStatus = status.has_value();
  r.Race = static_cast<std::uint8_t>(RaceOrWhite(r));
  r.SD_StatusStartDate = startDateOf(r, status, calendar);
  return r;
}

bool write(int recordNumber, const SchoolCalendar& calendar, Record r) {
  if (r.hasStatus && r.SD_StatusStartDate.view() == startDateOf({}, SimsRow(r), calendar)) r.SD_StatusStartDate = "";
  SqlErrorList e;
  return WriteStudentRecord_Summary(recordNumber, r) && WriteStudentRecord_GeneralData(recordNumber, r) &&
         (!r.hasStatus ||
          SqlSucceededOrTold(SqlWriteStudent_Sims(e, r.StuRefNum, SimsRow(r)), e, "Error writing to SDSIMS table."));
}

Record join(const Record& latest, const Record& stored, const Record& now, Overlap& both) {
  Record joined = JoinStudents(latest, stored, now, both);
  static_cast<SimsRow&>(joined) = JoinSimsRows(latest, stored, now, both);
  joined.hasStatus = latest.hasStatus;  // only Set-up Student Data changes this
  return joined;
}

Draft<Record>::Kind kindOf(int recordNumber, const SchoolCalendar& calendar) {
  return {.what = "this student",
          .right = Right::StateReporting,
          .tables = {&names::Students},
          .key = recordNumber,
          .row = StudentRow(recordNumber),
          .read = [=, &calendar](bool lock) { return read(recordNumber, lock, calendar); },
          .write = [=, &calendar](auto& now, auto&) { return write(recordNumber, calendar, now); },
          .join = join};
}

class Window : public StudentFrame {
 public:
  explicit Window(const SchoolCalendar& calendar)
      : StudentFrame({.id = 249, .grades = 2712, .save = 1061, .readOnly = readOnlyItem}), calendar_(calendar) {}

 private:
  void showHead(const StudentSummaryRecord& student) override {
    ShowStudentHeading(student, "*Not Included in State Rpt");
    DlgItem_SetText(gradeItem, GradeCodeText(student.Grade));
  }

  bool show() override {
    student_.emplace(kindOf(recordNumber(), calendar_));
    if (!student_->open()) return false;
    student_->showAccess(readOnlyItem);
    showRecord();
    return true;
  }

  void showRecord() {
    const Record& now = student_->now;
    showHead(now);
    fields_.Replace(now);
    for (ItemId item = startItem; item <= lastStatusItem; ++item) DlgItem_Enable(item, now.hasStatus);
    DlgItem_SetText(noStatusItem, now.hasStatus ? "" : "This student has no status yet: use Set-up Student Data.");
  }

  void showMore() override {
    const std::optional<int> day = dayFrom(Str_Trim(DlgItem_GetText(endItem)), calendar_);
    SetDayNameItemText(day.value_or(0), endDateItem, calendar_);
  }

  bool changed() const override { return fields_.IsTyping() || student_->changed(); }

  bool accept(ItemId hit) override {
    const bool accepted = fields_.Accept(hit, student_->now);
    const bool isTaken = !changed() || student_->take();
    if (!isTaken) showRecord();
    return accepted && isTaken;
  }

  bool save() override {
    const bool isStored = student_->save();
    showRecord();
    return isStored;
  }

  Then handle(ItemId hit) override {
    if (hit != specialEducationItem || (!student_->held() && !student_->openToChange())) return Then::Stay;
    SpecialEducationDialog(student_->now, student_->now, student_->whyReadOnly());
    showRecord();
    return Then::Stay;
  }

  const SchoolCalendar& calendar_;
  Fields<Record> fields_{fieldsOfWindow(calendar_)};
  std::optional<Draft<Record>> student_;
};
}  // namespace
}  // namespace sims

void OpenSIMSStudentWindow_SD() {
  if (!MayRead(Right::StateReporting)) return;
  if (const auto calendar = SchoolCalendar::load()) sims::Window(*calendar).run();
}
