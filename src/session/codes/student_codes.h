#pragma once
// Student codes that several states have.
#include "session/codes/code_table.h"

extern const CodeTable EnrollmentCode;  // how Iowa's students are enrolled
extern const CodeTable MigrantCode, DisabilityCode, DiplomaCategory;
extern const CodeTable KGGroupCode;              // a kindergarten group's; the second text is the state's grade level
extern const CodeTable KindergartenProgramCode;  // the same groups in a testing company's files
extern const CodeTable YesNoCode;                // 0 not stated, 1 no, 2 yes
extern const CodeTable ContactType, PhoneKind;   // of families: how a contact is linked to a student; the kind of phone
const CodeList& GraduationPathway();             // South Dakota's; without rows elsewhere

int AdjustEntryCodeForBuilding(int enrollmentCode);  // changes 1 to 81 in some nonpublic schools

constexpr bool IsYesCode(int code) { return code == 2; }
constexpr std::uint8_t BoolToYesNoCode(bool yes) { return yes ? 2 : 1; }

// By its text, blanks included; empty: no such disability.
std::string GetDisabilityDescriptionByCode(std::string_view text);
// A student's secondary disabilities, in Wisconsin: "None", the only one, or "Multiple"; for files "CD:LD:OHI".
std::string FormatSecondaryDisabilitySummary(std::span<const std::int16_t> codes);
std::string FormatSecondaryDisabilityList(std::span<const std::int16_t> codes);
