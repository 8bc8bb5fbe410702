#pragma once
// The transcript linker: it makes the totals that a student's schedule carries in from earlier years follow the
// transcript. If anything fails, nothing has been changed and the user has been told.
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
  CarriedFigures previous, transcript;  // previous: from the schedule
  int previousRaised, transcriptRaised;
  TranscriptBase base;

  bool differ(double tolerance = SameFigureWithin) const;
};
// Compares the open building's students, by record number.
std::optional<std::vector<StudentTotals>> CompareStudentTotals(const TranscriptTables&);

// Off in a district with buildings: it has no transcripts, so the link would clear every student's figures.
bool TranscriptLinkIsOn();  // as the settings were last read

bool UpdateCumsFromTranscripts(const TranscriptTables&);
bool UpdateTranscriptBasesFromCums(const TranscriptTables&);  // the other way around; hold Lock_Transcript

// Call after changing transcripts: updates all students' figures, or one student's. Release Lock_Transcript first, as
// this waits while another user has a schedule open.
bool RefreshCumsIfLinked();
bool RefreshCumsIfLinked(const TranscriptTables&, int recordNumber);
