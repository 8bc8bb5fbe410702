#include "state/minnesota/star/star_files.h"

#include "session/codes/student_codes.h"
#include "session/session.h"

namespace star {
namespace {
using enum Pad;
using namespace std::string_literals;
constexpr int recordSize = 140;

std::string socialSecurity(const StaffPerson& person) {
  return person.SSN.view().size() == person.SSN.Max ? person.SSN.str() : "0";
}

std::string filedName(const StaffPerson& person) {
  return person.StaffLastName.str() + "," + person.StaffFirstName.str() + " " + person.StaffMiddleName.str();
}

std::string raceLetters(const StaffPerson& person) {  // here Pacific Islander comes before Black
  std::string letters;
  for (const int answer : {person.EthnicityHispanic, person.EthnicityIndian, person.EthnicityAsian,
                           person.EthnicityPacificIslander, person.EthnicityBlack, person.EthnicityWhite})
    letters += IsYesCode(answer) ? 'Y' : 'N';
  return letters;
}

constexpr FileField<LicensedStaffRec> licensedFields[] = {
    {1, 2, Left, [](auto&) { return "LA"s; }},
    {3, 4, Right, [](auto&) { return StateDistrictNumberText; }},
    {7, 2, Right, [](auto&) { return DistrictTypeText; }},
    {9, 6, Zeros, [](auto& r) { return num(r.FileFolderNum); }, "file folder number"},
    {15, 9, Zeros, [](auto& r) { return socialSecurity(r); }},
    {24, 48, Left, [](auto& r) { return filedName(r); }},
    {72, 1, Left, [](auto& r) { return letter(r.Gender, '\0'); }},
    {73, 8, Left, [](auto& r) { return r.Birthdate.str(); }},
    {81, 1, Zeros, [](auto& r) { return num(r.EthnicityNum); }, "ethnicity"},
    {82, 2, Zeros, [](auto& r) { return num(r.NewLicStaffNum); }, "new licensed staff code"},
    {84, 2, Zeros, [](auto& r) { return num(r.InacTerminateNum); }, "termination code"},
    {86, 6, Zeros, [](auto& r) { return num(r.BaseSalaryNum); }, "base salary"},
    {92, 2, Zeros, [](auto& r) { return num(r.HighEducLvlNum); }, "highest education level"},
    {94, 3, Zeros, [](auto& r) { return num(r.WeeksWorkedNum); }, "contract days"},
    {97, 2, Zeros, [](auto& r) { return num(r.YrsSuperNum); }, "years as superintendent"},
    {99, 2, Zeros, [](auto& r) { return num(r.YrsPrincNum); }, "years as principal"},
    {101, 2, Zeros, [](auto& r) { return num(r.YrsClassTeacherNum); }, "years as teacher"},
    {103, 2, Zeros, [](auto& r) { return num(r.YrsOtherNum); }, "other years"},
    {105, 1, Left, [](auto& r) { return letter(r.OutOfDistAssg, '\0'); }},
    {106, 1, Left, [](auto& r) { return letter(r.FullOrPartTime, '\0'); }},
    {117, 6, Left, [](auto& r) { return raceLetters(r); }}};
constexpr FileLayout<LicensedStaffRec> LicensedRecord{recordSize, licensedFields};
static_assert(sound(LicensedRecord));

struct Assignment : StaffAssignmentRec {
  const LicensedStaffRec& person;
};
constexpr FileField<Assignment> assignmentFields[] = {
    {1, 2, Left, [](auto&) { return "LB"s; }},
    {3, 4, Zeros, [](auto& r) { return num(r.DistOfServNum); }, "district of service"},
    {7, 2, Zeros, [](auto& r) { return num(r.DistOfServType); }, "district type"},
    {9, 6, Zeros, [](auto& r) { return num(r.person.FileFolderNum); }, "file folder number"},
    {15, 3, Zeros, [](auto& r) { return num(r.SchoolNumber); }, "school number"},
    {18, 9, Zeros, [](auto& r) { return socialSecurity(r.person); }},
    {27, 6, Zeros, [](auto& r) { return num(r.AssignCode); }, "assignment code"},
    {33, 2, Zeros, [](auto& r) { return num(r.GradeLevel); }, "grade level"},
    {35, 1, Left, [](auto& r) { return letter(r.TeachingMode, ' '); }},
    {36, 2, Zeros, [](auto& r) { return num(r.PeriodsPerWeek); }, "periods per week"},
    {38, 3, Zeros, [](auto& r) { return num(r.PeriodLength); }, "length of period"},
    {41, 2, Zeros, [](auto&) { return num(0); }},
    {43, 3, Zeros, [](auto& r) { return num(r.NumberOfPupils); }, "number of pupils"}};
constexpr FileLayout<Assignment> AssignmentRecord{recordSize, assignmentFields};
static_assert(sound(AssignmentRecord));

constexpr FileField<NonlicensedStaffRec> nonlicensedFields[] = {
    {1, 2, Left, [](auto&) { return "NA"s; }},
    {3, 4, Zeros, [](auto& r) { return num(r.DistOfContrNum); }, "district of contract"},
    {7, 2, Zeros, [](auto& r) { return num(r.DistContrTypNum); }, "district type"},
    {9, 3, Zeros, [](auto& r) { return num(r.SchlOfAssignNum); }, "school number"},
    {12, 9, Zeros, [](auto& r) { return socialSecurity(r); }},
    {21, 48, Left, [](auto& r) { return filedName(r); }},
    {69, 1, Left, [](auto& r) { return letter(r.Gender, '\0'); }},
    {70, 8, Left, [](auto& r) { return r.Birthdate.str(); }},
    {78, 1, Zeros, [](auto& r) { return num(r.EthnicityNum); }, "ethnicity"},
    {79, 2, Zeros, [](auto& r) { return num(r.NewNonLicStaffNum); }, "new nonlicensed staff code"},
    {81, 6, Zeros, [](auto& r) { return num(r.EmployClassNum); }, "employment class"},
    {87, 2, Zeros, [](auto& r) { return num(r.HrsPerWkNum); }, "hours per week"},
    {89, 2, Zeros, [](auto&) { return num(0); }},
    {91, 1, Left, [](auto& r) { return letter(r.FullOrPartTime, '\0'); }},
    {102, 6, Left, [](auto& r) { return raceLetters(r); }}};
constexpr FileLayout<NonlicensedStaffRec> NonlicensedRecord{recordSize, nonlicensedFields};
static_assert(sound(NonlicensedRecord));
}  // namespace

FileWriter licensedFile(const Staff& staff) {
  FileWriter file(Join::Fixed);
  for (const LicensedPerson& person : staff.licensed) file.add(LicensedRecord, person, nameOf(person));
  return file;
}

FileWriter assignmentsFile(const Staff& staff) {
  FileWriter file(Join::Fixed);
  for (const LicensedPerson& person : staff.licensed)
    for (const StaffAssignmentRec& assignment : person.assignments)
      file.add(AssignmentRecord, {assignment, person}, nameOf(person));
  return file;
}

FileWriter nonlicensedFile(const Staff& staff) {
  FileWriter file(Join::Fixed);
  for (const NonlicensedStaffRec& person : staff.nonlicensed) file.add(NonlicensedRecord, person, nameOf(person));
  return file;
}
}  // namespace star
