#pragma once
// Window: Import Test Scores: file after file, each with its questions, its list of what was left out and its summary.
void ImportTestScoresCommand();
