#include "session/codes/test_score_names.h"

#include <algorithm>
#include <iterator>

#include "platform/text.h"

namespace {
constexpr TestKindEntry testKinds[] = {
    {0, 5, "AA", "Alternative Assessments"},
    {11, 6, "GRAD", "BST-GRAD"},
    {49, 7, "MCA-II", "MCA - Minnesota Comprehensive Assessment"},
    {49, 7, "MCA-III", "MCA - Minnesota Comprehensive Assessment"},
    {54, 8, "MOD-II", "MCA Modified"},
    {54, 8, "MOD-III", "MCA Modified"},
    {56, 9, "MTAS", "MTAS - Minnesota Test of Academic Skills"},
    {56, 9, "MTAS-III", "MTAS - Minnesota Test of Academic Skills"},
    {57, 10, "MTELL", "MTELL - Mathematics Test for ELL"},
    {89, 11, "SOLOM", "SOLOM - Student Oral Lang Obs Matrix"},
    {92, 12, "TEAE", "TEAE - Test for Emerging Acad Engl"},
};

// clang-format off
constexpr ScoreCodeEntry scoreCodes[] = {
    {0, 'W', "RSCO", "99980032"}, {0, 'W', "PREQ", "99980300", true}, {0, 'W', "PWRT", "99980301", true},
    {0, 'W', "SPEL", "99980310", true}, {0, 'W', "MECH", "99980320", true}, {0, 'W', "GRAM", "99980330", true},
    {0, 'W', "SYNT", "99980340", true}, {0, 'W', "PDEV", "99980341", true}, {0, 'W', "ORG", "99980342", true},
    {0, 'W', "IDEA", "99980343", true}, {0, 'W', "QUAL", "99980344", true}, {0, 'W', "AMEC", "99980350", true},
    {0, 'W', "AUSE", "99980351", true}, {0, 'W', "ASEN", "99980352", true}, {0, 'W', "ACMP", "99980353", true},
    {0, 'W', "ASTY", "99980354", true},
    {11, 'M', "SSCO", "99880001"}, {11, 'M', "RSCO", "99880011"}, {11, 'M', "PCTC", ""},
    {11, 'R', "SSCO", "99880002"}, {11, 'R', "RSCO", "99880021"}, {11, 'R', "PCTC", ""},
    {11, 'W', "RSCO", "99880003"},
    {11, 'M', "GNS", "99881001", true}, {11, 'M', "GPFA", "99881002", true}, {11, 'M', "GDSP", "99881003", true},
    {11, 'M', "GSGM", "99881004", true}, {11, 'M', "SES", ""},
    {11, 'R', "VESS", "99882001", true}, {11, 'R', "GVE", "99882001", true}, {11, 'R', "CPSS", "99882002", true},
    {11, 'R', "GCOM", "99882002", true}, {11, 'R', "LSS", "99882003", true}, {11, 'R', "GLIT", "99882003", true},
    {11, 'R', "SES", ""},
    {11, 'W', "GCPS", "99883001", true}, {11, 'W', "GSTY", "99883002", true}, {11, 'W', "GSF", "99883003", true},
    {11, 'W', "GUG", "99883004", true}, {11, 'W', "GMS", "99883005", true}, {11, 'W', "SES", ""},
    {92, 'R', "SSCO", "10700001"}, {92, 'R', "RSCO", "10700003"}, {92, 'R', "PPRS", "10700101", true},
    {92, 'R', "SNRS", "10700102", true}, {92, 'R', "LNRS", "10700103", true}, {92, 'R', "EPRS", "10700104", true},
    {92, 'R', "LCRS", "10700105", true}, {92, 'R', "ICRS", "10700106", true}, {92, 'R', "SES", ""},
    {92, 'W', "RSCO", "10700002"}, {92, 'W', "GPLA", "10700201", true}, {92, 'W', "GPFO", "10700202", true},
    {92, 'W', "GPDE", "10700203", true}, {92, 'W', "GPOR", "10700204", true}, {92, 'W', "GPME", "10700205", true},
    {92, 'W', "GPTS", "10700206", true}, {92, 'W', "TPLA", "10700207", true}, {92, 'W', "TPFO", "10700208", true},
    {92, 'W', "TPDE", "10700209", true}, {92, 'W', "TPOR", "10700210", true}, {92, 'W', "TPME", "10700211", true},
    {92, 'W', "TPTS", "10700212", true}, {92, 'W', "SES", ""},
    {89, 'L', "RSCO", "10600001"}, {89, 'L', "ACOM", "10600101", true}, {89, 'L', "SCOM", "10600102", true},
    {89, 'L', "FLUE", "10600103", true}, {89, 'L', "VOCB", "10600104", true}, {89, 'L', "PRON", "10600105", true},
    {89, 'L', "GRAM", "10600106", true}, {89, 'L', "SES", ""},
    {57, 'M', "SSCO", "99910001"}, {57, 'M', "MNPR", "99910002"}, {57, 'M', "RSCO", "99910003"},
    {57, 'M', "VSS", "99910004"}, {57, 'M', "NSS", "99910110", true}, {57, 'M', "NSSS", "99910111", true},
    {57, 'M', "COSS", "99910112", true}, {57, 'M', "PFAS", "99910120", true}, {57, 'M', "PFSS", "99910121", true},
    {57, 'M', "ATSS", "99910122", true}, {57, 'M', "DSPS", "99910130", true}, {57, 'M', "DSSS", "99910131", true},
    {57, 'M', "PSS", "99910132", true}, {57, 'M', "SGMS", "99910140", true}, {57, 'M', "SSSS", "99910141", true},
    {57, 'M', "GSS", "99910142", true}, {57, 'M', "MSS", "99910143", true}, {57, 'M', "MRS", "99910150", true},
    {57, 'M', "MCP", ""}, {57, 'M', "SCRP", ""}, {57, 'M', "PVSS", ""}, {57, 'M', "SES", ""},
    {56, 'M', "SSCO", "99900001", true}, {56, 'M', "RSCO", "99900002", true}, {56, 'M', "ES01", "99900011", true},
    {56, 'M', "ES02", "99900012", true}, {56, 'M', "ES03", "99900013", true}, {56, 'M', "ES04", "99900014", true},
    {56, 'M', "ES05", "99900015", true}, {56, 'M', "ES06", "99900016", true}, {56, 'M', "NOPS", "99900021", true},
    {56, 'M', "ALGS", "99900022", true}, {56, 'M', "GMS", "99900023", true}, {56, 'M', "DANS", "99900024", true},
    {56, 'M', "DAPS", "99900025", true}, {56, 'M', "SES", ""},
    {56, 'R', "SSCO", "99900101", true}, {56, 'R', "RSCO", "99900102", true}, {56, 'R', "ES01", "99900111", true},
    {56, 'R', "ES02", "99900112", true}, {56, 'R', "ES03", "99900113", true}, {56, 'R', "ES04", "99900114", true},
    {56, 'R', "ES05", "99900115", true}, {56, 'R', "ES06", "99900116", true}, {56, 'R', "SES", ""},
    {56, 'S', "SSCO", "99900201", true}, {56, 'S', "RSCO", "99900202", true}, {56, 'S', "ES01", "99900211", true},
    {56, 'S', "ES02", "99900212", true}, {56, 'S', "ES03", "99900213", true}, {56, 'S', "ES04", "99900214", true},
    {56, 'S', "ES05", "99900215", true}, {56, 'S', "ES06", "99900216", true}, {56, 'S', "SES", ""},
    {54, 'M', "SSCO", "99920001", true}, {54, 'M', "MNPR", "99920011", true}, {54, 'M', "RSCO", "99920012", true},
    {54, 'R', "SSCO", "99920002", true}, {54, 'R', "MNPR", "99920021", true}, {54, 'R', "RSCO", "99920022", true},
    {54, 'M', "NOPS", "99920113", true}, {54, 'M', "PFAS", "99920120", true}, {54, 'M', "ALGS", "99920123", true},
    {54, 'M', "DSPS", "99920130", true}, {54, 'M', "DAPS", "99920133", true}, {54, 'M', "DANS", "99920134", true},
    {54, 'M', "SGMS", "99920140", true}, {54, 'M', "GMS", "99920144", true}, {54, 'M', "SES", ""},
    {54, 'M', "SEN", ""}, {54, 'M', "SEA", ""}, {54, 'M', "SEG", ""}, {54, 'M', "SED", ""},
    {54, 'R', "VESS", "99920211", true}, {54, 'R', "CPSS", "99920212", true}, {54, 'R', "LSS", "99920213", true},
    {54, 'R', "FP", ""}, {54, 'R', "NFP", ""}, {54, 'R', "SES", ""},
    {49, 'M', "SSCO", "99990001"}, {49, 'M', "MNPR", "99990011"}, {49, 'M', "RSCO", "99990012"},
    {49, 'M', "VSS", "99990013"}, {49, 'M', "NSS", "99990110", true}, {49, 'M', "NSSS", "99990111", true},
    {49, 'M', "COSS", "99990112", true}, {49, 'M', "NOPS", "99990113", true}, {49, 'M', "PFAS", "99990120", true},
    {49, 'M', "PFSS", "99990121", true}, {49, 'M', "ATSS", "99990122", true}, {49, 'M', "ALGS", "99990123", true},
    {49, 'M', "DSPS", "99990130", true}, {49, 'M', "DSSS", "99990131", true}, {49, 'M', "PSS", "99990132", true},
    {49, 'M', "DAPS", "99990133", true}, {49, 'M', "DANS", "99990134", true}, {49, 'M', "SGMS", "99990140", true},
    {49, 'M', "SSSS", "99990141", true}, {49, 'M', "GSS", "99990142", true}, {49, 'M', "MSS", "99990143", true},
    {49, 'M', "GMS", "99990144", true}, {49, 'M', "MRS", "99990150", true}, {49, 'M', "MCP", ""},
    {49, 'M', "CRP", ""}, {49, 'M', "GRP", ""}, {49, 'M', "PVSS", ""}, {49, 'M', "TEGP", ""}, {49, 'M', "SES", ""},
    {49, 'M', "SEN", ""}, {49, 'M', "SEA", ""}, {49, 'M', "SEG", ""}, {49, 'M', "SED", ""}, {49, 'M', "SEV", ""},
    {49, 'M', "SES", ""},
    {49, 'R', "SSCO", "99990002"}, {49, 'R', "MNPR", "99990021"}, {49, 'R', "RSCO", "99990022"},
    {49, 'R', "VSS", "99990023"}, {49, 'R', "VESS", "99990211", true}, {49, 'R', "CPSS", "99990212", true},
    {49, 'R', "LSS", "99990213", true}, {49, 'R', "FP", ""}, {49, 'R', "NFP", ""}, {49, 'R', "MCP", ""},
    {49, 'R', "CRP", ""}, {49, 'R', "GRP", ""}, {49, 'R', "PVSS", ""}, {49, 'R', "SES", ""}, {49, 'R', "SEV", ""},
    {49, 'S', "SSCO", "99990004"}, {49, 'S', "MNPR", "99990041"}, {49, 'S', "RSCO", "99990042"},
    {49, 'S', "HNS", "99990410", true}, {49, 'S', "PSCS", "99990420", true}, {49, 'S', "ESS", "99990430", true},
    {49, 'S', "LIFS", "99990440", true}, {49, 'S', "MCP", ""}, {49, 'S', "CRP", ""}, {49, 'S', "FRP", ""},
    {49, 'S', "GRP", ""}, {49, 'S', "PVSS", ""}, {49, 'S', "SES", ""}, {49, 'S', "SEV", ""},
    {49, 'W', "RSCO", "99990003"}, {49, 'W', "SES", ""}, {49, 'W', "SEV", ""},
};

struct SkillDomain {  // in the order of the files
  std::string_view rawScoreCode;
  int firstLevel, lastLevel;
};
constexpr SkillDomain skillDomains[] = {
    {"03301101", 6, 6}, {"03301102", 6, 6}, {"03301103", 7, 17}, {"03301104", 7, 17}, {"03301105", 8, 17},
    {"03301106", 7, 17}, {"03301107", 7, 17}, {"03301108", 7, 17}, {"03301109", 8, 17}, {"03301110", 6, 17},
    {"03301111", 6, 17}, {"03301112", 6, 17},
    {"03301201", 6, 6}, {"03301202", 6, 6}, {"03301203", 6, 6}, {"03301204", 6, 6}, {"03301205", 6, 6},
    {"03301206", 6, 6}, {"03301207", 6, 6}, {"03301208", 7, 8}, {"03301209", 7, 8}, {"03301210", 7, 8},
    {"03301211", 7, 8}, {"03301212", 6, 8}, {"03301213", 6, 8}, {"03301214", 6, 8},
    {"03301301", 9, 17}, {"03301302", 9, 17}, {"03301303", 9, 17}, {"03301304", 9, 17}, {"03301305", 15, 17},
    {"03301306", 9, 17}, {"03301307", 9, 17}, {"03301308", 9, 17},
    {"03301351", 9, 14},
    {"03301361", 9, 14},
    {"03301371", 9, 14},
    {"03301381", 6, 17},
    {"03301251", 6, 9}, {"03301252", 6, 9},
    {"03301261", 6, 9}, {"03301262", 6, 9},
    {"03301401", 6, 17}, {"03301402", 6, 17}, {"03301403", 7, 17}, {"03301404", 6, 17}, {"03301405", 6, 17},
    {"03301406", 6, 17}, {"03301407", 6, 17}, {"03301408", 6, 17},
    {"03301501", 7, 14}, {"03301502", 11, 14}, {"03301503", 11, 14}, {"03301505", 15, 17}, {"03301506", 15, 17},
    {"03301507", 15, 17}, {"03301504", 14, 17},
    {"03301601", 7, 17}, {"03301602", 7, 17}, {"03301603", 7, 17}, {"03301604", 7, 17}, {"03301605", 7, 17},
    {"03301606", 7, 17}, {"03301607", 7, 17},
    {"03301701", 7, 17}, {"03301702", 7, 17}, {"03301703", 7, 17}, {"03301704", 7, 17}, {"03301705", 7, 17},
    {"03301706", 7, 17},
    {"03301801", 8, 17}, {"03301802", 8, 17}, {"03301803", 8, 17},
};
// clang-format on
}  // namespace

const TestKindEntry* FindTestKind(std::string_view test) {
  const auto kind = std::ranges::find_if(testKinds, [=](auto& k) { return test.starts_with(k.shortName); });
  return kind == std::end(testKinds) ? nullptr : kind;
}

const ScoreCodeEntry* FindScoreCode(int family, std::string_view name, char subject) {
  const std::string trimmed = Str_TrimTrailing(name);
  const auto score = std::ranges::find_if(
      scoreCodes, [&](auto& s) { return s.family == family && s.subject == subject && s.name == trimmed; });
  return score == std::end(scoreCodes) ? nullptr : score;
}

std::string GetSkillDomainTestCode(bool percentage, int level, int n) {
  for (const SkillDomain& domain : skillDomains)
    if (level >= domain.firstLevel && level <= domain.lastLevel && --n == 0) {
      std::string code(domain.rawScoreCode);
      if (percentage) code[4] = '2';
      return code;
    }
  return "";
}
