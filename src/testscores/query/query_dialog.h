#pragma once
// Window: Test Scores Query: asks for a test, dates, grades and a mark, and comes back after each report.

void RunTestScoresQuery();
