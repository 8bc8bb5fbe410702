#pragma once
// Wisconsin's codes. CollegeCredit_WI has a list for Nebraska, too.
#include "session/codes/code_table.h"

struct IncidentRecord;

extern const CodeTable TestStatus_WI, TuitionPayer_WI, ThirdPartyProvider_WI, ReasonOutOfDistrict_WI, KGProgram_WI,
    EdEnvironment_WI, YearsInUSSchools_WI, CompletedTerm_WI, Promotion_WI, RemovalModifiedTerm_WI, CourseTerm_WI,
    AltEdProgram_WI, BilingualProgram_WI, SingleMultiple_WI, CollegeCredit_WI, CourseEquivalency_WI, TeacherRole_WI,
    WorldLanguage_WI, IncidentType_WI, RemovalType_WI, EnglishProficiency_WI;

// ThirdPartyProvider_WI: the text is the agency's code, the second text the school's. IncidentType_WI and
// RemovalType_WI are stored as their texts. CourseTerm_WI: by TermType.

std::string GetCodeText_TuitionPayer_WI(int code, int payerDistrict);

// What a grade name such as "CP" becomes in the state's course files; empty: nothing.
std::string GetGradeEarnedCode_WI(std::string_view gradeName);
std::string GetCompletionStatusCode_WI(std::string_view gradeName);

std::string GetIncidentTypeText_WI(std::string_view type);  // "??": no such type
std::string GetRemovalTypeText_WI(std::string_view type);   // empty: no such type
std::string GetRemovalTypesText_WI(const IncidentRecord&);  // "Multiple": more than one
