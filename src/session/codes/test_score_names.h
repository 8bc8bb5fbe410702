#pragma once
// What the result files of Minnesota and of the Iowa Assessments call a test.
#include <cstdint>
#include <string>
#include <string_view>

// Minnesota names a test, "MCA-III", a subject, M, R, W, S or L, and a score or strand, "RSCO".
struct TestKindEntry {
  std::int16_t family, kind;  // of TestFamilies; the check box of the import that asks for it
  std::string_view shortName;
  const char* longName;
};
const TestKindEntry* FindTestKind(std::string_view test);  // whose short name it begins with; null: none

struct ScoreCodeEntry {
  std::int16_t family;
  char subject;
  std::string_view name;
  const char* code;  // empty: not imported
  bool isStrand = false;
};
const ScoreCodeEntry* FindScoreCode(int family, std::string_view name, char subject);  // null: no such score

// The test of a level's n-th skill domain, as raw score or as percentage. Empty: the level, from 6 to 17, has fewer.
std::string GetSkillDomainTestCode(bool percentage, int level, int n);
