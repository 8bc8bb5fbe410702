#pragma once
// Window: Import Transcripts from 2nd Building: one grade's lines of one year, for the students who have come from
// there.
void ImportFrom2ndBuildingCommand();
