#pragma once
// The settings of a building, or of the district (building 000), for a school year. The session's AdminInfoRecord is
// made of these records. Readers change nothing when they fail.
#include <array>
#include <cstdint>

#include "platform/dates.h"
#include "platform/text.h"
#include "sql/connection.h"

struct AdminInfoRow {
  FixedText<128> AdminPassword;  // as a hash
  FixedText<20> ClientPassword;
  bool IsAllowUsersToSavePassword = false, IsSecurityDisabled = false;
  std::int16_t MajorVersion = 0, MinorVersion = 0;
  std::int32_t Build = 0;
  bool IsEnableTransCumLink = false, IsTransBaseFileCreated = false, IsHealthHistoryFileCreated = false;
  bool IsDefaultAbsenceUnexcused = false, IsDefaultTardyUnexcused = false;
  bool IsTestScoresFileCreated = false, IsActivityDefsFileCreated = false,
       IsActivityDefsYearSpecificFileCreated = false, IsActivitySpecialDefsFileCreated = false,
       IsStudentActivitiesFileCreated = false, IsLunchTransFileCreated = false;
  std::int16_t SchoolPeriods = 7;
  std::int16_t RegChoice = 1;  // registration over the web: 1 closed, 2 open, 3 open between the two dates
  Seconds1904 RegFromDate = 0, RegToDate = 0;
  std::int16_t EnableCAEByAdvisor = 0;
  bool IsFamLunchTransFileCreated = false, IsStuLunchStatusRecsCreated = false, IsStandardDefsFilesCreated = false,
       IsSpecAttConverted9To18Groups = false;
  std::uint8_t ParentReportCardTerm = 0;
  bool IsAttendanceCheck = false, IsParentInfoCheck = false, IsReportCardCheck = false, IsLessonPlanCheck = false,
       IsHighStandCheck = false, IsProgressReportsCheck = false, IsAllowChangeSubmissionCheck = false,
       IsLunchCheck = false;
  std::uint8_t InitializeOnlineSetting = 0;
  FixedText<32> LessonPlanLabel;
  FixedText<50> SmtpServer;
  bool IsGPAYearCheck = false, IsGPACumulativeCheck = false, IsGPATermCheck = false, IsReportCardRankCheck = false,
       IsReportCardHonorRollCheck = false, IsAllowReasonsCAE = false;
  bool IsStudentAttendanceCheck = false, IsStudentReportCardCheck = false, IsStudentLunchCheck = false,
       IsStudentLessonPlanCheck = false, IsStudentHighStandardsCheck = false, IsStudentProgressReportsCheck = false;
  std::int32_t LunchAttFactor = 0;
  std::int8_t IA_GKLitAssessInstrument = 0;
  std::uint8_t IsSMTP_Authentication = 0;  // 0 none, 1 authentication, 2 secure connection, 3 both
  FixedText<50> SMTP_AuthUsername, SMTP_AuthPassword;
  bool operator==(const AdminInfoRow&) const = default;
};
// For every building, when the database opens: older ones have no room for the hash, and refuse it.
Rc SqlWidenColumns_SysInfo_AdminInfo(SqlErrorList&);
Rc SqlFetchAll_SysInfo_AdminInfo(SqlErrorList&, AdminInfoRow&);  // no row: no AdminPassword
Rc SqlWriteAll_SysInfo_AdminInfo(SqlErrorList&, AdminInfoRow&);
struct Overlap;
AdminInfoRow JoinAdminInfo(const AdminInfoRow& latest, const AdminInfoRow& stored, const AdminInfoRow& now, Overlap&);
Rc SqlUpdateLunchAttFactor_SysInfo_AdminInfo(SqlErrorList&, std::int32_t);
// The food service's own column of the same row. These two tell the user when they fail.
bool SqlFetchAll_Extra_SysInfo_AdminInfo(std::int32_t& lowBalanceLimit);
bool SqlUpdateLowBalanceLimit_SysInfo_AdminInfo(std::int32_t lowBalanceLimit);

struct DaysCycle {
  std::int16_t DaysInCycle = 0;  // at most 12
  std::array<FixedText<1>, 12> DayLabels{};
  bool operator==(const DaysCycle&) const = default;
};
Rc SqlFetchAll_SysInfo_DaysCycle(SqlErrorList&, DaysCycle&);
Rc SqlWriteAll_SysInfo_DaysCycle(SqlErrorList&, const DaysCycle&);

struct TeacherLogin {
  FixedText<16> Username;
  FixedText<8> Password;  // as typed: the teachers' programs read it
  bool operator==(const TeacherLogin&) const = default;
};
struct TeacherDemographic {
  FixedText<18> FirstName, LastName;
  FixedText<10> FileFolder;
  std::uint32_t TeacherID = 0;
  std::int16_t SortOrder = 0, SortGroup = 0;
  std::uint8_t Active = 0;  // 1: not active
  bool isInactive() const { return Active != 0; }
  bool operator==(const TeacherDemographic&) const = default;
};
struct TeacherRoomTables {  // by teacher number and room number
  std::array<FixedText<16>, 100> TeacherNames{}, RoomNames{};
  std::array<TeacherLogin, 100> TeacherLogins{};
  std::array<FixedText<50>, 100> TeacherEmails{};
  std::array<TeacherDemographic, 100> TeacherDemographics{};
  std::array<FixedText<18>, 100> TeacherFormerLastNames{};
  std::array<std::int16_t, 100> RoomSites{};
  bool operator==(const TeacherRoomTables&) const = default;
};
Rc SqlLoadAll_SysInfo_Teachers(SqlErrorList&, TeacherRoomTables&, std::int16_t lock);
Rc SqlWriteAll_SysInfo_Teachers(SqlErrorList&, const TeacherRoomTables&);
Rc SqlLoadAll_SysInfo_Rooms(SqlErrorList&, TeacherRoomTables&, std::int16_t lock);
Rc SqlWriteAll_SysInfo_Rooms(SqlErrorList&, const TeacherRoomTables&);

