#pragma once
// Bring Up To Date: the open year's courses, grade values and every student's grades go into the transcripts, in place
// of what an earlier run wrote. Transfer grades and typed comments stay; before anything changes, the user is asked
// about grades that no schedule has, or that schedules have otherwise, and about those that were set to count otherwise
// than their course. Grades that stay keep their course when its number has gone to another one.
#include "grades/transcripts/up_to_date/compared_year.h"

class Progress;

void BringTranscriptsUpToDate();  // the command

// Its steps, under Lock_Transcript. The students' lines are replaced all or none. False: stopped, or the user knows.
bool BringUpToDate_Run(Progress&, const TypedLines& letGo = {});
constexpr int BringUpToDateSteps = 100;  // of that bar
