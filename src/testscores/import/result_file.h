#pragma once
// A testing company's file as records: whose, when, which scores. Nothing is asked, told or stored here.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sql/tables/Sql_TestScores.h"
#include "testscores/import/import_choices.h"

namespace testscores {
struct ResultRecord {
  std::string lastName, firstName, studentId, grade, birthMonth, birthDay, birthYear;
  std::string listedAs;  // when it is no student's
  Seconds1904 date = 0;
  std::uint8_t dateType = 0;
  std::optional<std::string> unexpectedDate;  // the file's text; the user has to give the date
  std::vector<TestScoreRec> scores;           // those asked for: test, score and comment
  std::vector<std::string> unknownNames;      // tests and goals that no table has, as the summary lists them
  std::optional<MNDSRImportRec> dsr;
  int line = 0;  // of the file
};

struct LineProblem {
  // Of all but a Broken line the first is also told in a message.
  enum Kind { Broken, UnknownTestType, NoDate, RitOutOfRange } kind;
  std::string text;
  int line = 0;
};

struct ResultFile {
  std::vector<std::string> refusal;  // messages; with any, the file is not of its type and nothing is imported
  std::string question;              // to be answered before the import, where a file can't tell what it is
  std::string declined;              // the message after a No
  std::vector<ResultRecord> records;
  std::vector<LineProblem> problems;
  std::vector<std::string> unknownFieldNames;
};

// Any bytes may be given. Lines end with CR, LF or both; one that can't be used is left out and named in `problems`.
ResultFile ReadResultFile(std::string bytes, const TestImportContext&);
}  // namespace testscores
