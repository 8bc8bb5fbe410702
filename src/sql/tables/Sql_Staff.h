#pragma once
// The district's staff as reported to the state. People and assignments are identified by their index, from 0; the
// column RecordNum is one higher. Each record's table() reads and writes it.
#include "platform/text.h"
#include "sql/table.h"

struct StaffPerson {
  std::int16_t Index = 0;
  FixedText<30> StaffLastName;
  FixedText<20> StaffFirstName, StaffMiddleName;
  FixedText<9> SSN;
  FixedText<1> Gender, FullOrPartTime;
  FixedText<8> Birthdate;
  std::int16_t EthnicityNum = 0;
  std::int16_t EthnicityHispanic = 0, EthnicityIndian = 0, EthnicityAsian = 0, EthnicityBlack = 0,
               EthnicityPacificIslander = 0, EthnicityWhite = 0;  // 0 unset, 1 No, 2 Yes
  bool operator==(const StaffPerson&) const = default;
};

struct LicensedStaffRec : StaffPerson {
  std::int32_t FileFolderNum = 0, BaseSalaryNum = 0;
  std::int16_t NewLicStaffNum = 0, InacTerminateNum = 0, HighEducLvlNum = 0, WeeksWorkedNum = 0;
  std::int16_t YrsSuperNum = 0, YrsPrincNum = 0, YrsClassTeacherNum = 0, YrsOtherNum = 0;
  FixedText<1> OutOfDistAssg;
  bool QELTeacher = false;         // is one of the building's teachers:
  std::int16_t QELTeacherNum = 0;  // this number
  static const Table<LicensedStaffRec>& table();
  bool operator==(const LicensedStaffRec&) const = default;
};

struct NonlicensedStaffRec : StaffPerson {
  std::int16_t NewNonLicStaffNum = 0;
  std::int32_t EmployClassNum = 0;
  std::int16_t HrsPerWkNum = 0, DistOfContrNum = 0, DistContrTypNum = 0, SchlOfAssignNum = 0;
  static const Table<NonlicensedStaffRec>& table();
  bool operator==(const NonlicensedStaffRec&) const = default;
};

struct StaffAssignmentRec {
  std::int16_t Index = 0;
  std::int16_t ParentStaffRecNum = 0;  // the index of the LicensedStaffRec
  std::int16_t DistOfServNum = 0;
  std::int8_t DistOfServType = 0, GradeLevel = 0;
  std::int16_t SchoolNumber = 0;
  std::int32_t AssignCode = 0;
  FixedText<1> TeachingMode;
  std::int16_t PeriodsPerWeek = 0, PeriodLength = 0, NumberOfPupils = 0;
  std::int16_t FromCourseNum = 0, FromPeriodNum = 0;  // the course that it was made from; 0: none
  static Cond of(int licensedStaff);
  static const Table<StaffAssignmentRec>& table();
  bool operator==(const StaffAssignmentRec&) const = default;
};
