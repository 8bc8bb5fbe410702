#pragma once
// The tests that scores can be stored for: some 1,800, in families. A test's code has eight digits.
#include <vector>

#include "session/codes/code_table.h"

struct TestFamilyEntry {
  const char *name, *code;
};
struct TestCodeEntry {
  std::int16_t family;
  const char *code, *name, *remark = "";
};
extern const std::span<const TestFamilyEntry> TestFamilies;    // a family's id is its index
extern const std::span<const TestCodeEntry> TestCodes;         // sorted by family
const std::vector<const TestCodeEntry*>& TestCodeListOrder();  // as windows and reports list them

const TestCodeEntry* FindTestCode(std::string_view code);  // null: no such test
int GetFamilyOfTestCode(std::string_view code);            // unknown: 2, which is ACT
bool GetTestNameOfCode(std::string_view code, std::string& name);
int GetScoreNumberOfTestCode(std::string_view code);  // 0: a main result, stored with the graduation standards; else 1

// Each workstation marks the tests that it uses.
bool IsTestCodeInUse(std::string_view code);
std::vector<int> ListedTestFamilies(bool usedOnly);  // BST-GRAD and MCA only in Minnesota
std::vector<const TestCodeEntry*> TestCodesOfFamily(int family, bool usedOnly);

extern const CodeTable CourseTestCode;    // the test at the end of a course
extern const CodeTable TestImportFormat;  // result files; the second text tells what they must be
