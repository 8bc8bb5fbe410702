#include "platform/alert_catalogue.h"

#include <map>

namespace {
// clang-format off
constexpr AlertButton notice[]         = {{1, "OK", true, true}};
constexpr AlertButton okOrCancel[]     = {{1, "OK", true}, {2, "Cancel", false, true}};
constexpr AlertButton ask[]            = {{1, "&Yes", true}, {2, "&No"}};
constexpr AlertButton askNoFirst[]     = {{1, "&Yes"}, {2, "&No", true}};
constexpr AlertButton confirmNoFirst[] = {{2, "&Yes"}, {1, "&No", true}};
constexpr AlertButton save[]           = {{1, "&Yes", true}, {3, "&No"}, {2, "Cancel", false, true}};
constexpr AlertButton saveNoCancel[]   = {{1, "&Yes", true}, {3, "&No"}};

const std::map<int, AlertText> catalogue = {
    {6, {ask, "Discard changes made to ^0?"}},
    {9, {save, "Save changes?"}},
    {11, {saveNoCancel, "Save changes?"}},
    {12, {notice, "^0\n^1\n\n^2"}},
    {13, {confirmNoFirst, "This option will modify student schedules and is irreversible.\n\nDrop courses?"}},
    {14, {save, "^0"}},
    {15, {notice, "This option is projected to be available in early 2012."}},
    {20, {notice, "Grades on the disk did not match office grades for the students listed.\n\n"
                  "Student grades have been updated to match the office."}},
    {144, {confirmNoFirst, "You are about to remove the 'hot link' between the cumulative data in the transcripts and the "
                           "rest of the QEL data.\n\n"
                           "This will make cumulative totals throughout the program 'blind' to changes in the transcript "
                           "folder.\n\nThis is generally not advised.\n\nDo you want to undo the Transcript Linker?"}},
    {182, {askNoFirst, "Changing student reference numbers will have far-reaching effects.  \n\n"
                       "This is generally not advised.  \n\n"
                       "To change student reference numbers you must call QEL for a password.  \n\n"
                       "Do you want to change student reference numbers?"}},
    {228, {askNoFirst, "A report settings file with this name already exists.  \n\n"
                       "Do you want to replace it with your new file?"}},
    {444, {notice, "You currently have read-only privileges for this data.\n\nThe data file will not be updated."}},
    {467, {notice, "The students listed were not found in next year's database.\n\n"
                   "Consequently no credits or grade points were transferred for these students."}},
    {470, {confirmNoFirst, "This action is irreversible.\n\nDelete ^0?"}},
    {484, {notice, "The student names listed were not found as actual students in your database.\n\n"
                   "Consequently no records were imported for these students."}},
    {490, {ask, "^0\n\nDo you want to edit the data?"}},
    {491, {confirmNoFirst, "This action erases all current attendance for this student.\n\nClear the attendance?"}},
    {494, {confirmNoFirst, "This action modifies the attendance for all days.\n\nFill the attendance?"}},
    {495, {save, "A disk copy of the scheduling aid work file already exists.  This file can be used to resume the last "
                 "scheduling aid session or can be ignored to begin a new session.\n\n"
                 "Do you wish to retrieve the work file?"}},
    {499, {notice, "The student names listed were in the import file but not in your database.  "
                   "Nothing was done with these non-matching records."}},
    {506, {notice, "^0"}},
    {510, {askNoFirst, "There are ^0 study lists to be printed.  Do you still want to print them?"}},
    {514, {ask, "Unable to locate the ^0 data file.\n\nDo you wish to create a new data file now?"}},
    {536, {confirmNoFirst, "^0 grades for ^1!\n\nAre you sure you want to schedule ^2 into classes for ^1?"}},
    {548, {okOrCancel, "^0"}},
    {609, {confirmNoFirst, "Deleting a transaction will affect the student's current balance.  \n\n"
                           "Are you sure you want to delete this transaction?"}},
    {610, {askNoFirst, "Some Lunch Transactions have already been entered for the year.  \n\n"
                       "Are you sure you want to change this information now?"}},
    {613, {askNoFirst, "^0"}},
    {615, {askNoFirst, "^0"}},
    {617, {askNoFirst, "^0"}},
    {642, {confirmNoFirst, "Undeleting a transaction will affect the student's current balance.  \n\n"
                           "Are you sure you want to undelete this transaction?"}},
    {712, {notice, "The student names listed had transactions for the specified pricing group but they are in a grade "
                   "level outside of the pricing group."}},
    {1583, {confirmNoFirst, "The conversion of the student contact data is marked as completed, but its contact data "
                            "can't be read.\n\n"
                            "Please press No, unless QEL support staff tell you otherwise. This message will then come "
                            "back at the next start.\n\nDo you want to proceed with the conversion process?"}},
};
// clang-format on
}  // namespace

const AlertText* Alert_Find(int id) {
  const auto it = catalogue.find(id);
  return it == catalogue.end() ? nullptr : &it->second;
}

std::string Alert_Compose(std::string_view text, std::span<const std::string> params) {
  std::string composed;  // in one pass: a name may hold "^1"
  for (std::size_t i = 0; i < text.size(); ++i) {
    const std::size_t n = text[i] == '^' && i + 1 < text.size() ? text[i + 1] - '0' : params.size();
    if (n < params.size())
      composed += params[n], ++i;
    else
      composed += text[i];
  }
  return composed;
}
