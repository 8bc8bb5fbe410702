#pragma once
// What single districts have otherwise than all others: a name for each rule, and in district_rules.cpp the numbers of
// the districts that have it. To see what a district gets, search there for its number.
#include <cstdint>
#include <optional>

#include "session/terms.h"

// Attendance: how class periods become halves of a day. Periods are numbered from 1.
bool District_ConvertsPeriodsToDays();
bool District_IgnoresTardiesByReason();  // excused ones, for a reason that does not count
bool District_IgnoresTardiesFromPeriod3();
bool District_TakesPeriod9ForPeriod2();
bool District_CountsPeriods237Twice();
bool District_TellsMorningByPeriod1();
bool District_TellsMorningByPeriod2();
bool District_PlacesPeriod5Later();
bool District_HasElementaryCutoffs();  // numbers of periods missed that make half a day, and a day
bool District_HasTuesdayCutoffs();
bool District_HasThursdayCutoffs();
bool District_HasCutoffs4And5();
bool District_CountsMissedHalves();
bool District_CountsMissedHalvesInHighSchool();
bool District_HasBlocks2To4And6To8();
bool District_HasBlocksByGrade();
bool District_HasBlocksWithTardiesAtTheirStart();
bool District_HasBlocks2To5And6To8();
bool District_MassAssignsPeriodAttendance();
bool District_DayReportShowsStudentNumbers();
bool District_DayReportShowsPhones();
bool District_DayReportHasSignIn();
bool District_DayReportWritesCallList();

// Averages, ranks and transcripts
bool District_QuarterLeavesOutSemester();  // the grade of the semester that ends with it
bool District_OffersUnweightedGpa();
bool District_AddsToGpaForRaisedGrades();
bool District_ExcludesGrade18FromGpa();
int District_GpaDecimals();  // of class ranks
bool District_CapsRankedGpaAtFour();
bool District_RanksOlderClassesByPoints();
bool District_KeepsCourse34OfGrade8();  // all else before high school is left out of the cumulative GPA
bool District_BeginsAnewInHighSchool();
bool District_HasTwoAverages();      // an unweighted one, and beside it a weighted one
bool District_OmitsCumulativeGpa();  // from electronic transcripts: its rules are its own
bool District_ShowsClassRankRows(int grade);
bool District_EditsAllTranscriptCourses();
bool District_ListsTransfersFirst();
bool District_TranscriptShowsStateId();
bool District_EmbossesTranscripts();
bool District_TranscriptFileHasCourses();
bool District_HasSubjectAreaCodes();  // numbers of two digits in place of the state's course codes

// Classes whose grades are valued by a scale of their own. `year`, `fall`: in which the school year begins.
bool CohortRule_Dist1495(int grade, int year), CohortRule_Dist1674(int grade, int year),
    CohortRule_Dist1784(int grade, int year), CohortRule_Dist1789(int grade, int year),
    CohortRule_Dist1928(int grade, int year), CohortRule_Dist2046(int grade, int year),
    CohortRule_Dist1109(int grade, int year);
// Transcripts alone ask these, and with a student's status in place of the grade.
bool CohortRule_Dist1460(int status, int year), CohortRule_Dist1773(int status, int year),
    CohortRule_Dist1928b(int status, int year), CohortRule_Dist2141(int status, int year),
    CohortRule_Dist2474(int status, int year);

constexpr int ScaleOfCourse = -1;
struct DistrictScale {
  int district = 0;
  bool (*holds)(int grade, int year) = nullptr;  // null: for nobody
  int scale = ScaleOfCourse;                     // of those for whom it holds
  int otherwise = ScaleOfCourse;                 // of the others
  // Added to grades of raised courses, for those for whom it holds, and for the others.
  float bonus = 0, otherBonus = 0;
};
DistrictScale District_GradeScale();

