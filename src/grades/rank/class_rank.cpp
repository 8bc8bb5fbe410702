#include "grades/rank/class_rank.h"

#include <algorithm>
#include <optional>

#include "session/district_rules.h"
#include "session/session.h"
#include "students/runs/student_run.h"

namespace {
struct Candidate {
  RunStudent student;
  std::optional<double> value;  // none: can't be ranked
};

std::optional<double> rankValue(const RunStudent& student, TermType asOf) {
  const Gpa sum = GpaForClassRank(student, asOf);
  if (!student.summary->IsRanked || sum.incomplete > 0 || sum.attempted <= 0) return {};
  if (District_CapsRankedGpaAtFour()) return std::min(sum.gpa, 4.0);
  const int classOf = CurrentSchoolYear + 13 - student.summary->Grade;
  if (!District_RanksOlderClassesByPoints() || classOf > 2010) return sum.gpa;
  const double points = asOf == Term::None ? student.grades->gradePoints : sum.points;
  return classOf == 2010 ? points : sum.gpa * points;
}

bool standsBefore(const Candidate& a, const Candidate& b) {
  if (a.value != b.value) return a.value > b.value;
  const StudentSummaryRecord &one = *a.student.summary, &other = *b.student.summary;
  const int byLastName = Str_CompareNoCase(one.LastName, other.LastName);
  return (byLastName != 0 ? byLastName : Str_CompareNoCase(one.FirstName, other.FirstName)) < 0;
}
}  // namespace

// Truncated, not rounded, as schools have always seen it: the fourth of five is at 29.
int ClassRank::percentile() const {
  if (place == 0) return 0;
  return static_cast<int>((1 - static_cast<double>(place) / of + 0.5 / of) * 100);
}

ClassRank ClassRanks::of(int recordNumber) const {
  return recordNumber > 0 && recordNumber < std::ssize(ranks_) ? ranks_[recordNumber] : ClassRank{};
}

Gpa GpaForClassRank(const RunStudent& student, TermType asOf) {
  return gpa(
      *student.grades, Counting::ThroughTerm,
      {.asOf = asOf, .gradeLevel = student.summary->Grade, .carriedIn = true, .decimals = District_GpaDecimals()});
}

ClassRanks ComputeClassRank(const StudentRun& run, TermType asOf) {
  ClassRanks ranks;
  std::array<std::vector<Candidate>, 13> grades;
  for (const RunStudent& student : run.students(Who::Building)) {
    grades.at(student.summary->Grade).push_back({student, rankValue(student, asOf)});
    ranks.ranks_.resize(student.slot + 1);
  }
  for (std::size_t grade = 0; grade < grades.size(); ++grade) {
    std::vector<Candidate>& all = grades[grade];
    std::ranges::stable_sort(all, standsBefore);
    const auto ranked = static_cast<int>(std::ranges::count_if(all, [](auto& c) { return c.value.has_value(); }));
    for (int n = 0, place = 1; n < std::ssize(all); ++n) {
      if (n > 0 && all[n].value != all[n - 1].value) place = n + 1;
      ranks.ranks_[all[n].student.slot] = {n < ranked ? place : 0, ranked};
      ranks.orders_[grade].push_back(all[n].student.slot);
    }
  }
  return ranks;
}
