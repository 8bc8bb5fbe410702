#pragma once
// Window: Print Standards and Benchmarks Transcripts: for which students, and as a list or on a designed form.
#include <functional>
#include <string>

#include "platform/print.h"
#include "standards/transcripts/transcript_run.h"

// Designed report cards, which the forms know how to find and draw.
struct SBCardForms {
  std::function<std::string()> choose;  // "Select Form...": its name; empty: none, and transcripts are lists
  // Previews the chosen form, a page for each copy of every student, even those without results. Offer the text file:
  // the caller writes it.
  std::function<Printed(const SBTranscriptRun&)> preview;
};
void PrintSBTranscripts(const SBCardForms&);  // without `choose` its button is gray
