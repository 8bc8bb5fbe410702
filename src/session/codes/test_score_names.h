#pragma once
// What the result files of Minnesota and of the Iowa Assessments call a test.
#include <cstdint>
#include <string>
#include <string_view>

// Minnesota names a test ("MCA-III"), a subject (M, R, W, S or L), and a score or strand ("RSCO").
struct TestKindEntry {
  std::int16_t family, kind;  // the index in TestFamilies; the import's check box for it
  std::string_view shortName;
  const char* longName;
};
const TestKindEntry* FindTestKind(std::string_view test);  // the one whose short name `test` begins with; null: none

struct ScoreCodeEntry {
  std::int16_t family;
  char subject;
  std::string_view name;
  const char* code;  // empty: not imported
  bool isStrand = false;
};
const ScoreCodeEntry* FindScoreCode(int family, std::string_view name, char subject);  // null: no such score

// The test for a level's n-th skill domain, as a raw score or percentage. Empty: the level (6 to 17) has fewer.
std::string GetSkillDomainTestCode(bool percentage, int level, int n);
