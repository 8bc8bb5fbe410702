#include "state/minnesota/star/star_checks.h"

#include "staff/staff_records.h"

namespace star {
namespace {
using Findings = std::vector<std::string>;

struct Check {
  bool passes;
  const char* finding;
};

void addFindings(Findings& findings, const std::string& who, std::initializer_list<Check> checks) {
  for (const Check& check : checks)
    if (!check.passes) findings.push_back(who + " : " + check.finding);
}

bool within(int value, int low, int high) { return value >= low && value <= high; }
bool isOneOf(std::string_view letter, std::string_view letters) {
  return !letter.empty() && letters.find(letter[0]) != letters.npos;
}

constexpr IntRange districtTypes[] = {{1, 1}, {3, 3}, {6, 7}, {50, 53}, {61, 62}, {70, 70}, {83, 83}};
constexpr IntRange terminationCodes[] = {{0, 0}, {21, 26}, {28, 30}, {46, 47}, {49, 52}, {54, 54}, {57, 57}, {59, 60}};
constexpr IntRange educationLevels[] = {{1, 14}, {98, 99}};
constexpr IntRange gradeLevels[] = {{1, 12}, {16, 19}, {23, 25}, {30, 30}, {37, 37}, {99, 99}};

void checkPerson(Findings& findings, const std::string& who, const StaffPerson& person) {
  addFindings(
      findings, who,
      {{within(Num_FromText(person.SSN), 1, 999'999'999), "Invalid Soc Sec #"},
       {isOneOf(person.Gender, "FM"), "Invalid Gender"},
       {!person.Birthdate.empty() && StaffBirthDate(person.Birthdate) == person.Birthdate.str(), "Invalid Birth Date"},
       {within(person.EthnicityNum, 1, 5), "Invalid Ethnicity"},
       {HasStaffRace(person), "Need to select at least one race."}});
}

void ValidateLicensedStaff(Findings& findings, const std::string& who, const LicensedStaffRec& person) {
  addFindings(findings, who, {{within(person.FileFolderNum, 1, 999'999), "Invalid File Folder #"}});
  checkPerson(findings, who, person);
  addFindings(findings, who,
              {{within(person.NewLicStaffNum, 0, 8) && person.NewLicStaffNum != 7, "Invalid New Lic Staff"},
               {InRanges(terminationCodes, person.InacTerminateNum), "Invalid Inac/Term Code"},
               {within(person.BaseSalaryNum, 0, 999'999), "Invalid Base Salary"},
               {InRanges(educationLevels, person.HighEducLvlNum), "Invalid Highest Educ Lvl"},
               {within(person.WeeksWorkedNum, 1, 265), "Invalid Contract Days"},
               {within(person.YrsSuperNum, 0, 99), "Invalid Yrs Exp - Superintendent"},
               {within(person.YrsPrincNum, 0, 99), "Invalid Yrs Exp - Principal"},
               {within(person.YrsClassTeacherNum, 0, 99), "Invalid Yrs Exp - Teacher"},
               {within(person.YrsOtherNum, 0, 99), "Invalid Yrs Exp - Other"},
               {isOneOf(person.OutOfDistAssg, "YN"), "Invalid Out of Dist Assign"},
               {isOneOf(person.FullOrPartTime, "FP"), "Invalid Full/Part Time"}});
}

void ValidateStaffAssignment(Findings& findings, const std::string& who, const StaffAssignmentRec& assignment) {
  addFindings(
      findings, who,
      {{within(assignment.DistOfServNum, 1, 9999), "Invalid Dist of Serv #"},
       {InRanges(districtTypes, assignment.DistOfServType), "Invalid Dist of Serv Type"},
       {within(assignment.SchoolNumber, 0, 999), "Invalid School # of Assign"},
       {within(assignment.AssignCode, 1, 999'999), "Invalid Assignment Code"},
       {InRanges(gradeLevels, assignment.GradeLevel), "Invalid Grade Level"},
       {assignment.TeachingMode.empty() || isOneOf(assignment.TeachingMode, " ITXA"), "Invalid Mode of Teaching"},
       {within(assignment.PeriodsPerWeek, 1, 60), "Invalid Periods Per Week"},
       {within(assignment.PeriodLength, 0, 999), "Invalid Length of Period"},
       {within(assignment.NumberOfPupils, 0, 999), "Invalid Number of Pupils"}});
}

void ValidateNonlicensedStaff(Findings& findings, const std::string& who, const NonlicensedStaffRec& person) {
  addFindings(findings, who,
              {{within(person.DistOfContrNum, 1, 9999), "Invalid Dist of Contract"},
               {InRanges(districtTypes, person.DistContrTypNum), "Invalid Dist of Contract Type"},
               {within(person.SchlOfAssignNum, 0, 999), "Invalid School # of Assign"}});
  checkPerson(findings, who, person);
  addFindings(findings, who,
              {{person.NewNonLicStaffNum == 0 || person.NewNonLicStaffNum == 20, "Invalid New Nonlic Staff"},
               {within(person.HrsPerWkNum, 1, 50), "Invalid Hrs Worked Per Week"},
               {isOneOf(person.FullOrPartTime, "FP"), "Invalid Full/Part Time"}});
}
}  // namespace

std::vector<std::string> checkStaff(const Staff& staff) {
  Findings findings;
  for (const LicensedPerson& person : staff.licensed) {
    const std::string who = "Lic Staff " + nameOf(person);
    ValidateLicensedStaff(findings, who, person);
    for (int number = 0; const StaffAssignmentRec& assignment : person.assignments)
      ValidateStaffAssignment(findings, who + Fmt(" : Assign #%d", ++number), assignment);
  }
  for (const NonlicensedStaffRec& person : staff.nonlicensed)
    ValidateNonlicensedStaff(findings, "Nonlic Staff " + nameOf(person), person);
  return findings;
}
}  // namespace star
