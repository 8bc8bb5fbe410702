#pragma once
// Window: Print Report Card Forms.
#include <optional>
#include <vector>

#include "forms/form_items.h"
#include "forms/form_values.h"
#include "grades/report_cards/card_run.h"
#include "standards/sb_results.h"

enum class FormsOnPage { One = 1, Two };

// Everything that the copies of a designed report card show, read before the first one is drawn.
class ReportCardFormRun {
 public:
  // Call LoadReportCardTables first. None: the user has been told why, or has stopped it.
  static std::optional<ReportCardFormRun> load(const Form&, ReportCardOptions);
  // For a page procedure: draws a copy for each student and primary contact who gets mail.
  void draw(const Form&, FormsOnPage) const;
  std::vector<Addressee> addressees() const;
  void warnOfShortTables(const Form&) const;  // these leave courses out

 private:
  bool loadResults();
  bool loadStandardsGpas();

  ReportCardOptions options_;
  FormRun students_;
  std::vector<Card> cards_;  // they point into students_
  SBDefinitions definitions_;
  SBResultsByStudent results_;
};

void RunPrintReportCardForms();  // the command
