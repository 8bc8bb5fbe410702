#include "state/minnesota/student_data/marss_student_window.h"

#include "attendance/end_of_year_day.h"
#include "platform/typed_number.h"
#include "session/codes/language_codes.h"
#include "session/school_data.h"
#include "session/session.h"
#include "state/minnesota/marss_values.h"
#include "state/minnesota/student_data/marss_student.h"
#include "state/minnesota/student_data/status_grid.h"
#include "state/sensitive_field.h"
#include "state/student_heading.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace marss {
namespace {
constexpr ItemId lepDate = 1103, language = 1107, migrant = 1008, grid = 1201, dayName = 2503, languageName = 2513,
                 grade = 2710, economicIndicator = 2805, readOnly = 2715;

Field<GeneralStudentRow> migrantBox() {
  return {.item = migrant,
          .show = [](const GeneralStudentRow& general) { DlgItem_SetCheck(migrant, isMigrant(general)); },
          .take =
              [](GeneralStudentRow& general) {
                const bool checked = DlgItem_GetCheck(migrant);
                if (checked != isMigrant(general)) general.MN_MigrantIndicator = checked ? 'Y' : 'N';
                return true;
              }};
}

Field<GeneralStudentRow> languageCode() {
  const auto code = [](int number) { return Fmt("%03d", number); };  // 000: none
  return {.item = language,
          .show =
              [=](const GeneralStudentRow& general) {
                FieldText_Show(language, code(Num_FromText(general.NativeLanguage)), 3);
              },
          .take =
              [=](GeneralStudentRow& general) {
                const std::optional<int> typed = Num_FromTyped(DlgItem_GetText(language), {0, HighestLanguageCode});
                if (typed) general.NativeLanguage = code(*typed);
                return typed.has_value();
              },
          .refused = LanguageCodesText,
          .typed = true};
}

Field<GeneralStudentRow> economicChoice() {
  return Field_Sensitive(Field_Choice(economicIndicator, &GeneralStudentRow::MN_EconomicIndicator, {"0", "1", "2"}, 0));
}

std::vector<Field<StudentData>> studentFields() {
  using Summary = StudentSummaryRecord;
  return {Field_Check(1001, &Summary::IsGifted),
          Field_Check(1004, &Summary::LepPart),
          Field_Date(lepDate, &Summary::EllPlacementDate, {.year = CurrentSchoolYear},
                     "LEP Date must be mm/dd/yy or mm/dd/yyyy format."),
          migrantBox(),
          Field_Check(1013, &GeneralStudentRow::MN_WardOfState),
          Field_Check(1014, &GeneralStudentRow::MN_IndependentStudy),
          Field_Check(1022, &Summary::IsPseoConcurrent),
          Field_Choice(2800, &Summary::Race, {"1", "2", "3", "4", "5"}),
          economicChoice(),
          languageCode()};
}

class Window : public StudentFrame {
 public:
  explicit Window(const SchoolCalendar& calendar)
      : StudentFrame({.id = 187, .grades = 2709, .bar = 2806, .save = 1061, .readOnly = readOnly}),
        calendar_(calendar) {}

 private:
  void showHead(const StudentSummaryRecord& student) override {
    ShowStudentHeading(student, "*Not Included in MARSS");
    DlgItem_SetTextNoFocus(grade, GradeCodeText(student.Grade));
  }

  bool show() override {
    student_.emplace(kindOf(recordNumber(), attendance_));
    if (!student_->open()) return false;
    student_->showAccess(readOnly);
    showValues();
    return true;
  }

  bool save() override {
    const bool isStored = student_->save();
    showValues();
    return isStored;
  }

  void showValues() {
    showHead(student_->now);
    fields_.Replace(student_->now);
    grid_.Show(student_->now.lines);
  }

  void showMore() override {
    SetDayNameItemText(grid_.dayAtCursor(), dayName, calendar_);
    DlgItem_SetTextNoFocus(languageName, LanguageNameForStudentCode(DlgItem_GetText(language)));
    DlgItem_Enable(lepDate, student_->now.LepPart);
  }

  bool changed() const override { return fields_.IsTyping() || grid_.IsTyping() || student_->changed(); }

  bool accept(ItemId hit) override {
    StudentData& now = student_->now;
    const StudentData before = now;
    if (!grid_.Accept(hit)) {
      fields_.Update(now);  // undoes a click on a check box
      return false;
    }
    now.lines = grid_.lines();
    if (now.lines.size() == before.lines.size()) followLastLine(before.lines.back(), now);
    if (!fields_.Accept(hit, now)) return false;
    if (before.LepPart && !now.LepPart) {
      now.EllPlacementDate = 0;
      fields_.Show(now);
    }
    if (!changed() || student_->take()) return true;
    showValues();
    return false;
  }

  const SchoolCalendar& calendar_;
  Fields<StudentData> fields_{studentFields()};
  AttendanceRec attendance_;
  std::optional<Draft<StudentData>> student_;
  StatusGrid grid_{grid, [this](auto lines) { return firstLineReadAgain(student_->now, attendance_, lines); }};
};
}  // namespace
}  // namespace marss

void MarssStudentWin_Open() {
  if (!MayRead(Right::StateReporting)) return;
  UpdateAllMarssStatusLines(false);
  if (!ReadSysInfoSchoolData()) return;
  if (const auto calendar = SchoolCalendar::load()) marss::Window(*calendar).run();
}