struct AttendanceCutoff {  // absent class periods that count as half a day, and as a day
  std::uint8_t HalfDayCutoff = 0, FullDayCutoff = 0;
  bool operator==(const AttendanceCutoff&) const = default;
};
struct ReasonsAndCutoffs {
  std::array<FixedText<16>, 100> ReasonTexts{};
  std::array<bool, 100> ReasonValidFlags{};              // counts when periods are turned into days
  std::array<AttendanceCutoff, 13> AttendanceCutoffs{};  // by grade, from kindergarten
  bool operator==(const ReasonsAndCutoffs&) const = default;
};
Rc SqlLoadAll_SysInfo_Reasons(SqlErrorList&, ReasonsAndCutoffs&);
Rc SqlWriteAll_SysInfo_Reasons(SqlErrorList&, const ReasonsAndCutoffs&);
Rc SqlLoadAll_SysInfo_Cutoffs(SqlErrorList&, ReasonsAndCutoffs&);
Rc SqlWriteAll_SysInfo_Cutoffs(SqlErrorList&, const ReasonsAndCutoffs&);

// Whether teachers may submit attendance for the current date only. No row: 100.
Rc SqlGet_SysInfo_RestrictCAESubDate(SqlErrorList&, bool& isRestricted);
Rc SqlSet_SysInfo_RestrictCAESubDate(SqlErrorList&, bool isRestricted);

using EndingDayNumbers = std::array<std::uint8_t, 8>;  // the last school day of each grading period
Rc SqlFetchByLineNumber_EndingDays(SqlErrorList&, EndingDayNumbers&);
Rc SqlWriteAll_EndingDays(SqlErrorList&, const EndingDayNumbers&);

// Code of a school day (from 0) for a grade column: KA, KB, KC, KD, EC, HK, KG, 1 to 12.
// 0 school, 1 none in the morning, 2 none in the afternoon, 3 none.
using SpecialDaysGrid = std::array<std::array<std::uint8_t, 19>, 255>;
Rc LoadAll_SysInfo_SpecialAtt(SqlErrorList&, SpecialDaysGrid&);
Rc SaveAll_SysInfo_SpecialAtt(SqlErrorList&, const SpecialDaysGrid&);

struct SchoolDataLine {  // for one grade, as the state wants it; states use the numbers differently
  std::int16_t SchoolGradeData01 = 0, SchoolGradeData02 = 0, SchoolGradeData03 = 0, SchoolGradeData04 = 0,
               SchoolGradeData05 = 0;
  std::int16_t BuildingNumber = 0;  // 0: not entered
  char KindergartenIndicator = ' ', TitleOne = ' ';
  bool operator==(const SchoolDataLine&) const = default;
};
struct SchoolDataOfBuilding {
  std::uint8_t YearCapture = 0;  // school day of the end-of-year report; below 100: none
  Seconds1904 ThirdFridayDate = 0;
  std::uint32_t TranscriptContactRef = 0;  // who sends electronic transcripts, and what they contain:
  bool IsExcessiveGpa = false;
  float MaxGpa = 0, MinGpa = 0;
  std::array<bool, 18> IsOptionalChecked{};
  std::int8_t GradeScale = 0;
  bool operator==(const SchoolDataOfBuilding&) const = default;
};
struct SchoolDataRecord : SchoolDataOfBuilding {
  std::array<SchoolDataLine, 21> Lines{};  // KA, KB, KC, KD, EC, HK, KG, grades 1 to 14
  bool operator==(const SchoolDataRecord&) const = default;
};
Rc SqlLoadAll_SysInfo_SchoolData(SqlErrorList&, SchoolDataRecord&);
Rc SqlWriteAll_SysInfo_SchoolData(SqlErrorList&, const SchoolDataRecord&);

struct LunchCounts {  // that teachers report every day
  std::int16_t LunchCountNumber = 0;
  std::array<FixedText<10>, 4> LunchCountNames{};
  bool operator==(const LunchCounts&) const = default;
};
Rc SqlLoadAll_SysInfo_LunchCounts(SqlErrorList&, LunchCounts&);
Rc SqlWriteAll_SysInfo_LunchCounts(SqlErrorList&, const LunchCounts&);

// What low balance notices say. Over a separate connection it is saved, and locked for editing, whatever happens to the
// open transaction.
using LunchNoticeMessage = FixedText<500>;  // lines end with CR
Rc SqlFetchAll_SysInfo_LunchNoticeMsg(SqlErrorList&, LunchNoticeMessage&, bool lock = false,
                                      Connection& = SqlDefaultConnection);
Rc SqlUpdate_SysInfo_LunchNoticeMsg(SqlErrorList&, const LunchNoticeMessage&, Connection& = SqlDefaultConnection);
