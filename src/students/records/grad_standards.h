#pragma once
// Results of Minnesota's tests that count for graduation.
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "sql/save_lock.h"
#include "sql/tables/Sql_Standards.h"

enum : std::uint8_t { BstRecord = 2, McaRecord = 3 };  // the record types of Standards_Basic

// The main score of a state test is kept with the graduation standards, not with the other test scores.
struct MainResultKind {
  std::string_view code;
  std::uint8_t recordType;
  char subject;
};
const MainResultKind* FindMainResultKind(std::string_view testCode);  // null: an ordinary test

std::string FormatScoreTenths(int tenths, bool always = false);  // "72.5"; above 100 no decimal, unless `always`
std::string McaLevelToText(int level);                           // "3", "M"; a blank: no such level
std::optional<int> TextToMcaLevel(std::string_view);             // capitals only
std::string BstResultToText(int result);                         // "PS"; two blanks: none
std::optional<int> TextToBstResult(std::string_view);            // only those that users may enter; case doesn't matter

// The results of BST and GRAD tests, as they are stored. P: passed, X: not passed.
namespace BasicResult {
enum : std::uint8_t { None, PS, XS, PT, XT, PI, XI, EX, NT, Missing, PL, NP, Count };
}
bool BasicResult_IsPass(int result), BasicResult_IsFail(int result);
bool BasicResult_MeetsStandard(int result);  // passed, or exempt
// Every BST or GRAD result counts for graduation. An MCA result does if it has a level and a high enough grade.
bool TestResult_Counts(const StandardsBasicRow&), TestResult_MeetsStandard(const StandardsBasicRow&);

std::string TestSubjectName(char letter);  // "Reading", "Written Composition"; an unknown letter: itself
// Whether the student's results in Written Composition ('W') stay out of reports and files.
bool SkipWrittenCompositionTest(int graduationYear, int grade);
SameRow<StandardsBasicRow> SameTestResult();
bool BstGradRowOrder(const StandardsBasicRow&, const StandardsBasicRow&);  // R, M, W, others; then by date

// Call before any work with graduation standards, outside of transactions. Makes sure that their tables exist, and
// gives students in grades 8 and 9 a graduation standard year if they have none. False: there are no tables, and the
// user knows.
bool LoadGradStandardsInfo();
bool CheckGradStandardYears();

// These tell the user if they fail. Results are in BstGradRowOrder. A year of 0 means none.
std::optional<std::vector<StandardsBasicRow>> ReadGradStandardsRecord(std::uint32_t stuRefNum, int recordType);
std::optional<int> GetStudentGradStandardYear(std::uint32_t stuRefNum);

class GradYears {  // of all students
 public:
  static std::optional<GradYears> load();
  int year(std::uint32_t stuRefNum) const;

 private:
  std::unordered_map<std::uint32_t, std::int16_t> years_;
};

class GradResults : public GradYears {  // of all students, in two statements
 public:
  static std::optional<GradResults> load();
  std::span<const StandardsBasicRow> of(std::uint32_t stuRefNum, int recordType) const;

 private:
  std::vector<StandardsBasicRow> rows_;  // by student and type
};
