#pragma once
// One student's result in one test, as in a line of Minnesota's results file (DSR).
#include <array>
#include <string>
#include <vector>

#include "platform/dates.h"

struct MNDSRStrand {
  std::string StrandName;  // "SSCO", "RSCO", "MNPR", "VSS" or a strand's
  int StrandValue = 0;     // in tenths
  char StrandScoreChar = ' ';
};

struct MNDSRImportRec {
  std::string StateStudentID;
  std::string TestText;  // the test's name and the subject's letter: "MCA-IIIM"
  std::string DsrTestCode, LearningLocator;
  char Subject = ' ', RecordScoreChar = ' ';
  Seconds1904 Date = 0;  // 0: the file gives none
  int Grade = 0;
  bool AnyYesFlag = false, IsVSCode = false;
  std::vector<MNDSRStrand> Strands;  // those that have a name
};

// What the user has asked for: 0 SSCO, 1 RSCO, 2 MNPR, 3 VSS, 4 strands; from 5 on TestKindEntry::kind.
using ImportOptions = std::array<bool, 13>;
