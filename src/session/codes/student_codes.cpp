#include "session/codes/student_codes.h"

#include "platform/text.h"
#include "session/codes/iowa_codes.h"
#include "session/district_rules.h"

constexpr CodeRow enrollmentCode[] = {
    {1, "1", "1 Enrolled"},
    {2, "2", "2 Open-Enrolled In"},
    {3, "3", "3 Tuitioned-In Parent Paid"},
    {4, "4", "4 Tuitioned-In District Paid"},
    {5, "5", "5 Whole grade sharing"},
    {6, "6", "6 CPI Dual-Enrolled"},
    {7, "7", "7 CPI Home-School Assistance - HSAP"},
    {8, "8", "8 Non-public Shared Time"},
    {9, "9", "9 CPI Dual-Enrolled and CPI Home-School Assistance"},
    {10, "10", "10 Tuitioned-in Non-Resident Out-of-State"},
    {11, "11", "11 Foreign Exchange Student"},
    {12, "12", "12 Open-Enrolled In and CPI Dual-Enrolled"},
    {13, "13", "13 Open-Enrolled In and CPI Home-School Assistance"},
    {14, "14", "14 Open-Enrolled In and CPI Dual-Enrolled and CPI Home-School Assistance"},
    {15, "15", "15 Tuitioned-In State Paid"},
    {16, "16", "16 Public Shared Time"},
    {17, "17", "17 Open-Enrolled In and Foreign Exchange Student"},
    {18, "18", "18 Within-District Part-time"},
    {19, "19", "19 Foreign Student on Visa"},
    {21, "21", "21 Tuitioned-in and CPI Dual Enrolled"},
    {22, "22", "22 Tuitioned-in and CPI Home-School Assistance"},
    {23, "23", "23 Tuitioned-in and CPI Dual Enrolled and CPI Home-School Assistance"},
    {27, "27", "27 Whole Grade Sharing and CPI Dual Enrolled"},
    {28, "28", "28 Whole Grade Sharing and CPI Home-School Assistance"},
    {29, "29", "29 Whole Grade Sharing and CPI Dual Enrolled and CPI Home-School Assistance"},
    {30, "30", "30 Whole Grade Sharing In and Foreign Exchange"},
    {40, "40", "40 Independent Private Instruction"},
    {81, "81", "81 Enrolled in Nonpublic School"},
    {82, "82", "82 Nonpublic Shared Time for Nonpublic Schools"},
};
constexpr CodeTable EnrollmentCode = CodesOf(0, {.rows = enrollmentCode, .absent = 0});

constexpr CodeRow disabilityMN[] = {
    {0, "00  ", "0 No IEP/IFSP/IIIP, non-disabled student."},
    {1, "01  ", "1 Speech/Language Impaired."},
    {2, "02  ", "2 Mentally Impaired: Mild-Moderate."},
    {3, "03  ", "3 Mentally Impaired: Moderate-Severe."},
    {4, "04  ", "4 Physically Impaired."},
    {5, "05  ", "5 Deaf - Hard of Hearing."},
    {6, "06  ", "6 Visually Impaired."},
    {7, "07  ", "7 Specific Learning Disabilities."},
    {8, "08  ", "8 Emotional/Behavioral Disorders."},
    {9, "09  ", "9 Deaf - Blind."},
    {10, "10  ", "10 Other Health Impaired."},
    {11, "11  ", "11 Autism Spectrum Disorder."},
    {12, "12  ", "12 Developmental Delay."},
    {14, "14  ", "14 Traumatic Brain Injury Disabled."},
    {16, "16  ", "16 Severely Multiply Impaired."},
    {54, "54  ", "54 504 Accommodation Plan."},
};

