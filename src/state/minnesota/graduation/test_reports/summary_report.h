#pragma once
// Window: the students' best BST and GRAD results, counted by graduating class.

void BasicStandardsSummaryReport();  // the command
