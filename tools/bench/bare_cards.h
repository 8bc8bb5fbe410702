#pragma once
#include "platform/print.h"

// Makes report cards the simplest way, to compare with: reads their tables through the driver, and draws the texts and
// frames of finished pages with a bare PDF writer.
void bareCards(const Document&, const char* family, const std::filesystem::path&);
void barePdf(const Document&, const char* family, const std::filesystem::path&);  // only the second half
