#pragma once
// The languages of students. ISO's codes and names are built in; but for a few, the state's numbers come from the
// district's Languages.csv. So a student's number or ISO code can be unknown, and is then never taken for English.
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>

struct StudentSummaryRecord;

// From the folder of District.ini; the file may be missing. A faulty one is told, and none of it is used.
void LoadStateLanguages(const std::filesystem::path& folder);

constexpr int EnglishLanguageCode = 1290;

// English for a student of whom no language is stated. None, or an empty text: unknown.
std::optional<int> LanguageCodeOfStudent(const StudentSummaryRecord&);
std::optional<std::string> LanguageIsoCodeOfStudent(const StudentSummaryRecord&);
std::string LanguageNameOfStudent(const StudentSummaryRecord&), LanguageNumberText(const StudentSummaryRecord&);

// A file leaves an unknown value blank, and its writer calls this with the file's students: it names those concerned.
enum class LanguageFiledAs { Number, IsoCode };
void WarnOfUnknownLanguages(std::span<const StudentSummaryRecord* const>, LanguageFiledAs);

// A number, which is stored as it is; in Iowa an ISO code. Without one no language is stated.
bool IsLanguageCode(std::string_view typed);  // or blank. Any number will do while the district has no list of them
std::string LanguageCodeRefusal();            // what the user is told of another one
void SetStudentLanguageFromText(std::string_view code, StudentSummaryRecord&);
void SetStudentLanguageFromIsoCode(std::string_view isoCode, StudentSummaryRecord&);

// South Dakota's codes are ISO's older ones of two letters. Empty: no language is stated, or it has none.
std::string LanguageLettersOfStudent(const StudentSummaryRecord&);
bool SetStudentLanguageFromLetters(std::string letters, StudentSummaryRecord&);  // false: there is no such language

std::string LanguageNameForIsoCode(std::string_view isoCode);
// Of NativeLanguage, which holds a number in Minnesota and an ISO code in Wisconsin.
std::string LanguageNameForStudentCode(std::string_view code);
