#include "session/codes/iowa_codes.h"

#include <algorithm>
#include <iterator>

#include "session/district_rules.h"

namespace {
constexpr CodeTable inIowa(CodeList list) { return CodesOf(Iowa, list); }
}  // namespace

constexpr CodeRow kgLiteracyAssessment[] = {
    {0, "99", "99 Not applicable", "Not applicable", "9999", 9999},
    {21, "21", "21 FAST", "FAST - Formative Assessment System for Teachers", "8600", 22},
    {22, "22", "22 AIMSWEB LSF", "AIMSWEB - LSF", "1110", 5},
    {23, "23", "23 AIMSWEB LNF", "AIMSWEB - LNF", "1110", 5},
    {24, "24", "24 mClass:Reading 3D", "mClass:Reading 3D", "9100", 51},
    {25, "25", "25 PALS-K", "PALS-K", "9110", 74},
    {26, "26", "26 STAR", "STAR Early Literacy", "8500", 91},
    {27, "27", "27 TPRI", "TPRI - Texas Primary Reading Inventory", "2300", 94},
    {9, "9", "09 Other", "Other", "8888", 8888},
    {13, "13", "13 Not Assessed", "Not Assessed", "6666", 6666},
};
constexpr CodeTable KGLiteracyAssessment_IA =
    inIowa({.rows = kgLiteracyAssessment, .show = Show::Label, .unknown = 1, .outside = 2});

constexpr CodeRow titleISchoolChoice[] = {
    {0, "99", "99 Not applicable"},
    {1, "1", "1 Applied and changed schools"},
    {2, "2", "2 Applied and declined to change schools"},
    {3, "3", "3 Applied and was denied"},
};
constexpr CodeTable TitleISchoolChoice_IA = inIowa({.rows = titleISchoolChoice, .outside = 4});

constexpr CodeRow titleISuppServices[] = {
    {0, "99", "99 Not applicable"},
    {1, "1", "1 Applied and received services"},
    {2, "2", "2 Applied and declined services"},
    {3, "3", "3 Applied and was denied services"},
};
constexpr CodeTable TitleISuppServices_IA = inIowa({.rows = titleISuppServices});

constexpr CodeRow pkProgramStandards[] = {
    {0, "99", "99 NA", "99 Not applicable"},
    {1, "1", " 1 NAEYC", " 1 NAEYC - Head Start"},
    {2, "2", " 2 QPPS"},
    {3, "3", " 3 Neither", " 3 Neither NAEYC/Headstart or QPPS"},
};
constexpr CodeTable PKProgramStandards_IA = inIowa({.rows = pkProgramStandards});

constexpr CodeRow swvpp[] = {
    {0, "99", "NA", "99 Not applicable"},
    {1, "0", "No", "0 No"},
    {2, "1", "Yes", "1 Yes"},
};
constexpr CodeTable SWVPP_IA = inIowa({.rows = swvpp});

constexpr CodeRow pkFunded[] = {
    {0, "0", "No", "0 No"},
    {1, "1", "Yes", "1 Yes"},
};
constexpr CodeTable PKFundedHeadStart_IA = inIowa({.rows = pkFunded, .unknown = 1});
constexpr CodeTable PKFundedSharedVisions_IA = PKFundedHeadStart_IA, PKFundedEmpowerment_IA = PKFundedHeadStart_IA,
                    PKFundedParent_IA = PKFundedHeadStart_IA, PKFundedTitleI_IA = PKFundedHeadStart_IA,
                    PKFundedSWVPP_IA = PKFundedHeadStart_IA, PKFundedOther_IA = PKFundedHeadStart_IA;

constexpr CodeRow removalType[] = {
    {'E', "E", "Expulsion", "E Expulsion"},
    {'S', "S", "OSS", "S Out-of-School Suspension"},
    {'N', "N", "ISS", "N In-School Suspension"},
    {'F', "F", "Expul after Susp", "F Expulsion following a suspension for the same incident"},
    {'I', "I", "Interim", "I Interim Setting"},
};
constexpr CodeTable RemovalType_IA = CodesOf(0, {.rows = removalType, .absent = 0});

