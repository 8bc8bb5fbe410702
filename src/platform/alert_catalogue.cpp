#include "platform/alert_catalogue.h"

#include <map>

namespace {
// clang-format off
constexpr bool routine = true;
constexpr AlertButton notice[]       = {{Answer::Yes, "OK", true, true}};
constexpr AlertButton okOrCancel[]   = {{Answer::Yes, "OK", true}, {Answer::Cancel, "Cancel", false, true}};
constexpr AlertButton askNoFirst[]   = {{Answer::Yes, "&Yes"}, {Answer::No, "&No", true, true}};
constexpr AlertButton askOrCancel[]  = {{Answer::Yes, "&Yes", true}, {Answer::No, "&No"}, {Answer::Cancel, "Cancel", false, true}};
constexpr AlertButton askCancelFirst[] = {{Answer::Yes, "&Yes"}, {Answer::No, "&No"}, {Answer::Cancel, "Cancel", true, true}};
// Here No does harm: it stores what has just been found wrong.
constexpr AlertButton askToMend[]    = {{Answer::Yes, "&Yes", true, true}, {Answer::No, "&No"}};
// Here No throws away what was typed; Escape goes back to it.
constexpr AlertButton askOrGoBack[]  = {{Answer::Yes, "&Yes", true}, {Answer::No, "&No"}, {Answer::Cancel, nullptr, false, true}};

const std::map<Alert, AlertText> catalogue = {
    {Alert::DiscardChanges, {askNoFirst, "Discard changes made to ^0?"}},
    {Alert::SaveChanges, {askOrCancel, "Save changes?^0", routine}},
    {Alert::SaveChangesNoCancel, {askOrGoBack, "Save changes?", routine}},
    {Alert::ThreeLines, {notice, "^0\n^1\n\n^2"}},
    {Alert::DropCourses, {askNoFirst,
        "This option will modify student schedules and is irreversible.\n\nDrop ^0?"}},
    {Alert::YesNoCancel, {askOrCancel, "^0"}},
    {Alert::YesNoCancelFirst, {askCancelFirst, "^0"}},
    {Alert::UndoTranscriptLinker, {askNoFirst,
        "You are about to remove the 'hot link' between the cumulative data in the transcripts and the "
        "rest of the QEL data.\n\n"
        "This will make cumulative totals throughout the program 'blind' to changes in the transcript "
        "folder.\n\nThis is generally not advised.\n\nDo you want to undo the Transcript Linker?"}},
    {Alert::ChangeReferenceNumbers, {askNoFirst,
        "Changing student reference numbers will have far-reaching effects.  "
        "Contacts, transcripts, health, test scores and custom data stay with the former number.  \n\n"
        "This is generally not advised.  \n\n"
        "To change student reference numbers you must call QEL for a password.  \n\n"
        "Do you want to change student reference numbers?"}},
    {Alert::ReplaceReportSettings, {askNoFirst,
        "A report settings file with this name already exists.  \n\n"
        "Do you want to replace it with your new file?"}},
    {Alert::ReadOnlyRights, {notice,
        "You currently have read-only privileges for this data.\n\nThe data file will not be updated."}},
    {Alert::Delete, {askNoFirst, "This action is irreversible.\n\nDelete ^0?"}},
    {Alert::NamesNotStudents, {notice,
        "The student names listed were not found as actual students in your database.\n\n"
        "Consequently no records were imported for these students."}},
    {Alert::EditTheData, {askToMend, "^0\n\nDo you want to edit the data?"}},
    {Alert::ClearAttendance, {askNoFirst,
        "This action erases all current attendance for this student.\n\nClear the attendance?"}},
    {Alert::FillAttendance, {askNoFirst, "This action modifies the attendance for all days.\n\nFill the attendance?"}},
    {Alert::Notice, {notice, "^0"}},
    {Alert::PrintStudyLists, {askNoFirst, "There are ^0 study lists to be printed.  Do you still want to print them?"}},
    {Alert::ScheduleDespiteGrades, {askNoFirst,
        "^0 grades for ^1!\n\nAre you sure you want to schedule ^2 into classes for ^1?"}},
    {Alert::OkCancel, {okOrCancel, "^0"}},
    {Alert::DeleteTransaction, {askNoFirst,
        "Deleting a transaction will affect the student's current balance.  \n\n"
        "Are you sure you want to delete this transaction?"}},
    {Alert::ChangeDespiteTransactions, {askNoFirst,
        "Some Lunch Transactions have already been entered for the year.  \n\n"
        "Are you sure you want to change this information now?"}},
    {Alert::YesNo, {askNoFirst, "^0"}},
    {Alert::UndeleteTransaction, {askNoFirst,
        "Undeleting a transaction will affect the student's current balance.  \n\n"
        "Are you sure you want to undelete this transaction?"}},
    {Alert::OutsidePricingGroup, {notice,
        "The student names listed had transactions for the specified pricing group but they are in a grade "
        "level outside of the pricing group."}},
    {Alert::Done, {notice, "^0", routine}},
    {Alert::KeepGrades, {askOrCancel,
        "This line has grades from ^0.\n\nKeep them for ^1?  (No: they are deleted.)", routine}},
    {Alert::MoveGrades, {okOrCancel, "This line has grades from ^0.\n\nThey will move to ^1.", routine}},
    {Alert::ReplaceOfficeCode, {askNoFirst, "^0\n\nReplace the office's entry?", routine}},
    {Alert::ChangeMany, {askNoFirst,
        "You are about to ^0\n\nWarning: This action is irreversible.\n\nDo you want to proceed?"}},
};
// clang-format on
}  // namespace

const AlertText* Alert_Find(Alert alert) {
  const auto it = catalogue.find(alert);
  return it == catalogue.end() ? nullptr : &it->second;
}

std::string Alert_Compose(std::string_view text, std::span<const std::string_view> params) {
  constexpr std::size_t places = 3;
  std::string composed;  // in one pass: a name may hold "^1"
  for (std::size_t i = 0; i < text.size(); ++i) {
    const std::size_t n = text[i] == '^' && i + 1 < text.size() ? text[i + 1] - '0' : places;
    if (n < places) {
      if (n < params.size()) composed += params[n];
      ++i;
    } else {
      composed += text[i];
    }
  }
  return composed;
}
