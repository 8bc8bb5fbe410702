#pragma once
// Credits and grade point averages of a transcript, by the rules of the district.
#include "grades/transcripts/transcript_lines.h"
#include "session/terms.h"

struct StudentSummaryRecord;

struct TranscriptSpan {
  enum Kind {
    Through,   // the base values, and every year up to this one
    OneYear,   // with a term: only its lines
    CarriedIn  // like Through, plus the next year's transfer lines, which schedules don't have
  } kind;
  int year;
  TermType term = Term::None;
};

enum class GpaRules {
  District,
  DistrictWeighted,  // the same, but the district that has two averages takes each course's own scale
  None               // the regular scale for all, no bonus, no grade level left out
};

struct GpaSums {
  double attempted = 0, points = 0, gpa = 0, earned = 0;
  int ungraded = 0;  // lines that would count, without a grade or with Incomplete
  int raised = 0;    // lines passed in courses on the raised scale
};
GpaSums gpaSums(const TranscriptTables&, const StudentTranscript&, const StudentSummaryRecord&, TranscriptSpan,
                GpaRules = GpaRules::District, int decimals = 3);
// What a student's schedule carries in from before the open year.
GpaSums carriedInSums(const TranscriptTables&, const StudentTranscript&, const StudentSummaryRecord&);
