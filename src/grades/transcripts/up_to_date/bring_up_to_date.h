#pragma once
// Bring Up To Date: copies the open year's courses, grade values and every student's grades into the transcripts, and
// replaces what an earlier run wrote. Transfer grades and typed comments stay. Before anything changes, the user is
// asked about transfer grades that will count twice, and about grades that no schedule has, that differ in the
// schedules, or that were set to count differently than their course. Grades that stay keep their course even if its
// number has gone to another one.
#include "grades/transcripts/up_to_date/compared_year.h"

class Progress;

void BringTranscriptsUpToDate();  // the command

// Its steps. Hold Lock_Transcript. Replaces the students' lines all or none. False: stopped, or the user knows.
bool BringUpToDate_Run(Progress&, const TypedLines& letGo = {});
constexpr int BringUpToDateSteps = 100;  // of the progress bar
