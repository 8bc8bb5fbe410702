#include "grades/transcripts/catalogues/catalogue_year.h"

#include "grades/transcripts/transcript_tables.h"
#include "platform/ask_options.h"

namespace transcripts {
namespace {
constexpr int EarliestYear = 1994;
int chosenLast = 0;

struct Choice {
  int yearsAgo = 0;
  bool operator==(const Choice&) const = default;
};
}  // namespace

std::optional<int> SelectSchoolYearDialog() {
  const int open = OpenTranscriptYear();
  std::vector<std::string> years;
  for (int year = open; year >= EarliestYear; --year) years.push_back(TranscriptYearLongText(year));
  Choice choice{chosenLast >= EarliestYear && chosenLast <= open ? open - chosenLast : 0};
  const DlgScope dialog(506);
  if (!Dlg_AskOptions<Choice>(dialog, {Field_Choice(2701, &Choice::yearsAgo, years, 0)}, choice)) return {};
  chosenLast = open - choice.yearsAgo;
  return chosenLast;
}
}  // namespace transcripts
