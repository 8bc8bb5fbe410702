#pragma once
#include <gtest/gtest.h>

#include <optional>

#include "session/session.h"
#include "session/student_index.h"
#include "students/records/student_records.h"

// Jo of building 5. `number` is her record, reference and student number.
inline StudentSummaryRecord TestStudent(int number, const char* lastName, int grade = 9) {
  StudentSummaryRecord student;
  student.LastName = lastName;
  student.FirstName = "Jo";
  student.Grade = static_cast<std::uint8_t>(grade);
  student.IsMember = student.IsInUse = true;
  student.DbBuildingNumber = 5;
  student.StuRefNum = student.StudentID = number;
  return student;
}

// The first student of the open building brings a stranger: a member of building 12 with the same grade, advisor,
// locker and state numbers. Code that forgets the building also lists, counts or changes the stranger. Fixtures store
// the stranger with all that their student has.
constexpr int StrangersNumber = 99;
template <class Student>
std::optional<Student> TestStranger(const Student& student) {
  const bool isNeeded = student.DbBuildingNumber == LoggedInBuilding() && StuRefNumOf(StrangersNumber) == 0;
  if (!isNeeded) return {};
  Student stranger = student;
  stranger.LastName = "Stranger";
  stranger.DbBuildingNumber = 12;
  stranger.IsMember = stranger.IsInUse = true;
  stranger.StuRefNum = stranger.StudentID = StrangersNumber;
  return stranger;
}

// Stores in the table and in the memory list.
inline void TestStudent_Store(const StudentSummaryRecord& student) {
  if (const auto stranger = TestStranger(student)) TestStudent_Store(*stranger);
  const int number = static_cast<int>(student.StuRefNum);
  AllOrNothing storing;
  EXPECT_EQ(AddStudentRecord_Data(number, student), Claim::Got);
  EXPECT_TRUE(WriteStudentRecord_Summary(number, student) && storing.keep());
}
