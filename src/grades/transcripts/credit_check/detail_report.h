#pragma once
// Window: Credit Check Detail for a Student: what each student has earned, has pending and lacks, group by group.
#include <span>

void CreditCheckDetailCommand();
void CreditCheckDetail_Run(std::span<const int> recordNumbers);  // the preview
