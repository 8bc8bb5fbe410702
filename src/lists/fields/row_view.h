#pragma once
// What one line of a list, or one label, can show.
#include <array>
#include <string>
#include <vector>

#include "attendance/period_lists.h"
#include "lists/list_rows.h"
#include "reports/course_sections.h"
#include "sql/tables/Sql_HealthHistory.h"

struct ListActivity {
  std::string name;
};
struct ListTestResult {
  std::string score;   // empty: there is no result
  std::string result;  // two characters: the result code or the proficiency level
  Seconds1904 date = 0;
  int grade = 0;
  std::string comment;
};

// A student with the records that the list selects, and the figures that its criteria ask for.
struct ListStudent {
  RunStudent records;
  std::vector<FoundContact> contacts{};
  std::vector<ListActivity> activities{};
  std::vector<ListSection> sections{};
  std::vector<const HealthHistoryRec*> health{};
  std::vector<const EnrollmentHistoryRecord*> enrollment{};
  std::vector<const RemovalRecord*> removals{};
  std::vector<std::vector<ListTestResult>> tests{};  // for each test criterion, one for each row
  double daysAbsent = 0, timesTardy = 0, gpa = 0;
  std::array<PeriodCounts, 3> periods{};  // absences, tardies, both
  Seconds1904 statusDate = 0;             // the day whose enrollment the list shows

  int count(SubRecord) const;  // not for contacts
};

// If the row has no record of a kind, it returns one that is all zero.
struct RowView {
  const ListStudent& student;
  const ListRow& row;

  template <class Record>
  const Record& record() const;
  const ContactRecord& contact(SubRecord) const;
  std::string relation(SubRecord) const;  // also for a link whose contact is gone
  const ListTestResult& test(std::size_t slot) const;
};
// clang-format off
template <> inline const RowView& RowView::record() const { return *this; }
template <> inline const ListStudent& RowView::record() const { return student; }
template <> inline const StudentSummaryRecord& RowView::record() const { return *student.records.summary; }
template <> inline const GeneralStudentRow& RowView::record() const { return *student.records.general; }
template <> inline const StudentContactRef& RowView::record() const { return *student.records.contacts; }
template <> const ListActivity& RowView::record() const;
template <> const ListSection& RowView::record() const;
template <> const HealthHistoryRec& RowView::record() const;
template <> const EnrollmentHistoryRecord& RowView::record() const;
template <> const RemovalRecord& RowView::record() const;
// clang-format on
