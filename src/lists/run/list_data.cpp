#include "lists/run/list_data.h"

#include <algorithm>

#include "attendance/reasons_cutoffs.h"
#include "grades/gpa/gpa.h"
#include "health/health_history.h"
#include "platform/alerts.h"
#include "session/admin_info.h"
#include "session/course_table.h"
#include "session/student_index.h"
#include "sql/other_tables.h"
#include "staff/teachers_rooms.h"

namespace lists {
namespace {
unsigned rowsOf(const ListField& field) {
  unsigned rows = field.value.rows();
  if (field.of == SubRecord::Enrollment) rows |= Rows::Enrollment;
  if (field.of == SubRecord::Removal) rows |= Rows::Removals;
  if (field.id == FieldId::Gpa || field.id == FieldId::CourseSection) rows |= Rows::Schedules;
  return rows;
}

template <class T>
bool take(T& into, std::optional<T> loaded) {
  if (loaded) into = std::move(*loaded);
  return loaded.has_value();
}

bool loadAttendance(ListData& data) {
  if (LoadSpecialAttAllGrades()) data.attendance = AttendanceTally::load({});
  return data.attendance.has_value();
}

bool loadPeriods(ListData& data, const ListDefinition& list) {
  for (const ListCriterion& criterion : list.criteria)
    if (const auto* periods = std::get_if<PeriodAttendanceCriterion>(&criterion.value))
      if (!PAList_DaysInBounds(*periods)) return false;
  return ReadReasonsAndCutoffs() && take(data.marks, PeriodMarks::load());
}

std::optional<double> gpaOf(const RunStudent& student, const GpaCriterion& criterion) {
  const GpaQuery query{.asOf = GradingPeriodToTermType(criterion.markingSystem, criterion.period),
                       .gradeLevel = student.summary->Grade,
                       .carriedIn = criterion.calculation == GpaCriterion::Cumulative,
                       .districtBonus = false};
  const Counting counting = criterion.calculation == GpaCriterion::Term ? Counting::Period : Counting::ThroughTerm;
  const Gpa average = gpa(*student.grades, counting, query);
  return average.attempted ? std::optional(average.gpa) : std::nullopt;
}

// Each building has its own courses and grade values; the district has none. Leaves the last building's in memory.
bool computeGpas(ListData& data, const GpaCriterion& criterion) {
  data.gpas.resize(MemoryList.size());
  const std::vector<RunStudent> students = data.students.students(Who::All);
  for (int index = 1; index < BuildingCount; ++index) {
    const std::int32_t building = BuildingNumberAt(index);
    const auto attends = [=](const RunStudent& student) { return student.summary->DbBuildingNumber == building; };
    if (!BuildingSelectedFlags[static_cast<std::size_t>(index)] || std::ranges::none_of(students, attends)) continue;
    const OtherTables its(CurrentSchoolYear, building);
    if (!LoadGradingTables()) return false;
    for (const RunStudent& student : students)
      if (attends(student)) data.gpas[static_cast<std::size_t>(student.slot)] = gpaOf(student, criterion);
  }
  return true;
}

bool loadGpas(ListData& data, const GpaCriterion& criterion) {
  const auto own = std::pair(allCourses, CurrentAdminInfo->GradeValues);
  const bool computed = computeGpas(data, criterion);
  std::tie(allCourses, CurrentAdminInfo->GradeValues) = own;
  return computed;
}

// Reads the students, and the tables that every district has, as of one moment.
std::optional<ListData> loadStudents(const ListDefinition& list, unsigned rows) {
  const OneMoment together;
  if (!LoadAllTeachersAndRooms()) return {};
  if (!RefreshMemoryList()) {
    WarningBox("An error occurred reading student data.  Unable to finish the requested list.");
    return {};
  }
  auto students = StudentRun::load(rows);
  if (!students) return {};
  ListData data{std::move(*students)};
  const bool countsDays = list.criterionOn(FieldId::DaysAbsent) || list.criterionOn(FieldId::TimesTardy);
  const bool countsPeriods = std::ranges::any_of(list.criteria, IsPeriodField, &ListCriterion::field);
  const auto* average = list.valueOn<GpaCriterion>(FieldId::Gpa);
  if (countsDays && !loadAttendance(data)) return {};
  if (countsPeriods && !loadPeriods(data, list)) return {};
  if (average && !loadGpas(data, *average)) return {};
  if ((rows & Rows::Schedules) && !LoadCourseData()) return {};
  return data;
}
}  // namespace

std::optional<ListData> ListData::load(const ListDefinition& list, const FieldCatalogue& fields) {
  const std::vector<int> used = list.usedFields();
  const auto uses = [&](SubRecord kind) {
    return std::ranges::any_of(used, [&](int id) { return fields[id].of == kind; });
  };
  unsigned rows = 0;
  for (const int id : used) rows |= rowsOf(fields[id]);

  auto data = loadStudents(list, rows);
  if (!data || !take(data->tests, TestResults::load(list.tests()))) return {};
  if (uses(SubRecord::Health) && !take(data->health, ListHealthHistory_Load())) return {};
  if (uses(SubRecord::Activity) && !take(data->activities, SelectStudentActivities())) return {};
  return data;
}

}  // namespace lists
