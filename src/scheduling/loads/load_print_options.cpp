#include "scheduling/loads/load_print_options.h"

#include "scheduling/term_choice.h"
#include "session/session.h"

namespace {
using namespace scheduling;
constexpr ItemId split = 1001, legacyCodes = 1002;
constexpr TermItems termItems{.popup = 2701, .firstRadio = 2403};
constexpr TermChoice WholeYear{.structure = 1, .term = 3};

std::optional<LoadPrintOptions> ask(const char* title, LoadPrintOptions options, TermChoice term, ItemId hidden) {
  using Options = LoadPrintOptions;
  const DlgScope dialog(361);
  Win_SetTitle(dialog, title);
  DlgItem_Hide(hidden);
  TermChoice_Show(termItems, term);
  options.sort = lastCourseSort;
  if (!Dlg_AskOptions<Options>(
          dialog,
          {fromGrade(), toGrade(), Field_Radio(2401, 2, &Options::sort), Field_Check(split, &Options::SplitMaleFemale),
           Field_Check(legacyCodes, &Options::LegacyRaceCodes)},
          options, [&](ItemId hit) { TermChoice_Accept(termItems, hit, term); }))
    return {};
  lastCourseSort = options.sort;
  options.term = TermChoiceToTermType(term);
  return options;
}
}  // namespace

std::optional<LoadPrintOptions> LoadPrintOptionsDialog() {
  return ask("Load Print", {}, TermChoice_Default(), legacyCodes);
}

std::optional<LoadPrintOptions> CourseDisaggregationOptionsDialog() {
  LoadPrintOptions options;
  options.LegacyRaceCodes = StateSelector != Iowa;
  return ask("Course Disaggregation Data", options, WholeYear, split);
}
