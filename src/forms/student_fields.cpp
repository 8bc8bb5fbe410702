#include "forms/student_fields.h"

#include "forms/form_values.h"
#include "forms/kind_rules.h"
#include "session/codes/countries.h"
#include "session/codes/language_codes.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "students/student_values.h"

namespace forms::field {
namespace {
using V = const FormValues&;

// In Iowa the last stay in the district says where a student lives.
EnrollmentHistoryRecord lastStay(V v) {
  return v.student.enrollment.empty() ? EnrollmentHistoryRecord{} : v.student.enrollment.back();
}
}  // namespace

std::string studentId(V v) { return std::to_string(v.student.summary->StudentID); }
std::string nameLastFirst(V v) { return FormatStudentName_LastFirst(*v.student.summary); }
std::string nameLastFirstMiddle(V v) { return FormatStudentName_LastFirstM(*v.student.summary); }
std::string gradeLevel(V v) { return GradeLevelText(*v.student.summary); }
std::string sex(V v) { return std::string(1, v.student.summary->Gender); }
std::string locker(V v) { return v.student.summary->LockerNumber.str(); }
std::string bus(V v) { return std::to_string(v.student.summary->BusNumber); }
std::string birthDate(V v) { return BirthDateText(*v.student.summary); }
std::string birthplace(V v) { return v.student.contacts->Birthplace.str(); }
std::string birthCountry(V v) { return CountryNameOfCode(v.student.contacts->BirthCountry); }
std::string socialSecurity(V v) {
  return MayRead(Right::StudentGeneralData) ? SocialSecurityText(*v.student.summary) : "";
}
std::string alternateId(V v) { return v.student.summary->MarssAlternateID.str(); }
std::string stateId(V v) { return v.student.summary->GeneralStateID.str(); }
std::string building(V v) { return std::to_string(v.student.general->BuildingNumber); }
std::string advisor(V v) { return AdvisorText(*v.student.summary); }
std::string advisorEmail(V v) { return AdvisorEmailText(*v.student.summary); }
std::string resident(V v) { return std::to_string(v.student.summary->ResidentStatus); }
std::string transported(V v) { return std::to_string(v.student.summary->Transported); }
std::string ethnicity(V v) { return std::to_string(v.student.summary->Race); }
std::string homeLanguage(V v) { return v.student.general->NativeLanguage.str(); }
std::string languageNumber(V v) { return LanguageNumberText(*v.student.summary); }
std::string languageName(V v) { return LanguageNameOfStudent(*v.student.summary).substr(0, 16); }
std::string comment(V v) { return v.student.contacts->Comments.str(); }
std::string graduationDate(V v) { return Date_ToText(v.student.contacts->GraduationDate, true); }
std::string lunchStatus(V v) { return LunchStatusText(v.student.lunch->LunchStatus, v.student.summary->Grade); }
std::string residentDistrict(V v) {
  return std::to_string(inIowa() ? lastStay(v).ResidentDistrict : v.student.general->ResidentDistrict);
}
std::string county(V v) { return std::to_string(inIowa() ? lastStay(v).ResidentCounty : v.student.summary->County); }
std::string schoolYear() { return Fmt("%d-%d", CurrentSchoolYear, CurrentSchoolYear + 1); }
}  // namespace forms::field
