#include "session/codes/wisconsin_codes.h"

#include <iterator>

#include "platform/text.h"
#include "sql/tables/Sql_Removals.h"

namespace {
constexpr CodeTable inWisconsin(CodeList list) { return CodesOf(Wisconsin, list); }
}  // namespace

constexpr CodeRow testStatus[] = {
    {0, "", " "},
    {1, "T", "T Expect Test"},
    {2, "P", "P Parent opt out"},
    {3, "F", "F 504 IAP No Test - rare"},
    {4, "X", "X Data not required: valid only for parent placed private students"},
};
constexpr CodeTable TestStatus_WI = inWisconsin({.rows = testStatus, .absent = 0, .standard = 2});

constexpr CodeRow tuitionPayer[] = {
    {0, "", " "},
    {1, "NONE", "No full-time tuition or equivalent amount paid"},
    {2, "0000", "District pays full-time tuition or equivalent"},
    {3, "WISC", "State pays full-time tuition or equivalent"},
    {4, "OTHER", "Full-time tuition or equivalent paid by parent/other"},
    {5, "X", "Data not required; valid only for parent placed private students."},
};
constexpr CodeTable TuitionPayer_WI = inWisconsin({.rows = tuitionPayer, .absent = 0, .standard = 2});

constexpr CodeRow thirdPartyProvider[] = {
    {0, "", " "},
    {1, "6905", "Brown County CCDEB Hopp Elementary/Secondary", "", "0001"},
    {2, "6964", "Walworth County CCDEB Lakeland Elementary/Secondary", "", "0001"},
    {3, "7300", "Wisconsin School for the Deaf", "", "7301"},
    {4, "7300", "Wisconsin School for the Visually Handicapped", "", "7302"},
    {5, "CESA", "Cooperative Educational Service Agency"},
    {6, "OTHER", "Other"},
    {7, "NONE", "No Third Party Provider"},
    {8, "X", "Data not required; valid only for parent placed private students."},
};
constexpr CodeTable ThirdPartyProvider_WI = inWisconsin({.rows = thirdPartyProvider, .absent = 0, .standard = 8});

constexpr CodeRow reasonOutOfDistrict[] = {
    {1, "    ", "Not Applicable"},
    {2, "C220", "Chapter 220 Interdistrict Transfer"},
    {3, "OPEN", "Open Enrollment"},
    {4, "WAIV", "Tuition Waiver"},
    {5, "RCC ", "Residential Care Center && Submitting District is FAPE if Prim_Dis not 'N'"},
    {6, "SUBM", "Any reason resulting in Submitting District is FAPE if Prim_Dis not 'N'"},
    {7, "RES ", "Any reason resulting in District of Residence is FAPE if Prim_Dis not 'N'"},
};
constexpr CodeTable ReasonOutOfDistrict_WI = inWisconsin({.rows = reasonOutOfDistrict, .absent = 0});

constexpr CodeRow kgProgram[] = {
    {0, "", " "},
    {1, "50K4N", "4 Year Old Kindergarten 437 hours with no outreach"},
    {2, "50K4", "4 Year Old Kindergarten 437 hours with outreach"},
    {3, "60K4", "4 Year Old Kindergarten 524.5 hours with outreach"},
    {4, "50KG", "5 Year Old Kindergarten Half-day"},
    {5, "60KG", "5 Year Old Kindergarten 3 Full Days"},
    {6, "80KG", "5 Year Old Kindergarten 4 Full Days"},
    {7, "100KG", "5 Year Old Kindergarten 5 Full Days"},
    {8, "VARKG", "5 Year Old Blended Kindergarten"},
};
constexpr CodeTable KGProgram_WI = inWisconsin({.rows = kgProgram, .absent = 0});

constexpr CodeRow edEnvironment[] = {
    {0, "", " "},
    {1, "A", "Ages 6-21: Regular Class At Least 80 percent"},
    {2, "B", "Ages 6-21: Regular Class 40-79 percent"},
    {3, "C", "Ages 6-21: Regular Class Less Than 40 percent"},
    {4, "D", "Ages 6-21: Public separate school"},
    {5, "E", "Ages 6-21: Private separate school"},
    {6, "F", "Ages 6-21: Public residential school"},
    {7, "G", "Ages 6-21: Private residential school"},
    {8, "I", "Ages 6-21: Hospital"},
    {9, "J", "Ages 6-21: Homebound"},
    {17, "S", "Ages 6-21: Correctional Facility"},
    {18, "T", "Ages 6-21: Parentally Placed in Private Schools"},
    {27, "R1", "Ages 3-5: Regular Class At Least 10 Hours Majority Sp Ed in Regular Class"},
    {28, "R2", "Ages 3-5: Regular Class At Least 10 Hours Majority Sp Ed in Other Location"},
    {29, "R3", "Ages 3-5: Regular Class Less Than 10 Hours Majority Sp Ed in Regular Class"},
    {30, "R4", "Ages 3-5: Regular Class Less Than 10 Hours Majority Sp Ed in Other Location"},
    {22, "B1", "Ages 3-5: Separate Special Education Classroom"},
    {23, "B2", "Ages 3-5: Separate School"},
    {24, "B3", "Ages 3-5: Residential Facility"},
    {25, "B4", "Ages 3-5: Home"},
    {26, "B5", "Ages 3-5: Service Provider"},
};
constexpr CodeTable EdEnvironment_WI = inWisconsin({.rows = edEnvironment, .show = Show::TextLabel, .absent = 0});

