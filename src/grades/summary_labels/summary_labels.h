#pragma once
// Window: Summary Labels: a student's grades, credits, rank and attendance on a label for the permanent record.

void RunSummaryLabels();
