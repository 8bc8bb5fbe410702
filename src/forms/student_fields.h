#pragma once
// What all types of forms print about a student.
#include <string>

struct FormValues;

namespace forms::field {
using Text = std::string(const FormValues&);
Text studentId, nameLastFirst, nameLastFirstMiddle, gradeLevel, sex, locker, bus, birthDate, birthplace, birthCountry,
    socialSecurity, alternateId, stateId, building, advisor, advisorEmail, resident, transported, ethnicity,
    homeLanguage, languageNumber, languageName, comment, graduationDate, lunchStatus, residentDistrict, county;
std::string schoolYear();  // "2017-2018"
}  // namespace forms::field
