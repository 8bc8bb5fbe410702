#pragma once
// Window: one student with all that Edit Student Data shows of him: read, joined and written as one.
#include <bitset>
#include <vector>

#include "session/draft.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_EnrollmentHistoryV3.h"
#include "sql/tables/Sql_ProgramsFact.h"
#include "sql/tables/Sql_Removals.h"
#include "sql/tables/Sql_Students.h"

// What belongs to this edit alone: it is no data, and makes no change.
struct OfThisEdit {
  std::bitset<6> tickedByDate;  // the boxes that a date has ticked, not the user
  bool leavesClasses = false;   // the save clears the schedule, but for what was carried in from earlier years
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

// What a change of one value does to others: a date ticks its box, a cleared box empties its date. A date that is
// removed again takes along what it has set itself. The state's number of the building follows where it is our own. The
// former race follows the boxes, and the state of birth the country, for as long as it is what they say.
void FollowChanges(const StudentRecords& before, StudentRecords& now);
constexpr int PayedByOtherDistrict = 2;  // Wisconsin's PayerType

class StudentDraft : public Draft<StudentRecords> {
 public:
  using Draft::Draft;
  explicit StudentDraft(int recordNumber);
};
StudentDraft::Kind KindOfNewStudent(int& recordNumber);  // he gets one, and all other numbers, when he is saved
// Asks before about what depends on what was typed.
bool SaveStudent(StudentDraft&, bool isNew);
