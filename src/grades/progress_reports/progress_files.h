#pragma once
// The files in which teachers' grade books leave progress reports: one report per student and course, then a trailer
// that says where each student's report begins. Files are only read or deleted here, never changed.
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/dates.h"
#include "platform/files.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Students.h"

namespace grades {

struct ProgressFileEntry {
  struct Body {
    int recordNumber;
    std::uint32_t offset;
  };
  fs::path path;
  int teacher = 0;  // from the file's name
  Seconds1904 date = 0;
  std::vector<std::string> comments{};
  std::vector<Body> bodies{};
  bool selected = false;

  std::string name() const;
};

// The open building's files in the folder, newest first; files of the same moment by teacher. None: the user has been
// told that there are none, or which one can't be read.
std::optional<std::vector<ProgressFileEntry>> ProgressFiles_Load(const fs::path& folder);
void ProgressFiles_DeleteSelected(std::span<const ProgressFileEntry>);  // and tells the user how many

struct ProgressReport {
  Seconds1904 date = 0;
  std::string course, teacher, term;  // empty if the building doesn't know the number
  std::vector<std::string> lines;     // the teacher's own page
  std::vector<std::string> comments;
  std::string additionalComments;
};
constexpr std::size_t MostProgressLines = 500;  // the output leaves out the rest

struct StudentProgressReports {
  StudentSummaryRecord student;
  std::vector<ContactRecord> addressees;
  std::vector<ProgressReport> reports;
};

// These students' reports in the selected files, in the files' order. If one of a student's reports can't be read, the
// student gets none, and the user has been told who and in which file.
using ProgressReportsByStudent = std::map<int, std::vector<ProgressReport>>;
ProgressReportsByStudent ProgressReports_Collect(std::span<const ProgressFileEntry>, std::span<const int> students);

// The pieces between separators, without the empty ones.
std::vector<std::string> progressFields(std::string_view text, char separator = '\t');
std::string progressTeacherName(int number);

}  // namespace grades
