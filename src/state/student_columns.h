#pragma once
// Window: a student's values as the columns of the states' files. Use these templates in tables of FileField, for any
// row that is a Student: {7, 0, Cut, numberOf<&Summary::StudentID>}.
#include <concepts>

#include "reports/file_layout.h"
#include "session/codes/code_table.h"
#include "session/course_table.h"
#include "state/reported_students.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace states {
using Summary = StudentSummaryRecord;
using General = GeneralStudentRow;
using Personal = StudentContactRef;

template <class T, class Record>
const T& valueOf(const Student& student, T Record::*member) {
  if constexpr (std::same_as<Record, Summary>)
    return student.summary->*member;
  else if constexpr (std::same_as<Record, General>)
    return student.general->*member;
  else
    return student.contacts->*member;
}

inline std::string oneOrZero(bool yes) { return yes ? "1" : "0"; }
inline std::string longDate(Seconds1904 date) { return Date_ToText(date, true); }  // "03/27/2018"; no date: empty
inline std::string tenths(int value) { return Num_DecimalText(value, 1); }
inline int springYear() { return CurrentSchoolYear + 1; }

// The states' files include only sections 1 to 59.
inline bool isFiled(const ScheduleSlot& slot) {
  return IsCourseNumber(slot.course) && slot.section >= 1 && slot.section <= 59;
}

template <auto Member, class Row>
std::string textOf(const Row& row) {
  return valueOf(row, Member).str();
}
template <auto Member, class Row>
std::string numberOf(const Row& row) {
  return num(valueOf(row, Member));
}
template <auto Member, class Row>
std::string tenthsOf(const Row& row) {
  return tenths(valueOf(row, Member));
}
template <auto Member, class Row>
std::string dateOf(const Row& row) {
  return longDate(valueOf(row, Member));
}
template <auto Member, class Row>
std::string yOrNOf(const Row& row) {
  return yOrN(valueOf(row, Member));
}
template <auto Member, class Row>
std::string oneOrZeroOf(const Row& row) {
  return oneOrZero(valueOf(row, Member));
}
template <auto Member, const CodeTable& Codes, class Row>
std::string codeOf(const Row& row) {  // empty if the table has no text for it
  return Codes().text(valueOf(row, Member));
}
template <auto Member, const CodeTable& Codes, class Row>
std::string codeOrDefaultOf(const Row& row) {
  return Codes().filed(valueOf(row, Member));
}

template <class Row>
std::string sexOf(const Row& row) {
  return letter(row.summary->Gender, ' ');
}
template <class Row>
std::string birthDateOf(const Row& row) {
  return Fmt("%02d/%02d/%04d", row.summary->BirthMonth, row.summary->BirthDate, row.summary->BirthYear);
}
template <class Row>
std::string gradeOrGroupOf(const Row& row) {  // "07"; in grade 0, the building's code for the student's group
  return row.summary->Grade ? Fmt("%02d", row.summary->Grade) : GetKGGroupCodeText_Student(*row.summary, row.school());
}

template <class Row>
std::vector<const Summary*> summariesOf(const std::vector<Row>& rows) {
  std::vector<const Summary*> summaries;
  for (const Row& row : rows) summaries.push_back(row.summary);
  return summaries;
}
}  // namespace states
