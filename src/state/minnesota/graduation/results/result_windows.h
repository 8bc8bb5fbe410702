#pragma once
// Window: a student's BST and GRAD results, high standards, or MCA results. One user in the district edits at a time.

void BstGradResultsWin_Open();
void HighStandardsWin_Open();
void McaResultsWin_Open();
