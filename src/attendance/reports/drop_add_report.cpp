#include "attendance/reports/drop_add_report.h"

#include <algorithm>

#include "attendance/reports/report_parts.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/codes/entry_codes.h"
#include "students/student_values.h"

namespace attendance {
namespace {
constexpr int BeforeTheYear = 0;  // as a day number

struct Change {
  const StudentSummaryRecord* student;
  bool entry;
  int day;
  int code;
  bool isOfKind;
};

bool IsIowaPriorYearDrop(const RunStudent& student) {
  return StateSelector == Iowa && !student.summary->IsMember && GetLastMembershipDay(*student.attendance).code == 0 &&
         student.enrollment.size() == 1 && student.attendance->LastLocation != 0;
}

// Entries first; each kind by day, then by record number.
std::vector<Change> changesOf(const StudentRun& run) {
  std::vector<Change> changes;
  for (const RunStudent& student : run.students(Who::Building)) {
    const bool leftBefore = IsIowaPriorYearDrop(student);
    if (!isInAttendance(*student.summary) && !leftBefore) continue;
    for (const auto& [day, entry, code, isOfKind] : statusChanges(*student.attendance, true))
      changes.push_back({student.summary, entry, day, code, isOfKind});
    if (leftBefore) changes.push_back({student.summary, false, BeforeTheYear, student.attendance->LastLocation, true});
  }
  std::ranges::stable_sort(changes, {}, [](const Change& change) { return std::pair(!change.entry, change.day); });
  return changes;
}

std::string numberOf(const Change& change) { return num(change.student->StudentID); }
std::string alternateIdOf(const Change& change) { return change.student->MarssAlternateID.str(); }
std::string gradeOf(const Change& change) { return gradeLabel(*change.student); }
std::string nameOf(const Change& change) { return FormatStudentName_LastFirst(*change.student); }
std::string codeOf(const Change& change) {
  return Str_TrimTrailing((change.entry ? EntryCode() : WithdrawalCode()).text(change.code));
}
std::string commentOf(const Change& change) { return change.isOfKind ? "" : "Code error"; }

void preview(const std::vector<Change>& changes, const SchoolCalendar& calendar) {
  const auto dayNameOf = [&](const Change& change) {
    return change.day == BeforeTheYear ? "Prior to SchYr" : dayText(calendar, change.day);
  };
  const std::vector<ListColumn<Change>> printedColumns{
      {"Day", 8, Align::Left, [](const Change& change) { return Fmt("Day # %d", change.day); }},
      {"Name", 13, Align::Left, dayNameOf},
      {"Student", 9, Align::Right, numberOf},
      {"ID #", 14, Align::Left, alternateIdOf},
      {"Gr", 3, Align::Right, gradeOf},
      {"Name", 32, Align::Left, nameOf},
      {"Code", 5, Align::Right, codeOf},
      {"", 10, Align::Left, commentOf}};
  const std::vector<ListColumn<Change>> fileColumns{
      {"Drop or Add", 0, {}, [](const Change& change) { return change.entry ? "Add" : "Drop"; }},
      {"Day #", 0, {}, [](const Change& change) { return num(change.day); }},
      {"Day Name", 0, {}, dayNameOf},
      {"Student #", 0, {}, numberOf},
      {"ID #", 0, {}, alternateIdOf},
      {"Grade", 0, {}, gradeOf},
      {"Name", 0, {}, nameOf},
      {"Code", 0, {}, codeOf},
      {"Comment", 0, {}, commentOf}};
  const auto writeFile = [&] { WriteTextFile(fileColumns, changes, "Drop Add Report", "\r", IoErrorCreatingTextFile); };
  const auto tableOf = [&](std::span<const Change> rows) {
    const bool entries = !rows.empty() && rows.front().entry;
    TableReport<Change> table(printedColumns, {.name = entries ? "Drop / Add  Report" : "Drop/Add Report",
                                               .none = "No students were added or dropped.",
                                               .textFile = writeFile});
    if (!rows.empty()) table.heading(entries ? "*** Students Added or Reentered..." : "*** Students Dropped...");
    table.add(rows);
    return table;
  };

  const std::vector<std::span<const Change>> kinds = Groups_Of(changes, &Change::entry);
  TableReport<Change> report = tableOf(kinds.empty() ? std::span(changes) : kinds.front());
  if (kinds.size() > 1) report.append(tableOf(kinds.back()));
  report.preview();
}
}  // namespace
}  // namespace attendance

void DropAddReport() {
  using namespace attendance;
  const auto calendar = SchoolCalendar::load();
  if (!calendar) return;
  const auto run = StudentRun::load(StateSelector == Iowa ? Rows::Attendance | Rows::Enrollment : Rows::Attendance);
  if (run) preview(changesOf(*run), *calendar);
}
