#pragma once
// Minnesota's state reporting: a student's enrollment status lines, at most 14, and the contacts of other districts.
#include "sql/save_lock.h"
#include "sql/tables/student_rows.h"

struct MarssStatusLine {
  std::int16_t ResidentDistrictNumber = 0, TransportingDistNum = 0;
  std::int16_t PercentEnrolled = 0;  // 998 and 999: the start day is never moved
  std::int16_t MembershipDays = 0, DaysAttended = 0;
  bool IsPSEOParticipation = false;
  std::int16_t PSEOHours = 0;
  std::int16_t StatusStartDate = 0;  // a school day, 1 to 255
  std::int16_t StatusEndDate = 0;    // 0: the status is open
  std::uint8_t Grade = 0;            // 0-5: KA, KB, KC, KD, EC, HK; 6: KG; 7-18: grades 1 to 12; 19: "21"
  std::uint8_t DistrictType = 0, StateAidCategory = 0, LastLocationOfAttendance = 0;
  std::uint8_t StatusEndCode = 0, SpecialEdEvalStatus = 0;
  bool IsHomeBound = false;
  std::uint8_t SpecialEdInstrSetting = 0;
  std::int16_t SpecialEdServHours = 0;
  std::uint8_t TransportingDistType = 0;
  std::int8_t TransportationCode = 0, PrimaryDisability = 0;
  bool operator==(const MarssStatusLine&) const = default;
};
constexpr std::size_t MaxMarssLines = 14;

// Value by value, since calculations write some of them while somebody types others. If lines were added or removed,
// all are one value.
std::vector<MarssStatusLine> JoinMarssLines(const std::vector<MarssStatusLine>& latest,
                                            const std::vector<MarssStatusLine>& stored,
                                            const std::vector<MarssStatusLine>& now, Overlap& both);
Rc SqlFetchByStuRefNum_Marss(SqlErrorList&, std::vector<MarssStatusLine>&, std::uint32_t stuRefNum, bool lock);
Rc LoadFileIntoMem_Marss(SqlErrorList&, ByStuRefNum<MarssStatusLine>&);
Rc SqlWriteStudent_Marss(SqlErrorList&, std::uint32_t stuRefNum, const std::vector<MarssStatusLine>&);
Rc SqlWriteStudents_Marss(SqlErrorList&, const ByStuRefNum<MarssStatusLine>&);

struct MarssContactRecord {
  FixedText<35> ContactName;
  FixedText<30> DistrictName;
  FixedText<4> DistrictNumber;
  FixedText<2> Type;
  FixedText<17> Phone;
  FixedText<12> Fax;
  FixedText<25> Address, City;
  FixedText<2> State;
  FixedText<9> Zip;
  FixedText<49> Email;
  FixedText<7> StartDate;
  bool operator==(const MarssContactRecord&) const = default;
};
Rc SqlFetchAll_MarssContacts(SqlErrorList&, std::vector<MarssContactRecord>&);
Rc SqlInsert_MarssContacts(SqlErrorList&, const MarssContactRecord&);
