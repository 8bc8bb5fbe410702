#pragma once
// The transcript linker: with it, what a student's schedule carries in from earlier years follows the transcript.
// Whenever something fails, nothing has been changed and the user has been told.
#include <optional>
#include <vector>

#include "grades/transcripts/transcript_lines.h"

struct CarriedFigures {
  float earned = 0, attempted = 0, points = 0;
  bool operator==(const CarriedFigures&) const = default;
};
constexpr double SameFigureWithin = 0.0005;
bool FigureDiffers(float a, float b, double tolerance = SameFigureWithin);

struct StudentTotals {
  int recordNumber;
  CarriedFigures previous, transcript;  // previous: of the schedule
  int previousRaised, transcriptRaised;
  TranscriptBase base;

  bool differ(double tolerance = SameFigureWithin) const;
};
// Of the open building's students, by record number.
std::optional<std::vector<StudentTotals>> CompareStudentTotals(const TranscriptTables&);

// A district with buildings has no transcripts of its own: there the link would clear every student's figures.
bool TranscriptLinkIsOn();  // as the settings were last read

bool UpdateCumsFromTranscripts(const TranscriptTables&);
bool UpdateTranscriptBasesFromCums(const TranscriptTables&);  // the other way round; hold Lock_Transcript

// After transcripts have changed: everybody's figures, or one student's. Release Lock_Transcript first: this waits
// while another user has a schedule open.
bool RefreshCumsIfLinked();
bool RefreshCumsIfLinked(const TranscriptTables&, int recordNumber);
