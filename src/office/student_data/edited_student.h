#pragma once
// Window: one student with everything that Edit Student Data shows: read, merged and written as one.
#include <bitset>
#include <vector>

#include "session/draft.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

// Belongs only to this edit: it is not data, and does not count as a change.
struct OfThisEdit {
  std::bitset<6> tickedByDate;  // the boxes that a date has ticked, not the user
  bool leavesClasses = false;   // the save clears the schedule, except what was carried in from earlier years
  bool operator==(const OfThisEdit&) const { return true; }
};

struct StudentRecords : StudentSummaryRecord, GeneralStudentRow, StudentContactRef {
  std::vector<RemovalRecord> removals;              // all states but Wisconsin
  std::vector<IncidentRecord> incidents;            // Wisconsin
  std::vector<ProgramFactRecord> programFacts;      // Nebraska
  std::vector<EnrollmentHistoryRecord> enrollment;  // Iowa
  EarlyEducationBlock earlyEducation;               // Minnesota
  OfThisEdit edit;

  std::uint32_t refNum() const { return StudentSummaryRecord::StuRefNum; }
  void setRefNum(std::uint32_t number) { StudentSummaryRecord::StuRefNum = number; }
  bool operator==(const StudentRecords&) const = default;
};

// Applies what a change of one value does to others. A date ticks its box, and a cleared box empties its date. Removing
// a date clears the box that it ticked. The state's building number follows ours if they were the same. The former race
// follows the boxes, and the state of birth the country, as long as they agree.
void FollowChanges(const StudentRecords& before, StudentRecords& now);
constexpr int PayedByOtherDistrict = 2;  // Wisconsin's PayerType

class StudentDraft : public Draft<StudentRecords> {
 public:
  using Draft::Draft;
  explicit StudentDraft(int recordNumber);
};
StudentDraft::Kind KindOfNewStudent(int& recordNumber);  // the save fills in this number and all others
// First asks the questions that the typed values raise.
bool SaveStudent(StudentDraft&, bool isNew);
