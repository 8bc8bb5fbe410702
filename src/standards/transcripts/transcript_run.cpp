#include "standards/transcripts/transcript_run.h"

#include "platform/progress.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "students/contact_kinds.h"

std::optional<SBTranscriptRun> SBTranscriptRun::load(const std::vector<int>& recordNumbers) {
  std::optional<SBDefinitions> definitions = LoadSBDefinitions();
  if (!definitions || !CheckSBDefinitionsExist(*definitions) || !LoadCourseData()) return {};
  enum { contactsRead = 1, resultsRead };
  Progress progress("Reading results...", resultsRead, true);
  const OneMoment together;
  SqlErrorList errors;
  std::optional<LoadedContacts> contacts = LoadedContacts::load(errors);
  if (!contacts) {
    DisplaySqlError("There was a problem accessing some student data.", errors);
    return {};
  }
  if (!progress.Set(contactsRead)) return {};
  std::vector<Student> students;
  std::vector<std::uint32_t> stuRefNums;
  for (const int recordNumber : recordNumbers) {
    const std::uint32_t stuRefNum = stuRefNums.emplace_back(StuRefNumOf(recordNumber));
    students.push_back({recordNumber, stuRefNum, std::max(countContacts(*contacts, stuRefNum, PrimaryForMailings), 1)});
  }
  std::optional<SBResultsByStudent> results = SBResultsByStudent::load(stuRefNums);
  if (!results || !progress.Set(resultsRead)) return {};
  return SBTranscriptRun{std::move(*definitions), std::move(*results), std::move(students)};
}
