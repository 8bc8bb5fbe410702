#include "sql/tables/Sql_EarlyEducation.h"

#include "sql/tables/named_columns.h"

#define PERSON(n)                                                                                    \
  COLUMN_AS("Person" #n "_LastName", RegisteringPerson##n.LastName),                                 \
      COLUMN_AS("Person" #n "_FirstName", RegisteringPerson##n.FirstName),                           \
      COLUMN_AS("Person" #n "_DateOfBirth", RegisteringPerson##n.DateOfBirth, Sql::Date),            \
      COLUMN_AS("Person" #n "_RegisteringPersonType", RegisteringPerson##n.RegisteringPersonType),   \
      COLUMN_AS("Person" #n "_EducationBackground", RegisteringPerson##n.EducationBackground),       \
      COLUMN_AS("Person" #n "_EmploymentStatus", RegisteringPerson##n.EmploymentStatus),             \
      COLUMN_AS("Person" #n "_HouseholdIncome", RegisteringPerson##n.HouseholdIncome),               \
      COLUMN_AS("Person" #n "_NoOfPeopleInHousehold", RegisteringPerson##n.NoOfPeopleInHousehold),   \
      COLUMN_AS("Person" #n "_InterpretiveAssistance", RegisteringPerson##n.InterpretiveAssistance), \
      COLUMN_AS("Person" #n "_ClassRoomVolunteerType", RegisteringPerson##n.ClassRoomVolunteerType)

namespace {
constexpr auto columns = Numbered<ItemRow<EarlyEducationRecord>>({COLUMN(StuRefNum),
                                                                  COLUMN_AS("SequenceID", place),
                                                                  COLUMN(RecordKind),
                                                                  COLUMN(RegistrationDate, Sql::DateTime),
                                                                  COLUMN(ProgramName),
                                                                  COLUMN(CountOfClasses),
                                                                  COLUMN(FeeStatus),
                                                                  COLUMN(FundingSource),
                                                                  COLUMN(ParentFee),
                                                                  COLUMN(SR),
                                                                  COLUMN(ECFE),
                                                                  COLUMN(ECSE),
                                                                  COLUMN(HeadStart),
                                                                  COLUMN(EarlyHeadStart),
                                                                  COLUMN(Title1),
                                                                  COLUMN(NonDhsChildcare),
                                                                  COLUMN(OtherDistrict),
                                                                  COLUMN(OtherCounty),
                                                                  COLUMN(CommunityScholarship),
                                                                  COLUMN(PrivateFoundationGrant),
                                                                  COLUMN(CountyOfResidence),
                                                                  COLUMN(McKinneyVentoHomeless),
                                                                  COLUMN(ImmunizationsUpToDate),
                                                                  COLUMN(ChildSpecialNeeds),
                                                                  PERSON(1),
                                                                  PERSON(2)});
const StudentLists<EarlyEducationRecord> T{names::EarlyEducation, columns, {1, 2}, "StuRefNum,SequenceID"};
}  // namespace

Rc SqlFetchByStuRefNum_EarlyEducation(SqlErrorList& e, EarlyEducationBlock& records, std::uint32_t stuRefNum,
                                      bool lock) {
  return T.read(e, records, stuRefNum, lock);
}
Rc SqlFetchAll_EarlyEducation(SqlErrorList& e, ByStuRefNum<EarlyEducationRecord>& students) {
  return T.readAll(e, students);
}
Rc SqlWriteStudent_EarlyEducation(SqlErrorList& e, std::uint32_t stuRefNum, const EarlyEducationBlock& records) {
  return T.write(e, stuRefNum, records);
}
Rc SqlCreateTable_EarlyEducation(SqlErrorList& e) { return T.create(e); }
