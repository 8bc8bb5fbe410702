#pragma once
// A student's race, kindergarten and reporting codes as states and their files have them, and date checks.
#include <cstdint>
#include <string>

#include "session/codes/code_table.h"
#include "session/school_calendar.h"
#include "sql/tables/Sql_Contacts.h"
#include "sql/tables/Sql_Students.h"
#include "sql/tables/Sql_SysInfo.h"

std::string StateIdText(const StudentSummaryRecord&);  // the number that the state has given to the student
bool HasGraduatedBySummer(const StudentContactRef&);   // a kindergartner's Grad Date is years ahead
// Students who were in grade 12 by mistake when the seniors got their date are filed as seniors.
bool GraduatesBelowGrade12(const StudentSummaryRecord&, const StudentContactRef&);
Seconds1904 EntryDateOf(const StudentContactRef&);  // into the district; if missing, into the school
// Names what was forgotten if the student is a member on the day before the entry date: "first day (Add Student)".
std::string MissingFirstDay(const StudentContactRef&, const AttendanceRec&, const SchoolCalendar&);

int RaceOrWhite(const StudentSummaryRecord&);  // one of the former five codes
// Race and ethnicity: six answers, each yes, no or not stated.
bool IsRaceSet(const StudentContactRef&);
// The former code for these answers. With several races: the student's own former code if it is one of them, otherwise
// the first. 2 is Asian or Pacific Islander; 0: not stated.
int FormerRace(const StudentSummaryRecord&, const StudentContactRef&);
char GetRaceEthnicityLetter(const StudentContactRef&);                // H, M: several races, I, A, B, P, W; blank: none
int GetStateRaceEthnicityCode(const StudentContactRef&);              // 0: not stated, or another state
std::string GetStateRaceEthnicityCodeText(const StudentContactRef&);  // "0044"
std::string GetFederalRaceCode(const StudentContactRef&);  // H, T: several races, I, A, B, P, W; empty: not stated
std::string GetNebraskaHispanicIndicator(const StudentContactRef&);
std::string GetNebraskaRaceCode(const StudentContactRef&, int n);  // the student's nth race, from 1

// Kindergarten: a building says in its school data what each of its groups is.
int GetKGGroupCode_Student(const StudentSummaryRecord&, const SchoolDataRecord&);  // KGGroupCode; 0: another grade
std::string GetKGGroupCodeText_Student(const StudentSummaryRecord&, const SchoolDataRecord&);
std::string GetStateGradeLevelText(const StudentSummaryRecord&, const SchoolDataRecord&);
std::string GetCodeTextOfStudent_KGProgram_WI(const StudentSummaryRecord&, const SchoolDataRecord&);
// For PKProgramStandards_IA and SWVPP_IA: the default code's text unless the student is in preschool.
std::string GetCodeTextForStudent_IA(const CodeTable&, int code, const StudentSummaryRecord&, const SchoolDataRecord&);
int GetEffectiveCode_KGLiteracyAssessment_IA(int ownCode, const StudentSummaryRecord&, const SchoolDataRecord&);

std::string GetStudentTestStatusText_WI(const GeneralStudentRow&);
