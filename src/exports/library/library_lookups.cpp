#include "exports/library/library_lookups.h"

#include "session/admin_info.h"
#include "students/student_values.h"

namespace exports {
namespace {
constexpr const char* standard = "Y";  // marks the default among the codes of a kind

struct Lookups {
  FileWriter file{Join::Tab};

  void add(const char* kind, std::string code, std::string meaning, const char* mark = "") {
    file.add({kind, std::move(code), std::move(meaning), "", "", mark});
  }
  void word(const char* kind, const std::string& code, const char* mark = "") { add(kind, code, code, mark); }
  void notAvailable(const char* kind) { add(kind, "N/A", "Not Available", standard); }
  void yesNo(const char* kind, const char* markOfNo = "") {
    add(kind, "Y", "Yes");
    add(kind, "N", "No", markOfNo);
  }
  void numbers(const char* kind, IntRange codes = {0, 99}, int digits = 2) {
    for (int code = codes.low; code <= codes.high; ++code) word(kind, Fmt("%0*d", digits, code), code ? "" : standard);
  }
  void numbered(const char* kind, int first, std::initializer_list<const char*> meanings) {
    for (const char* meaning : meanings) add(kind, num(first++), meaning);
  }
  // The building's own codes, of which 0 is the default.
  void named(const char* kind, std::string nameOfZero, const auto& names) {
    add(kind, "0", std::move(nameOfZero), standard);
    for (int code = 1; code < std::ssize(names); ++code)
      if (const std::string name = Str_TrimTrailing(names[code]); !name.empty()) add(kind, num(code), name);
  }
};

void addAttendance(Lookups& lookups) {
  lookups.word("AttendanceCategory", "Excused", standard);
  lookups.word("AttendanceCategory", "Unexcused");
  if (PeriodAttendanceInUse) {
    lookups.named("AttendanceCode", CurrentAdminInfo->ReasonTexts[0].str(), CurrentAdminInfo->ReasonTexts);
    lookups.word("AttendanceType", "Absence", standard);
    lookups.word("AttendanceType", "Tardy");
  } else {
    for (const char* kind : {"AttendanceCode", "AttendanceType"})
      for (const char* event : {"AM Absence", "AM Tardy", "PM Absence", "PM Tardy"}) lookups.word(kind, event);
  }
  lookups.word("AttendanceTimeUnits", PeriodAttendanceInUse ? "Period" : "Half Day", standard);
}

void addGradeMarks(Lookups& lookups) {
  lookups.add("GradeMark", "  ", "", standard);
  for (const GradeValueRow& grade : std::span(CurrentAdminInfo->GradeValues).subspan(1))
    if (grade.Name != "  ") lookups.word("GradeMark", grade.Name.str());
}
}  // namespace

FileWriter libraryLookups(const LibraryData& data) {
  constexpr int mostContacts = 10, schoolYears = 10, languages = 103;
  const bool northDakota = data.form == LibraryForm::NorthDakota;
  Lookups lookups;
  for (int n = 1; n <= mostContacts; ++n) lookups.word("AddressTypeCode", Fmt("Primary%d", n), n == 1 ? standard : "N");
  addAttendance(lookups);
  lookups.word("ContactCode", "Primary", standard);
  lookups.notAvailable("County");
  lookups.named("DisciplineCode", "", data.disciplineCodes.violations);
  lookups.named("DispositionCode", "", data.disciplineCodes.consequences);
  lookups.numbers("EntryCode");
  lookups.numbered("EthnicityCode", 1,
                   {"American Indian or Alaskan Native", "Asian or Pacific Islander", "Hispanic",
                    "Black, not of Hispanic Origin", "White, not of Hispanic Origin"});
  if (northDakota) lookups.yesNo("RaceCode");
  lookups.add("Gender", "F", "Female");
  lookups.add("Gender", "M", "Male");
  lookups.yesNo("Gifted");
  addGradeMarks(lookups);
  lookups.numbers("InstructionalSetting");
  lookups.word("JobCode", "Teacher", standard);
  lookups.numbers("Language", {1, languages});
  if (State_IsMnSdOrNe())
    lookups.yesNo("LEP");
  else if (northDakota)
    lookups.numbered(
        "LEP", 0,
        {"Not Applicable", "In an English Language Instructional Program", "Identified as ELL but not in program",
         "Transitioned", "Exited", "Tested and not identified as ELL"});
  lookups.yesNo("MigrantIndicator");
  for (const int kind : LibraryPhones)
    lookups.word("PhoneType", GetPhoneKindText(kind), kind == LibraryPhones[0] ? standard : "");
  lookups.notAvailable("Promotion");
  for (const int school : librarySchools(data)) lookups.word("School", Fmt("%03d", school));
  lookups.notAvailable("SchoolAreaName");
  lookups.word("SchoolLevelName", "High School");
  for (int back = 0; back < schoolYears; ++back) lookups.word("SchoolYear", num(CurrentSchoolYear + 1 - back));
  lookups.yesNo("SpecEdFlag", standard);
  lookups.numbers("SpecialEdDisability");
  lookups.numbers("SpecialEdEvaluation", {0, 9}, 1);
  lookups.numbers("StateAidCategory");
  lookups.add("EnrollmentStudentStatus", "A", "Active", standard);
  lookups.add("EnrollmentStudentStatus", "I", "Inactive");
  lookups.notAvailable("Area/Department");
  for (TermType term = Term::None; term <= Term::YrTri; ++term) lookups.word("TermCode", TermNames[term]);
  lookups.yesNo("Title1");
  lookups.yesNo("WardOfState");
  lookups.numbers("WithdrawalTypeCode");
  return std::move(lookups.file);
}
}  // namespace exports
