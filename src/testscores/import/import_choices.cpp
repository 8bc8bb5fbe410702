#include "testscores/import/import_choices.h"

namespace testscores {
const ImportTypeEntry& EntryOf(TestImportType type) {
  using enum ImportIDKind;
  static const std::vector everyId{StudentNumber, IdNumber, SocialSecurityNumber, StateId};
  static const std::vector schoolIds{StudentNumber, IdNumber, StateId};
  static const std::vector<const char*> iowaScores{"Raw Score - RS",
                                                   "National Standard Score - NSS",
                                                   "National Grade Equivalent - NGE",
                                                   "National Percentile Rank - NPR",
                                                   "Iowa Standard Score - ISS",
                                                   "Iowa Grade Equivalent - IGE",
                                                   "Iowa Percentile Rank - IPR",
                                                   "Skill Domains - Raw Score",
                                                   "Skill Domains - Percent Correct"};
  static const std::vector<const char*> formerIowaScores(iowaScores.begin(), iowaScores.end() - 2);
  static const ImportTypeEntry entries[] = {
      {"ACT", SocialSecurityNumber, {SocialSecurityNumber}, {"Scale Score", "National Norm"}},
      {"DIBELS Next",
       StateId,
       schoolIds,
       {"FSF", "LNF", "PSF", "NWF", "RTF", "DORF", "Daze", "Composite", "Outcome", "Percentile"},
       BirthDateInFile::None,
       {"FSF - where available", "LNF - where available", "PSF - where available", "NWF - where available",
        "RTF - where available", "DORF - where available", "Daze - where available", "Composite - where available",
        "Outcome - where available", "National Percentile - where available"}},
      {"EXPLORE", StudentNumber, schoolIds, {"Scale Score", "Raw Score", "National Norm"}},
      {"Iowa Assessments",
       StudentNumber,
       everyId,
       iowaScores,
       BirthDateInFile::Whole,
       {"RS - Raw Score", "NSS - National Standard Score", "NGE - National Grade Equivalent",
        "NPR - National Percentile Rank", "ISS - Iowa Standard Score - where available",
        "IGE - Iowa Grade Equivalent - where available", "IPR - Iowa Percentile Rank - where available",
        "Skill Domains - Raw", "Skill Domains - Percent"}},
      {"ITED", StudentNumber, everyId, formerIowaScores, BirthDateInFile::MonthAndYear},
      {"ITBS", StudentNumber, everyId, formerIowaScores, BirthDateInFile::MonthAndYear},
      {"MN DSR",
       StateId,
       {StateId},
       {"Scale Score", "Raw Score", "MN Percentile Rank - where available", "Vertical Scale Score - where available",
        "Include Strand, Substrand, and Subtest"},
       BirthDateInFile::None,
       {"Scale Score - where available", "Raw Score", "MN Percentile Rank - where available",
        "Vertical Scale Score - where available", "Include Strand, Substrand, and Subtest Scores",
        "Alternate Assessment", "GRAD", "MCA-II/III", "MOD", "MTAS", "MTELL", "SOLOM", "TEAE"}},
      {"NWEA", StateId, everyId, {"RIT Score", "Include RIT Group Subscores", "Percentile", "Lexile"}},
      {"PLAN", StudentNumber, schoolIds, {"Scale Score", "Raw Score", "National Norm", "National Norm College Bound"}},
      {"SAT",
       SocialSecurityNumber,
       {SocialSecurityNumber},
       {"Score", "Percentile - National", "Percentile - State"},
       BirthDateInFile::ShortYear},
      {"SAT Subject Tests",
       SocialSecurityNumber,
       {SocialSecurityNumber},
       {"Score", "Percentile - National"},
       BirthDateInFile::ShortYear},
  };
  return entries[static_cast<int>(type) - 1];
}

bool IsOfIowaTests(TestImportType type) {
  return type == TestImportType::IowaAssessments || type == TestImportType::Ited || type == TestImportType::Itbs;
}
}  // namespace testscores