constexpr CodeRow disabilityNE[] = {
    {0, "00", "00 No Verified Disability"},
    {1, "01", "01 Behavioral Disorder"},
    {2, "02", "02 Deaf-Blindness"},
    {3, "03", "03 Hearing Impaired"},
    {4, "07", "07 Multiple Impairment"},
    {5, "08", "08 Orthopedic Impairment"},
    {6, "09", "09 Other Health Impairment"},
    {7, "10", "10 Specific Learning Disability"},
    {8, "11", "11 Speech Language Impairment"},
    {9, "12", "12 Visual Impairment"},
    {10, "13", "13 Autism"},
    {11, "14", "14 Traumatic Brain Injury"},
    {12, "15", "15 Developmental Delay"},
    {13, "16", "16 Mental Handicap"},
};

constexpr CodeRow disability[] = {
    {0, "N   ", "N   Not IDEA Eligible or No Disability"},
    {1, "A   ", "A   Autism"},
    {2, "CD  ", "CD  Cognitive Disability"},
    {3, "DB  ", "DB  Deaf-Blind"},
    {4, "EBD ", "EBD Emotional Behavioral Disability"},
    {5, "H   ", "H   Hearing Impairment"},
    {6, "LD  ", "LD  Specific Learning Disability"},
    {7, "OHI ", "OHI Other Health Impairment"},
    {8, "OI  ", "OI  Orthopedic Impairment"},
    {9, "SL  ", "SL  Speech or Language Impairment"},
    {10, "TBI ", "TBI Traumatic Brain Injury"},
    {11, "V   ", "V   Visual Impairment"},
    {12, "SDD ", "SDD Significant Developmental Delay"},
};
constexpr CodeTable DisabilityCode{{CodeTable::Of{Minnesota, {.rows = disabilityMN, .unknown = 1, .absent = 0}},
                                    {Nebraska, {.rows = disabilityNE, .unknown = 1, .absent = 0}},
                                    {OtherStates, {.rows = disability, .unknown = 1, .absent = 0}}}};

constexpr CodeRow diplomaCategoryWI[] = {
    {0, "", " "},
    {1, "R", "R Regular HS Diploma"},
    {2, "E", "E HS Equivalency"},
    {3, "C", "C Other HS Completion"},
};

constexpr CodeRow diplomaCategory[] = {
    {0, "0", "Enrolled"},
    {1, "1", "Regular Diploma"},
    {2, "2", "Other Diploma"},
    {3, "3", "Other Completer"},
};
constexpr CodeTable DiplomaCategory{{CodeTable::Of{Wisconsin, {.rows = diplomaCategoryWI, .unknown = 1, .absent = 0}},
                                     {OtherStates, {.rows = diplomaCategory, .unknown = 1, .absent = 0}}}};

constexpr CodeRow kgGroupIA[] = {
    {0, "", " ", "", "13"},
    {1, "PK", "Preschool", "", "14"},
    {2, "00", "Kindergarten", "", "13"},
};

constexpr CodeRow kgGroupWI[] = {
    {1, "K3", "3 Year Old Kindergarten", "", "13"},
    {2, "K4", "4 Year Old Kindergarten", "", "13"},
    {3, "PK", "Pre-Kindergarten", "", "14"},
    {4, "KG", "5 Year Old Kindergarten", "", "13"},
};

constexpr CodeRow kgGroupNE[] = {
    {0, "", " ", "", "13"},
    {1, "PK", "PK Pre Kindergarten", "", "14"},
    {2, "HK", "HK Kindergarten program of less than 1032 instructional program hours", "", "13"},
    {3, "KG", "KG Kindergarten 1032 or more instructional program hours", "", "13"},
};
constexpr CodeTable KGGroupCode{{CodeTable::Of{Iowa, {.rows = kgGroupIA, .unknown = 3, .absent = 0}},
                                 {Wisconsin, {.rows = kgGroupWI, .unknown = 4, .absent = 0, .standard = 4}},
                                 {Nebraska, {.rows = kgGroupNE, .unknown = 4, .absent = 0}}}};

