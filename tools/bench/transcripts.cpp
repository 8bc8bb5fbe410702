// Transcripts of the high school, whose seniors have four years of lines.
#include <cstdlib>

#include "bare_cards.h"
#include "bench.h"
#include "grades/transcripts/official/official_transcript.h"
#include "grades/transcripts/up_to_date/bring_up_to_date.h"
#include "platform/files.h"
#include "platform/progress.h"
#include "session/login.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/runs/student_selection.h"
#include "user.h"

namespace {
class AtTheHighSchool {  // the third of the sample's schools, or the last if there are fewer
 public:
  AtTheHighSchool() { OpenBuilding(std::min(BuildingCount - 1, 3)); }
  ~AtTheHighSchool() { OpenBuilding(1); }

 private:
  const BenchUser clerk_{[] {}};
};

void bringUpToDate() {
  const AtTheHighSchool there;
  Progress progress("", BringUpToDateSteps);
  if (!BringUpToDate_Run(progress)) std::exit(1);
}

std::vector<TranscriptLine> openYearsLines;

void readOpenYearsLines() {
  const AtTheHighSchool there;
  SqlErrorList errors;
  SqlFetchLines_Transcript_Students(errors, {.year = OpenTranscriptYear()}, openYearsLines);
}

void bareUpToDate() {
  const AtTheHighSchool there;
  bareTables({&names::Students, &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Courses,
              &names::CourseSections, &names::Transcript_Courses, &names::Transcript_Grades});
  SqlErrorList errors;
  AllOrNothing writing;
  SqlDefaultConnection.run(errors, "DELETE FROM " + SqlName(names::Transcript_Students) + " WHERE Year=?",
                           {{Arg(OpenTranscriptYear())}});
  SqlInsert_Transcript_Students(errors, openYearsLines);
  writing.commit(errors);
}

fs::path file() { return fs::temp_directory_path() / "qel-bench-transcripts.pdf"; }

Document layOut() {
  const AtTheHighSchool there;
  const auto run = TranscriptRun::load({.rankTerm = Term::Sem1}, SelectStudents({.by = PickBy::All}));
  if (!run) std::exit(1);
  return PrintJob_LayOut([&] { PrintOfficialTranscripts(*run); });
}

Document pages;  // whose texts the bare painter draws

void barePages() {
  const AtTheHighSchool there;
  bareTables({&names::Students, &names::Contacts, &names::StuContactRef, &names::StuContactRefOther,
              &names::ScheduleGrades, &names::ScheduleGradesOther, &names::Courses, &names::CourseSections,
              &names::Transcript_Students, &names::Transcript_Courses, &names::Transcript_Grades});
  barePdf(pages, "Liberation Sans", file());
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"transcripts: Bring Up To Date", bringUpToDate, bareUpToDate, readOpenYearsLines});
  cases.push_back({"transcripts: all of the high school to a PDF", [] { Document_WritePdf(layOut(), file()); },
                   barePages,
                   [] {
                     if (pages.pages.empty()) pages = layOut();
                   }});
}
}  // namespace

const BenchCases announced{addCases};
