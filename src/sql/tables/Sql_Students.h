#pragma once
// The year's Students table: one row per student. Its key QELRecordNumber, the record number, is also the student's
// index in memory. Members are named after their columns.
#include <cstdint>
#include <vector>

#include "sql/table.h"

// What every list, picker and report shows; kept in memory for all students.
struct StudentSummaryRecord {
  std::int32_t StudentID = 0;   // the number that users know; 0: none
  std::uint32_t StuRefNum = 0;  // the key of the student's rows in all other tables
  FixedText<18> LastName;
  FixedText<12> FirstName, MiddleName;
  FixedText<14> GeneralStateID;
  std::uint8_t EnrollmentType = 0;
  Seconds1904 EllPlacementDate = 0;
  std::uint8_t LepAssessment = 0, LepProfLevel = 0, LepProgram = 0;
  Seconds1904 EllExitDate = 0;
  FixedText<5> SuffixName;
  bool IsTitle1Science = false, IsTitle1SocialStudy = false, IsTitle1SocialWork = false, IsTitle1Dental = false;
  bool IsTitle1EarlyChildEducation = false, IsTitle1VocCar = false, IsTitle1Other = false;
  std::int32_t DbBuildingNumber = 0;  // where the student goes to school; BuildingNumber is reported to the state
  FixedText<5> LockerNumber;
  FixedText<6> LockerCombination;
  FixedText<14> MarssAlternateID;
  FixedText<9> SocialSecurityNumber;  // only digits
  std::uint8_t County = 0;
  std::int16_t BusNumber = 0;
  std::uint8_t Homeroom = 0;           // the advisor's teacher number
  std::uint8_t Grade = 0;              // 0: kindergarten, 98: an adult
  char Gender = ' ';                   // M, F or blank
  std::uint8_t KindergartenGroup = 0;  // 1-6: KA, KB, KC, KD, EC, HK; otherwise KG
  std::uint8_t AdultPriceGroupID = 0, ResidentStatus = 0, Transported = 0;
  bool IsMember = false;  // an active student
  bool IsInUse = false;   // the record number belongs to a student
  bool IsRanked = false, IsGifted = false, IsIaOrSdLanguageSelect = false, IsPseoConcurrent = false;
  std::uint8_t LepPart = 0;
  bool IsLeftOutOfStateReports = false;
  std::uint8_t Race = 0, HomeLanguage = 0, PrimaryDisability = 0, IaOrSdLanguageChar2 = 0;
  bool IsLeftOutOfAttendance = false;
  std::int16_t BirthYear = 0;
  std::uint8_t BirthMonth = 0, BirthDate = 0;  // 0: no date of birth
  bool operator==(const StudentSummaryRecord&) const = default;
};

// What only a few windows and the states' files need; read for one student, or for all during a report.
struct GeneralStudentRow {
  std::int32_t ResidentDistrict = 0, AttendingDistrict = 0;
  std::int32_t BuildingNumber = 0;       // reported to the state
  std::int32_t AccountableBuilding = 0;  // 0: none
  std::int32_t TransportationDistrictNumber = 0;
  std::uint8_t TransportationDistrictType = 0;

  char MN_TitleOneParticipation = 0, MN_MigrantIndicator = 0;  // Y or N
  std::uint8_t MN_Transportation = 0;
  std::uint8_t MN_EconomicIndicator = 0;     // 0 none; Minnesota: 1 reduced, 2 free; South Dakota the reverse
  std::uint8_t MN_SpecialEdEvalSetting = 0;  // South Dakota: special education category
  bool MN_WardOfState = false, MN_IndependentStudy = false;
  bool OptOutMinnesotaCare = false, OptOutGeneralAssistMedicalCare = false;
  FixedText<3> NativeLanguage;  // "011" in Minnesota, "eng" in Wisconsin
  std::int16_t SupplementalEducationServices = 0;

