#pragma once
// Window: Import Transcripts from 2nd Building: copies one grade's lines of one year, for students who came from there.
void ImportFrom2ndBuildingCommand();
