#pragma once
// Window: edits prerequisites course by course, picking them from the transcript courses of any year.

void EditPrerequisitesDialog();
