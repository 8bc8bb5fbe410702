#pragma once
#include "platform/print.h"

// What report cards cost by the plainest means: their tables through the driver, and the texts and frames of pages that
// are laid out already through a bare PDF writer.
void bareCards(const Document&, const char* family, const std::filesystem::path&);
void barePdf(const Document&, const char* family, const std::filesystem::path&);  // the second half alone
