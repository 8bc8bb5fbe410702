#pragma once
// Window: posts teachers' files from the attendance drop folder, the oldest first. A file is deleted once all of it is
// committed and it has not changed for a minute. What is added until then is posted too. A file of which something was
// passed over stays, with ".bad" added to its name.
#include <optional>

#include "platform/files.h"

std::optional<fs::path> AttendanceDropFolder();  // of this workstation
void ChooseAttendanceDropFolder();

void ProcessClassroomAttendance();  // the whole folder
void ClassroomDropFolderPoll();     // for the main loop's idle moments: checks the folder, or posts one file
