#pragma once
// A building's courses and their sections in one school year, and the codes that Minnesota requires for courses.
#include <array>
#include <cstdint>
#include <span>

#include "platform/text.h"
#include "sql/errors.h"

struct CourseSectionRec {
  bool IsInUse = false;
  std::uint8_t SectionID = 0;          // 1 to 60, its index + 1
  std::uint8_t TermCode = 0;           // a TermType; 0: none
  std::uint8_t Period = 0;             // 0 to 9; 255: none
  std::uint16_t DaysMet = 0;           // bit d: meets on cycle day d + 1
  std::uint8_t Teacher = 0, Room = 0;  // below 100; otherwise none
  std::uint8_t Capacity = 0;           // 0: no limit
  std::uint8_t EligibleTerms = 0;      // bit k: the k-th marking period of the course's terms
  std::uint16_t EligiblePeriods = 0;   // bit p: period p
  FixedText<8> InstitutionProviding;
  std::uint8_t DeliveryMethod = 0;
  std::int16_t FteForSupplementalWeighting = 0;  // thousandths
  char ClassroomType = 0;
  std::uint8_t DualEnrollCredit = 0;
  bool IsDistanceEducation = false, IsVirtualOnlineEducation = false;
  std::uint8_t BilingualEsl = 0;
  bool IsProjectBased = false;
  std::uint8_t PrimaryTeacherRole = 0;
  std::uint8_t AdditionalTeacher1 = 0, AdditionalTeacher2 = 0, AdditionalTeacher3 = 0;
  std::uint8_t AdditionalTeacherRole1 = 0, AdditionalTeacherRole2 = 0, AdditionalTeacherRole3 = 0;
  std::int16_t InstructionMinutesPerTerm = 0, InstructionLanguage = 0;
  bool IsMarkingIndicator = false;
  FixedText<4> PartTimeOpenEnrollmentDistrict;
  bool IsTeacherOfRecord_Primary = false, IsTeacherOfRecord_AddTeach1 = false, IsTeacherOfRecord_AddTeach2 = false,
       IsTeacherOfRecord_AddTeach3 = false;
  bool operator==(const CourseSectionRec&) const = default;
};

struct NewCoursesStruct {
  FixedText<15> CourseName;                    // as shown: the course table cuts it at "#"
  FixedText<15> StoredName;                    // as typed; this one is stored
  float Weight = 0;                            // credits
  std::uint8_t GradCreditVal = 0, GpaVal = 0;  // codes of start grades; 0: none
  bool IsHonorRoll = false, IsReportCard = false;
  bool IsTermExam = false, IsYearSem1Gr = false, IsTermGrade = false;  // grades that teachers give
  bool IsSubTerm1Gr = false, IsSubTerm2Gr = false, IsSubTerm3Gr = false;
  std::int16_t GradeLevelFlag = 0;  // bit g: offered to grade g
  std::uint8_t BlockLength = 0;     // periods - 1
  std::uint8_t GradingScale = 0;    // 0 regular, 1 raised, 2 lowered
  std::uint8_t CourseTermType = 0;  // the first TermType of its family
  FixedText<11> ScedCode;
  FixedText<255> CourseComment;
  FixedText<30> LongCourseName;
  FixedText<10> AltCourseID;
  std::uint8_t CourseType = 0, AccredProgramArea = 0;
  FixedText<8> CourseSite;
  FixedText<6> CommonCourseNumber;
  std::uint8_t CourseDeliveryMethod = 0;
  std::int16_t FTE = 0;  // thousandths
  FixedText<6> CollegeCode;
  std::int16_t CollegeCreditEarned = 0;  // thousandths
  std::uint8_t CourseLevel = 0, StandardAddressed = 0, SequenceNumber = 0, SequenceLimit = 0;
  bool IsGradRequirement = false, IsEndOfCourse = false, IsAp = false, IsIb = false;
  FixedText<20> CollegeCourseCode;
  std::int16_t PerkinsTechnicalSkillsAssessments = 0;
  std::uint8_t SubjectArea = 0, Calendar = 0, AcademicYear = 0, RecordType = 0;
  bool IsAcademicServiceLearning = false;
  std::uint8_t Equivalency = 0, WorldLanguage = 0, AltEdProgram = 0;
  std::array<CourseSectionRec, 60> Sections{};
  bool operator==(const NewCoursesStruct&) const = default;
};

// All of these index the courses by number, from 1. A row whose number is out of range is skipped.
Rc SqlFetchAll_Courses(SqlErrorList&, std::span<NewCoursesStruct>);         // without sections
Rc SqlFetchAll_CourseSections(SqlErrorList&, std::span<NewCoursesStruct>);  // into courses that were read before
Rc SqlFetchNames_Courses(SqlErrorList&, std::span<NewCoursesStruct>);

Rc SqlWriteAll_Courses(SqlErrorList&, std::span<const NewCoursesStruct>);  // only updates rows; every course has one
Rc SqlWriteAll_CourseSections(SqlErrorList&, std::span<const NewCoursesStruct>);

// By course number; 0: none.
using StarCodeTable = std::array<std::int32_t, 600>;
using PerkinsCodeTable = std::array<std::uint32_t, 600>;  // program in the low 24 bits, course in the high 8
Rc SqlFetchAll_StarCodes(SqlErrorList&, StarCodeTable&);
Rc SqlWriteAll_StarCodes(SqlErrorList&, const StarCodeTable&);
Rc SqlFetchAll_PerkinsCodes(SqlErrorList&, PerkinsCodeTable&);
Rc SqlWriteAll_PerkinsCodes(SqlErrorList&, const PerkinsCodeTable&);
