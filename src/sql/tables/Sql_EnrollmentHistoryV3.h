#pragma once
// A student's enrollments in the district this year, in order: at most 20.
#include "sql/tables/student_rows.h"

struct EnrollmentHistoryRecord {
  std::uint8_t ReceivedEducationalService = 0;
  std::int32_t ResidentDistrict = 0;
  std::uint8_t ResidentCounty = 0;
  std::uint8_t FTE = 0;  // hundredths of full time
  std::uint8_t EntryCode = 0;
  std::uint8_t ExitCode = 0;  // 0: the student is still here
  Seconds1904 EntryDate = 0, ExitDate = 0;
  FixedText<8> DestinationLocation;
  std::uint8_t DestinationCode = 0, FosterCare = 0, CpiDualEnrollment = 0, ServiceOrFacilityType = 0;
  FixedText<8> ServiceProviderOrFacility, AccountableDistrict, NonPublicSchoolNumber;
  FixedText<5> EntryType;  // "01821" ... "01840"; empty: not specified
  bool JrSrRule = false;
  std::uint8_t IepLevel = 0;
  bool operator==(const EnrollmentHistoryRecord&) const = default;
};
constexpr std::size_t MaxEnrollmentHistory = 20;

Rc SqlFetchByStuRefNum_EnrollmentHistoryV3(SqlErrorList&, std::vector<EnrollmentHistoryRecord>&,
                                           std::uint32_t stuRefNum, bool lock);
Rc SqlFetchAll_EnrollmentHistoryV3(SqlErrorList&, ByStuRefNum<EnrollmentHistoryRecord>&);
Rc SqlWriteStudent_EnrollmentHistoryV3(SqlErrorList&, std::uint32_t stuRefNum,
                                       const std::vector<EnrollmentHistoryRecord>&);
Rc SqlWriteStudents_EnrollmentHistoryV3(SqlErrorList&, const ByStuRefNum<EnrollmentHistoryRecord>&);