constexpr CodeRow removalReason[] = {
    {'D', "D", "Drug rel.", "D Drug related"},
    {'L', "L", "Alcohol rel.", "L Alcohol related"},
    {'O', "O", "Tobacco rel.", "O Tobacco related"},
    {'W', "W", "Weapon rel.", "W Weapon related"},
    {'P', "P", "Phys fight no inj", "P Physical fighting without injury"},
    {'H', "H", "Phys fight w inj", "H Physical fighting with injury"},
    {'T', "T", "Attend policy", "T Attendance policy violation"},
    {'R', "R", "Disrupt behavior", "R Disruptive Behavior"},
    {'Y', "Y", "Property rel.", "Y Property related"},
    {'V', "V", "Vio behav no inj", "V Other violent behavior without injury"},
    {'I', "I", "Vio behav w inj", "I Other violent behavior with injury"},
    {'S', "S", "Serious inj", "S Serious Bodily Injury"},
    {'N', "N", "Other", "N Other"},
    {'Q', "Q", "Judge Decision", "Q Special Education Administrative Law Judge Decision"},
    {'F', "F", "Threat", "F Threat of Destruction or Harm"},
};
constexpr CodeTable RemovalReason_IA = CodesOf(0, {.rows = removalReason, .absent = 0});

constexpr CodeRow weaponType[] = {
    {' ', " ", "  Not applicable"},
    {'H', "H", "H Handgun"},
    {'R', "R", "R Rifle or shotgun"},
    {'F', "F", "F Other firearm"},
    {'K', "K", "K Knife"},
    {'B', "B", "B Bomb"},
    {'L', "L", "L Look alike or fake weapon"},
    {'O', "O", "O Other weapon not listed"},
};
constexpr CodeTable WeaponType_IA = CodesOf(0, {.rows = weaponType, .absent = 0});

constexpr CodeRow destinationCode[] = {
    {0, "99", "99 Not applicable"},
    {1, "1", "1 Iowa public district"},
    {2, "2", "2 Iowa non-public school"},
    {6, "6", "6 DHS service or Board of Regent school"},
    {8, "8", "8 Out-of-state"},
    {9, "9", "9 Out-of-country"},
    {10, "10", "10 Home-school / non-accredited school"},
    {11, "11", "11 Incarcerated"},
    {13, "13", "13 Unknown"},
};
constexpr CodeTable DestinationCode_IA = inIowa({.rows = destinationCode});

constexpr CodeRow receivingEdServices[] = {
    {0, "99", "NA", "99 Not applicable"},
    {1, "1", "Yes", "1 Yes"},
    {2, "0", "No", "0 No"},
};
constexpr CodeTable ReceivingEdServices_IA = inIowa({.rows = receivingEdServices});

constexpr CodeRow atRisk[] = {
    {0, "0", "0 No"},
    {1, "1", "1 Yes and in a program funded by allowable growth"},
    {2, "2", "2 Yes but not in a program funded by allowable growth"},
};
constexpr CodeTable AtRisk_IA = inIowa({.rows = atRisk});

constexpr CodeRow fosterCare[] = {
    {0, "0", "No", "0 No", "N"},
    {1, "1", "Yes, out of district", "1 Yes and would not live in the district if not in foster care", "Y-nonres"},
    {2, "2", "Yes, in district", "2 Yes and would live in the district if not in foster care", "Y-res"},
};
constexpr CodeTable FosterCare_IA = inIowa({.rows = fosterCare});

constexpr CodeRow cpiDualEnrollment[] = {
    {0, "99", "NA", "99 Not Applicable", "Not Applicable"},
    {1, "1", "Acad", "1 Academic activities", "Acad activities"},
    {2, "2", "Extra", "2 Extracurricular activities", "Extracurr activities"},
    {3, "3", "Both", "3 Both academic and extracurricular activities", "Both"},
    {4, "4", "Test", "4 Testing Only", "Testing Only"},
    {5, "5", "Sped", "5 Special Education Support Services Only", "Sp Ed Support Services Only"},
};
constexpr CodeTable CPIDualEnrollment_IA = inIowa({.rows = cpiDualEnrollment});

