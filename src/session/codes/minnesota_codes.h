#pragma once
// Minnesota's codes for the course catalog and early education.
#include "session/codes/code_table.h"

struct EarlyEducationRecord;

extern const CodeTable CourseLevel, StandardAddressed, SubjectArea, InstructionMethod, McccRecordType, EeRecordKind,
    EeProgramName, EeFeeStatus, EeFundingSource, EeRegisteringPersonType, EeEducationBackground, EeEmploymentStatus,
    EeClassRoomVolunteerType, EeCountOfClasses;

// CourseLevel: the text holds a letter for each level.
int CourseLevel_LetterCount(int code);
char CourseLevel_CollegeLetter(int code);  // A or D: college credit; blank: none
int ClampCourseSequence(int value);        // 1 to 16
int McccTermNumber(int termType);          // within its kind: 2 for the second semester
std::string McccTermTypeText(int termType);
bool IsInstructionLanguageCourseCode(std::string_view stateCourseCode);

bool MarssPrimaryDisability_IsValid(int code);

struct EeFundingFlag {
  bool EarlyEducationRecord::*isSet;
  const char *label, *stateCode;
};
extern const std::array<EeFundingFlag, 12> EeFundingFlags;
std::string EeProgramList(const EarlyEducationRecord&);  // "P2,PF,T1"
