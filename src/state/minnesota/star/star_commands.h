#pragma once
// Window: the dialogs of the STAR menu: Import Course Data, Validate Data, Capture Files and Print Data.

void StarImportCourseDataCommand();
void ValidateStarDataDialog();
void CaptureStarFilesCommand();
void PrintStarDataCommand();
