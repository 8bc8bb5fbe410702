#pragma once
// A building's settings for one school year: grades, comments, report cards and study halls. Reading changes nothing if
// it fails. Except for study halls, it leaves alone what has no row.
#include <array>
#include <cstdint>

#include "platform/text.h"
#include "sql/errors.h"

struct GradeValueRow {
  FixedText<2> Name = "  ";  // always two characters
  float Value = 0;           // points on the regular scale
  bool IsCredit = false, IsInGPA = false;
  float RaisedValue = 0, LoweredValue = 0;
  bool operator==(const GradeValueRow&) const = default;
};
using GradeValueTable = std::array<GradeValueRow, 100>;  // by grade number; 0: no grade, 1: incomplete
Rc LoadFileIntoMem_SysInfo_GradeValues(SqlErrorList&, GradeValueTable&);
Rc SqlWriteAll_SysInfo_GradeValues(SqlErrorList&, const GradeValueTable&);

using StudentCommentTexts = std::array<FixedText<32>, 100>;  // comment 0 is never stored
Rc SqlLoadAll_SysInfo_Comments(SqlErrorList&, StudentCommentTexts&);
Rc SqlWriteAll_SysInfo_Comments(SqlErrorList&, const StudentCommentTexts&);

struct ReportCardFormatOptions {
  bool IsFormattingInitialized = false;
  std::int16_t FormHeight = 0, FontSize = 0, LineSpacing = 0;
  bool SplitAttendance = false, IncludeExcusedTardies = false;
  bool operator==(const ReportCardFormatOptions&) const = default;
};
Rc SqlFetchAll_SysInfo_RCFormatOptions(SqlErrorList&, ReportCardFormatOptions&);
Rc SqlWriteAll_SysInfo_RCFormatOptions(SqlErrorList&, const ReportCardFormatOptions&);
using ReportCardHeaderSeries = std::array<std::array<FixedText<2>, 14>, 3>;  // three lines over fourteen columns
Rc SqlFetchByLineNumber_SysInfo_RCFormatOptionsHeaders(SqlErrorList&, ReportCardHeaderSeries&);
Rc SqlWriteAll_SysInfo_RCFormatOptionsHeaders(SqlErrorList&, const ReportCardHeaderSeries&);

struct ReportCardMessage {
  bool IsPrintMessage = false;
  FixedText<81> TheMessage;
  bool operator==(const ReportCardMessage&) const = default;
};
struct ReportCardMessagesRec {
  ReportCardMessage forEveryone;
  std::array<ReportCardMessage, 13> forAGrade{};
  bool operator==(const ReportCardMessagesRec&) const = default;
};
// Both tables, ForEveryone and ForAGrade.
Rc SqlFetchAll_ReportCardMessages(SqlErrorList&, ReportCardMessagesRec&);
Rc SqlLockAll_ReportCardMessages(SqlErrorList&, ReportCardMessagesRec&);  // the same, locked for writing
Rc SqlWriteAll_ReportCardMessages(SqlErrorList&, const ReportCardMessagesRec&);

// The room of the study hall by grade 0 to 12, term, day of the cycle and period, all from 0. 0: none.
using StudyHallGrid = std::array<std::array<std::array<std::array<std::uint8_t, 9>, 12>, 4>, 13>;
Rc SqlLoadAll_SysInfo_StudyData(SqlErrorList&, StudyHallGrid&);
Rc SqlWriteAll_SysInfo_StudyData(SqlErrorList&, const StudyHallGrid&);
