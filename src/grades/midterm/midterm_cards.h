#pragma once
// Window: Midterm Report Cards: the grades and comments that teachers gave in the middle of a grading period.

void RunMidtermReportCards();
