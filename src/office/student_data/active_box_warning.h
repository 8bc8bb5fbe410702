#pragma once
// Window: the box "Active" changes no attendance.

// Call after a save that changed the box. Tells the user if attendance says otherwise, and which command changes it.
void WarnIfAttendanceDiffers(int recordNumber);
