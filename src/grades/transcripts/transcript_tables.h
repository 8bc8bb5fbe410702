#pragma once
// What the courses and grades of each school year meant: the catalogues that a transcript's lines point into.
// Everywhere in transcripts a year is the school year's second, with four digits: 2018 for 2017-18.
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

// Makes the open building's five tables where they are missing. Before an AllOrNothing. False: the user knows.
bool EnsureTranscriptTables();

// The open year has no "Courses", or no "Grades" yet. A district with buildings can't have them.
void TellToBringUpToDate(const char* what);

constexpr int HighestTranscriptCourse = 999;

class TranscriptTables {
 public:
  // All years. Makes missing tables: so before OneMoment and AllOrNothing. None: the user has been told.
  static std::optional<TranscriptTables> load();
  // The same for what shows students' transcripts. A district with buildings that has none of its own says where they
  // are.
  static std::optional<TranscriptTables> loadForStudents();
  TranscriptTables(std::span<const TranscriptCourse>, std::span<const TranscriptGrade>);
  // As they are by now: other desks change them, too. Also in a transaction. None: the user has been told.
  std::optional<TranscriptTables> latest() const;

  bool hasYear(int year) const;                                // it has courses
  const TranscriptCourse* course(int year, int number) const;  // null: no such course
  // The grade as it is worth on a GradingScale. Null: there is none.
  const TranscriptGrade* grade(int year, int number, int scale = 0) const;
  std::vector<int> coursesByName(int year) const;  // their numbers; those without a name come first

  void put(const TranscriptCourse&);  // what has just been written
  void put(const TranscriptGrade&);

  // "There are currently no courses ...": once for each such year, for as long as these tables live.
  void warnOfMissingYears(std::span<const TranscriptLine>) const;

 private:
  std::map<int, std::vector<std::optional<TranscriptCourse>>> courses_;  // by year and number
  std::map<int, std::vector<std::optional<TranscriptGrade>>> grades_;
  mutable std::set<int> warnedOf_;
  std::string state_;  // of the stored ones when these were read
};

// These tell the user when they fail.
std::optional<TranscriptCarnegie> ReadCarnegieSettings();
