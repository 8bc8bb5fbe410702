#pragma once
// Window: Test Scores Query: asks for a test, dates, grades and a mark, and opens again after each report.

void RunTestScoresQuery();
