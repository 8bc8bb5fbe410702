#pragma once
// Codes of students that several states have.
#include "session/codes/code_table.h"

extern const CodeTable EnrollmentCode;  // how Iowa's students are enrolled
extern const CodeTable MigrantCode, DisabilityCode, DiplomaCategory;
extern const CodeTable KGGroupCode;              // of a kindergarten group; the second text is the state's grade level
extern const CodeTable KindergartenProgramCode;  // the same groups in a testing company's files
extern const CodeTable YesNoCode;                // 0 not stated, 1 no, 2 yes
extern const CodeTable ContactType, PhoneKind;   // of families: how a contact is linked to a student; what a phone is
const CodeList& GraduationPathway();             // South Dakota's; without rows elsewhere

int AdjustEntryCodeForBuilding(int enrollmentCode);  // 81 for 1 in nonpublic schools

constexpr bool IsYesCode(int code) { return code == 2; }
constexpr std::uint8_t BoolToYesNoCode(bool yes) { return yes ? 2 : 1; }

// By its text, blanks included; empty: no such disability.
std::string GetDisabilityDescriptionByCode(std::string_view text);
// A student's secondary disabilities, in Wisconsin: "None", the only one, or "Multiple"; for files "CD:LD:OHI".
std::string FormatSecondaryDisabilitySummary(std::span<const std::int16_t> codes);
std::string FormatSecondaryDisabilityList(std::span<const std::int16_t> codes);
