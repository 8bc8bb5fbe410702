#pragma once
// Window: "E-Transcripts Optional Fields" in Iowa's school data.
#include "grades/transcripts/electronic/optional_fields.h"

bool ETranscriptsOptionalFieldsDialog(ETranscriptOptionalFields& included);  // false: canceled; they are unchanged
