#include "scheduling/engine/schedule_runs.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "grades/vocabulary/grade_columns.h"
#include "platform/alerts.h"
#include "platform/progress.h"
#include "scheduling/schedule_rows.h"
#include "session/rights.h"

namespace scheduling {
namespace {
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

class RandomKeys {
 public:
  explicit RandomKeys(std::uint32_t seed) : state_(seed) {}
  int next() {
    state_ = state_ * 1103515245 + 12345;
    return state_ / 65536 % 32768;
  }

 private:
  std::uint32_t state_;
};

// Asks for the key of each item only once.
template <class Item>
void sortByKeys(std::vector<Item>& items, const auto& keyOf) {
  std::vector<std::pair<decltype(keyOf(items.front())), Item>> keyed;
  keyed.reserve(items.size());
  for (const Item& item : items) keyed.emplace_back(keyOf(item), item);
  std::ranges::stable_sort(keyed, {}, [](const auto& pair) { return pair.first; });
  for (std::size_t n = 0; n < items.size(); ++n) items[n] = keyed[n].second;
}

std::map<int, CourseGroups> prerequisitesOfThisYear(const PrerequisiteSet& groups) {
  std::map<int, CourseGroups> byCourse;
  for (const PrerequisiteGroup& group : groups) {
    std::vector<int> courses;
    for (const Prerequisite& entry : group.entries)
      if (entry.year == OpenTranscriptYear()) courses.push_back(entry.course);
    if (!courses.empty()) byCourse[group.course].push_back(std::move(courses));
  }
  return byCourse;
}

SchedulingIssue issueOf(int recordNumber, const std::vector<Request>& requests, const Placed& placed) {
  SchedulingIssue issue{.recordNumber = recordNumber,
                        .timedOut = placed.timedOut,
                        .fullCourse = placed.fullCourse,
                        .prerequisiteCourse = placed.prerequisiteCourse,
                        .hasNoPlace = true};
  for (std::size_t n = 0; n < requests.size(); ++n)
    if (placed.placement[n] || requests[n].lockedSection != 0)
      issue.hasNoPlace = false;
    else if (issue.unplaced.empty() || issue.unplaced.back() != requests[n].course)
      issue.unplaced.push_back(requests[n].course);
  return issue;
}

bool isWorthTelling(const SchedulingIssue& issue) {
  return issue.timedOut || issue.overloaded || issue.fullCourse || issue.prerequisiteCourse ||
         !issue.unplaced.empty() || !issue.gradesRemoved.empty();
}

class Scheduler {
 public:
  Scheduler(const SchedulingRun& run, std::chrono::seconds limit)
      : random(run.seed),
        run_(run),
        limit_(limit),
        masks_(run.frame),
        after_(prerequisitesOfThisYear(run.prerequisites)) {}

  void countSeats(const std::function<bool(const RunStudent&, const ScheduleSlot&)>& isKept) {
    for (const RunStudent& student : run_.students.students(Who::Building))
      for (const ScheduleSlot& slot : student.grades->slots)
        if (slot.section != 0 && isKept(student, slot)) masks_.takeSeat(slot.course, slot.section);
  }

  SchedulingResult schedule(const std::vector<RunStudent>& students,
                            std::string (*textOf)(const StudentSummaryRecord&)) {
    const bool isThrough = placeAll(students, textOf);
    const int stored = run_.schedules.store(changed_);
    SchedulingResult result{.isComplete = isThrough && stored == std::ssize(changed_), .limit = limit_};
    for (const auto& [needed, issue] : issues_)
      if (needed <= stored) result.issues.push_back(issue);
    return result;
  }

  RandomKeys random;

 private:
  bool placeAll(const std::vector<RunStudent>& students, std::string (*textOf)(const StudentSummaryRecord&)) {
    const int count = static_cast<int>(students.size()),
              shownEvery = count / 50 + 1;  // showing takes longer than placing
    Progress progress("Scheduling :", count, true);
    for (int n = 0; n < count; ++n) {
      const auto goOn = [&] { return progress.Set(n, "Scheduling : " + textOf(*students[n].summary)); };
      if (n % shownEvery == 0 && !goOn()) return false;
      if (!placeOne(students[n], n % 2 == 0 ? Ties::Ascending : Ties::Descending, goOn)) return false;
    }
    return true;
  }

