#pragma once
// NWEA names its tests and their goals in words, which differ from edition to edition. These are their codes.
#include <optional>
#include <string>
#include <string_view>

namespace testscores {
enum NWEAScoreKind { RitScore, Goals, Percentile, Lexile };  // in the order of the import's options
enum class NWEASubject { Language, Math, Reading, GeneralScience, Concepts, Algebra, Survey };  // a survey has no goals
enum class NWEAEdition { General, Primary, Iowa, MidIowa, EasternIowa, LoessHills, Minnesota, MinnesotaFromV4 };

struct NWEATest {
  int code;  // 0: it has no score of this kind
  NWEASubject subject;
  NWEAEdition edition;  // never MinnesotaFromV4, which the tables use for Minnesota or General
  std::string version;
};
std::optional<NWEATest> LookupNWEATestCode(std::string_view name, NWEAScoreKind);  // none: no table has the name

// For a test that was looked up for its RIT score.
int GetNWEAGoalCount(const NWEATest&);
int LookupNWEAGoalCode(const NWEATest&, std::string_view goal);  // 0: it has no such goal
}  // namespace testscores
