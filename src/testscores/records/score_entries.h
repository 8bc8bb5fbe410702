#pragma once
// Scores and Minnesota's main results in one shape, as they are listed and edited.
#include "testscores/student_scores.h"

namespace testscores {

struct ScoreEntry : TestScoreRec {  // the score of BST-GRAD is in tenths
  // Of main results only:
  FixedText<20> TestName;
  std::uint8_t Result = 0;  // for the MCA: the percentile
  std::int16_t ProfLevel = 0;

  int place = -1;  // index in the student's scores or results; -1: a new one
  bool operator==(const ScoreEntry&) const = default;

  bool isMainResult() const;
  bool isBst() const;
  bool isMca() const;
  std::string scoreText() const;
};

enum class Categories { All = 1, Selected };
// In the order of the tests, newest first. Leaves out scores of unknown tests.
std::vector<ScoreEntry> ListScores(const StudentScores&, Categories);
std::string ScoresSummary(const StudentScores&, Categories, int listed);

void PutScore(StudentScores&, const ScoreEntry&);
void RemoveScore(StudentScores&, const ScoreEntry&);

}  // namespace testscores
