#pragma once
// Reads a testing company's file into records: whose, when, which scores. It asks, tells and stores nothing.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sql/tables/Sql_TestScores.h"
#include "testscores/import/import_choices.h"

namespace testscores {
struct ResultRecord {
  std::string lastName, firstName, studentId, grade, birthMonth, birthDay, birthYear;
  std::string listedAs;  // shown if no student matches
  Seconds1904 date = 0;
  std::uint8_t dateType = 0;
  std::optional<std::string> unexpectedDate;  // the file's text; the user has to give the date
  std::vector<TestScoreRec> scores;           // those asked for: test, score and comment
  std::vector<std::string> unknownNames;      // tests and goals that no table has, as the summary lists them
  std::optional<MNDSRImportRec> dsr;
  int line = 0;  // in the file
};

struct LineProblem {
  // The first of each kind, except Broken, is also shown in a message.
  enum Kind { Broken, UnknownTestType, NoDate, RitOutOfRange } kind;
  std::string text;
  int line = 0;
};

struct ResultFile {
  std::vector<std::string> refusal;  // messages; if any, the file is of another type and nothing is imported
  std::string question;              // to ask before the import, if a file can't tell what it is
  std::string declined;              // the message after a No
  std::vector<ResultRecord> records;
  std::vector<LineProblem> problems;
  std::vector<std::string> unknownFieldNames;
};

// Takes any bytes. Lines end with CR, LF or both. An unusable line is left out and named in `problems`.
ResultFile ReadResultFile(std::string bytes, const TestImportContext&);
}  // namespace testscores
