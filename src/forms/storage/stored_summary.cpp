// Attendance summaries in the documents of student information forms.
#include <tinyxml.h>

#include <algorithm>

#include "forms/storage/stored_values.h"

namespace forms {

const std::array<SummaryKind, 6> SummaryKinds = {{{138, "pa_absent", true, 1},
                                                  {139, "pa_tardy", true, 2},
                                                  {140, "pa_absent_or_tardy", true, 3},
                                                  {142, "ampm_absent", false, 1},
                                                  {143, "ampm_tardy", false, 2},
                                                  {144, "ampm_absent_or_tardy", false, 3}}};
const std::array<const char*, SummaryParts> SummaryKeys = {"BOX", "BD", "ED", "LGC", "NV", "EC", "SC", "TC", "RS"};

namespace {
constexpr std::array<const char*, 3> flags = {"IncludeSummary", "IncludeDetail", "OnlyCountFullDays"};
constexpr std::size_t reasons = 100;
std::size_t flagCount(const SummaryKind& kind) { return kind.byPeriod ? 2 : 3; }

// The words for the codes "1", "2" and so on; the last one stands for all other codes.
using Words = std::vector<const char*>;
struct Choice {
  const char* element;
  SummaryPart part;
  Words words;
};
const Choice excused{"ExcusedChoice", SummaryExcused, {"Exc", "Unex", "Both"}};
const Choice countBy{"SumType", SummaryCountBy, {"Total", "Period"}};
const Words comparisons = {"LT", "GT", "EQ"};  // at most, at least, exactly

const char* wordOf(const Words& words, const std::string& code) {
  const int n = NumberOf(code), last = static_cast<int>(words.size());
  return words[static_cast<std::size_t>(n < 1 || n > last ? last - 1 : n - 1)];
}
std::string codeOf(const Words& words, std::string_view word) {
  const auto same = [&](const char* w) { return !Str_CompareNoCase(w, word); };
  return std::to_string(std::find_if(words.begin(), words.end() - 1, same) - words.begin() + 1);
}

void write(TiXmlElement& e, const FormItem& item, const Choice& choice) {
  const std::string& code = item.summary[choice.part];
  if (!code.empty()) AddElement(e, choice.element, wordOf(choice.words, code));
}
void read(const TiXmlElement& e, FormItem& item, const Choice& choice) {
  const std::string word = CodeOf(e.FirstChildElement(choice.element));
  if (!word.empty()) item.summary[choice.part] = codeOf(choice.words, word);
}

void writeReasons(TiXmlElement& e, const std::string& chosen, bool byPeriod) {
  if (chosen.empty()) return;
  TiXmlElement& list = AddElement(e, "Reasons");
  for (std::size_t n = 0; byPeriod && n < std::min(chosen.size(), reasons); ++n)
    if (chosen[n] == '1') AddElement(list, "Reason", std::to_string(n));
}
std::string readReasons(const TiXmlElement* list, bool byPeriod) {
  if (!list) return "";
  std::string chosen(reasons, '0');
  const TiXmlElement* reason = byPeriod ? list->FirstChildElement("Reason") : nullptr;
  for (; reason; reason = reason->NextSiblingElement()) {
    const std::string text = CodeOf(reason);
    const int n = text.empty() ? -1 : NumberOf(text);
    if (n >= 0 && n < static_cast<int>(reasons)) chosen[static_cast<std::size_t>(n)] = '1';
  }
  return chosen;
}
}  // namespace

const SummaryKind* FindSummary(const FormType& type, int kind) {
  if (&type != &StuInfoForms) return nullptr;
  const auto found = std::ranges::find(SummaryKinds, kind, &SummaryKind::kind);
  return found == SummaryKinds.end() ? nullptr : &*found;
}

void WriteSummary(TiXmlElement& e, const FormItem& item, const SummaryKind& kind) {
  const auto& part = item.summary;
  if (!part[SummaryBeginDay].empty()) AddElement(e, "BeginDay", part[SummaryBeginDay]);
  if (!part[SummaryEndDay].empty()) AddElement(e, "EndDay", part[SummaryEndDay]);
  if (!part[SummaryCompare].empty()) {
    TiXmlElement& comparison = AddElement(e, "LessGreaterChoice");
    if (!part[SummaryCount].empty())
      AddElement(comparison, wordOf(comparisons, part[SummaryCompare]), part[SummaryCount]);
  }
  write(e, item, excused);
  const std::string& shown = part[SummaryFlags];
  for (std::size_t n = 0; n < flagCount(kind); ++n)
    AddElement(e, flags[n], shown.size() > n && shown[n] == 'Y' ? "Y" : "N");
  if (const int period = NumberOf(part[SummaryPeriod]); !part[SummaryPeriod].empty())
    AddElement(e, "PeriodsToCheck", period == 1 ? "All" : std::to_string(period - 2));
  write(e, item, countBy);
  writeReasons(e, part[SummaryReasons], kind.byPeriod);
}

void ReadSummary(const TiXmlElement& e, FormItem& item, const SummaryKind& kind) {
  auto& part = item.summary;
  part[SummaryBeginDay] = CodeOf(e.FirstChildElement("BeginDay"));
  part[SummaryEndDay] = CodeOf(e.FirstChildElement("EndDay"));
  const TiXmlElement* choice = e.FirstChildElement("LessGreaterChoice");
  if (const TiXmlElement* comparison = choice ? choice->FirstChildElement() : nullptr) {
    part[SummaryCompare] = codeOf(comparisons, comparison->ValueStr());
    part[SummaryCount] = CodeOf(comparison);
  }
  read(e, item, excused);
  part[SummaryFlags].clear();
  for (std::size_t n = 0; n < flagCount(kind); ++n)
    part[SummaryFlags] += CodeOf(e.FirstChildElement(flags[n])).starts_with('Y') ? 'Y' : 'N';
  if (const std::string period = CodeOf(e.FirstChildElement("PeriodsToCheck")); !period.empty())
    part[SummaryPeriod] = Str_CompareNoCase(period, "All") ? std::to_string(NumberOf(period) + 2) : "1";
  read(e, item, countBy);
  part[SummaryReasons] = readReasons(e.FirstChildElement("Reasons"), kind.byPeriod);
}

}  // namespace forms