constexpr CodeRow kindergartenProgram[] = {
    {0, "", " "},
    {1, "P3", "Preschool Age 3"},
    {2, "P4", "Preschool Age 4"},
    {3, "P5", "Preschool Age 5"},
    {4, "K", "Kindergarten"},
};
constexpr CodeTable KindergartenProgramCode = CodesOf(0, {.rows = kindergartenProgram, .unknown = 5, .absent = 0});

constexpr CodeRow migrantIA[] = {
    {0, "0", "0 No"},
    {1, "1", "1 Yes and in a federally funded program"},
    {2, "2", "2 Yes but not in a federally funded program"},
};
constexpr CodeRow migrant[] = {
    {0, "N", "0 No"},
    {1, "Y", "1 Yes"},
};
constexpr CodeTable MigrantCode{
    {CodeTable::Of{Iowa, {.rows = migrantIA, .absent = 0}}, {OtherStates, {.rows = migrant, .absent = 0}}}};

constexpr CodeRow yesNo[] = {
    {0, " ", "  "},
    {1, "N", "No"},
    {2, "Y", "Yes"},
};
constexpr CodeTable YesNoCode = CodesOf(0, {.rows = yesNo, .unknown = 1});

constexpr CodeRow contactType[] = {
    {1, "Primary", "Primary"}, {2, "Secondary", "Secondary"}, {3, "Emergency", "Emergency"}, {4, "Doctor", "Doctor"},
    {5, "Storm", "Storm"},     {7, "Lunch", "Lunch"},         {6, "Other", "Other"},
};
constexpr CodeTable ContactType = CodesOf(0, {.rows = contactType, .absent = 0, .outside = 7, .standard = 7});

constexpr CodeRow phoneKind[] = {
    {10, "Home", "Home"},     {11, "Unlisted", "Unlisted"}, {20, "Work 1", "Work 1"},
    {21, "Work 2", "Work 2"}, {30, "Cell 1", "Cellular 1"}, {31, "Cell 2", "Cellular 2"},
    {40, "FAX", "FAX"},       {255, "Other", "Other"},      {0, "Unknown", "Unknown"},
};
constexpr CodeTable PhoneKind = CodesOf(0, {.rows = phoneKind, .unknown = 9, .absent = 9, .outside = 9, .standard = 9});

constexpr CodeRow graduationPathway[] = {
    {1, "1", "Standard"}, {0, "0", "Advanced"}, {2, "2", "Distinguished"}, {9, "", ""},  // none
};

const CodeList& GraduationPathway() {
  static constexpr CodeList pathways{.rows = graduationPathway, .absent = 0}, none{.absent = 0};
  return District_IsInSouthDakota() ? pathways : none;
}

int AdjustEntryCodeForBuilding(int enrollmentCode) {
  return enrollmentCode == 1 && IsDistrictWithStateBuildingCode_IA() ? 81 : enrollmentCode;
}

std::string GetDisabilityDescriptionByCode(std::string_view text) {
  const CodeList& list = DisabilityCode();
  const int position = list.indexOfText(text);
  return position ? list.desc(list.at(position)) : "";
}

std::string FormatSecondaryDisabilitySummary(std::span<const std::int16_t> codes) {
  if (StateSelector != Wisconsin) return "";
  const auto isSet = [](int code) { return code != 0; };
  const auto count = std::ranges::count_if(codes, isSet);
  return count == 0 ? "None" : count > 1 ? "Multiple" : DisabilityCode().desc(*std::ranges::find_if(codes, isSet));
}

std::string FormatSecondaryDisabilityList(std::span<const std::int16_t> codes) {
  std::string list;
  for (const int code : codes)
    if (StateSelector == Wisconsin && code != 0 && code != 12)  // a developmental delay is never secondary
      list += (list.empty() ? "" : ":") + Str_TrimTrailing(DisabilityCode().text(code));
  return list;
}
