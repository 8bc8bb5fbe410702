#pragma once
// Window: "E-Transcripts Optional Fields", of Iowa's school data.
#include "grades/transcripts/electronic/optional_fields.h"

bool ETranscriptsOptionalFieldsDialog(ETranscriptOptionalFields& included);  // false: cancelled; they are as they were