constexpr CodeRow entryType[] = {
    {0, "", "Not Specified"},
    {1, "01821", "01821 Transfer from a public school in the same local education agency"},
    {2, "01822", "01822 Transfer from a public school in a different local education agency in the same state"},
    {3, "01823", "01823 Transfer from a public school in a different state"},
    {4, "01824", "01824 Transfer from a private, non-religiously-affiliated school in the same local education agency"},
    {5, "01825",
     "01825 Transfer from a private, non-religiously-affiliated school in a different local education agency in the "
     "same state"},
    {6, "01826", "01826 Transfer from a private, non-religiously-affiliated school in a different state"},
    {7, "01827", "01827 Transfer from a private, religiously-affiliated school in the same local education agency"},
    {8, "01828",
     "01828 Transfer from a private, religiously-affiliated school in a different local education agency in the same "
     "state"},
    {9, "01829", "01829 Transfer from a private, religiously-affiliated school in a different state"},
    {10, "01830", "01830 Transfer from a school outside of the country"},
    {11, "01831", "01831 Transfer from an institution"},
    {12, "01832", "01832 Transfer from a charter school"},
    {13, "01833", "01833 Transfer from home schooling"},
    {14, "01835", "01835 Re-entry from the same school with no interruption of schooling"},
    {15, "01836", "01836 Re-entry after a voluntary withdrawal"},
    {16, "01837", "01837 Re-entry after an involuntary withdrawal"},
    {17, "01838", "01838 Original entry into a United States school"},
    {18, "01839",
     "01839 Original entry into a United States school from a foreign country with no interruption in schooling"},
    {19, "01840",
     "01840 Original entry into a United States school from a foreign country with an interruption in schooling"},
    {20, "09999", "09999 Other"},
};
constexpr CodeTable EntryType_IA = inIowa({.rows = entryType});

constexpr CodeRow serviceFacilityType[] = {
    {0, "99", "NA", "99 Not Applicable"},
    {1, "1", "Day", "1 Day Treatment"},
    {7, "7", "District Contracted", "7 District Contracted Educational Service"},
    {2, "2", "PMIC", "2 PMIC Residential"},
    {3, "3", "Non-PMIC", "3 Non-PMIC Residential"},
    {4, "4", "Transition Services", "4 Transition Services - 4+ program"},
    {5, "5", "Dropout Prevention", "5 Dropout Prevention program on CC campus"},
    {9, "9", "Consortium", "9 Consortium"},
    {6, "6", "Shelter", "6 Shelter Care"},
    {8, "8", "Border Agreements", "8 Border Agreements"},
};
constexpr CodeTable ServiceFacilityType_IA = inIowa({.rows = serviceFacilityType});

constexpr CodeRow reasonNoAssessRead[] = {
    {0, "99", "NA", "99 Not Applicable"},
    {1, "1", "Invalid", "1 Invalid results, problems with the testing process"},
    {2, "2", "Excluded", "2 Excluded due to parental decision"},
    {3, "3", "Absent", "3 Absent during testing period"},
    {4, "4", "Not Enrolled", "4 Not enrolled in building during testing period"},
    {5, "5", "Medical Emergency", "5 Medical Emergency"},
    {6, "6", "Transfer", "6 Transfer in student, already tested in Iowa"},
    {8, "8", "First Year ELL", "8 First year ELL student in US, took Eng Lang Proficiency assessment"},
};
constexpr CodeTable ReasonNoAssessRead_IA = inIowa({.rows = reasonNoAssessRead});

constexpr CodeRow reasonNoAssessSRI[] = {
    {0, "99", "NA", "99 Not Applicable"},
    {1, "1", "Invalid Results", "1 Invalid results, problems with the testing process"},
    {3, "3", "Absent", "3 Absent during testing period"},
    {4, "4", "Not Enrolled", "4 Not enrolled in building during period"},
    {5, "5", "Med Emergency", "5 Medical Emergency"},
    {6, "6", "Already Tested", "6 Transfer in student, already tested in Iowa"},
};
constexpr CodeTable ReasonNoAssessSRI_IA = inIowa({.rows = reasonNoAssessSRI});

