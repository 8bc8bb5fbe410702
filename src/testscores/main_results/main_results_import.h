#pragma once
// Window: the last step of importing Minnesota's file of test results, with its summary.
#include "testscores/main_results/main_results.h"

// Hold no lock of the graduation standards, and no transaction.
void ImportMNTestsIntoGradStandards(std::span<const MNDSRImportRec>, const ImportOptions&);
