#include "session/codes/minnesota_codes.h"

#include <iterator>

#include "platform/text.h"
#include "sql/tables/Sql_EarlyEducation.h"

namespace {
constexpr CodeTable inMinnesota(CodeList list) { return CodesOf(Minnesota, list); }
}  // namespace

constexpr CodeRow courseLevel[] = {
    {0, " ", "Not Specified"},
    {1, "B", "B - Basic or remedial"},
    {2, "G", "G - General or regular courses"},
    {3, "E", "E - Enriched, honors or advanced"},
    {4, "D", "D - Dual-concurrent enrollment"},
    {5, "A", "A - Articulation agreement"},
    {6, "C", "C - Industry-occupational certif"},
    {7, "N", "N - No credit"},
    {8, "X", "X - Not applicable"},
    {11, "AC", "A/C - Artic Agr / Ind-occ cert"},
    {12, "ACD", "A/C/D - Artic Agr / Ind-occ cert / Dual enr"},
    {13, "CD", "C/D - Ind-occ cert / Dual enr"},
};
constexpr CodeTable CourseLevel = inMinnesota({.rows = courseLevel});

constexpr CodeRow standardAddressed[] = {
    {0, "A", "None addressed"}, {1, "N", "National"}, {2, "S", "State"}, {3, "L", "Local"}, {4, "C", "Combination"},
};
constexpr CodeTable StandardAddressed = inMinnesota({.rows = standardAddressed});

constexpr CodeRow subjectArea[] = {
    {0, "NA", "Not Applicable"},
    {1, "ACAD", "Academic, Career and Nonspecific Electives"},
    {2, "AGR", "Agriculture, Food and Natural Resources"},
    {3, "ARCH", "Architecture and Construction"},
    {4, "BUS", "Business and Marketing"},
    {5, "COMM", "Communication and Audio/Visual Technology"},
    {6, "COMP", "Computer Information Sciences"},
    {7, "TECH", "Engineering and Technology"},
    {8, "ENGL", "English Language Arts and Literature"},
    {9, "FACS", "Family and Consumer Science"},
    {10, "HEAL", "Health Care Sciences"},
    {11, "HOSP", "Hospitality and Tourism"},
    {12, "SERV", "Human Services"},
    {13, "MANU", "Manufacturing"},
    {14, "MATH", "Mathematics"},
    {15, "MIL", "Military Science"},
    {16, "HPE", "Physical and Health Education"},
    {17, "GOV", "Public, Protective, Government Services"},
    {18, "REL", "Religious Education and Theology"},
    {19, "SCI", "Science"},
    {20, "SOC", "Social Studies and History"},
    {21, "TRAN", "Transportation, Distribution and Logistics"},
    {22, "ARTS", "Visual and Performing Arts"},
    {23, "LANG", "World Languages"},
};
constexpr CodeTable SubjectArea = inMinnesota({.rows = subjectArea, .show = Show::TextLabel});

constexpr CodeRow instructionMethod[] = {
    {0, "CR", "Classroom"},
    {1, "CP", "Computer Program"},
    {2, "ITVS", "ITV Sending"},
    {3, "ITVR", "ITV Receiving"},
    {4, "BH", "Blended-Hybrid"},
    {5, "G", "Guided"},
    {6, "CO", "Completely Online"},
    {7, "O", "Other"},
    {8, "CS", "Classroom Self-Contained"},
    {9, "CT", "Classroom Team"},
    {10, "CC", "Classroom Collaborative"},
    {11, "CL", "Classroom Looped"},
};
constexpr CodeTable InstructionMethod = inMinnesota({.rows = instructionMethod});

constexpr CodeRow mcccRecordType[] = {
    {0, "", "ScheduledStudentRecord"},
    {1, "", "ProjectStudentRecord"},
    {2, "", "IndStudyStudentRecord"},
    {3, "", "DirectPayStudentRecord"},
};
constexpr CodeTable McccRecordType = inMinnesota({.rows = mcccRecordType});

