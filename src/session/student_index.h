#pragma once
// The open school year's students in memory, for every picker, list and report. A student's index is the record number.
// Index 0 is nobody, and other indexes may be free.
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "sql/tables/Sql_Students.h"

extern const std::vector<StudentSummaryRecord>& MemoryList;
bool RefreshMemoryList();  // false: the user has been told; all is as it was
// Call before reading many students' rows, as others may have changed them while the user was choosing. Reads only if
// the program has waited for the user since the last time.
bool MemList_Follow();
void MemList_Put(int recordNumber, const StudentSummaryRecord&);  // call after writing the row; the list may grow
void MemList_Set(std::vector<StudentSummaryRecord>);              // replaces the whole list
void SanitizeStudentRecord(StudentSummaryRecord&);  // corrects values that no window could show; after reading a row

bool MemList_IsValidIndex(int recordNumber);            // false for nobody
int MemList_FindStudent(std::uint32_t stuRefNum);       // 0: none
std::uint32_t StuRefNumOf(int recordNumber);            // 0: nobody
int MemList_CountInBuilding();                          // students in use; at a district login, in all buildings
std::vector<std::int32_t> MemList_DistinctBuildings();  // numbers of the buildings that have students, ascending

// The grade and the student that all student windows continue with.
extern int StudentGradeChoice;   // 0 to 12, AdultGrade or AllGrades
extern int EditStudentPosition;  // the student's record number; 0: nobody. The name is outdated

// Record numbers in the order of names.
std::vector<int> StuIndex_BuildForGrade(int grade, bool activeOnly);  // activeOnly: no adults
int GradeToPopupItem(int grade), PopupItemToGrade(int item);          // in lists 7800 and 7801

std::string StudentNameKey(int recordNumber);  // "SMITH, ANN": what Find compares
// Orders of record numbers, for sorting.
bool CompareStudents_Name(int a, int b), CompareStudents_GradeName(int a, int b),
    CompareStudents_HomeroomName(int a, int b);
bool StudentListOrder(int a, int b);  // in a family: the highest grade first, and nobody last

// In use, and in the open building.
bool IsActiveStudentInBuilding(const StudentSummaryRecord&);
bool IsActiveGradeStudentInBuilding(const StudentSummaryRecord&);    // no adults
bool IsActiveGrade98StudentInBuilding(const StudentSummaryRecord&);  // adults too

struct GradeRange {  // that a report covers
  int fromGrade = 0, toGrade = 12;
  bool holds(const StudentSummaryRecord& student) const {
    return student.Grade >= fromGrade && student.Grade <= toGrade;
  }
  void putInOrder() {
    if (fromGrade > toGrade) std::swap(fromGrade, toGrade);
  }
  bool operator==(const GradeRange&) const = default;
};

// The columns of settings by grade: KA, KB, KC, KD, EC, HK, KG, 1 to 12.
struct GradeLevel {
  const char *text, *twoDigits;
};
extern const std::array<GradeLevel, 19> GradeLevels;
int GradeLevelIndex(const StudentSummaryRecord&);
std::string GradeLevelText(const StudentSummaryRecord&);  // "KA", "7", "A"
std::string GradeCodeText(int grade);                     // "0", "7"; "A": an adult
std::string GradeCodeText2Digit(int grade);               // "07"
int GradeCodeK12Value(int grade);                         // 0 for an adult