  bool IsTeenParent = false, IsDisplacedHomemaker = false, IsSpecialConsiderations = false;
  bool IsHighAbilityLearnerCheck = false, IsHonorsOrAdvancedPlacementCheck = false, IsNotInHonorRoll = false;
  bool EarlyIntServCheck = false;
  std::uint8_t EarlyInterveningServices = 0;  // Iowa's code
  std::uint8_t Homeless = 0, UnaccompaniedYouth = 0, HomelessServedThroughMcKinneyVento = 0;
  bool HomelessStuServCheck = false;  // Nebraska: a foreign exchange student
  bool IsTitle1Math = false, IsTitle3 = false;
  std::uint8_t Title1SchoolChoiceStatus = 0;
  std::int32_t Title1SchoolChoiceSchool = 0;

  std::uint8_t IepValue = 0;  // 0 none, 1 a plan, above 1 Iowa's support services
  Seconds1904 IepDate = 0, IepStaffedOutDate = 0, SpecialEducationDate = 0, SpecialEdExitDate = 0, Has504PlanDate = 0;
  bool IsSpecialEducation = false, IsHas504Plan = false, IsParentPlacedPrivateCheck = false;
  bool IsSpecialEdSchoolAgeIndicator = false, IsSpecialEdSurrogateAppointed = false;
  std::uint8_t SpecialEdPercentage = 0;
  std::uint8_t SpecialEdRelatedServices = 0, SpecialEdPlacementType = 0, SpecialEdSetting = 0;
  std::uint8_t SpecialEdPlacementReason = 0, SpecialEdExitReason = 0;
  std::uint8_t EducationEnvironment = 0;

  std::int16_t SD_MultipleDisability1 = 0, SD_MultipleDisability2 = 0, SD_MultipleDisability3 = 0;
  std::int16_t SD_MultipleDisability4 = 0, SD_MultipleDisability5 = 0;
  // Tenths of an hour per week.
  std::int16_t SD_OccupationalTherapy = 0, SD_PhysicalTherapy = 0, SD_PsychologicalTherapy = 0;
  std::int16_t SD_CounselingServices = 0, SD_SocialWorkServices = 0, SD_AudiologicalServices = 0;
  std::int16_t SD_RecreationalTherapy = 0, SD_SchoolHealthServices = 0, SD_SpeechLanguageTherapy = 0;
  std::int16_t SD_OtherTherapyServices = 0, SD_OrientationAndMobility = 0;
  std::int16_t SD_Transportation = 0;  // the code of a letter; 0: none
  std::int16_t SD_AssistedTechServices = 0, SD_InstPgmType = 0, SD_EnrollmentStatus = 0;
  FixedText<10> SD_StatusStartDate;  // mm/dd/yy

  std::uint8_t LepDuration = 0, EllServed = 0, YearsInUSSchools = 0;
  std::uint8_t TestStatus = 0, ThirdParty = 0, PayerType = 0, CompletedTerm = 0, Promotion = 0;  // Wisconsin
  std::int16_t PayerDistrictNum = 0;

  std::uint8_t IA_DiplomaCategory = 0;  // 0 none, 1 regular
  bool IA_Dropout = false;
  std::uint8_t IA_GradFollowupLocation = 0, IA_GradFollowupType = 0, IA_d0305_SupplementalServices = 0;
  bool IA_d0335_21stCentury = false;
  std::uint8_t FTE = 0;  // hundredths
  std::uint8_t FullAcademicYear = 0, StudentOptionTransfer = 0, MilitaryConnectedStatus = 0;
  std::uint8_t IsActivityCheck = 0, IsCharterCheck = 0, IsSportsParticipation = 0;  // 100: yes
  FixedText<3> Program1, Program2, Program3;                                        // digits
  std::uint8_t ReasonNoAssessment_Reading = 0, ReasonNoAssessment_Math = 0, ReasonNoAssessment_Science = 0;
  std::uint8_t PkFundedBy_HeadStart = 0, PkFundedBy_CDCC = 0, PkFundedBy_Empowerment = 0, PkFundedBy_Parent = 0;
  std::uint8_t PkFundedBy_Title1 = 0, PkFundedBy_SWVPP = 0, PkFundedBy_Other = 0;
  std::uint8_t PreschoolProgramOneType = 0, PreschoolProgramTwoType = 0;
  std::int16_t PreschoolProgramOneHours = 0, PreschoolProgramTwoHours = 0;  // tenths
  FixedText<20> PreschoolProgramOneSession, PreschoolProgramTwoSession;
  std::uint8_t PreschoolQualityCheck = 0, PreschoolStandards = 0, PreschoolAttendance = 0;
  std::uint8_t KindergartenLiteracyAssessment = 0;
  std::int16_t SwvppHours = 0, SwvppParentPaidTuition = 0, SwvppEmpowermentTuitionAssistance = 0;

