#pragma once
// Minnesota's early childhood programs: a student's registrations, at most six.
#include "sql/tables/student_rows.h"

struct RegisteringPerson {  // a parent or guardian
  FixedText<40> LastName, FirstName;
  Seconds1904 DateOfBirth = 0;
  std::int16_t RegisteringPersonType = 0, EducationBackground = 0, EmploymentStatus = 0;
  FixedText<10> HouseholdIncome;  // as typed
  std::int16_t NoOfPeopleInHousehold = 0;
  bool InterpretiveAssistance = false;
  std::int16_t ClassRoomVolunteerType = 0;
  bool operator==(const RegisteringPerson&) const = default;
};

struct EarlyEducationRecord {
  std::int16_t RecordKind = 0;  // 0 registration, 1 scholarship
  Seconds1904 RegistrationDate = 0;
  std::int16_t ProgramName = 0, CountOfClasses = 0, FeeStatus = 0, FundingSource = 0;
  bool ParentFee = false, SR = false, ECFE = false, ECSE = false, HeadStart = false, EarlyHeadStart = false;
  bool Title1 = false, NonDhsChildcare = false, OtherDistrict = false, OtherCounty = false;
  bool CommunityScholarship = false, PrivateFoundationGrant = false;
  FixedText<2> CountyOfResidence;
  bool McKinneyVentoHomeless = false, ImmunizationsUpToDate = false, ChildSpecialNeeds = false;
  RegisteringPerson RegisteringPerson1, RegisteringPerson2;  // without a last name, there is no second one
  bool operator==(const EarlyEducationRecord&) const = default;
};
using EarlyEducationBlock = std::vector<EarlyEducationRecord>;
constexpr std::size_t MaxEarlyEducation = 6;

Rc SqlFetchByStuRefNum_EarlyEducation(SqlErrorList&, EarlyEducationBlock&, std::uint32_t stuRefNum, bool lock);
Rc SqlFetchAll_EarlyEducation(SqlErrorList&, ByStuRefNum<EarlyEducationRecord>&);
Rc SqlWriteStudent_EarlyEducation(SqlErrorList&, std::uint32_t stuRefNum, const EarlyEducationBlock&);
Rc SqlCreateTable_EarlyEducation(SqlErrorList&);  // in Minnesota, when the database opens
