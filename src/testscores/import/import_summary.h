#pragma once
// Window: the two lists that end an import: what was left out and why, and what was done.
#include "testscores/import/score_posting.h"

namespace testscores {
void ShowNotImportedList(const ResultFile&, const Posting&);
void RunImportSummary(const std::string& fileName, const ResultFile&, const Posting&, const TestImportContext&);
}  // namespace testscores
