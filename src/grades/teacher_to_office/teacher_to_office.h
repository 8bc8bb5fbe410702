#pragma once
// Window: Teacher To Office: the office takes in what all teachers have sent, and reads whose data were processed.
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
  bool grades, standards, highStandards;  // what is to be updated
};
enum class OfferSources { DropFolderOnly, Both };
std::optional<GradebookEntryOptions> GradebookEntryDialog(OfferSources);  // the period is remembered; none: cancelled

struct IncomingKind {
  TableName& table;  // in which it waits
  std::function<Posted(int teacher, std::vector<std::string>& leftOut)> post;
};
struct TeacherToOfficeResult {
  std::bitset<100> processed, failed;  // by teacher number
  std::bitset<100> waiting;            // with grades of another period
  std::vector<std::string> leftOut;    // each grade that was sent in vain
};
TeacherToOfficeResult RunTeacherToOffice(const std::vector<IncomingKind>&);  // kind after kind, teacher after teacher
