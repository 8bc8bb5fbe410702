#pragma once
// Merges a student whom two users have changed, column by column.
#include <algorithm>

#include "sql/save_lock.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

StudentsRow JoinStudentRows(const StudentsRow& latest, const StudentsRow& stored, const StudentsRow& now,
                            Overlap& both);
StudentContactRef JoinContactRefs(const StudentContactRef& latest, const StudentContactRef& stored,
                                  const StudentContactRef& now, Overlap& both);

template <class Records>  // which hold more than the row: `now` provides the rest
Records JoinStudents(const Records& latest, const Records& stored, const Records& now, Overlap& both) {
  const StudentsRow row = JoinStudentRows({latest, latest}, {stored, stored}, {now, now}, both);
  Records joined = now;
  static_cast<StudentSummaryRecord&>(joined) = row;
  static_cast<GeneralStudentRow&>(joined) = row;
  return joined;
}

// Merges a student's list. A record that has been changed is recognized by its day.
template <class Rec>
std::vector<Rec> JoinStudentList(const std::vector<Rec>& latest, const std::vector<Rec>& stored,
                                 const std::vector<Rec>& now, Seconds1904 Rec::*day, Overlap& both) {
  SameRow<Rec> same{.byKey = [day](const Rec& a, const Rec& b) { return a.*day == b.*day; },
                    .byRest =
                        [day](Rec a, const Rec& b) {
                          a.*day = b.*day;
                          return a == b;
                        },
                    .areUnique = std::is_same_v<Rec, RemovalRecord> || std::is_same_v<Rec, EnrollmentHistoryRecord>};
  if constexpr (std::is_same_v<Rec, ProgramFactRecord>)
    same.byMeaning = [](const Rec& a, const Rec& b) { return a.Type == b.Type; };
  std::vector<Rec> joined = JoinRows(latest, stored, now, same, both);
  std::ranges::stable_sort(joined, {}, day);
  return joined;
}
