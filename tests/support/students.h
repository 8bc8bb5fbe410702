#pragma once
#include <gtest/gtest.h>

#include "students/student_records.h"

// Jo of building 5. `number` is her record number, her reference number and her student number.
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

// In the table and in the memory list.
inline void TestStudent_Store(const StudentSummaryRecord& student) {
  const int number = static_cast<int>(student.StuRefNum);
  EXPECT_EQ(LockStudentRecord_Data(number, student), Claim::Got);
  EXPECT_TRUE(WriteStudentRecord_Summary(number, student) && CommitEdits());
}
