#pragma once
// Window: Test Score Selections: which tests this workstation offers on the screen and prints on transcripts.

void TestScoreSelectionsDialog();
