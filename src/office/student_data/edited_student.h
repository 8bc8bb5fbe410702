#pragma once
// One student with all that Edit Student Data shows of him: read, changed and written as one.
#include <bitset>
#include <optional>
#include <vector>

#include "sql/locks.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

// The boxes that a date has ticked in this edit, not the user: they are no data, and make no change.
struct TickedByDate {
  std::bitset<6> boxes;
  bool operator==(const TickedByDate&) const { return true; }
};

struct StudentRows : StudentSummaryRecord, GeneralStudentRow, StudentContactRef {
  std::uint32_t refNum() const { return StudentSummaryRecord::StuRefNum; }
  void setRefNum(std::uint32_t number) { StudentSummaryRecord::StuRefNum = number; }
  bool operator==(const StudentRows&) const = default;
};

struct StudentRecords : StudentRows {
  std::vector<RemovalRecord> removals;              // all states but Wisconsin
  std::vector<IncidentRecord> incidents;            // Wisconsin
  std::vector<ProgramFactRecord> programFacts;      // Nebraska
  std::vector<EnrollmentHistoryRecord> enrollment;  // Iowa
  EarlyEducationBlock earlyEducation;               // Minnesota
  TickedByDate ticked;

  bool operator==(const StudentRecords&) const = default;
};

// What a change of one value does to others: a date ticks its box, a cleared box empties its date. A date that is
// removed again takes along what it has set itself. The state's number of the building follows where it is our own.
void FollowChanges(const StudentRecords& before, StudentRecords& now);
constexpr int PayedByOtherDistrict = 2;  // Wisconsin's PayerType

struct EditedStudent {
  int recordNumber = 0;              // 0: a new student, of whom nothing is stored yet
  Access access = Access::ReadOnly;  // Locked: nobody else changes him until he is left
  StudentRecords now, stored;        // `stored`: as he was shown
  StudentRows latest;                // as he was when he was locked
  bool leavesClasses = false;        // saving clears the schedule, but for what was carried in from earlier years

  bool isNew() const { return recordNumber == 0; }
};
bool IsChanged(const EditedStudent&);

// These tell the user why they fail. Whoever only looks at a student keeps nobody from him.
std::optional<EditedStudent> LoadStudent(int recordNumber);
EditedStudent NewStudent();
bool IsAsStored(const EditedStudent&);  // false: others have changed him
// Before the first change. What others have stored since he was shown is joined with it when it is saved.
bool HoldStudent(EditedStudent&);
// All of it or nothing: after a failure the edits stand as they were, and can be saved again. With success the lock
// ends: load the student again.
bool SaveStudent(EditedStudent&);
void LeaveStudent(EditedStudent&);  // ends the lock
