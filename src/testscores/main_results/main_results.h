#pragma once
// The main results of GRAD and MCA tests in the state's file, on their way into the students' graduation standards.
#include <optional>
#include <span>

#include "sql/tables/Sql_Standards.h"
#include "testscores/dsr_record.h"

bool IsGradStandardsImportWanted(const ImportOptions&);
bool IsGradStandardsScoreRequested(const MNDSRImportRec&, const MNDSRStrand&, const ImportOptions&);
StandardsBasicRow BuildGradStandardsRow(const MNDSRImportRec&, const MNDSRStrand&);  // without the student

struct GradImportCounts {
  int created = 0, updated = 0;
  int skipped = 0;  // records of other tests
};
// A result replaces the student's one of the same subject, date and test name. All are written or, and then the user
// has been told, none.
std::optional<GradImportCounts> RunGradStandardsImport(std::span<const MNDSRImportRec>, const ImportOptions&);
