#pragma once
// Window: everything on the transcripts of some students, read before the first is printed or written.
#include <optional>
#include <span>
#include <vector>

#include "activities/activity_data.h"
#include "grades/rank/class_rank.h"
#include "grades/transcripts/transcript_rows.h"
#include "sql/tables/Sql_HealthHistory.h"
#include "sql/tables/Sql_Standards.h"
#include "sql/tables/Sql_TestScores.h"
#include "students/runs/student_run.h"

struct TranscriptIncludes {  // in the order of the preferences
  bool socialSecurityNumber = false, testScores = false, statusGrid = false, activities = false, commendations = false,
       immunizations = false, mcaGrid = false;
  bool operator==(const TranscriptIncludes&) const = default;
};
TranscriptIncludes RememberedTranscriptIncludes();
void RememberTranscriptIncludes(const TranscriptIncludes&);

struct TranscriptOptions {
  TranscriptLineFilter filter;  // whatever its kind, activities begin with its grade level
  TranscriptIncludes includes;
  TermType rankTerm = Term::None;
  int firstYear = 0;  // on paper
  bool electronic = false;
};

class TranscriptRun {
 public:
  // `students`: record numbers. Turns off options that the state doesn't have or the user may not read. `shown`: the
  // only student's transcript as a window shows it. None: the user has been told.
  static std::optional<TranscriptRun> load(TranscriptOptions, std::vector<int> students,
                                           const StudentTranscript* shown = nullptr);

  TranscriptOptions options;
  std::vector<int> students;
  TranscriptTables tables;
  StudentRun rows;
  ClassRanks ranks{};
  ActivityDefs activityDefs{};
  std::vector<CommendationDef> commendations{};

  const StudentTranscript& transcriptOf(const RunStudent&) const;
  std::vector<TranscriptLine> linesOf(const RunStudent&) const;     // that pass the filter
  std::span<const TestScoreRec> scoresOf(const RunStudent&) const;  // of tests chosen for transcripts, latest first
  std::span<const StandardsBasicRow> resultsOf(const RunStudent&) const;  // reading, mathematics, others; each by date
  std::span<const StudentActivityRec> activitiesOf(const RunStudent&) const;
  std::span<const ImmunizationRec> immunizationsOf(const RunStudent&) const;

 private:
  TranscriptRun(const TranscriptOptions&, std::vector<int> students, TranscriptTables, StudentRun, StudentTranscripts);
  bool readScores(), readResults(), readActivities(), readImmunizations();

  StudentTranscripts transcripts_;
  ByStuRefNum<TestScoreRec> scores_;
  ByStuRefNum<StandardsBasicRow> results_;
  ByStuRefNum<StudentActivityRec> activities_;
  ByStuRefNum<ImmunizationRec> immunizations_;
};
