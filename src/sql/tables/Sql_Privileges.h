#pragma once
// The program's users and what each may do in the buildings. One table serves every school year.
#include <array>
#include <cstdint>

#include "platform/text.h"
#include "sql/errors.h"

struct PrivilegeSet {  // 1 Make Changes, 2 Read Only, 3 No Access
  std::uint8_t Attendance = 0, Schedules = 0, Grades = 0, PeriodAttendance = 0, Health = 0, Discipline = 0,
               StateReporting = 0, StudentGeneralData = 0, Lunch = 0, Activities = 0, Passwords = 0, Sensitive = 0,
               StandardsAndBenchmarks = 0;
  bool operator==(const PrivilegeSet&) const = default;
};

struct UserPrivilegeRecord {
  FixedText<32> UserName;
  FixedText<128> PasswordHash;
  char InUseMark = 0;  // 'U': the slot holds a user
  bool IsDisabled = false;
  std::array<PrivilegeSet, 20> Rows{};  // by position in the building table, 0 the district; 10 to 19 are not stored
  bool operator==(const UserPrivilegeRecord&) const = default;
};
using UserPrivileges = std::array<UserPrivilegeRecord, 200>;  // a user keeps the slot

struct Overlap;
UserPrivilegeRecord JoinUsers(const UserPrivilegeRecord& latest, const UserPrivilegeRecord& stored,
                              const UserPrivilegeRecord& now, Overlap&);  // column by column

Rc SqlFetchAll_Privileges(SqlErrorList&, UserPrivileges&);
Rc SqlWriteAll_Privileges(SqlErrorList&, const UserPrivileges&);  // the slots in use