constexpr CodeRow eeRecordKind[] = {
    {0, "EE", "EE", "EE"},
    {1, "EES", "EES", "EES"},
};
constexpr CodeTable EeRecordKind = inMinnesota({.rows = eeRecordKind});

constexpr CodeRow eeProgramName[] = {
    {0, "00", "", "Not Specified"},
    {1, "01", "SR", "SR"},
    {2, "02", "ECFE", "ECFE"},
    {3, "03", "ECFE/AB", "ECFE/AB"},
    {4, "04", "SR/AB", "SR/AB"},
    {5, "200", "Private", "Private Preschool"},
    {6, "201", "CC Ctr", "Child Care Center"},
    {7, "202", "FC Ctr", "Family Child Care"},
    {8, "99", "Other", "Other"},
};
constexpr CodeTable EeProgramName = inMinnesota({.rows = eeProgramName});

constexpr CodeRow eeFeeStatus[] = {
    {0, "00", "", "Not Specified"},
    {1, "01", "Full", "Full Fee"},
    {2, "02", "Red", "Reduced Fee"},
    {3, "03", "No", "No Fee"},
};
constexpr CodeTable EeFeeStatus = inMinnesota({.rows = eeFeeStatus});

constexpr CodeRow eeFundingSource[] = {
    {0, "", "Not Specified"},
    {1, "P1", "Pathway 1"},
    {2, "P2", "Pathway 2"},
};
constexpr CodeTable EeFundingSource = inMinnesota({.rows = eeFundingSource});

constexpr CodeRow eeRegisteringPersonType[] = {
    {0, "0000", "", "Not Specified"},
    {1, "1726", "FosFather", "Foster Father"},
    {2, "1727", "Father", "Father"},
    {3, "1734", "FosMother", "Foster Mother"},
    {4, "1735", "Mother", "Mother"},
    {5, "1798", "GuardMale", "Guardian - Male"},
    {6, "1799", "GuardFem", "Guardian - Female"},
    {7, "9991", "OtherMale", "Other Relative - Male"},
    {8, "9992", "OtherFem", "Other Relative - Female"},
};
constexpr CodeTable EeRegisteringPersonType = inMinnesota({.rows = eeRegisteringPersonType});

constexpr CodeRow eeEducationBackground[] = {
    {0, "0000", "", "Not Specified"},
    {1, "0798", "8th gr", "8th Grade"},
    {2, "1044", "HS Dipl", "High School Diploma"},
    {3, "1049", "Some Col", "Some college - no degree"},
    {4, "1050", "AS-AA", "Associate degree"},
    {5, "1051", "BS-BA", "Bachelor degree"},
    {6, "1057", "PHD", "Doctoral degree - PHD"},
    {7, "1809", "12th gr", "12th grade - no diploma"},
    {8, "2409", "GED", "High school equivalency - GED"},
};
constexpr CodeTable EeEducationBackground = inMinnesota({.rows = eeEducationBackground});

constexpr CodeRow eeEmploymentStatus[] = {
    {0, "00", "", "Not Specified"},
    {1, "01", ">25 Hrs", "Employed more than 25 hrs week"},
    {2, "02", "<25 Hrs", "Employed less than 25 hrs week"},
    {3, "03", "seeking", "Unemployed - seeking employment"},
    {4, "04", "not seek", "Unemployed - not seeking employment"},
};
constexpr CodeTable EeEmploymentStatus = inMinnesota({.rows = eeEmploymentStatus});

constexpr CodeRow eeClassRoomVolunteerType[] = {
    {0, "00", "", "Not Specified"},
    {1, "01", "No", "Not Volunteering"},
    {2, "02", "Yes", "Class Room Volunteer"},
    {3, "03", "PAC", "Parent Advisory Council"},
    {4, "99", "Oth", "Others"},
};
constexpr CodeTable EeClassRoomVolunteerType = inMinnesota({.rows = eeClassRoomVolunteerType});

