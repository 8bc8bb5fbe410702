#include "grades/transcripts/editing/edit_transcripts_window.h"

#include "grades/transcripts/cumulative/cumulative_link.h"
#include "grades/transcripts/editing/line_editing.h"
#include "grades/transcripts/editing/transcript_sheet.h"
#include "grades/transcripts/official/print_transcripts.h"
#include "grades/transcripts/transcript_lock.h"
#include "platform/alerts.h"
#include "platform/dialogs.h"
#include "session/admin_info.h"
#include "session/read_only.h"
#include "students/student_values.h"
#include "students/windows/student_frame.h"

namespace transcripts {
namespace {
constexpr ItemId lineList = 2601, deleteButton = 1061, printButton = 1062, nameLabel = 2701, numberLabel = 2702,
                 readOnlyLabel = 2703, gradeLabel = 2704;

class EditTranscriptsWindow : public StudentFrame {
 public:
  EditTranscriptsWindow(TranscriptTables tables, bool readOnly)
      : StudentFrame({.id = 236, .sizeSlot = 14, .grades = 2705}),
        tables_(std::move(tables)),
        sheet_(
            lineList, tables_, [this] { readTables(); }, readOnly) {
    ReadOnly_Show(readOnlyLabel, ReadOnly_ByRight(Right::Grades, "transcripts"));
  }

 private:
  void showMore() override { DlgItem_Enable(deleteButton, sheet_.canDelete()); }

  bool accept(ItemId hit) override {
    const bool accepted = sheet_.accept(hit);
    tellRenamed();
    return accepted;
  }

  Then handle(ItemId hit) override {
    if (hit == deleteButton) sheet_.deleteLine();
    if (hit == printButton) print();
    return Then::Stay;
  }

  void showHead(const StudentSummaryRecord& student) override {
    DlgItem_SetTextNoFocus(nameLabel, FormatStudentName_Full(student));
    DlgItem_SetTextNoFocus(numberLabel, std::to_string(student.StudentID));
    DlgItem_SetTextNoFocus(gradeLabel, GradeCodeText(student.Grade));
  }

  bool show() override {
    sheet_.show(recordNumber(), stored_ = {});  // otherwise readTables() reports lines that the user has dropped
    std::optional<StudentTranscript> read = readLatest();
    if (!read) return false;
    sheet_.show(recordNumber(), stored_ = std::move(*read));
    return true;
  }

  std::optional<StudentTranscript> readStored() const {
    const std::optional<StudentTranscript> read = loadStudentTranscript(tables_, student().StuRefNum);
    return read ? std::optional(withoutEmptyLines(*read)) : std::nullopt;
  }

  // Other users change courses and grades too. Typed lines keep their numbers.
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
    if (*latest != stored_) sheet_.show(recordNumber(), stored_ = *latest);
    PrintTranscriptFromWindow(recordNumber(), sheet_.transcript());
  }

  bool tellRenamed() {  // false: there was nothing to tell
    if (renamed_.empty()) return false;
    WarningBox("Someone else has changed the transcript courses or grades since you typed these lines:\n" +
               std::exchange(renamed_, "") + "\n\nThe lines have not been saved. Please check them first.");
    return true;
  }

  bool changed() const override { return sheet_.isTyping() || sheet_.transcript() != stored_; }

  bool save() override {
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
      RefreshCumsIfLinked(tables_, recordNumber());
    }
    if (tellRenamed()) sheet_.tidy();
    return saved.has_value();
  }

  TranscriptTables tables_;
  std::string renamed_;  // typed lines whose course or grade another user has renamed: not told yet
  StudentTranscript stored_;
  TranscriptSheet sheet_;
};
}  // namespace
}  // namespace transcripts

void OpenEditTranscripts() {
  if (!MayRead(Right::Grades) || !ReadAdminInfo_AllBuildings()) return;
  if (auto tables = TranscriptTables::loadForStudents())
    transcripts::EditTranscriptsWindow(std::move(*tables), !MayChange(Right::Grades)).run();
}
