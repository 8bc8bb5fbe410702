#pragma once
// Every student's test results, from all school years.
#include <cstdint>
#include <span>
#include <vector>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/errors.h"

struct TestScoreRec {
  std::uint32_t StuRefNum = 0;
  Seconds1904 Date = 0;
  bool IsUsed = false;
  FixedText<8> Test;  // its code
  FixedText<2> Grade;
  FixedText<10> Score;
  std::uint8_t ScoreType = 0;
  FixedText<50> TestScoresComment;
  std::uint8_t DateType = 0;  // what is known of the date: 1 month and year, 2 the year, otherwise the day
  bool operator==(const TestScoreRec&) const = default;
};
Rc SqlFetchAll_TestScores(SqlErrorList&, std::vector<TestScoreRec>&);  // by StuRefNum
Rc SqlFetchOfStudents_TestScores(SqlErrorList&, std::span<const std::int64_t> stuRefNums,
                                 std::vector<TestScoreRec>&);  // by StuRefNum
Rc SqlInsert_TestScores(SqlErrorList&, std::span<const TestScoreRec>);
Rc SqlFetchByStuRefNum_TestScores(SqlErrorList&, std::uint32_t stuRefNum, std::vector<TestScoreRec>&);
Rc SqlWriteStudent_TestScores(SqlErrorList&, std::uint32_t stuRefNum, std::span<const TestScoreRec>);  // those in use