constexpr CodeRow reasonNoAssessMath[] = {
    {0, "99", "NA", "99 Not Applicable"},
    {1, "1", "Invalid", "1 Invalid results, problems with the testing process"},
    {2, "2", "Excluded", "2 Excluded due to parental decision"},
    {3, "3", "Absent", "3 Absent during testing period"},
    {4, "4", "Not Enrolled", "4 Not enrolled in building during testing period"},
    {5, "5", "Medical Emergency", "5 Medical Emergency"},
    {6, "6", "Transfer", "6 Transfer in student, already tested in Iowa"},
};
constexpr CodeTable ReasonNoAssessMath_IA = inIowa({.rows = reasonNoAssessMath});

constexpr CodeRow reasonNoAssessSci[] = {
    {0, "99", "NA", "99 Not Applicable"},
    {1, "1", "Invalid", "1 Invalid results, problems with the testing process"},
    {2, "2", "Excluded", "2 Excluded due to parental decision"},
    {3, "3", "Absent", "3 Absent during testing period"},
    {4, "4", "Not Enrolled", "4 Not enrolled in building during testing period"},
    {5, "5", "Medical Emergency", "5 Medical Emergency"},
    {6, "6", "Transfer", "6 Transfer in student, already tested in Iowa"},
    {7, "7", "Alternate", "7 Alternate Assessment not offered in grades 3, 4, 6, 7, or 10"},
};
constexpr CodeTable ReasonNoAssessSci_IA = inIowa({.rows = reasonNoAssessSci});

constexpr CodeRow diplomaType[] = {
    {0, "99", "Enrolled", "99 Not Applicable"},
    {1, "1", "Reg Diploma", "1 Regular Diploma"},
    {3, "3", "Other Compl", "3 Other Completer"},
};
constexpr CodeTable DiplomaType_IA = inIowa({.rows = diplomaType, .unknown = 1});

constexpr CodeRow postGradPlan[] = {
    {0, "99", "99 Not Applicable"},
    {1, "1", "1 4-year college - private"},
    {2, "2", "2 4-year college - public"},
    {3, "3", "3 Community college"},
    {4, "4", "4 2-year college - private"},
    {5, "5", "5 Other Postsecondary education and/or training"},
    {6, "6", "6 Employment"},
    {7, "7", "7 Homemaker"},
    {8, "8", "8 Active military service"},
    {9, "9", "9 Unknown"},
};
constexpr CodeTable PostGradPlan_IA = inIowa({.rows = postGradPlan, .unknown = 1});

constexpr CodeRow postGradLocation[] = {
    {0, "99", "N/A", "99 Not Applicable"},
    {1, "1", "In", "1 In-state"},
    {2, "2", "Out", "2 Out-of-state"},
};
constexpr CodeTable PostGradLocation_IA = inIowa({.rows = postGradLocation, .unknown = 1});

constexpr CodeRow studentOptionTransfer[] = {
    {0, "99", "99 Not applicable"},
    {1, "1", "1 Transfer offered"},
    {2, "2", "2 Transfer offered and accepted"},
    {3, "3", "3 Transfer offered, accepted, and completed"},
    {4, "4", "4 Not feasible to offer"},
};
constexpr CodeTable StudentOptionTransfer_IA = inIowa({.rows = studentOptionTransfer});

constexpr CodeRow iepType[] = {
    {0, "0", "0 No"},
    {3, "3", "3 Instructional IEP"},
    {4, "4", "4 Support Services Only IEP"},
};
constexpr CodeTable IEPType_IA = inIowa({.rows = iepType, .unknown = 1});

constexpr CodeRow levelIToIII[] = {
    {0, "99", "NA", "99 Not Applicable"},
    {1, "1", "Lev I", "1 Level I"},
    {2, "2", "Lev II", "2 Level II"},
    {3, "3", "Lev III", "3 Level III"},
};
constexpr CodeTable LevelIToIII_IA = inIowa({.rows = levelIToIII});

