#pragma once
// What a criterion counts, in the words that follow its number: "unexcused tardies".
#include <string>

// The choices are numbered from 1, as in radio buttons and stored criteria.
enum class CountedKind { Absences = 1, Tardies, AbsencesOrTardies };
enum class CountedExcuse { Excused = 1, Unexcused, Both };
enum class Plural { No, Yes };

inline std::string CountWords(CountedKind kind, CountedExcuse excuse, Plural plural) {
  const std::string which = excuse == CountedExcuse::Excused     ? "excused "
                            : excuse == CountedExcuse::Unexcused ? "unexcused "
                                                                 : "";
  const bool many = plural == Plural::Yes;
  switch (kind) {
    case CountedKind::Tardies: return which + (many ? "tardies" : "tardy");
    case CountedKind::AbsencesOrTardies: return which + (many ? "absences/tardies" : "absent/tardy");
    default: return which + (many ? "absences" : "absence");
  }
}
