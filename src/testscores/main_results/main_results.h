#pragma once
// Stores the main results of GRAD and MCA tests from the state's file in the students' graduation standards.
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
// A result replaces the student's result with the same subject, date and test name. Writes all or nothing. None: the
// user has been told.
std::optional<GradImportCounts> RunGradStandardsImport(std::span<const MNDSRImportRec>, const ImportOptions&);