  bool placeOne(const RunStudent& student, Ties ties, const std::function<bool()>& goOn) {  // false: stopped
    StudentRequests asked = requestsOf(*student.grades);
    if (asked.requests.empty()) return true;
    bool isStopped = false;
    Patience patience([&, end = Clock::now() + limit_] {
      isStopped = !goOn();
      return !isStopped && Clock::now() <= end;
    });
    const Placed placed = placeKeepingGrades(asked, masks_, run_.rules, ties, patience);
    if (isStopped) return false;

    SchedulingIssue issue = issueOf(student.slot, asked.requests, placed);
    auto [slots, gradesRemoved] = rewriteSchedule(asked, placed.placement);
    issue.gradesRemoved = std::move(gradesRemoved);
    if (slots.size() > SlotsOfASchedule) {
      issue = {.recordNumber = student.slot, .overloaded = true};
      slots = FilledSlots(*student.grades);
    } else if (!issue.gradesRemoved.empty() && !MayChange(Right::Grades)) {
      issue = {.recordNumber = student.slot, .gradesRemoved = std::move(issue.gradesRemoved)};
      slots = FilledSlots(*student.grades);
    }
    for (const ScheduleSlot& slot : slots)  // locked seats were counted at the start
      if (slot.sectionLock != LockedIntoSection) masks_.takeSeat(slot.course, slot.section);
    if (slots != FilledSlots(*student.grades)) changed_.push_back({student.summary->StuRefNum, std::move(slots)});
    if (isWorthTelling(issue)) issues_.emplace_back(changed_.size(), std::move(issue));
    return true;
  }

  StudentRequests requestsOf(const StuSchedGradesRec& schedule) {
    StudentRequests student = buildRequests(schedule, masks_);
    for (Request& request : student.requests) {
      if (const auto groups = after_.find(request.course); groups != after_.end()) request.after = groups->second;
      if (run_.frame == EntireYear)
        sortByKeys(request.choices, [&](const Choice* choice) { return std::pair(choice->load, random.next()); });
    }
    return student;
  }

  const SchedulingRun& run_;
  const std::chrono::seconds limit_;
  SectionMasks masks_;
  const std::map<int, CourseGroups> after_;
  std::vector<StudentSlots> changed_;
  std::vector<std::pair<int, SchedulingIssue>> issues_;  // each applies once this many of changed_ are stored
};

std::string nameOf(const StudentSummaryRecord& student) {
  return Fmt("%s, %s...", student.LastName.c_str(), student.FirstName.c_str());
}
std::string gradeAndNameOf(const StudentSummaryRecord& student) {
  return Fmt("Gr%d ", student.Grade) + nameOf(student);
}

bool hasGradesThatCount(const ScheduleSlot& slot, TermType term) {
  const NewCoursesStruct& course = allCourses[slot.course];
  const GradeSet& grades = slot.first;
  return (course.IsSubTerm1Gr && grades.subTerm[0]) || (course.IsSubTerm2Gr && grades.subTerm[1]) ||
         (course.IsSubTerm3Gr && grades.subTerm[2]) || grades.exam || (course.IsTermGrade && grades.term) ||
         (hasYearGrade(term, course) && grades.year);
}
}  // namespace

SchedulingResult ScheduleIntoClasses(const SchedulingRun& run, int fromGrade, int toGrade, bool byGender) {
  std::vector<RunStudent> students = members(run.students, fromGrade, toGrade);
  if (students.empty()) {
    WarningBox("No students found in the selected grade range.");
    return {};
  }
  Scheduler scheduler(run, 60s);
  sortByKeys(students, [&](const RunStudent& student) {
    return std::tuple(-student.summary->Grade, byGender ? student.summary->Gender : '\0', scheduler.random.next());
  });
  scheduler.countSeats([&](const RunStudent& student, const ScheduleSlot& slot) {
    const StudentSummaryRecord& who = *student.summary;
    return slot.sectionLock == LockedIntoSection || (who.IsMember && (who.Grade < fromGrade || who.Grade > toGrade));
  });
  return scheduler.schedule(students, gradeAndNameOf);
}

SchedulingResult ScheduleAStudent(const SchedulingRun& run, int recordNumber) {
  Scheduler scheduler(run, 600s);
  scheduler.countSeats([&](const RunStudent& student, const ScheduleSlot& slot) {
    return student.slot != recordNumber || slot.sectionLock == LockedIntoSection;
  });
  return scheduler.schedule({run.students.at(recordNumber)}, nameOf);
}

bool StudentHasGradesInTimeFrame(const StuSchedGradesRec& schedule, TimeFrame frame) {
  return std::ranges::any_of(schedule.slots, [frame](const ScheduleSlot& slot) {
    const TermType term = GetSectionTermCode(slot.course, slot.section);
    return term != Term::None && TermInTimeFrame(frame, term) && hasGradesThatCount(slot, term);
  });
}
}  // namespace scheduling
