#include "grades/transcripts/editing/edit_transcripts_window.h"

#include "grades/transcripts/cumulative/cumulative_link.h"
#include "grades/transcripts/editing/line_editing.h"
#include "grades/transcripts/editing/transcript_sheet.h"
#include "grades/transcripts/official/print_transcripts.h"
#include "grades/transcripts/transcript_lock.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/admin_info.h"
#include "session/preferences.h"
#include "session/read_only.h"
#include "session/student_index.h"
#include "students/student_values.h"
#include "students/windows/navigator.h"

namespace transcripts {
namespace {
constexpr int form = 236, sizeSlot = 14, gradesWithoutAdults = 7800;
constexpr ItemId lineList = 2601, scrollBar = 2800, findField = 1101, deleteButton = 1061, printButton = 1062,
                 saveButton = 1063, doneButton = OK, nameLabel = 2701, numberLabel = 2702, readOnlyLabel = 2703,
                 gradeLabel = 2704, gradeChoice = 2705;

class EditTranscriptsWindow {
 public:
  EditTranscriptsWindow(TranscriptTables tables, bool readOnly)
      : tables_(std::move(tables)),
        sheet_(
            lineList, tables_, [this] { readTables(); }, readOnly) {
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Grades, "transcripts"));
  }

  void run() {
    if (!students_.Start()) return;
    Win_RememberSize(dialog_, Preferences.WindowGrowth[sizeSlot]);
    Win_Show(dialog_);
    DlgItem_SelectText(findField);
    do {
      DlgItem_Enable(saveButton, changed() || sheet_.isTyping());
      DlgItem_Enable(deleteButton, sheet_.canDelete());
    } while (accept(Dlg_Modal()) == Then::Stay);
  }

 private:
  Then accept(ItemId hit) {
    const bool accepted = sheet_.accept(hit);
    tellRenamed();
    if (!accepted) return Then::Stay;
    if (const Navigator::Did did = students_.Accept(hit); did != Navigator::Nothing)
      return did == Navigator::Close ? Then::Close : Then::Stay;
    if (hit == doneButton) return leave() ? Then::Close : Then::Stay;
    if (hit == deleteButton) sheet_.deleteLine();
    if (hit == printButton) print();
    if (hit == saveButton && save()) {
      sheet_.show(shown_, stored_);
      DlgItem_SelectText(findField);
    }
    return Then::Stay;
  }

  static void showHead(int recordNumber) {
    const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(recordNumber)];
    DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_Full(student));
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(student.StudentID));
    DlgItem_SetTextNoFocus(gradeLabel, GradeCodeText(student.Grade));
  }

  bool show(int recordNumber) {
    showHead(recordNumber);
    shown_ = recordNumber;
    std::optional<StudentTranscript> read = readLatest();
    if (!read) return false;
    stored_ = std::move(*read);
    sheet_.show(shown_, stored_);
    return true;
  }

  std::optional<StudentTranscript> readStored() const {
    const std::optional<StudentTranscript> read = loadStudentTranscript(tables_, StuRefNumOf(shown_));
    return read ? std::optional(withoutEmptyLines(*read)) : std::nullopt;
  }

  // Other desks change courses and grades, too. What is typed keeps its numbers.
  bool readTables() {
    std::optional<TranscriptTables> latest = tables_.latest();
    if (!latest) return false;
    renamed_ += TypedLinesRenamed(tables_, *latest, sheet_.transcript().lines, stored_.lines);
    tables_ = std::move(*latest);
    return true;
  }

  std::optional<StudentTranscript> readLatest() { return readTables() ? readStored() : std::nullopt; }

  void print() {
    const auto latest = changed() ? stored_ : readLatest();
    if (!latest) return;
    if (*latest != stored_) sheet_.show(shown_, stored_ = *latest);
    PrintTranscriptFromWindow(shown_, sheet_.transcript());
  }

  bool tellRenamed() {  // false: there was nothing to tell
    if (renamed_.empty()) return false;
    WarningBox("Someone else has changed the transcript courses or grades since you typed these lines:\n" +
               std::exchange(renamed_, "") + "\n\nThey have not been saved. Please look through them first.");
    return true;
  }

  bool changed() const { return sheet_.transcript() != stored_; }

  bool save() {
    if (!MayChange(Right::Grades)) return false;
    const auto join = [this](const StudentTranscript& latest, Overlap& both) {
      return JoinedWith(latest, stored_, sheet_.transcript(), both);
    };
    const auto write = [this](SqlErrorList& errors, const StudentTranscript& joined, auto&) {
      if (renamed_.empty() && SaveTranscript(joined)) return Rc{0};
      AddProgramErrorToErrorList(errors, SqlDeclined);
      return Rc{-1};
    };
    const auto saved = SaveJoined(
        {&names::Lock_Transcript}, [this] { return readLatest(); }, join, write, "this student's transcript", "");
    if (saved) {
      stored_ = readStored().value_or(*saved);
      RefreshCumsIfLinked(tables_, shown_);
    }
    if (tellRenamed()) sheet_.tidy();
    return saved.has_value();
  }

  bool leave() {
    if (!sheet_.accept(scrollBar)) return false;  // the bar can be dragged while a cell is open
    const std::string name = FormatStudentName_LastFirst(MemoryList[static_cast<std::size_t>(shown_)]);
    if (AskSaveChanges(changed(), [this] { return save(); }, {.whose = name}) == Leaving::Stay) return false;
    sheet_.show(shown_, stored_);
    return true;
  }

  TranscriptTables tables_;
  std::string renamed_;  // typed lines, when another desk has renamed their course or grade: not told yet
  DlgScope dialog_{form};
  int shown_ = 0;  // record number
  StudentTranscript stored_;
  TranscriptSheet sheet_;
  StudentNavigator students_{{.leave = [this] { return leave(); },
                              .preview = showHead,
                              .show = [this](int recordNumber) { return show(recordNumber); }},
                             gradeChoice,
                             gradesWithoutAdults,
                             findField,
                             scrollBar};
};
}  // namespace
}  // namespace transcripts

void OpenEditTranscripts() {
  if (!MayRead(Right::Grades) || !ReadAdminInfo_AllBuildings()) return;
  if (auto tables = TranscriptTables::loadForStudents())
    transcripts::EditTranscriptsWindow(std::move(*tables), !MayChange(Right::Grades)).run();
}
