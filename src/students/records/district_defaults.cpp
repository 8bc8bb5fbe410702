#include "students/records/district_defaults.h"

#include "platform/alerts.h"
#include "platform/text.h"
#include "session/codes/nebraska_codes.h"
#include "session/district_rules.h"
#include "session/session.h"
#include "sql/tables/Sql_Students.h"

std::uint32_t DistrictRefNum(int n) {
  return static_cast<std::uint32_t>(n % 4290) * 1'000'000u +
         static_cast<std::uint32_t>((CurrentSchoolYear + 1) % 100 * 10'000 + (9 - n / 4290) * 1'000 +
                                    DistrictNumber % 1'000);
}

bool NewStudentRefNum(int recordNumber, std::uint32_t& refNum) {
  if (recordNumber > MaxDistrictRefNums) {
    WarningBox("It appears you have more than 38610 students.  Please call QEL for help in expanding your database.");
    return false;
  }
  refNum = DistrictRefNum(recordNumber);
  return true;
}

int OwnDistrict() {
  std::string code = StateSelector == Nebraska ? GetStateDistrictCode_NE() : UnknownDistrict_NE;
  return code == UnknownDistrict_NE ? DistrictNumber : Num_FromText(code.erase(2, 1));
}

int StudentDataRuleValue() { return District_ResidentDistrict().value_or(OwnDistrict()); }

int DefaultMnTransportation() { return District_NewStudentsAreTransported(); }

void SetDistrictDefaults(StudentSummaryRecord& s) {
  const NewStudentRule own = District_NewStudent();
  s.Race = own.race;
  s.County = own.county;
  s.ResidentStatus = own.residentStatus;
  s.Transported = own.transported;
  s.HomeLanguage = own.homeLanguage;
  s.Gender = own.gender;
  s.LepPart = own.lepPart;
}

void SetDistrictDefaults(GeneralStudentRow& g) {
  g.MN_MigrantIndicator = g.MN_TitleOneParticipation = 'N';
  g.MN_Transportation = static_cast<std::uint8_t>(DefaultMnTransportation());
  if (District_NewStudentsHaveFreeMeals()) g.MN_EconomicIndicator = 2;
  g.MN_IndependentStudy = District_NewStudentsStudyAlone();
  g.NativeLanguage = District_NewStudentsSpeakLanguage69() ? "069"
                     : StateSelector == Minnesota          ? "011"
                     : StateSelector == Wisconsin          ? "eng"
                                                           : "";
  if (District_NewStudentsRideWithDistrict4124()) g.TransportationDistrictNumber = 4124;
  if (District_NewStudentsRideWithDistrictType7()) g.TransportationDistrictType = 7;
  g.ResidentDistrict = StudentDataRuleValue();
  g.AttendingDistrict = OwnDistrict();
}
