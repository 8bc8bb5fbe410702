#pragma once
// For a student whom two desks have changed: column by column.
#include "sql/save_lock.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Students.h"

StudentsRow JoinStudentRows(const StudentsRow& latest, const StudentsRow& stored, const StudentsRow& now,
                            Overlap& both);
StudentContactRef JoinContactRefs(const StudentContactRef& latest, const StudentContactRef& stored,
                                  const StudentContactRef& now, Overlap& both);

template <class Records>  // which hold more than the row: the rest is that of `now`
Records JoinStudents(const Records& latest, const Records& stored, const Records& now, Overlap& both) {
  const StudentsRow row = JoinStudentRows({latest, latest}, {stored, stored}, {now, now}, both);
  Records joined = now;
  static_cast<StudentSummaryRecord&>(joined) = row;
  static_cast<GeneralStudentRow&>(joined) = row;
  return joined;
}
