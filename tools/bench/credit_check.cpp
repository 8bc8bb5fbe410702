// The Credit Check Overview of the seniors, who have four years of lines: from the dialog's OK to the preview.
#include "bench.h"
#include "grades/transcripts/credit_check/overview_report.h"
#include "grades/transcripts/transcript_tables.h"
#include "high_school.h"
#include "sql/names.h"
#include "user.h"

namespace {
constexpr int senior = 12;

void overview() {
  const BenchUser clerk(closePreview);
  CreditCheckOverview_Run({.gradYear = OpenTranscriptYear(), .assumePass = false});
}

void readSameRows() {
  using namespace names;
  std::string seniors = "0";
  for (const StudentSummaryRecord& student : MemoryList)
    if (IsActiveGradeStudentInBuilding(student) && student.Grade == senior) seniors += Fmt(",%u", student.StuRefNum);
  bareTables({&Students, &ScheduleGrades, &ScheduleGradesOther, &Courses, &CourseSections, &Transcript_Courses,
              &Transcript_Grades, &CreditRequirements});
  for (const TableName* table : {&Transcript_Students, &Transcript_Base})
    bareLoop("SELECT * FROM " + SqlName(*table) + " WHERE StuRefNum IN (" + seniors + ")");
  previewOneWord();
}

void addCases(std::vector<BenchCase>& cases) {
  cases.push_back({"transcripts: Credit Check Overview", inHighSchool<overview>, inHighSchool<readSameRows>});
}
}  // namespace

const BenchCases announced{addCases};