namespace {
constexpr auto numerals = [] {  // "1" to "99"
  std::array<std::array<char, 3>, 99> texts{};
  for (int n = 1; n <= 99; ++n) {
    char* to = texts[static_cast<std::size_t>(n) - 1].data();
    if (n >= 10) *to++ = static_cast<char>('0' + n / 10);
    *to = static_cast<char>('0' + n % 10);
  }
  return texts;
}();
}  // namespace

constexpr auto eeCountOfClasses = [] {
  std::array<CodeRow, 99> rows;
  for (std::size_t n = 0; n < rows.size(); ++n)
    rows[n] = {static_cast<std::int16_t>(n), numerals[n].data(), numerals[n].data()};
  return rows;
}();
constexpr CodeTable EeCountOfClasses = inMinnesota({.rows = eeCountOfClasses});

int CourseLevel_LetterCount(int code) { return static_cast<int>(Str_RemoveBlanks(CourseLevel().text(code)).size()); }

char CourseLevel_CollegeLetter(int code) {
  const std::string letters = CourseLevel().text(code);
  const auto college = letters.find_first_of("AD");
  return college == std::string::npos ? ' ' : letters[college];
}

int ClampCourseSequence(int value) { return value < 1 || value > 16 ? 1 : value; }

namespace {
struct TermKind {
  int first, last;
  const char* text;
};
constexpr TermKind termKinds[] = {{1, 1, "Y"}, {2, 3, "S"}, {4, 7, "Q"}, {8, 10, "T"}, {11, 16, "H"}};

const TermKind* KindOf(int termType) {
  const auto kind = std::ranges::find_if(termKinds, [=](auto& k) { return termType >= k.first && termType <= k.last; });
  return kind == std::end(termKinds) ? nullptr : kind;
}
}  // namespace

int McccTermNumber(int termType) {
  const TermKind* kind = KindOf(termType);
  return kind ? termType - kind->first + 1 : 0;
}

std::string McccTermTypeText(int termType) {
  const TermKind* kind = KindOf(termType);
  return kind ? kind->text : "OT";
}

bool IsInstructionLanguageCourseCode(std::string_view stateCourseCode) {
  const int code = Num_FromText(Str_TrimLeading(stateCourseCode));
  return code == 2956 || code == 3216 || code == 4985 || code == 8059;
}

bool MarssPrimaryDisability_IsValid(int code) {
  return (code >= 0 && code <= 12) || code == 14 || code == 16 || code == 54;
}

using Registration = EarlyEducationRecord;
constexpr std::array<EeFundingFlag, 12> EeFundingFlags{{{&Registration::ParentFee, "PF", "01"},
                                                        {&Registration::SR, "SR", "02"},
                                                        {&Registration::ECFE, "ECFE", "03"},
                                                        {&Registration::ECSE, "ECSE", "04"},
                                                        {&Registration::HeadStart, "HS", "05"},
                                                        {&Registration::EarlyHeadStart, "EHS", "06"},
                                                        {&Registration::Title1, "T1", "07"},
                                                        {&Registration::NonDhsChildcare, "NonDHS", "08"},
                                                        {&Registration::OtherDistrict, "OD", "09"},
                                                        {&Registration::OtherCounty, "OC", "10"},
                                                        {&Registration::CommunityScholarship, "CS", "12"},
                                                        {&Registration::PrivateFoundationGrant, "PFG", "13"}}};

std::string EeProgramList(const EarlyEducationRecord& record) {
  std::string programs = EeFundingSource().text(record.FundingSource);
  for (const EeFundingFlag& flag : EeFundingFlags)
    if (record.*flag.isSet) programs += (programs.empty() ? "" : ",") + std::string(flag.label);
  return programs;
}
