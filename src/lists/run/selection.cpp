#include "lists/run/selection.h"

#include <algorithm>

#include "platform/alerts.h"
#include "session/course_table.h"
#include "session/student_index.h"

namespace lists {
namespace {
template <class Record>
std::span<const Record> recordsOf(const ByStuRefNum<Record>& students, const ListStudent& student) {
  const auto found = students.find(student.records.summary->StuRefNum);
  return found == students.end() ? std::span<const Record>() : found->second;
}

template <class Record>
std::vector<const Record*> addresses(std::span<const Record> records) {
  std::vector<const Record*> all;
  for (const Record& record : records) all.push_back(&record);
  return all;
}

// The stay on that day; if there is none, the last one before it, or the first.
const EnrollmentHistoryRecord* stayOn(Seconds1904 date, std::span<const EnrollmentHistoryRecord> stays) {
  static const EnrollmentHistoryRecord none;
  const EnrollmentHistoryRecord* found = stays.empty() ? &none : &stays.front();
  for (const EnrollmentHistoryRecord& stay : stays) {
    if (date < stay.EntryDate) break;
    found = &stay;
    if (stay.ExitDate == 0 || stay.ExitDate >= date) break;
  }
  return found;
}

// Only for students whose attendance is kept.
bool countDays(const AttendanceTally& tally, const DaysCountCriterion& days, int field, ListStudent& student) {
  const auto [first, last] = std::minmax(days.fromDay, days.toDay);
  const auto figures = tally.student(student.records.slot, DayRange{std::max(first, 1) - 1, std::max(last, 1) - 1});
  if (!figures) return false;
  const bool absences = field == FieldId::DaysAbsent;
  const std::size_t excused = absences ? TallyOf::DaysAbsentExc : TallyOf::TardiesExc;
  const double count = figures->values[excused + static_cast<std::size_t>(std::clamp(days.excused, 1, 3) - 1)];
  (absences ? student.daysAbsent : student.timesTardy) = count;
  const double limit = LeadingNumber(days.howMany).value_or(0);
  return days.comparison == DaysCountCriterion::AtMost ? count <= limit : count >= limit;
}

bool countPeriods(const PeriodMarks& marks, PeriodAttendanceCriterion periods, int field, ListStudent& student) {
  periods.putInOrder();
  const StudentSummaryRecord& summary = *student.records.summary;
  student.periods[static_cast<std::size_t>(field - FieldId::PeriodAbsences)] =
      PAList_Get(marks, periods, summary.StuRefNum);
  return PAList_Find(marks, periods, summary);
}
}  // namespace

Selection::Selection(const ListDefinition& list, const ListChoices& choices, const ListData& data)
    : list_(list), choices_(choices), data_(data) {
  for (const ListCriterion& criterion : list.criteria) {
    const ListField& field = choices.fields[criterion.field];
    if (const auto* bounds = std::get_if<Bounds>(&criterion.value)) addRange(field, *bounds);
    if (const auto* chosen = std::get_if<ChosenCode>(&criterion.value)) {
      const FieldChoice* choice = field.value.choiceAt(chosen->position);
      addRange(field, {std::to_string(choice ? choice->code : 0), ""});
    }
  }
  if (const auto* chosen = list.valueOn<CourseSectionSelection>(FieldId::CourseSection))
    sections_.insert(chosen->sections.begin(), chosen->sections.end());
}

void Selection::addRange(const ListField& field, const Bounds& bounds) {
  const auto isTooEarly = [](std::string_view typed) {
    const double date = DateKeyOfText(typed);
    return date != NoDateKey && date < DateKey(1985, 1, 1);
  };
  if (field.of && field.value.kind == FieldKind::Date && (isTooEarly(bounds.from) || isTooEarly(bounds.to)))
    WarningBox("Date contains an inappropriate year.");
  if (field.value.kind == FieldKind::None && IsCustomField(field.id)) WarningBox("Unknown data type for custom field.");
  ranges_.push_back({&field, field.range(bounds.from, bounds.to)});
}

std::vector<int> Selection::candidates() const {
  const int status = list_.activeStatus();
  const bool adults = status && ActiveStatusChoices[static_cast<std::size_t>(status - 1)].adults;
  const std::set<int> picked(list_.picked.begin(), list_.picked.end());
  std::vector<int> found;
  for (int slot = 1; slot < std::ssize(MemoryList); ++slot) {
    const StudentSummaryRecord& student = MemoryList[static_cast<std::size_t>(slot)];
    const bool taken = list_.selectMode == ListDefinition::Random
                           ? student.IsInUse && picked.contains(slot)
                           : IsActiveStudentInBuilding(student) && (student.Grade == AdultGrade) == adults &&
                                 (status || student.IsMember);
    if (taken) found.push_back(slot);
  }
  return found;
}

std::optional<ListStudent> Selection::student(int recordNumber) {
  ListStudent student{data_.students.at(recordNumber)};
  if (!studentPasses(student)) return {};
  gatherRecords(student);
  for (const ListCriterion& criterion : list_.criteria)
    if (!holds(criterion, student)) return {};
  return student;
}

bool Selection::studentPasses(const ListStudent& student) {
  const ListRow row{student.records.slot};
  const RowView view{student, row};
  for (const auto& [field, range] : ranges_) {
    if (field->of) continue;
    const FieldKey key = field->value.key(view);
    if (field->value.kind == FieldKind::Date && key == FieldKey(InvalidDateKey) && !std::exchange(toldOfDate_, true))
      WarningBox("Invalid date from custom field record: " + field->text(view));
    if (!range.holds(key)) return false;
  }
  return true;
}

// One record must meet all criteria on its kind.
bool Selection::passes(const RowView& view, SubRecord kind) const {
  return std::ranges::all_of(ranges_, [&](const RangeTest& test) {
    return test.field->of != kind || test.range.holds(test.field->value.key(view));
  });
}

bool Selection::contactsPass(const RowView& view) const {
  return std::ranges::all_of(ranges_, [&](const RangeTest& test) {
    return !test.field->of || !IsContact(*test.field->of) || test.range.holds(test.field->value.key(view));
  });
}

template <class Record>
void Selection::keepPassing(const ListStudent& student, SubRecord kind, std::vector<Record>& records) const {
  std::vector<Record> kept;
  ListRow row{student.records.slot};
  for (const Record& record : records) {
    ++row.ordinals[static_cast<std::size_t>(kind)];
    if (passes({student, row}, kind)) kept.push_back(record);
  }
  records = std::move(kept);
}

void Selection::gatherRecords(ListStudent& student) const {
  const RunStudent& records = student.records;
  student.contacts = contactsOf(data_.students.contacts(), records.summary->StuRefNum);
  student.tests = data_.tests.listed(records.summary->StuRefNum);

  const auto* activities = list_.valueOn<ChosenActivities>(FieldId::Activity);
  for (const StudentActivityRec& record : recordsOf(data_.activities, student))
    if (!activities || std::ranges::count(activities->ids, record.ActivityID.str()))
      student.activities.push_back({choices_.activities.nameOf(record.ActivityID)});

  const bool anySection = !list_.criterionOn(FieldId::CourseSection);
  for (const ScheduleSlot& slot : records.grades->slots)
    if (slot.course && IsSectionActive(slot.course, slot.section) &&
        (anySection || sections_.contains({slot.course, slot.section})))
      student.sections.push_back({slot.course, slot.section});

  student.health = addresses(recordsOf(data_.health, student));
  student.removals = addresses(records.removals);
  student.enrollment = addresses(records.enrollment);
  if (const auto* status = list_.valueOn<Bounds>(FieldId::EnrollmentStatus)) {
    student.statusDate = CriterionDate(status->from).value_or(0);
    student.enrollment = {stayOn(student.statusDate, records.enrollment)};
  }
  keepPassing(student, SubRecord::Health, student.health);
  keepPassing(student, SubRecord::Removal, student.removals);
  keepPassing(student, SubRecord::Enrollment, student.enrollment);
}

// Also stores the figure that the criterion is about, for its column.
bool Selection::holds(const ListCriterion& criterion, ListStudent& student) const {
  if (const auto kind = choices_.fields[criterion.field].of) return IsContact(*kind) || student.count(*kind) > 0;
  if (const auto* days = std::get_if<DaysCountCriterion>(&criterion.value))
    return countDays(*data_.attendance, *days, criterion.field, student);
  if (const auto* periods = std::get_if<PeriodAttendanceCriterion>(&criterion.value))
    return countPeriods(data_.marks, *periods, criterion.field, student);
  if (const auto* average = std::get_if<GpaCriterion>(&criterion.value)) {
    const std::optional<double> gpa = data_.gpas[static_cast<std::size_t>(student.records.slot)];
    student.gpa = gpa.value_or(0);
    return average->holds(student.gpa) && (gpa || average->rule == ScoreRange::AtLeast);  // "at least 0" is everybody
  }
  return !IsTestField(criterion.field) || data_.tests.anyOf(student.records.summary->StuRefNum);
}

}  // namespace lists