constexpr CodeRow courseDeliveryMethodIA[] = {
    {0, "0", " "},
    {1, "1", "1 Face to Face"},
    {7, "7", "7 Face to Face on community college site"},
    {2, "2", "2 Internet - Online"},
    {3, "3", "3 ICN"},
    {4, "4", "4 IPTV"},
    {5, "5", "5 Satellite"},
    {6, "6", "6 Other"},
};

constexpr CodeRow courseDeliveryMethodMN[] = {
    {0, "CR", "CR - Classroom "},        {1, "CP", "CP - Computer Program"},
    {2, "ITVS", "ITVS - ITV Sending"},   {3, "ITVR", "ITVR - ITV Receiving"},
    {4, "BH", "BH - Blended - Hybrid"},  {5, "G", "G - Guided"},
    {6, "CO", "CO - Completely Online"}, {7, "O", "O - Other"},
};
constexpr CodeTable CourseDeliveryMethod{{CodeTable::Of{Minnesota, {courseDeliveryMethodMN}},
                                          {Iowa, {.rows = courseDeliveryMethodIA, .absent = 2, .outside = 2}}}};

constexpr CodeRow courseOrigination[] = {
    {1, "1", "01 - Local District Course, district teacher", "01 - Local District Course taught by local teacher",
     "Local District Code"},
    {11, "11", "11 - Local District Course, non-dist teacher",
     "11 - Local District Course taught by non-district teacher", "Local District Code"},
    {2, "2", "02 - Postsecondary", "02 - Postsecondary Enrollment Options", "Postsecondary"},
    {3, "3", "03 - Concurrent Credit",
     "03 - Concurrent Enrollment / Not Career Academy course - offered by Community College", "Concurrent Credit"},
    {4, "4", "04 - Joint Admin - HS Credit",
     "04 - Jointly administered course for High School Credit - offered by Community College", "High School Credit"},
    {5, "5", "05 - District to District", "05 - District to district sharing - offered by another school district",
     "High School credit, not regional academy"},
    {6, "6", "06 - Iowa Learning Online", "", "Iowa Learning Online"},
    {7, "7", "07 - Iowa Online AP Academy", "", "Iowa Online AP Academy"},
    {9, "9", "09 - Concurrent Enroll, career academy",
     "09 - Concurrent Enrollment / Career Academy - offered by community college", "Concurrent Credit, career academy"},
    {10, "10", "10 - Regional Academy Course", "", "Regional Academy Course"},
    {12, "12", "12 - College Credit Course, another district", "12 - College Credit Course offered by another district",
     "College Credit Course offered by another district"},
    {8, "8", "08 - Other", "", "Other"},
    {51, "51", "51 - Transfer In Course", "", "Transfer in Course"},
    {81, "81", "81 - College Credit Course, contract nonpublic",
     "81 - College Credit Course contracted with a Nonpublic School",
     "College Credit Course contracted with a nonpublic school"},
};
constexpr CodeTable CourseOrigination_IA = inIowa({.rows = courseOrigination});

constexpr CodeRow accreditationArea[] = {
    {0, "0", "0 - Not Used for Accreditation"},
    {1, "1", "1 - English - Language Arts"},
    {2, "2", "2 - Fine Arts"},
    {3, "3", "3 - Foreign Language"},
    {4, "4", "4 - Health"},
    {5, "5", "5 - Mathematics"},
    {6, "6", "6 - Physical Education"},
    {7, "7", "7 - Science"},
    {8, "8", "8 - Social Studies"},
    {9, "9", "9 - Vocational - CTE"},
};
constexpr CodeTable AccreditationArea_IA = inIowa({.rows = accreditationArea, .unknown = 1});

constexpr CodeRow cprCourseCompletion[] = {
    {0, "N", "N No"},
    {1, "Y", "Y Yes"},
    {2, "E", "E Exempt"},
};
constexpr CodeTable CPRCourseCompletion_IA = inIowa({.rows = cprCourseCompletion});

