#include "testscores/import/layouts/nwea_names.h"

#include <algorithm>
#include <array>

namespace testscores {
namespace {
using enum NWEASubject;
using enum NWEAEdition;

struct Codes {
  NWEASubject subject;
  int rit, percentile, lexile = 0;
};
constexpr Codes withoutLexile(Codes codes) { return {codes.subject, codes.rit, codes.percentile}; }

// Lower: grades 2 to 5. Upper: from grade 6 on.
constexpr Codes language{Language, 10000010, 10000011}, languageSurvey{Survey, 10000012, 10000013};
constexpr Codes mathLower{Math, 10000100, 10000101}, mathLowerSurvey{Survey, 10000102, 10000103};
constexpr Codes mathUpper{Math, 10000120, 10000121}, mathUpperSurvey{Survey, 10000122, 10000123};
constexpr Codes readingLower{Reading, 10000200, 10000201, 10000260};
constexpr Codes readingLowerSurvey{Survey, 10000202, 10000203, 10000262};
constexpr Codes readingUpper{Reading, 10000220, 10000221, 10000280};
constexpr Codes readingUpperSurvey{Survey, 10000222, 10000223, 10000282};
constexpr Codes primaryMath{Math, 10000140, 10000141}, primaryReading{Reading, 10000240, 10000241, 10000270};
constexpr Codes science{GeneralScience, 10000310, 10000311}, scienceSurvey{Survey, 10000308, 10000309};
constexpr Codes concepts{Concepts, 10000380, 10000381}, conceptsSurvey{Survey, 10000386, 10000387};
constexpr Codes conceptsLater{Concepts, concepts.rit, conceptsSurvey.percentile};
constexpr Codes algebra{Algebra, 10000410, 10000411};

enum : unsigned { ForRit = 1 << RitScore, ForPercentile = 1 << Percentile, ForLexile = 1 << Lexile };
struct TestName {
  std::string_view name;  // "*" at its end: anything may follow
  Codes codes;
  NWEAEdition edition;
  std::string_view version;  // "#" at its end: the first character of what follows; "*": all of it
  unsigned kinds = ForRit | ForPercentile | ForLexile;
};

struct Goal {
  int test;
  NWEAEdition edition;
  int code;
  std::array<std::string_view, 4> names;  // some cut off, as in the files
};

// clang-format off
constexpr TestName testNames[] = {  // the first match counts
    {"Language Goals Survey NWEA V*", language, General, "V#"},
    {"Language Survey w/ Goals NWEA V*", language, General, "V#"},
    {"Language Survey NWEA V*", languageSurvey, General, "V#"},
    {"Language Survey w/ Goals IA V*", language, Iowa, "IA V#"},
    {"Language Survey IA V*", languageSurvey, Iowa, "IA V#"},
    {"Primary Grades Math (Combined Tests-all Goals)*", primaryMath, Primary, ""},
    {"Math Goals Survey 2-5 NWEA V*", mathLower, General, "V#"},
    {"Math Survey w/ Goals 2-5 NWEA V*", mathLower, General, "V#"},
    {"Math Survey 2-5 NWEA V*", mathLowerSurvey, General, "V#"},
    {"Math Survey w/ Goals 2-5 IA V*", mathLower, Iowa, "IA V#"},
    {"Math Survey 2-5 IA V*", mathLowerSurvey, Iowa, "IA V#"},
    {"Math Goals Survey 6+ NWEA V*", mathUpper, General, "V#"},
    {"Math Survey w/ Goals 6+ NWEA V*", mathUpper, General, "V#"},
    {"Math Survey 6+ NWEA V*", mathUpperSurvey, General, "V#"},
    {"Math Survey w/ Goals 6+ IA V*", mathUpper, Iowa, "IA V#"},
    {"Math Survey 6+ IA V*", mathUpperSurvey, Iowa, "IA V#"},
    {"Primary Grades Reading (Combined Tests-all Goals)*", primaryReading, Primary, ""},
    {"Reading Goals Survey 2-5 NWEA V*", readingLower, General, "V#"},
    {"Reading Survey w/ Goals 2-5 NWEA V*", readingLower, General, "V#"},
    {"Reading Survey 2-5 NWEA V*", readingLowerSurvey, General, "V#"},
    {"Reading Survey w/ Goals 2-5 IA V*", readingLower, Iowa, "IA V#"},
    {"Reading Survey 2-5 IA V*", readingLowerSurvey, Iowa, "IA V#"},
    {"Reading Goals Survey 6+ NWEA V*", readingUpper, General, "V#"},
    {"Reading Survey w/ Goals 6+ NWEA V*", readingUpper, General, "V#"},
    {"Reading Survey 6+ NWEA V*", readingUpperSurvey, General, "V#"},
    {"Reading Survey w/ Goals 6+ IA V*", readingUpper, Iowa, "IA V#"},
    {"Reading Survey 6+ IA V*", readingUpperSurvey, Iowa, "IA V#"},

    {"NWEA General Science Survey with Goals", science, General, ""},
    {"General Science Survey w/ Goals NWEA V*", science, General, "V#"},
    {"NWEA General Science Survey", scienceSurvey, General, ""},
    {"General Science Goals Survey NWEA V*", science, General, "V#"},
    {"General Science Survey NWEA V*", scienceSurvey, General, "V#"},
    {"NWEA Concepts & Processes Survey with Goals", concepts, General, ""},
    {"Concepts & Processes Survey w/ Goals NWEA V*", concepts, General, "V#"},
    {"Concepts and Processes Survey w/ Goals NWEA V*", concepts, General, "V#"},
    {"NWEA Concepts & Processes Survey", conceptsSurvey, General, ""},
    {"NWEA Science Part 2 of 2 - General Science", science, General, "", ForRit | ForPercentile},
    {"NWEA Science Part 2 of 2 - General Science V*", science, General, "V#"},
    {"IA Science Part 2 of 2 - General Science V*", science, Iowa, "IA V#"},
    {"IA Science - General Science V*", science, Iowa, "IA V#"},
    {"MN Science Part 2 of 2- General Science V1", science, Minnesota, "MN V1", ForRit},
    {"MN Science Part 2 of 2- General Science V*", science, Minnesota, "MN V#", ForPercentile | ForLexile},
    {"MN Science Part 2 of 2 - General Science V1.1", science, Minnesota, "MN V1.1"},
    {"MN Science Part 2 of 2 - General Science V*", science, Minnesota, "", ForLexile},
    {"NWEA Science Part 1 of 2 - Concepts/Processes", concepts, General, "", ForRit | ForPercentile},
    {"NWEA Science Part 1 of 2 - Concepts/Processes V*", conceptsLater, General, "V#"},
    {"IA Science Part 1 of 2 - Concepts/Processes V*", conceptsLater, Iowa, "IA V#"},
    {"IA Science - Concepts and Processes V*", conceptsLater, Iowa, "IA V#"},
    {"MN Science Part 1 of 2- Concepts/Processes V*", concepts, Minnesota, "MN V#", ForRit | ForLexile},
    {"MN Science Part 1 of 2- Concepts/Processes V1.1", concepts, Minnesota, "MN V1.1", ForPercentile},
    {"MN Science Part 1 of 2 - Concepts/Processes V1.1", concepts, Minnesota, "MN V1.1"},
    {"MN Science Part 1 of 2 - Concepts/Processes V*", concepts, Minnesota, "", ForLexile},
    {"NWEA Algebra II V*", algebra, General, "V#"},

    {"Language Goals Survey MN V*", language, MinnesotaFromV4, "MN V#"},
    {"Language Survey w/ Goals MN V*", language, MinnesotaFromV4, "MN V#"},
    {"Language Survey MN V*", languageSurvey, MinnesotaFromV4, "MN V#"},
    {"Math Goals Survey 2-5 MN V*", mathLower, MinnesotaFromV4, "MN V#"},
    {"Math Survey w/ Goals 2-5 MN V*", mathLower, MinnesotaFromV4, "MN V#"},
    {"Math Survey 2-5 MN V*", mathLowerSurvey, MinnesotaFromV4, "MN V#"},
    {"Math Goals Survey 6+ MN V*", mathUpper, MinnesotaFromV4, "MN V#"},
    {"Math Survey w/ Goals 6+ MN V*", mathUpper, MinnesotaFromV4, "MN V#"},
    {"Math Survey 6+ MN V*", mathUpperSurvey, MinnesotaFromV4, "MN V#"},
    {"Reading Goals Survey 2-5 MN V*", readingLower, MinnesotaFromV4, "MN V#"},
    {"Reading Survey w/ Goals 2-5 MN V*", readingLower, MinnesotaFromV4, "MN V#"},
    {"Reading Survey 2-5 MN V*", readingLowerSurvey, MinnesotaFromV4, "MN V#"},
    {"Reading Goals Survey 6+ MN V*", readingUpper, MinnesotaFromV4, "MN V#"},
    {"Reading Survey w/ Goals 6+ MN V*", readingUpper, MinnesotaFromV4, "MN V#"},
    {"Reading Survey 6+ MN V*", readingUpperSurvey, MinnesotaFromV4, "MN V#"},

    {"Language Survey With Goals MN*", language, Minnesota, "MN *"},
    {"Language Survey MN*", languageSurvey, Minnesota, "MN *"},
    {"Math Survey With Goals 2-5 MN*", mathLower, Minnesota, "MN *"},
    {"Math Survey 2-5 MN*", mathLowerSurvey, Minnesota, "MN *"},
    {"Math Survey With Goals 6+ MN*", mathUpper, Minnesota, "MN *"},
    {"Math Survey 6+ MN*", mathUpperSurvey, Minnesota, "MN *"},
    {"Reading Survey With Goals 2-5 MN*", withoutLexile(readingLower), Minnesota, "MN *"},
    {"Reading Survey 2-5 MN*", withoutLexile(readingLowerSurvey), Minnesota, "MN *"},
    {"Reading Survey With Goals 6+ MN*", withoutLexile(readingUpper), Minnesota, "MN *"},
    {"Reading Survey 6+ MN*", withoutLexile(readingUpperSurvey), Minnesota, "MN *"},

    {"Language Goals Survey MN", language, General, "MN"},
    {"Math Goals Survey 2-5 MN", mathLower, General, "MN"},
    {"Math Goals Survey 6+ MN", mathUpper, General, "MN"},
    {"Reading Goals Survey 2-5 MN", readingLower, General, "MN"},
    {"Reading Goals Survey 6+ MN", readingUpper, General, "MN"},

    {"Mid-Iowa Consortium Language Survey with Goals", language, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Language Survey", languageSurvey, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Math Survey with Goals 2-5", mathLower, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Math Survey 2-5", mathLowerSurvey, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Math Survey with Goals 6+", mathUpper, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Math Survey 6+", mathUpperSurvey, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Reading Survey with Goals 2-5", readingLower, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Reading Survey 2-5", readingLowerSurvey, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Reading Survey with Goals 6+", readingUpper, MidIowa, "MISIC"},
    {"Mid-Iowa Consortium Reading Survey 6+", readingUpperSurvey, MidIowa, "MISIC"},
    {"Language Goals Survey Mid-Iowa Consortium", language, MidIowa, "MISIC"},
    {"Language Survey with Goals Mid-Iowa Consortium V*", language, MidIowa, "MISIC V#"},
    {"Language Survey w/ Goals Mid-Iowa Consortium V*", language, MidIowa, "MISIC V#"},
    {"Language Survey w/ Goals Mid-Iowa Consortium", language, MidIowa, "MISIC"},
    {"Language Survey Mid-Iowa Consortium", languageSurvey, MidIowa, "MISIC"},
    {"Math Goals Survey 2-5 Mid-Iowa Consortium", mathLower, MidIowa, "MISIC"},
    {"Math Survey w/ Goals 2-5 Mid-Iowa Consortium", mathLower, MidIowa, "MISIC"},
    {"Math Survey with Goals 2-5 Mid-Iowa Consortium V*", mathLower, MidIowa, "MISIC V#"},
    {"Math Survey w/ Goals 2-5 Mid-Iowa Consortium V*", mathLower, MidIowa, "MISIC V#"},
    {"Math Survey 2-5 Mid-Iowa Consortium", mathLowerSurvey, MidIowa, "MISIC"},
    {"Math Goals Survey 6+ Mid-Iowa Consortium", mathUpper, MidIowa, "MISIC"},
    {"Math Survey with Goals 6+ Mid-Iowa Consortium V*", mathUpper, MidIowa, "MISIC v#", ForRit},
    {"Math Survey with Goals 6+ Mid-Iowa Consortium V*", mathUpper, MidIowa, "MISIC V#"},
    {"Math Survey w/ Goals 6+ Mid-Iowa Consortium V*", mathUpper, MidIowa, "MISIC v#", ForRit},
    {"Math Survey w/ Goals 6+ Mid-Iowa Consortium V*", mathUpper, MidIowa, "MISIC V#"},
    {"Math Survey w/ Goals 6+ Mid-Iowa Consortium", mathUpper, MidIowa, "MISIC"},
    {"Math Survey 6+ Mid-Iowa Consortium", mathUpperSurvey, MidIowa, "MISIC"},
    {"Reading Goals Survey 2-5 Mid-Iowa Consortium", readingLower, MidIowa, "MISIC"},
    {"Reading Survey with Goals 2-5 Mid-Iowa Consortium V*", readingLower, MidIowa, "MISIC V#"},
    {"Reading Survey w/ Goals 2-5 Mid-Iowa Consortium V*", readingLower, MidIowa, "MISIC V#"},
    {"Reading Survey w/ Goals 2-5 Mid-Iowa Consortium", readingLower, MidIowa, "MISIC"},
    {"Reading Survey 2-5 Mid-Iowa Consortium", readingLowerSurvey, MidIowa, "MISIC"},
    {"Reading Goals Survey 6+ Mid-Iowa Consortium", readingUpper, MidIowa, "MISIC"},
    {"Reading Survey 6+ Mid-Iowa Consortium", readingUpperSurvey, MidIowa, "MISIC"},
    {"Reading Survey w/ Goals 6+ Mid-Iowa Consortium", readingUpper, MidIowa, "MISIC"},
    {"Reading Survey with Goals 6+ Mid-Iowa Consortium V*", readingUpper, MidIowa, "MISIC V#"},
    {"Reading Survey w/ Goals 6+ Mid-Iowa Consortium V*", readingUpper, MidIowa, "MISIC V#"},

    {"Language Goals Survey Eastern Iowa Consortium", language, EasternIowa, "Eastern Iowa Consortium"},
    {"Language Survey Eastern Iowa Consortium", languageSurvey, EasternIowa, "Eastern Iowa Consortium"},
    {"Math Goals Survey 2-5 Eastern Iowa Consortium", mathLower, EasternIowa, "Eastern Iowa Consortium"},
    {"Math Survey 2-5 Eastern Iowa Consortium", mathLowerSurvey, EasternIowa, "Eastern Iowa Consortium"},
    {"Math Goals Survey 6+ Eastern Iowa Consortium", mathUpper, EasternIowa, "Eastern Iowa Consortium"},
    {"Math Survey 6+ Eastern Iowa Consortium", mathUpperSurvey, EasternIowa, "Eastern Iowa Consortium"},
    {"Reading Goals Survey 2-5 Eastern Iowa Consortium", readingLower, EasternIowa, "Eastern Iowa Consortium"},
    {"Reading Survey 2-5 Eastern Iowa Consortium", readingLowerSurvey, EasternIowa, "Eastern Iowa Consortium"},
    {"Reading Goals Survey 6+ Eastern Iowa Consortium", readingUpper, EasternIowa, "Eastern Iowa Consortium"},
    {"Reading Survey 6+ Eastern Iowa Consortium", readingUpperSurvey, EasternIowa, "Eastern Iowa Consortium"},

    {"Language Goals Survey Loess Hills", language, LoessHills, "Loess Hills"},
    {"Language Survey Loess Hills", languageSurvey, LoessHills, "Loess Hills"},
    {"Math Goals Survey 2-5 Loess Hills", mathLower, LoessHills, "Loess Hills"},
    {"Math Survey w/ Goals 2-5 Loess Hills V*", mathLower, LoessHills, "Loess Hills V#"},
    {"Math Survey 2-5 Loess Hills", mathLowerSurvey, LoessHills, "Loess Hills"},
    {"Math Goals Survey 6+ Loess Hills", mathUpper, LoessHills, "Loess Hills"},
    {"Math Survey w/ Goals 6+ Loess Hills V*", mathUpper, LoessHills, "Loess Hills V#"},
    {"Math Survey 6+ Loess Hills", mathUpperSurvey, LoessHills, "Loess Hills"},
    {"Reading Goals Survey 2-5 Loess Hills", readingLower, LoessHills, "Loess Hills"},
    {"Reading Survey w/ Goals 2-5 Loess Hills V*", readingLower, LoessHills, "Loess Hills V#"},
    {"Reading Survey 2-5 Loess Hills", readingLowerSurvey, LoessHills, "Loess Hills"},
    {"Reading Goals Survey 6+ Loess Hills", readingUpper, LoessHills, "Loess Hills"},
    {"Reading Survey w/ Goals 6+ Loess Hills V*", readingUpper, LoessHills, "Loess Hills V#"},
    {"Reading Survey 6+ Loess Hills", readingUpperSurvey, LoessHills, "Loess Hills"},
};

constexpr Goal goals[] = {
    {language.rit, General, 10000020, {"Composing Process", "Composing & Writing Process", "Writing Process", "Plan / Organize / Research"}},
    {language.rit, General, 10000021, {"Composition Structure"}},
    {language.rit, General, 10000022, {"Grammar Usage", "Grammar: Usage", "Basic Grammar & Usage", "Understand Grammar / Usage"}},
    {language.rit, General, 10000023, {"Punctuation"}},
    {language.rit, General, 10000024, {"Capitalization"}},
    {language.rit, Iowa, 10005025, {"Writing Process", "Plan / Organize / Research"}},
    {language.rit, Iowa, 10005029, {"Purpose / Genre / Information"}},
    {language.rit, Iowa, 10005022, {"Grammar / Usage / Syntax", "Understand Grammar / Usage"}},
    {language.rit, Iowa, 10005028, {"Spell / Punctuate & Capitalize", "Punctuate / Spell Correctly"}},
    {language.rit, MidIowa, 10001025, {"The Writing Proc", "The Writing Process", "Writing Process"}},
    {language.rit, MidIowa, 10001022, {"Basic Grammar / Usage", "Basic Grammar/Usage"}},
    {language.rit, MidIowa, 10001026, {"Language Mechs", "Language Mechanics"}},
    {language.rit, EasternIowa, 10002025, {"Writing Strategies & Skills"}},
    {language.rit, EasternIowa, 10002022, {"Grammar & Usage"}},
    {language.rit, EasternIowa, 10002026, {"Mechs / Conv Of Writing"}},
    {language.rit, Minnesota, 10004025, {"Writing Types / Research", "Types of Writing & Research"}},
    {language.rit, Minnesota, 10004026, {"Elements of Composition"}},
    {language.rit, Minnesota, 10004022, {"Grammar & Usage"}},
    {language.rit, Minnesota, 10004028, {"Spelling / Punc / Capitalization", "Spelling, Punctuation, & Capitalization"}},
    {primaryMath.rit, Primary, 10000150, {"Problem Solving"}},
    {primaryMath.rit, Primary, 10000151, {"Number Sense"}},
    {primaryMath.rit, Primary, 10000152, {"Computation"}},
    {primaryMath.rit, Primary, 10000153, {"Measurement & Geometry"}},
    {primaryMath.rit, Primary, 10000154, {"Statistics & Probability"}},
    {primaryMath.rit, Primary, 10000155, {"Algebra"}},
    {mathLower.rit, General, 10000110, {"Mathematical Reasoning", "Problem Solving"}},
    {mathLower.rit, General, 10000111, {"Number Sense", "Number Sense & Numeration"}},
    {mathLower.rit, General, 10000112, {"Computation / Operations", "Computation"}},
    {mathLower.rit, General, 10000113, {"Patterns / Functions / Alg", "Algebraic Concepts"}},
    {mathLower.rit, General, 10000114, {"Data Analysis / Stats / Prob", "Statistics / Probability & Gra", "Statistics & Probability"}},
    {mathLower.rit, General, 10000115, {"Spatial Sense / Geometry", "Geometry"}},
    {mathLower.rit, General, 10000116, {"Measurement", "Measurement (Customary & met"}},
    {mathLower.rit, Iowa, 10005117, {"Number Operations & Properti", "Number & Operations", "Real & Complex Number Systems"}},
    {mathLower.rit, Iowa, 10005113, {"Algebra", "Algebra & Functions", "Algebraic Thinking"}},
    {mathLower.rit, Iowa, 10005114, {"Data Analysis & Probability", "Statistics & Probability"}},
    {mathLower.rit, Iowa, 10005115, {"Geometry"}},
    {mathLower.rit, Iowa, 10005118, {"Geometry & Measurement"}},
    {mathLower.rit, Iowa, 10005119, {"Measurement & Data"}},
    {mathLower.rit, MidIowa, 10001117, {"Nums & Rels", "Numbers & Relationships"}},
    {mathLower.rit, MidIowa, 10001112, {"Comput", "Computation"}},
    {mathLower.rit, MidIowa, 10001113, {"Algeb", "Algebra"}},
    {mathLower.rit, MidIowa, 10001114, {"Stat / Data Analysis / Problty", "Statistics & Probability"}},
    {mathLower.rit, MidIowa, 10001115, {"Geom", "Geometry"}},
    {mathLower.rit, MidIowa, 10001116, {"Meas", "Measurement"}},
    {mathLower.rit, EasternIowa, 10002110, {"Prob Solv", "Problem Solving"}},
    {mathLower.rit, EasternIowa, 10002111, {"Numer.", "Number Sense & Numeration"}},
    {mathLower.rit, EasternIowa, 10002112, {"Oper.", "Computation"}},
    {mathLower.rit, EasternIowa, 10002113, {"Patterns / Rules & Func", "Algebraic Concepts"}},
    {mathLower.rit, EasternIowa, 10002114, {"Data Analysis", "Statistics / Probability & Gra"}},
    {mathLower.rit, EasternIowa, 10002115, {"Geom", "Geometry"}},
    {mathLower.rit, EasternIowa, 10002116, {"Measures", "Measurement (Customary & met"}},
    {mathLower.rit, LoessHills, 10003119, {"Numbers & Operation", "Number & Operation"}},
    {mathLower.rit, LoessHills, 10003113, {"Patterns / Functions & Algebr", "Patterns & Algebra"}},
    {mathLower.rit, LoessHills, 10003114, {"Data Analysis / Statistics and", "Statistics & Probability"}},
    {mathLower.rit, LoessHills, 10003115, {"Geometry & Spatial Sense"}},
    {mathLower.rit, LoessHills, 10003116, {"Measurement"}},
    {mathLower.rit, Minnesota, 10004117, {"Number Sense & Computation", "Number & Operation"}},
    {mathLower.rit, Minnesota, 10004113, {"Functions & Algebra", "Algebra"}},
    {mathLower.rit, Minnesota, 10004114, {"Statistics & Probability", "Data Analysis & Probability", "Data Analysis"}},
    {mathLower.rit, Minnesota, 10004118, {"Geometry & Measurement"}},
    {primaryReading.rit, Primary, 10000250, {"Phonological Awareness"}},
    {primaryReading.rit, Primary, 10000251, {"Phonics"}},
    {primaryReading.rit, Primary, 10000252, {"Concepts of Print"}},
    {primaryReading.rit, Primary, 10000253, {"Vocabulary & Word Structure"}},
    {primaryReading.rit, Primary, 10000254, {"Comprehension"}},
    {primaryReading.rit, Primary, 10000255, {"Writing"}},
    {readingLower.rit, General, 10000210, {"Word Recognition", "Word Analysis & Vocabulary D", "Word Analysis & Vocabulary"}},
    {readingLower.rit, General, 10000211, {"Literal Comprehension", "Literal Reading Comprehension"}},
    {readingLower.rit, General, 10000212, {"Interpretive Comprehension", "Interpretive Reading Comprehen"}},
    {readingLower.rit, General, 10000213, {"Evaluative Comprehension", "Evaluative Reading Comprehensi"}},
    {readingLower.rit, General, 10000214, {"Literature", "Literary Response & Analysis", "Lit Response / Analysis"}},
    {readingLower.rit, Iowa, 10005210, {"Letters / Words / Vocabulary", "Foundations / Vocabulary"}},
    {readingLower.rit, Iowa, 10005215, {"Informational Text"}},
    {readingLower.rit, Iowa, 10005214, {"Literature"}},
    {readingLower.rit, MidIowa, 10001215, {"Reading Strategies / Word Mean", "Reading Strat / Word Meaning"}},
    {readingLower.rit, MidIowa, 10001211, {"Literal Comp", "Literal Comprehension"}},
    {readingLower.rit, MidIowa, 10001212, {"Inferential / Interp Comp", "Infer / Interp / Comp"}},
    {readingLower.rit, MidIowa, 10001213, {"Critical Judgment Skills", "Critical Judge Skills"}},
    {readingLower.rit, EasternIowa, 10002210, {"Word Meaning", "Word Analysis & Vocabulary D"}},
    {readingLower.rit, EasternIowa, 10002211, {"Literal Comp", "Literal Reading Comprehension"}},
    {readingLower.rit, EasternIowa, 10002212, {"Interp / Inferential Comp", "Interpretive Reading Comprehen"}},
    {readingLower.rit, EasternIowa, 10002213, {"Eval Comp", "Evaluative Reading Comprehensi"}},
    {readingLower.rit, EasternIowa, 10002214, {"Literary Response & Analysis"}},
    {readingLower.rit, LoessHills, 10003210, {"Reading Strategies / Word Meaning", "Reading Strategies / Word Meanin", "Read Strat & Word Meaning"}},
    {readingLower.rit, LoessHills, 10003211, {"Literal Comprehension"}},
    {readingLower.rit, LoessHills, 10003212, {"Inferential / Interpretive Compr", "Infer & Interp Comp"}},
    {readingLower.rit, LoessHills, 10003213, {"Critical Judgement", "Critical Judgment", "Critical Judge Skills"}},
    {readingLower.rit, Minnesota, 10004210, {"Word Recog / Vocabulary", "Foundational Skills and Vocabulary", "Foundations / Vocabulary"}},
    {readingLower.rit, Minnesota, 10004215, {"Comprehension: Informational", "Informational Text"}},
    {readingLower.rit, Minnesota, 10004216, {"Comprehension: Narrative"}},
    {readingLower.rit, Minnesota, 10004214, {"Literature"}},
    {science.rit, Iowa, 10005302, {"Life Science"}},
    {science.rit, Iowa, 10005304, {"Earth / Space Sciences"}},
    {science.rit, Iowa, 10005306, {"Physical Science"}},
    {science.rit, Minnesota, 10004302, {"Life Science"}},
    {science.rit, Minnesota, 10004304, {"Earth & Space Science"}},
    {science.rit, Minnesota, 10004306, {"Physical Science"}},
    {science.rit, General, 10000302, {"Life Sciences", "Life Sci", "Life Science"}},
    {science.rit, General, 10000304, {"Earth / Space Sciences", "Earth / Space Sci", "Earth & Space Science", "Earth & Space Sciences"}},
    {science.rit, General, 10000306, {"Physical Sciences", "Physical Sci", "Physical Science"}},
    {concepts.rit, Iowa, 10005388, {"Analysis"}},
    {concepts.rit, Iowa, 10005384, {"Scientific Inquiry"}},
    {concepts.rit, Minnesota, 10004383, {"Nature of Science"}},
    {concepts.rit, Minnesota, 10004385, {"Scientific Inq: Design Exp"}},
    {concepts.rit, Minnesota, 10004386, {"Collect / Analyze Data"}},
    {concepts.rit, General, 10000382, {"Scientific Concpt / Principles", "Processes & Concepts", "Unify Processes Concepts Sci", "Unifying Processes & Concept"}},
    {concepts.rit, General, 10000384, {"Scientific Method / Proc", "Scientific Inquiry", "Abilities for Sci Inquiry", "Develop Abilities Needed for S"}},
    {algebra.rit, General, 10000420, {"Number Sense / Properties / and"}},
    {algebra.rit, General, 10000421, {"Computation & Estimation wit"}},
    {algebra.rit, General, 10000422, {"Patterns / Functions / Graph"}},
    {algebra.rit, General, 10000423, {"Expressions"}},
    {algebra.rit, General, 10000424, {"Equations & Inequalities"}},
};
// clang-format on

// An Upper test has its Lower test's goals, with codes that are upperDistance higher, like its own. Exceptions:
constexpr int upperDistance = 20;
constexpr Goal upperExceptions[] = {
    {mathUpper.rit, Iowa, 0, {"Algebraic Thinking", "Measurement & Data"}},
    {readingUpper.rit, EasternIowa, 0, {"Literary Response & Analysis"}},
    {readingUpper.rit, Minnesota, 10004237, {"Informational Text"}},
};

template <std::size_t N>
const Goal* findGoal(const Goal (&table)[N], int test, NWEAEdition edition, std::string_view name) {
  for (const Goal& goal : table)
    if (goal.test == test && goal.edition == edition && std::ranges::count(goal.names, name)) return &goal;
  return nullptr;
}

NWEATest testOf(const TestName& row, std::string_view rest, NWEAScoreKind kind) {
  const int code = kind == RitScore ? row.codes.rit : kind == Percentile ? row.codes.percentile : row.codes.lexile;
  NWEATest test{code, row.codes.subject, row.edition, std::string(row.version)};
  if (row.version.ends_with('#')) test.version.replace(row.version.size() - 1, 1, rest.substr(0, 1));
  if (row.version.ends_with('*')) test.version.replace(row.version.size() - 1, 1, rest);
  if (row.edition == MinnesotaFromV4) test.edition = rest.find_first_of("456789") == 0 ? Minnesota : General;
  return test;
}
}  // namespace

std::optional<NWEATest> LookupNWEATestCode(std::string_view name, NWEAScoreKind kind) {
  for (const TestName& row : testNames) {
    const bool isOpen = row.name.ends_with('*');
    const std::string_view text = row.name.substr(0, row.name.size() - isOpen);
    if ((row.kinds & 1u << kind) && (isOpen ? name.starts_with(text) : name == text))
      return testOf(row, name.substr(text.size()), kind);
  }
  return {};
}

int GetNWEAGoalCount(const NWEATest& test) {
  static constexpr int counts[][7] = {// by subject and edition
                                      {5, 0, 4, 3, 3, 5, 4}, {7, 6, 4, 6, 7, 5, 4}, {5, 6, 3, 4, 4, 4, 4},
                                      {3, 3, 3, 3, 3, 3, 3}, {2, 2, 2, 2, 2, 2, 3}, {5, 5, 5, 5, 5, 5, 5},
                                      {0, 0, 0, 0, 0, 0, 0}};
  return counts[static_cast<int>(test.subject)][static_cast<int>(test.edition)];
}

int LookupNWEAGoalCode(const NWEATest& test, std::string_view name) {
  if (name.empty()) return 0;
  if (const Goal* goal = findGoal(upperExceptions, test.code, test.edition, name)) return goal->code;
  const int distance = test.code == mathUpper.rit || test.code == readingUpper.rit ? upperDistance : 0;
  const Goal* goal = findGoal(goals, test.code - distance, test.edition, name);
  return goal ? goal->code + distance : 0;
}
}  // namespace testscores
