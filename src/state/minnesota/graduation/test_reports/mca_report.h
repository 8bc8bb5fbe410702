#pragma once
// Window: the MCA results of a range of grades.

void McaGeneralReport();  // the command
