#include "attendance/periods/posting/drop_file_reader.h"

#include <algorithm>

#include "platform/days.h"
#include "platform/files.h"
#include "session/session.h"
#include "session/student_index.h"

namespace periods {
namespace {
constexpr std::size_t RecordSize = 20, LongestLine = 999;
enum TextField { StudentNumber, LastName, FirstName, Date, Teacher, Period, Code, Excuse, Reason, FieldCount };

Mark markOfCodes(bool absent, bool excused) { return absent ? (excused ? AbsE : AbsU) : excused ? TdyE : TdyU; }

int FindStudentByNumberAndName(int number, const std::string& last, const std::string& first) {
  constexpr std::size_t lettersOfFirstName = 4;
  for (int recordNumber = 1; recordNumber < std::ssize(MemoryList); ++recordNumber)
    if (const StudentSummaryRecord& s = MemoryList[recordNumber];
        s.StudentID == number && IsActiveGradeStudentInBuilding(s) &&
        !Str_CompareNoCase(Str_TrimTrailing(s.LastName), last) &&
        !Str_CompareNoCase(Str_TrimTrailing(s.FirstName), first, lettersOfFirstName))
      return recordNumber;
  return 0;
}

// 0: none. A text that is a date is rewritten in full.
int MatchDateToSchoolDay(const SchoolCalendar& calendar, std::string& text) {
  const Seconds1904 date = Date_FromTyped(text, CurrentSchoolYear).value_or(0);
  if (!date || !Str_IsDigits(Str_Trim(text).substr(Str_Trim(text).size() - 1))) return 0;
  text = Date_ToText(date, true);
  for (int day = 1; day <= SchoolDayCount; ++day)
    if (Day_Start(calendar.date(day)) == Day_Start(date)) return day;
  return 0;
}

void ParseAttendanceTextLine(std::string line, const SchoolCalendar& calendar, DropFile& file) {
  if (line.size() > 1 && line.ends_with('"')) line.pop_back();
  if (line.size() > 1 && line.starts_with('"')) line.erase(0, 1);
  if (line.starts_with('\t')) line.erase(0, 1);
  std::vector<std::string> fields = Str_Split(line, '\t');
  if (line.size() > LongestLine || fields.size() < FieldCount)
    return file.passOver("There was a problem tokenizing a record from the file.");
  const auto number = [&](TextField field) { return Num_FromText(Str_Trim(fields[field])); };
  const auto letter = [&](TextField field) { return Str_UpperCopy(fields[field])[0]; };
  const std::string last = Str_TrimTrailing(fields[LastName]), first = Str_TrimTrailing(fields[FirstName]);
  const int recordNumber = FindStudentByNumberAndName(number(StudentNumber), last, first);
  if (!recordNumber)
    return file.passOver(Fmt("An error occurred matching student '%.99s, %.99s', ID: %d.", last.c_str(), first.c_str(),
                             number(StudentNumber)));
  const int day = MatchDateToSchoolDay(calendar, fields[Date]);
  if (!day)
    return file.passOver(Fmt("Unable to find a match in school calendar for date '%.19s'.", fields[Date].c_str()));
  constexpr int lastReason = 99;
  const bool absent = letter(Code) == 'A';
  file.packets.push_back(
      {.day = day,
       .period = number(Period),
       .recordNumber = recordNumber,
       .teacher = number(Teacher),
       .mark = absent || letter(Code) == 'T' ? markOfCodes(absent, letter(Excuse) != 'U') : Pres,
       .reason = static_cast<std::uint8_t>(number(Reason) > 0 && number(Reason) <= lastReason ? number(Reason) : 0)});
}
}  // namespace

void DropFile::passOver(std::string why) {
  whole = false;
  if (messages.empty() || messages.back() != why) messages.push_back(std::move(why));
}

void ReadCa7Packets(const std::string& bytes, DropFile& file) {
  constexpr bool bigEndian = true;
  for (std::size_t at = 0; at + RecordSize <= bytes.size(); at += RecordSize) {
    const ByteImage record(bytes.substr(at, RecordSize), bigEndian);
    const char code = bytes[at + 6], excuse = bytes[at + 7];
    file.packets.push_back({.day = record.i16(0),
                            .period = record.i16(2),
                            .recordNumber = record.i16(4),
                            .teacher = record.i16(8),
                            .type = bytes[at + 10],
                            .mark = code == 'P' ? Pres : markOfCodes(code == 'A', excuse == 'E'),
                            .counts = {record.i16(12), record.i16(14), record.i16(16), record.i16(18)}});
  }
  if (bytes.size() % RecordSize) file.passOver("There was a problem reading a record from the file.");
}

void ImportAttendanceTextFile(const std::string& bytes, const SchoolCalendar& calendar, DropFile& file) {
  if (bytes.empty()) file.messages.push_back("The selected file is empty.");
  for (std::size_t at = 0; at < bytes.size();) {
    const std::size_t end = std::min(bytes.find_first_of("\r\n", at), bytes.size());
    if (end > at) ParseAttendanceTextLine(bytes.substr(at, end - at), calendar, file);
    at = end + 1;
  }
}
}  // namespace periods