constexpr CodeRow yearsInUSSchools[] = {
    {0, "0", "Less than 1 academic year in US schools"},
    {1, "1", "At least 1 but less than 2 consecutive academic years in US schools"},
    {2, "2", "At least 2 but less than 3 consecutive academic years in US schools"},
    {3, "3", "At least 3 but less than 4 consecutive academic years in US schools"},
    {4, "4", "At least 4 but less than 5 consecutive academic years in US schools"},
    {5, "5", "At least 5 consecutive academic years in US schools"},
    {6, "X", "Data not required; valid only for parent placed private students."},
};
constexpr CodeTable YearsInUSSchools_WI = inWisconsin({.rows = yearsInUSSchools, .absent = 0});

constexpr CodeRow completedTerm[] = {
    {0, "", "Auto-generated by WI DPI"},
    {1, "Y", "Yes"},
    {2, "N", "No"},
};
constexpr CodeTable CompletedTerm_WI = inWisconsin({.rows = completedTerm});

constexpr CodeRow promotion[] = {
    {0, "", "Auto-generated by WI DPI"},
    {1, "Y", "Yes"},
    {2, "N", "No"},
};
constexpr CodeTable Promotion_WI = inWisconsin({.rows = promotion});

constexpr CodeRow removalModifiedTerm[] = {
    {0, "N", "Not Modified"},
    {1, "Y", "Modified - not valid after 2006-07"},
    {2, "I", "Modified because of IDEA"},
    {3, "M", "Modified because of reasons other than IDEA"},
};
constexpr CodeTable RemovalModifiedTerm_WI = inWisconsin({.rows = removalModifiedTerm});

constexpr CodeRow courseTerm[] = {
    {2, "1S"},  {3, "2S"},  {8, "1T"},  {9, "2T"},  {10, "3T"}, {4, "1Q"},  {5, "2Q"}, {6, "3Q"}, {7, "4Q"},
    {11, "1B"}, {12, "2B"}, {13, "3B"}, {14, "4B"}, {15, "5B"}, {16, "6B"}, {1, "A"},  {17, "A"},
};
constexpr CodeTable CourseTerm_WI = inWisconsin({.rows = courseTerm});

constexpr CodeRow altEdProgram[] = {
    {0, "NA", "NA - Not Applicable"},
    {1, "CA", "CA - Challenge Academy"},
    {2, "CBPB", "CBPB - Competency-based and project-based programs"},
    {3, "GEDO2", "GED02 - GED Option 2"},
    {4, "HSED", "HSED - 118.15 contracts"},
    {5, "JD", "JD - Jail and Detention"},
    {6, "PS", "PS - MPS Partnership Schools"},
    {7, "HSC", "HSC - 118.15 contracts - high school classes taught by tech college - hs credit."},
};
constexpr CodeTable AltEdProgram_WI = inWisconsin({.rows = altEdProgram});

constexpr CodeRow bilingualProgram[] = {
    {0, "NA", "NA - Not Applicable"},
    {1, "B", "B - Bilingual"},
    {2, "E", "E - ESL"},
    {3, "T", "T - Two-Way Immersion"},
};
constexpr CodeTable BilingualProgram_WI = inWisconsin({.rows = bilingualProgram});

constexpr CodeRow singleMultiple[] = {
    {0, "S", "S - Single"},
    {1, "M", "M - Multiple"},
};
constexpr CodeTable SingleMultiple_WI = inWisconsin({.rows = singleMultiple});

constexpr CodeRow collegeCredit[] = {
    {0, "NA", "NA - Not Applicable"},
    {1, "AS", "AS - Advanced Standing"},
    {2, "CAPP", "CAPP - Cooperative Academic Partnership Program"},
    {3, "TC", "TC - Transcripted Credit"},
    {4, "YA", "YA - Youth Apprenticeship"},
    {5, "YOPC", "YOPC - Youth Options - private college"},
    {6, "YOTC", "YOTC - Youth Options - technical college"},
    {7, "YOUW", "YOUW - Youth Options - UW System"},
};
constexpr CodeRow collegeCreditNE[] = {
    {0, "NA", "Not Applicable"},
    {1, "Y", "Yes"},
    {2, "N", "No"},
};
constexpr CodeTable CollegeCredit_WI{{CodeTable::Of{Wisconsin, {collegeCredit}}, {Nebraska, {collegeCreditNE}}}};