  FixedText<10> PerkinsProgram1_ID, PerkinsProgram2_ID, PerkinsProgram3_ID, PerkinsProgram4_ID;
  std::uint8_t PerkinsProgram1_IsConcentratorIndicator = 0, PerkinsProgram1_OccuaptionalProficiencyIndicator = 0;
  std::uint8_t PerkinsProgram2_IsConcentratorIndicator = 0, PerkinsProgram2_OccuaptionalProficiencyIndicator = 0;
  std::uint8_t PerkinsProgram3_IsConcentratorIndicator = 0, PerkinsProgram3_OccuaptionalProficiencyIndicator = 0;
  std::uint8_t PerkinsProgram4_IsConcentratorIndicator = 0, PerkinsProgram4_OccuaptionalProficiencyIndicator = 0;

  bool IsLepEligible = false, IsAlternativeAssessment = false;
  std::uint8_t RedesignatedEnglishFluent = 0;
  std::uint8_t GraduationPathway = 9;  // 9: none
  std::uint8_t ReasonNoAssessment_SRI = 0;
  FixedText<4> WslsSchool;
  bool operator==(const GeneralStudentRow&) const = default;
};

// The whole row, for modules that store a single column of it, like the graduation standard year.
struct StudentsRow : StudentSummaryRecord, GeneralStudentRow {
  std::int32_t QELRecordNumber = 0;
  std::int16_t GradStandardYear = 0;  // the school year whose requirements apply; 0: none
};
extern const Table<StudentsRow> StudentsTable;

// All students in one statement, each at the index of the record number. Index 0 is nobody, free ones are not in use.
Rc LoadAllStudentSummaries(SqlErrorList&, std::vector<StudentSummaryRecord>&);
Rc LoadFileIntoMem_GeneralStudent(SqlErrorList&, std::vector<GeneralStudentRow>&);

Rc LoadFileIntoMem_WholeStudents(SqlErrorList&, std::vector<StudentsRow>&);  // also rows not in use, by record number

// Reads one student. Without a row, the record is empty and the result a success.
Rc SqlFetchOneStudent_Students(SqlErrorList&, StudentSummaryRecord&, int recordNumber, bool lock);
Rc SqlFetchOneStudent_MoreStudents(SqlErrorList&, GeneralStudentRow&, int recordNumber, bool lock);
Rc SqlFetchOneStudent_Whole(SqlErrorList&, StudentsRow&, int recordNumber, bool lock);  // both, in one statement

void DefaultStudentSexToF(StudentSummaryRecord&);  // if the sex is blank; call before writing a record
// Claims the record number: if a row has it already, this fails with SqlCode::DuplicateKey.
Rc SqlInsert_Students(SqlErrorList&, const StudentSummaryRecord&, int recordNumber);
Rc SqlSave_Students(SqlErrorList&, const StudentSummaryRecord&, int recordNumber);  // IsInUse false: deletes the row
Rc SqlSave_MoreStudents(SqlErrorList&, GeneralStudentRow, int recordNumber);        // never adds a row
