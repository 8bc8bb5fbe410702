#pragma once
// Students' languages. ISO's codes and names are built in. Except for a few, the state's numbers come from the
// district's Languages.csv. So a student's number or ISO code can be unknown, and is then never taken for English.
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>

struct StudentSummaryRecord;

// Reads it from District.ini's folder, if it is there. If it is faulty, the user is told, and none of it is used.
void LoadStateLanguages(const std::filesystem::path& folder);

constexpr int EnglishLanguageCode = 1290;

// English for a student without a stated language. None, or an empty text: unknown.
std::optional<int> LanguageCodeOfStudent(const StudentSummaryRecord&);
std::optional<std::string> LanguageIsoCodeOfStudent(const StudentSummaryRecord&);
std::string LanguageNameOfStudent(const StudentSummaryRecord&), LanguageNumberText(const StudentSummaryRecord&);

// For the writer of a file, which leaves unknown values blank. Tells the user which of its students have one.
enum class LanguageFiledAs { Number, IsoCode };
void WarnOfUnknownLanguages(std::span<const StudentSummaryRecord* const>, LanguageFiledAs);

// A number, which is stored as it is, or an ISO code in Iowa. If it is empty, no language is stated.
bool IsLanguageCode(std::string_view typed);  // or blank. Any number is accepted while the district has no list of them
std::string LanguageCodeRefusal();            // what the user is told about any other
void SetStudentLanguageFromText(std::string_view code, StudentSummaryRecord&);
void SetStudentLanguageFromIsoCode(std::string_view isoCode, StudentSummaryRecord&);

// South Dakota uses ISO's older two-letter codes. Empty: no language is stated, or it has no such code.
std::string LanguageLettersOfStudent(const StudentSummaryRecord&);
bool SetStudentLanguageFromLetters(std::string letters, StudentSummaryRecord&);  // false: there is no such language

std::string LanguageNameForIsoCode(std::string_view isoCode);
// For NativeLanguage, which holds a number in Minnesota and an ISO code in Wisconsin.
std::string LanguageNameForStudentCode(std::string_view code);