constexpr CodeRow courseEquivalency[] = {
    {0, "NA", "NA - Not Applicable"}, {1, "ELA", "ELA - English Language Arts"}, {2, "M", "M - Math"},
    {3, "S", "S - Science"},          {4, "SS", "SS - Social Studies"},
};
constexpr CodeTable CourseEquivalency_WI = inWisconsin({.rows = courseEquivalency});

constexpr CodeRow teacherRole[] = {
    {0, "ST", "ST - Single Teacher"},
    {1, "CT", "CT - Collaborating Teacher"},
    {2, "ME", "ME - Monitoring Educator"},
    {3, "MT", "MT - Multiple Teachers"},
};
constexpr CodeTable TeacherRole_WI = inWisconsin({.rows = teacherRole});

constexpr CodeRow worldLanguage[] = {
    {0, "NA", "NA - Not Applicable"},
    {1, "FLEX", "FLEX - Foreign Language Exploratory Programs"},
    {2, "FLES", "FLES - Foreign Language in the Elementary School"},
    {3, "IMMR", "IMMR - Two way Immersion programs"},
    {4, "WL", "WL - World Language"},
};
constexpr CodeTable WorldLanguage_WI = inWisconsin({.rows = worldLanguage});

constexpr CodeRow incidentType[] = {
    {1, "HG", "Handgun"},
    {2, "SG", "Shotgun or Rifle"},
    {3, "OF", "Other Firearm"},
    {4, "DW", "Dangerous Weapon - Not Firearm"},
    {5, "AE", "Endangering Behavior"},
    {6, "AS", "Assault"},
    {7, "DG", "Drug-Related"},
    {8, "AL", "Alcohol-Related"},
    {9, "SR", "Other Violation of School Rules"},
    {10, "XX", "None"},
};
constexpr CodeTable IncidentType_WI = inWisconsin({.rows = incidentType, .absent = 0, .outside = 10});

constexpr CodeRow removalType[] = {
    {1, "EX", "Expulsion"},
    {2, "OS", "Out-of-School Suspension"},
    {3, "IS", "In-School Suspension"},
    {4, "SP", "Placement in IAES - School Personnel"},
    {5, "HO", "Placement in IAES - Hearing Officer"},
};
constexpr CodeTable RemovalType_WI = inWisconsin({.rows = removalType, .absent = 0});

constexpr CodeRow englishProficiency[] = {
    {0, "7", "Fully English proficient, never ELL/LEP"},
    {1, "1", "ELL/LEP Beginning Preproduction - WIDA label: Entering"},
    {2, "2", "ELL/LEP Beginning Production - WIDA label: Beginning"},
    {3, "3", "ELL/LEP Intermediate - WIDA label: Developing - Directions given in English"},
    {4, "4", "ELL/LEP Advanced Intermediate - WIDA label: Expanding"},
    {5, "5", "ELL/LEP Advanced - WIDA label: Bridging"},
    {6, "6", "Formerly ELL/LEP, now fully English proficient"},
};
constexpr CodeTable EnglishProficiency_WI = inWisconsin({.rows = englishProficiency});

namespace {
struct GradeMark {
  std::string_view name;
  const char *earned, *completion;
};
// clang-format off
constexpr GradeMark gradeMarks[] = {
    {"I", "NA", ""},
    {"P", "NA", "P"},
    {"WD", "WD", "WD"},
    {"NA", "NA", "NA"},
    {"CP", "CBC", "P"},
    {"CF", "CBC", "F"},
    {"CN", "CBC", "NA"},
    {"EP", "E", "P"},
    {"EF", "E", "F"},
    {"EN", "E", "NA"},
    {"OP", "O", "P"},
    {"OF", "O", "F"},
    {"ON", "O", "NA"},
};
// clang-format on

std::string OfMark(std::string_view gradeName, const char* GradeMark::*column) {
  const auto mark = std::ranges::find(gradeMarks, Str_TrimTrailing(gradeName), &GradeMark::name);
  return mark == std::end(gradeMarks) ? "" : (*mark).*column;
}
}  // namespace

std::string GetGradeEarnedCode_WI(std::string_view gradeName) { return OfMark(gradeName, &GradeMark::earned); }
std::string GetCompletionStatusCode_WI(std::string_view gradeName) { return OfMark(gradeName, &GradeMark::completion); }

std::string GetCodeText_TuitionPayer_WI(int code, int payerDistrict) {
  return code == 2 && StateSelector == Wisconsin ? Fmt("%04d", payerDistrict) : TuitionPayer_WI().filed(code);
}

std::string GetIncidentTypeText_WI(std::string_view type) {
  const int code = IncidentType_WI().ofText(type);
  return code ? IncidentType_WI().label(code) : "??";
}

std::string GetRemovalTypeText_WI(std::string_view type) {
  return RemovalType_WI().label(RemovalType_WI().ofText(type));
}

std::string GetRemovalTypesText_WI(const IncidentRecord& incident) {
  if (incident.removals.empty()) return "";
  return incident.removals.size() > 1 ? "Multiple" : GetRemovalTypeText_WI(incident.removals[0].Type);
}