constexpr CodeRow ceis[] = {
    {0, "0", "0 No"},
    {1, "1", "1 Yes and funded by the LEA"},
    {2, "2", "2 Yes and funded by the AEA"},
    {3, "3", "3 Yes and funded by the LEA and AEA"},
};
constexpr CodeTable CEIS_IA = inIowa({.rows = ceis});

constexpr CodeRow militaryConnected[] = {
    {0, "0", "0 Neither Parent nor Guardian is serving in any military service"},
    {1, "1", "1 A Parent or Guardian is serving in the National Guard but is not deployed"},
    {2, "2", "2 A Parent or Guardian is serving in the Reserves but is not deployed"},
    {3, "3", "3 A Parent or Guardian is serving in the National Guard and is currently deployed"},
    {4, "4", "4 A Parent or Guardian is serving in the Reserves and is currently deployed"},
    {5, "5", "5 A Parent or Guardian is serving in the military on active duty but is not deployed"},
    {6, "6", "6 A Parent or Guardian is serving in the military on active duty and is currently deployed"},
    {7, "7", "7 The student's Parent or Guardian died while on active duty within the last year"},
};
constexpr CodeTable MilitaryConnected_IA = inIowa({.rows = militaryConnected});

constexpr CodeRow pkProgramType[] = {
    {0, "99", "99 Not Applicable"},
    {1, "1", "1 Kindergarten"},
    {3, "3", "3 SWVPP"},
    {4, "4", "4 Preschool - Not SWVPP"},
    {5, "5", "5 Early Childhood Special Education only classroom"},
};
constexpr CodeTable PKProgram1Type_IA = inIowa({.rows = pkProgramType});
constexpr CodeTable PKProgram2Type_IA = PKProgram1Type_IA;

constexpr CodeRow pkAttendance[] = {
    {0, "0", "0 No"},
    {2, "2", "2 District", "2 Yes, attended a district sponsored preschool"},
    {3, "3", "3 Non-district", "3 Yes, attended a non-district sponsored preschool"},
};
constexpr CodeTable PKAttendance_IA = inIowa({.rows = pkAttendance});

std::string PadLocationCode_IA(std::string_view text, std::size_t longest) {
  std::string code(text.substr(0, longest));
  return text.size() == 4 && longest >= 4 ? code + "0000" : code;
}

bool IsLocationCodeLength_IA(std::string_view text) {
  return StateSelector == Iowa && (text.size() == 2 || text.size() == 6 || text.size() == 8);
}

bool NeedsDestinationLocation_IA(int destinationCode) {
  return StateSelector == Iowa && destinationCode >= 1 && destinationCode <= 8 && destinationCode != 4 &&
         destinationCode != 7;
}

bool NeedsReceivingEdServices_IA(int exitCode) {
  return StateSelector == Iowa && (exitCode == 5 || exitCode == 9 || exitCode == 29);
}

bool IsKindWithoutLetter_IA(int termType) {
  static constexpr TermType kinds[] = {Term::None, Term::Sem1, Term::Qtr1, Term::Tri1, Term::Hex1, Term::Hex2};
  return termType >= Term::YrTri || std::ranges::find(kinds, termType) != std::end(kinds);
}

std::string FormatNumberWithLetter_IA(int termType, int number) {
  const char letter = termType == Term::Sem1 || termType == Term::Tri1   ? 'A'
                      : termType == Term::Sem2 || termType == Term::Tri2 ? 'B'
                      : termType == Term::Tri3                           ? 'C'
                                                                         : 0;
  return letter ? std::to_string(number) + letter : std::string();
}

bool IsStateIowaOrNebraska() { return StateSelector == Iowa || StateSelector == Nebraska; }

bool IsDistrictWithStateBuildingCode_IA(int district) { return !GetStateBuildingCodeOfDistrict_IA(district).empty(); }

std::string GetStateBuildingCodeOfDistrict_IA(int district) { return District_BuildingCode_IA(district); }
