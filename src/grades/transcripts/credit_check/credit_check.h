#pragma once
// Compares a student's transcript with the requirements of the student's class. Earned: the credit of passed lines.
// Pending: the credit of lines without a grade yet. Credits are added up first, then rounded to thousandths.
#include <map>

#include "grades/transcripts/graduation_requirements.h"
#include "grades/transcripts/transcript_lines.h"

namespace creditcheck {
int Thousandths(double credits);

struct CreditedLines {
  std::vector<const TranscriptLine*> earnedLines, pendingLines;  // point into the checked transcript
  double earned = 0, pending = 0;

  double deficiency(int required) const;  // in credits, so that they add up correctly; 0: there is none
};

enum class Standing { Met, PotentiallyDeficient, Deficient };  // the second: met once all pending credit is earned
Standing StandingOf(double earned, double pending, int required);

struct CreditCheck {
  std::vector<CreditedLines> groups;             // of all areas, one after the other
  CreditedLines electives;                       // in no group
  std::vector<const TranscriptLine*> nonCredit;  // in no group, and not passed
  CreditedLines all;                             // each line once, and the base credits; without the lines themselves
};

class CreditChecker {
 public:
  CreditChecker(const TranscriptTables&, const GraduationRequirements&);
  CreditCheck check(const StudentTranscript&) const;

 private:
  const TranscriptTables& tables_;
  std::size_t groupCount_ = 0;
  std::multimap<CourseOfYear, std::size_t> groupsOf_;
};

// None: the user has been told.
std::optional<StudentTranscripts> LoadTranscriptsToCheck(const TranscriptTables&, std::span<const int> recordNumbers);

double PendingCredit(const TranscriptTables&, const TranscriptLine&);  // what it will earn if it is passed
std::string GroupName(const SubjectArea&, std::size_t group);          // "English 2"; the only group has no number
}  // namespace creditcheck
