#include "grades/transcripts/credit_check/credit_check.h"

#include <cmath>

#include "grades/gpa/gpa.h"
#include "grades/transcripts/up_to_date/compared_year.h"
#include "sql/connection.h"

namespace creditcheck {
int Thousandths(double credits) { return static_cast<int>(std::lround(Num_RoundDecimals(credits, 3) * 1000)); }

double CreditedLines::deficiency(int required) const {
  return Thousandths(earned) >= required ? 0 : required / 1000.0 - earned;
}

Standing StandingOf(double earned, double pending, int required) {
  if (Thousandths(earned) >= required) return Standing::Met;
  return Thousandths(earned + pending) >= required ? Standing::PotentiallyDeficient : Standing::Deficient;
}

std::optional<StudentTranscripts> LoadTranscriptsToCheck(const TranscriptTables& tables,
                                                         std::span<const int> students) {
  if (!LoadGradingTables()) return {};
  std::optional<StudentRun> rows;
  std::optional<StudentTranscripts> transcripts;
  {
    const OneMoment together;
    rows = StudentRun::load(Rows::Schedules);
    if (rows) transcripts = StudentTranscripts::loadRecords(tables, students, LineOrder::Plain);
  }
  if (transcripts) transcripts::TellOfOtherGrades(tables, *transcripts, *rows, students);
  return transcripts;
}

double PendingCredit(const TranscriptTables& tables, const TranscriptLine& line) {
  const TranscriptCourse* course = lineCourse(tables, line);
  return course ? courseCredit(*course) : 0;
}

std::string GroupName(const SubjectArea& area, std::size_t group) {
  return area.groups.size() == 1 ? area.name.str() : Fmt("%s %zu", area.name.c_str(), group + 1);
}

CreditChecker::CreditChecker(const TranscriptTables& tables, const GraduationRequirements& requirements)
    : tables_(tables) {
  for (const SubjectArea& area : requirements.areas)
    for (const CourseGroup& group : area.groups) {
      for (const CourseOfYear& course : group.courses) groupsOf_.emplace(course, groupCount_);
      ++groupCount_;
    }
}

CreditCheck CreditChecker::check(const StudentTranscript& transcript) const {
  CreditCheck check{.groups = std::vector<CreditedLines>(groupCount_),
                    .all = {.earned = transcript.base.CreditsEarned}};
  for (const TranscriptLine& line : transcript.lines) {
    const double earned = std::max(lineCredit(tables_, line), 0.0);
    const bool isPending = earned == 0 && lineGradeText(tables_, line) == "  ";
    const double pending = isPending ? PendingCredit(tables_, line) : 0;
    const auto countIn = [&](CreditedLines& lines) {
      (isPending ? lines.pendingLines : lines.earnedLines).push_back(&line);
      lines.earned += earned;
      lines.pending += pending;
    };
    check.all.earned += earned;
    check.all.pending += pending;

    const TranscriptCourse* course = lineCourse(tables_, line);
    const bool givesCredit = line.IsStudentInGCR && course && course->IsCourseInGCR;
    const auto [first, last] = groupsOf_.equal_range({line.CourseNum, line.Year});
    if (earned == 0 && !isPending) {
      if (givesCredit) check.nonCredit.push_back(&line);
      continue;
    }
    for (auto group = first; group != last; ++group) countIn(check.groups[group->second]);
    if (first == last && givesCredit) countIn(check.electives);
  }
  return check;
}
}  // namespace creditcheck
