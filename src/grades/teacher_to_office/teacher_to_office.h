#pragma once
// Window: Teacher To Office: stores what all teachers have sent, and lists whose data were processed.
#include <bitset>
#include <functional>
#include <optional>
#include <vector>

#include "grades/teacher_to_office/post_grades.h"
#include "sql/names.h"

void TeacherToOfficeImport();  // the command

struct GradebookEntryOptions {
  enum Source { DropFolder = 1, Online } source;
  TermType term;
  bool grades, standards, highStandards;  // what to update
};
enum class OfferSources { DropFolderOnly, Both };
std::optional<GradebookEntryOptions> GradebookEntryDialog(OfferSources);  // remembers the period; none: canceled

struct IncomingKind {
  TableName& table;  // where it waits
  std::function<Posted(int teacher, std::vector<std::string>& leftOut)> post;
};
struct TeacherToOfficeResult {
  std::bitset<100> processed, failed;  // by teacher number
  std::bitset<100> waiting;            // with grades of another period
  std::vector<std::string> leftOut;    // each grade or result that was not stored
};
TeacherToOfficeResult RunTeacherToOffice(const std::vector<IncomingKind>&);  // kind after kind, teacher after teacher
