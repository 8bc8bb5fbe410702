#include "state/minnesota/student_data/marss_student_window.h"

#include "attendance/end_of_year_day.h"
#include "platform/typed_number.h"
#include "session/codes/language_codes.h"
#include "session/read_only.h"
#include "session/school_data.h"
#include "session/session.h"
#include "session/student_index.h"
#include "state/minnesota/marss_values.h"
#include "state/minnesota/student_data/marss_student.h"
#include "state/minnesota/student_data/status_grid.h"
#include "state/sensitive_field.h"
#include "state/student_heading.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace marss {
namespace {
constexpr int form = 187, gradesMenu = 7800;
constexpr ItemId noHit = 0;  // what is being typed is taken
constexpr ItemId find = 1101, lepDate = 1103, language = 1107, migrant = 1008, saveButton = 1061, grid = 1201,
                 dayName = 2503, languageName = 2513, gradeChoice = 2709, grade = 2710, economicIndicator = 2805,
                 bar = 2806, readOnly = 2715;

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

void showHeading(const StudentSummaryRecord& student) {
  ShowStudentHeading(student, "*Not Included in MARSS");
  DlgItem_SetTextNoFocus(grade, GradeCodeText(student.Grade));
}

class Window {
 public:
  explicit Window(const SchoolCalendar& calendar)
      : calendar_(calendar),
        steps_({.leave = [this] { return leave(); },
                .preview =
                    [](int recordNumber) {
                      showHeading(MemoryList[recordNumber]);
                      ReadOnly_Show(readOnly, "");
                    },
                .show = [this](int recordNumber) { return load(recordNumber); }},
               gradeChoice, gradesMenu, find, bar) {}

  void run() {
    if (!steps_.Start()) return;
    Win_Show(dialog_);
    DlgItem_SelectText(find);
    do showWhatFollows();
    while (handle(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then handle(ItemId hit) {
    if (!accept(hit)) return Then::Stay;
    if (const Navigator::Did did = steps_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (hit == OK && leave()) return Then::Close;
    if (hit == saveButton && save()) DlgItem_SelectText(find);
    return Then::Stay;
  }

  bool load(int recordNumber) {
    student_.emplace(kindOf(recordNumber, attendance_));
    if (!student_->open()) return false;
    student_->showAccess(readOnly);
    show();
    return true;
  }

  bool save() {
    const bool isStored = student_->save();
    show();
    return isStored;
  }

  void show() {
    isTyping_ = false;
    showHeading(student_->now);
    fields_.Replace(student_->now);
    grid_.Show(student_->now.lines);
  }

  void showWhatFollows() const {
    SetDayNameItemText(grid_.dayAtCursor(), dayName, calendar_);
    DlgItem_SetTextNoFocus(languageName, LanguageNameForStudentCode(DlgItem_GetText(language)));
    DlgItem_Enable(lepDate, student_->now.LepPart);
    DlgItem_Enable(saveButton, isChanged());
  }

  bool isChanged() const { return isTyping_ || student_->changed(); }

  // False: a value was refused, or nothing may be changed.
  bool accept(ItemId hit) {
    const DlgEvent::What what = Dlg_Event().what;
    StudentData& now = student_->now;
    const StudentData before = now;
    if (!grid_.Accept(hit)) {
      fields_.Update(now);  // a check box has changed already
      return false;
    }
    now.lines = grid_.lines();
    if (now.lines.size() == before.lines.size()) followLastLine(before.lines.back(), now);
    if (!fields_.Accept(hit, now)) return false;
    if (before.LepPart && !now.LepPart) {
      now.EllPlacementDate = 0;
      fields_.Show(now);
    }
    if (what != DlgEvent::Idle) isTyping_ = what == DlgEvent::Changed && hit != find && hit != noHit;
    if (!isChanged() || student_->take()) return true;
    show();
    return false;
  }

  bool leave() {
    if (!accept(noHit)) return false;
    const std::string name = FormatStudentName_LastFirst(student_->now);
    if (AskSaveChanges(isChanged(), [this] { return save(); }, {.whose = name}) == Leaving::Stay) return false;
    student_->revert();
    return true;
  }

  DlgScope dialog_{form};
  const SchoolCalendar& calendar_;
  Fields<StudentData> fields_{studentFields()};
  AttendanceRec attendance_;
  std::optional<Draft<StudentData>> student_;
  StatusGrid grid_{grid, [this](auto lines) { return firstLineReadAgain(student_->now, attendance_, lines); }};
  bool isTyping_ = false;  // in a cell or field that has not been read yet
  StudentNavigator steps_;
};
}  // namespace
}  // namespace marss

void MarssStudentWin_Open() {
  if (!MayRead(Right::StateReporting)) return;
  UpdateAllMarssStatusLines(false);
  if (!ReadSysInfoSchoolData()) return;
  if (const auto calendar = SchoolCalendar::load()) marss::Window(*calendar).run();
}
