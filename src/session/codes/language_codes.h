#pragma once
// The languages of students.
#include "session/codes/code_table.h"

struct StudentSummaryRecord;

// By number; the text is the ISO 639-2 code, the second text an older code of two letters. Iowa uses ISO's names. Some
// languages stand there under several names: the first is the one that is shown afterwards.
extern const CodeTable LanguageCode;

std::string LanguageNameForCode(int number);  // English for an unknown one
std::string LanguageNameForIsoCode(std::string_view isoCode);
// Of NativeLanguage, which holds a number in Minnesota and an ISO code in Wisconsin.
std::string LanguageNameForStudentCode(std::string_view code);

int LanguageCodeOfStudent(const StudentSummaryRecord&);  // English when none is stated
std::string LanguageIsoCodeOfStudent(const StudentSummaryRecord&);
void SetStudentLanguage(StudentSummaryRecord&, int number);                     // 0: none
void SetStudentLanguageFromText(std::string_view code, StudentSummaryRecord&);  // a number; in Iowa an ISO code
