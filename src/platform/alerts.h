#pragma once
// Messages and questions. The texts and buttons of the named ones are in alert_catalogue.cpp.
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/basics.h"

enum class Alert {
  // The caller gives the whole text.
  Notice = 506,
  ThreeLines = 12,
  YesNoCancel = 14,
  YesNoCancelFirst = 16,  // Cancel is the default button
  YesNo = 613,            // No is the default button; 615 and 617 are the same
  OkCancel = 548,

  DiscardChanges = 6,
  SaveChanges = 9,  // ask this one and the next through AskSaveChanges
  SaveChangesNoCancel = 11,
  DropCourses = 13,
  UndoTranscriptLinker = 144,
  ChangeReferenceNumbers = 182,
  ReplaceReportSettings = 228,
  ReadOnlyRights = 444,
  Delete = 470,
  NamesNotStudents = 484,
  EditTheData = 490,
  ClearAttendance = 491,
  FillAttendance = 494,
  PrintStudyLists = 510,
  ScheduleDespiteGrades = 536,
  DeleteTransaction = 609,
  ChangeDespiteTransactions = 610,
  UndeleteTransaction = 642,
  OutsidePricingGroup = 712,
  Done,
  KeepGrades,
  MoveGrades,
  ReplaceOfficeCode,
  ChangeMany,  // "change Lockers to B12 for 261 students in Grade 7."
};

enum class Answer { Yes, No, Cancel };  // the button "OK" is Yes

// These two differ only in their icon. `params` replace ^0, ^1 and ^2 in the alert's text.
Answer Alert_Warning(Alert, std::initializer_list<std::string_view> params = {});
Answer Alert_Question(Alert, std::initializer_list<std::string_view> params = {});
void WarningBox(std::string_view);  // plain text and OK
void DoneBox(std::string_view);     // the same, for messages after each entry: Return closes it right away
// Holds back the two messages above while others wait for the work in its scope. They are shown when it ends.
class TellAfterwards {
 public:
  TellAfterwards();
  ~TellAfterwards();
  TellAfterwards(const TellAfterwards&) = delete;
  TellAfterwards& operator=(const TellAfterwards&) = delete;

 private:
  friend void WarningBox(std::string_view);
  friend void DoneBox(std::string_view);
  static void tell(Alert, std::string_view);
  TellAfterwards* const outer_;
  std::vector<std::pair<Alert, std::string>> told_;
};
std::string Refusal_Text(std::string_view typed, std::string_view why);  // for a typed value, which it quotes
void Sound_Beep();

struct SaveQuestion {
  bool canCancel = true;
  std::string_view whose = {};  // a name shown below the question, which can then always be canceled
};
enum class Leaving {
  Stay,  // canceled, or the save failed: the window keeps its edits
  Saved,
  Unsaved  // nothing was changed, or the user chose not to save
};
// Asks "Save changes?", if there are any, before the user leaves a record or window. `save` returns whether it saved.
[[nodiscard]] Leaving AskSaveChanges(bool changed, const std::function<bool()>& save, SaveQuestion = {});
