// Minnesota: the teachers as licensed staff, and some nonlicensed staff. Their assignments come with the step "star".
#include "sample.h"
#include "sql/tables/Sql_SysInfo.h"
#include "staff/star/staff_fields.h"

namespace {
void describe(Sample& sample, StaffPerson& person, std::size_t index) {
  Random& random = sample.random;
  person.Index = static_cast<std::int16_t>(index);
  person.SSN = Fmt("900%06d", random.from(0, 999'999));  // no real one begins like this
  person.Birthdate =
      Fmt("%04d%02d%02d", sample.order.year - random.from(30, 62), random.from(1, 12), random.from(1, 28));
}

bool addStaff(Sample& sample) {
  if (sample.order.state != Minnesota) return true;
  Random& random = sample.random;
  std::vector<LicensedStaffRec> licensed;
  std::vector<NonlicensedStaffRec> nonlicensed;
  for (const School& school : sample.schools) {
    RegisterSysInfoTables(school.number, sample.order.year);
    TeacherRoomTables tables;
    if (!SqlSucceeded(SqlLoadAll_SysInfo_Teachers(sample.errors, tables, false))) return false;
    for (std::int16_t number = 1; !tables.TeacherNames[number].empty(); ++number) {
      const TeacherDemographic& teacher = tables.TeacherDemographics[number];
      LicensedStaffRec person = staff::NewLicensedStaff();
      describe(sample, person, licensed.size());
      person.StaffLastName = teacher.LastName.view();
      person.StaffFirstName = teacher.FirstName.view();
      person.Gender = std::string(1, Sample_SexOfAdult(teacher.FirstName));
      person.FileFolderNum = Num_FromText(teacher.FileFolder);
      person.YrsClassTeacherNum = static_cast<std::int16_t>(random.from(1, 8));
      person.BaseSalaryNum = 44'000 + 1'500 * person.YrsClassTeacherNum;
      person.QELTeacher = true;
      person.QELTeacherNum = number;
      licensed.push_back(person);
    }
    for (const char sex : {'F', 'F', 'M'}) {
      NonlicensedStaffRec person = staff::NewNonlicensedStaff();
      describe(sample, person, nonlicensed.size());
      person.StaffLastName = Sample_LastName(random);
      person.StaffFirstName = Sample_FirstName(random, sex, 1975);
      person.Gender = std::string(1, sex);
      person.HrsPerWkNum = 40;
      person.EmployClassNum = 990'000;  // the lowest that the window takes
      person.SchlOfAssignNum = static_cast<std::int16_t>(Num_FromText(school.stateNumber));
      nonlicensed.push_back(person);
    }
  }
  if (!nonlicensed.empty()) nonlicensed.back().SSN = "";  // for Validate Data to find
  return SqlSucceeded(LicensedStaffRec::table().replace(sample.errors, {}, licensed)) &&
         SqlSucceeded(NonlicensedStaffRec::table().replace(sample.errors, {}, nonlicensed));
}
}  // namespace

const SampleStep step{"staff", {"school"}, addStaff};
