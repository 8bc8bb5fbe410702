#pragma once
// Iowa's codes. CourseDeliveryMethod has a list for Minnesota, too.
#include "session/codes/code_table.h"

extern const CodeTable KGLiteracyAssessment_IA, TitleISchoolChoice_IA, TitleISuppServices_IA, PKProgramStandards_IA,
    SWVPP_IA, PKFundedHeadStart_IA, PKFundedSharedVisions_IA, PKFundedEmpowerment_IA, PKFundedParent_IA,
    PKFundedTitleI_IA, PKFundedSWVPP_IA, PKFundedOther_IA, RemovalType_IA, RemovalReason_IA, WeaponType_IA,
    DestinationCode_IA, ReceivingEdServices_IA, AtRisk_IA, FosterCare_IA, CPIDualEnrollment_IA, EntryType_IA,
    ServiceFacilityType_IA, ReasonNoAssessRead_IA, ReasonNoAssessSRI_IA, ReasonNoAssessMath_IA, ReasonNoAssessSci_IA,
    DiplomaType_IA, PostGradPlan_IA, PostGradLocation_IA, StudentOptionTransfer_IA, IEPType_IA, LevelIToIII_IA,
    CourseDeliveryMethod, CourseOrigination_IA, AccreditationArea_IA, CPRCourseCompletion_IA, CEIS_IA,
    MilitaryConnected_IA, PKProgram1Type_IA, PKProgram2Type_IA, PKAttendance_IA;

// KGLiteracyAssessment_IA: the group is the instrument's test family, the second text its test code.

// Yes is stored as 100 in the charter school, activity and sports columns.
constexpr std::uint8_t FlagValue100_IA(bool yes) { return yes ? 100 : 0; }

std::string PadLocationCode_IA(std::string_view text,
                               std::size_t longest);  // adds "0000" to four characters, which are a district
bool IsLocationCodeLength_IA(std::string_view text);
bool NeedsDestinationLocation_IA(int destinationCode);
bool NeedsReceivingEdServices_IA(int exitCode);

// For the state's course records, by the section's term. A year-long course is filed in parts, 45A and 45B.
bool IsKindWithoutLetter_IA(int termType);
std::string FormatNumberWithLetter_IA(int termType, int number);

bool IsStateIowaOrNebraska();

// Some nonpublic schools have a building code of their own, whatever the building.
bool IsDistrictWithStateBuildingCode_IA(int district = DistrictNumber);
std::string GetStateBuildingCodeOfDistrict_IA(int district = DistrictNumber);  // empty: none
