#pragma once
// The catalogs of each school year's courses and grades, which a transcript's lines refer to. Everywhere in transcripts
// a year is the school year's second, with four digits: 2018 for 2017-18.
#include <array>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "sql/tables/Sql_Transcript.h"

int OpenTranscriptYear();
std::string TranscriptYearText(int year);      // "17-18"
std::string TranscriptYearLongText(int year);  // "2017-2018"

// Creates the open building's five tables if missing. Call before an AllOrNothing. False: the user has been told.
bool EnsureTranscriptTables();

// Says that the open year has no "Courses" or "Grades" yet. A district with buildings can't have them.
void TellToBringUpToDate(const char* what);

constexpr int HighestTranscriptCourse = 999;

class TranscriptTables {
 public:
  // Loads all years. Creates missing tables: call before OneMoment and AllOrNothing. None: the user has been told.
  static std::optional<TranscriptTables> load();
  // The same for showing students' transcripts. If a district with buildings has none of its own, tells the user where
  // they are.
  static std::optional<TranscriptTables> loadForStudents();
  TranscriptTables(std::span<const TranscriptCourse>, std::span<const TranscriptGrade>);
  // The latest ones, since other users change them too. Also works in a transaction. None: the user has been told.
  std::optional<TranscriptTables> latest() const;

  bool hasYear(int year) const;                                // it has courses
  const TranscriptCourse* course(int year, int number) const;  // null: no such course
  // The grade with its value on a GradingScale. Null: there is none.
  const TranscriptGrade* grade(int year, int number, int scale = 0) const;
  std::vector<int> coursesByName(int year) const;  // their numbers; those without a name come first

  void put(const TranscriptCourse&);  // what has just been written
  void put(const TranscriptGrade&);

  // Warns "There are currently no courses ..." once for each such year, as long as these tables live.
  void warnOfMissingYears(std::span<const TranscriptLine>) const;

 private:
  std::map<int, std::vector<std::optional<TranscriptCourse>>> courses_;  // by year and number
  std::map<int, std::vector<std::optional<TranscriptGrade>>> grades_;
  mutable std::set<int> warnedOf_;
  std::string state_;  // the stored tables' state when these were read
};

// These tell the user when they fail.
std::optional<TranscriptCarnegie> ReadCarnegieSettings();
