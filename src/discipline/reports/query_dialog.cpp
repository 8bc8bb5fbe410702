#include "discipline/reports/query_dialog.h"

#include <algorithm>

#include "discipline/codes/code_editor.h"
#include "discipline/reports/report_parts.h"

namespace discipline {
namespace {
using Options = DisciplineQueryOptions;
constexpr int form = 183, comparisons = 4400, highestThreshold = 150;
constexpr ItemId thresholdField = 1101, occurrencesLabel = 2501, fromField = 1102, allDates = 2403;
constexpr ItemId allViolations = 2401, selectedViolations = 2402, allConsequences = 2407, selectedConsequences = 2408;
constexpr ItemId consequenceField = 2702, sortByDate = 2405, sortByPerson = 2406, includeAll = 1002;
constexpr ItemId groupsOfQuery[] = {2521, 2522, 2524, 2525};

void showDependentItems(const Options& options) {
  DlgItem_SetTextNoFocus(occurrencesLabel, options.threshold == 1 ? "occurrence." : "occurrences.");
  DlgItem_SetCheck(includeAll, options.includeAll);
  for (const ItemId item : {sortByDate, sortByPerson, includeAll}) DlgItem_Enable(item, options.showDetail);
}
}  // namespace

std::optional<Options> DisciplineQueryDialog(const DisciplineCodeTables& codes) {
  const DlgScope dialog(form);
  Options options;
  Match& match = options.match;
  Fields<Options> fields({Field_Popup(2701, comparisons, &Options::comparison),
                          Field_Number(thresholdField, &Options::threshold, 0, highestThreshold),
                          Field_Check(1001, &Options::showDetail), Field_Radio(sortByDate, 2, &Options::sort),
                          Field_Check(includeAll, &Options::includeAll)});
  Fields<Match> field(
      {Field_Choice(consequenceField, &Match::field, {"Both", "1st Consequence field", "2nd Consequence field"})});
  PeriodItems dates(allDates);
  fields.Show(options);
  field.Show(match);
  for (const ItemId all : {allViolations, allConsequences}) Radio_Check(all, CodeChoice::All);
  DlgItem_SelectText(thresholdField);
  Win_Show(dialog);

  for (;;) {
    options.includeAll = options.includeAll && options.showDetail;
    showDependentItems(options);
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    const bool accepted = dates.accept(hit);  // what was clicked already shows on the screen, so it counts
    field.Accept(hit, match);
    if (!fields.Accept(hit, options) || !accepted) continue;
    if (hit == selectedViolations) ChooseViolation(codes, match.violations);
    if (hit == selectedConsequences) ChooseConsequencesToCount(codes, match.consequences);
    if (hit == OK) break;
  }
  match.violations.kind = static_cast<CodeChoice::Kind>(Radio_Get(allViolations, 2));
  match.consequences.kind = static_cast<CodeChoice::Kind>(Radio_Get(allConsequences, 2));
  options.period = dates.period();
  return options;
}

std::optional<DisciplinePeriod> DisciplineSummaryDialog() {
  const DlgScope dialog(form);
  Win_SetTitle(dialog, "Discipline Summary");
  for (const ItemId group : groupsOfQuery) DlgItem_Hide(group);
  PeriodItems dates(allDates);
  DlgItem_SelectText(fromField);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (hit == Cancel) return {};
    if (dates.accept(hit) && hit == OK) return dates.period();
  }
}
}  // namespace discipline
