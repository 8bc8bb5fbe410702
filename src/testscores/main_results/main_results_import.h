#pragma once
// Window: the last step of importing Minnesota's file of test results, with its summary.
#include "testscores/main_results/main_results.h"

// Call without a lock on graduation standards, and outside transactions.
void ImportMNTestsIntoGradStandards(std::span<const MNDSRImportRec>, const ImportOptions&);
