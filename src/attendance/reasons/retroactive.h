#pragma once
// Turns the period marks of the whole year into day codes once more, by the reasons and cutoffs as they are stored now.

// Ends a transaction that is open. All days change or none; the user is told which, and so is the caller.
bool RunRetroactiveAttendance();
bool MayRunRetroactiveAttendance();
