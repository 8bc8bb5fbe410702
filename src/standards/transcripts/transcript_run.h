#pragma once
// All data for the standards and benchmarks transcripts of some students, read before the first is drawn.
#include <optional>
#include <vector>

#include "standards/sb_results.h"

struct SBTranscriptRun {
  struct Student {
    int recordNumber;
    std::uint32_t stuRefNum;
    int copies;  // one for each primary contact who gets mail, and at least one
  };
  SBDefinitions definitions;
  SBResultsByStudent results;
  std::vector<Student> students;  // in the order of printing

  // Also loads allCourses. None: the user has been told, or has stopped it.
  static std::optional<SBTranscriptRun> load(const std::vector<int>& recordNumbers);
};
