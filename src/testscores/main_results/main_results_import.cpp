#include "testscores/main_results/main_results_import.h"

#include "platform/alerts.h"
#include "reports/result_list.h"

void ImportMNTestsIntoGradStandards(std::span<const MNDSRImportRec> tests, const ImportOptions& options) {
  const std::optional<GradImportCounts> counts = RunGradStandardsImport(tests, options);
  if (!counts)  // the summary of the other scores has just reported success
    return WarningBox(
        "The file's BST/GRAD and MCA results were not imported into the Student Grad Standards file.  Please import "
        "the file again; scores that are already there will not be doubled.");
  const std::string heading = "Summary of BST/GRAD or MCA test scores import (Student Grad Standards file):";
  RunResultList({.title = "Import Test Scores into Student Grad Standards File",
                 .text = heading,
                 .printedTitle = "  " + heading,
                 .rows = {Fmt("Number of records in the import file:  %zu", tests.size()),
                          Fmt("Number of BST/GRAD or MCA test records created:  %d", counts->created),
                          Fmt("Number of BST/GRAD or MCA test records updated:  %d", counts->updated),
                          Fmt("Number of test records skipped (not BST/GRAD or MCA records):  %d", counts->skipped)}});
}