struct TranscriptClass {  // of the student, when the line's course was taken
  int grade, fall, residentStatus, transported;
};
int District_TranscriptScale(const TranscriptClass&, int scaleOfCourse);
double District_TranscriptBonus(const TranscriptClass&, int scaleOfCourse);  // added to the grade's value

// Report cards, summary labels, progress reports and schedules
bool District_UsesResponsibilityGPA();  // for the year's
bool District_CapsGPAAtFour();
bool District_UsesHomeroomLabel();  // for the advisor
bool District_ShowsHomeroomLine();
bool District_ShowsGradCredits();
bool District_ShowsCounselor();
bool District_ShowsAttendance();
bool District_HidesStarOfCourse();
bool District_GradesMidtermsBySemester();
bool District_NamesMidtermsPR();
bool District_AddressesAboveReportCard();               // its envelopes have their window at the top
std::optional<double> District_ReportCardLetterhead();  // inches
// As of when a report card states rank, cumulative GPA and credits: in two districts they move by semesters only.
TermType District_ClassRankTerm(TermType);
bool District_SummaryLabelShowsRank();
bool District_SummaryLabelShowsCumGPA();
bool District_SummaryLabelGoesByTrimester();
bool District_ProgressReportAsksForSignature();
bool District_ShowsBusAsHomeroom();
bool District_ShowsLockerCombination();
bool District_ShowsStudyHalls();
bool District_ShowsStudentNumberInHeader();
const char* District_StudyHallLabel();
bool District_SortsSchedulesByQuarter();
bool District_SortsSchedulesByDaysFirst();
bool District_ImportsOutsideGradebook();

// Honor roll: levels and averages
bool District_HasHonorLevelsForSemesters();  // behind those for quarters
bool District_ThirdHonorLevelListsFailing();
bool District_ThirdHonorLevelNeedsF();
bool District_HasHonorMinimumsByClass();
bool District_HasTopHonorMinimum3665();
bool District_HasOneHonorLevelBelowGrade9();
bool District_ListsOnAllHonorLevelsReached();
bool District_ListsOnSecondHonorLevelToo();
bool District_HonorRollBeginsWithGrade6();
bool District_HonorRollAsksResponsibility();
int District_HonorRollDecimals();
int District_HonorRollFewestCourses();
bool District_CountsHonorCoursesFrom190();
bool District_WeighsHonorCoursesByNumber();
bool District_HasHonorLevelForEffort();  // the first; teachers mark it with the number of their comment
bool District_Comment13BarsHonors();
bool District_TakesGrade7AsMissing();
bool District_HonorRollShowsParish();  // kept in the place of the bus number
bool District_HonorRollStarsGpaOf4();

// Honor roll: the grades that each level asks for, by letter, by number or by value
bool District_TopHonorsFrom96();
bool District_TopHonorsFrom94();
bool District_TopHonorsFrom93();
bool District_TopHonorsFromA();
bool District_TopHonorsFrom4();
bool District_FirstHonorsFromB();
bool District_FirstHonorsFrom87();
bool District_FirstHonorsFrom86();
bool District_FirstHonorsFrom85();
bool District_SecondHonorsFrom87();
bool District_FirstHonorsBarGrade22();
bool District_FirstHonorsBarGrade4();
bool District_FirstHonorsFrom3();
bool District_FirstHonorsFromCPlusIfRaised();
bool District_LowerHonorsFrom87();
bool District_SecondHonorsFrom86();
bool District_SecondHonorsFrom85();
bool District_ThirdHonorsFromBMinus();
bool District_SecondHonorsFromB();
bool District_SecondHonorsFromC();
bool District_SecondHonorsFrom3();
bool District_HonorsBarF();
bool District_HonorsFromC();
bool District_HonorsFromD();
bool District_HonorsFromDPlus();
bool District_HonorsBarGrades23And24();
bool District_HonorsBarGrades5And6();
bool District_HonorsBarGrades10To13();
bool District_HonorsBarGrades11To14();
bool District_HonorsFrom77();
bool District_HonorsFrom78();
bool District_HonorsFrom80();
bool District_HonorsFrom82();
bool District_HonorsFrom2();
bool District_HonorsFrom1Point6();
bool District_HonorsAbove1Point33();
bool District_HonorsBarGrades15And16();
bool District_HonorsBarGrades15To18();
bool District_HonorsFrom70();
bool District_HonorsFrom93And86();
bool District_HonorsFrom93And85();
bool District_HonorsBarGrade22();
bool District_HonorsBarIPAndIF();
bool District_HonorsFromGrades6And3();
bool District_HonorsAlwaysBarF();

