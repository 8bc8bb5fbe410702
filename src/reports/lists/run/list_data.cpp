#include "reports/lists/run/list_data.h"

#include <algorithm>

#include "attendance/reasons_cutoffs.h"
#include "grades/vocabulary/grade_values.h"
#include "health/health_history.h"
#include "platform/alerts.h"
#include "session/course_table.h"
#include "session/student_index.h"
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

// The students and the tables that every district has, as they are at one moment.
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
  if (countsDays && !loadAttendance(data)) return {};
  if (countsPeriods && !loadPeriods(data, list)) return {};
  if ((rows & Rows::Schedules) && !(ReadGradeNames() && LoadCourseData())) return {};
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