// Honor roll: how many of which grades a level allows
bool District_HonorsCountFrom87And77();
bool District_HonorsCountFrom86And78();
bool District_HonorsCountFrom2To3();
bool District_HonorsCountBelow86();
bool District_HonorsCountTwos();
bool District_HonorsNeedManyA();
bool District_SecondHonorsAllowOneBNoC();
bool District_SecondHonorsNeedAForEachC();
bool District_HonorsAllowOneAndTwoC();
bool District_HonorsAllowTwoBAndTwoC();
bool District_HonorsAllowOneBAndOneC();
bool District_HonorsAllowOneBNoCAndOneC();
bool District_SecondHonorsAllowOneC();
bool District_SecondHonorsAllowOneB();
bool District_HonorsNeedFullSchedule();
bool District_HonorsAllowOneC();
bool District_HonorsNeedAForCAndD();
bool District_SemesterHonorsAllowTwoLower();
bool District_SemesterHonorsAllowOneLower();
bool District_HonorsAllowOneD();
bool District_TopHonorsAllowOnlyA();
bool District_TopHonorsAllowOneC();

// Students and contacts
std::optional<int> District_ResidentDistrict();  // of new students; none: the district itself
struct NewStudentRule {
  std::uint8_t race = 5, county = 0, residentStatus = 0, transported = 0, homeLanguage = 11;
  char gender = ' ';
  std::uint8_t lepPart = 0;
};
NewStudentRule District_NewStudent();
bool District_NewStudentsSpeakLanguage69();
bool District_NewStudentsHaveFreeMeals();
bool District_NewStudentsStudyAlone();
bool District_NewStudentsAreTransported();
bool District_NewStudentsRideWithDistrict4124();
bool District_NewStudentsRideWithDistrictType7();
int District_FirstStudentNumber();  // 0: by the grade
bool District_NumbersStudentsFrom1000();
bool District_PhotosGoByStateId();
bool District_ContactReportShowsAdvisors();
bool District_ExceptionsShowResidents();
bool District_PrintsFurtherRight();

// Food service
bool District_ExportsActiveBalancesOnly();
bool District_EligibilityLetterInvitesCalls();
bool District_HasLongBalanceMessage();
bool District_ClaimsByResidentStatus();
bool District_ExportAddsStudentNumber();

// The states' files
int District_FirstMarssDay();  // the school day from which attendance for the state counts
struct MarssLineRule {         // of a new status line; none: as every other district has it
  std::optional<int> resident, aidCategory, districtType, percent;
};
MarssLineRule District_NewMarssLine();
bool District_TransportsNobody();
bool District_EditsLastLocation();  // of the first line, which elsewhere comes from attendance
bool District_AddsMarssLinesFreely();
bool District_ReportsGrades6To8ForAnother();
bool District_ReportsPreschoolAsEC();
bool District_ReportsPreschoolOnly();
bool District_HasDoublePeriods3And4();
bool District_BarCodesNumberBuildings();
bool District_ReportsAlternateIds();
bool District_IsAccredited(int building);
const char* District_BuildingCode_IA(int district);  // empty: none
bool District_ReportsBuilding101As40();
bool District_GivesPercentages();
bool District_GivesStrictPercentages();
const char* District_StateCode_NE();  // empty: as District.ini states it

// Where the district lies, as its ZIP code says
bool District_IsInSouthDakota(), District_IsInNorthDakota();
