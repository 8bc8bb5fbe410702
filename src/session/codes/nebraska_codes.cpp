#include "session/codes/nebraska_codes.h"

#include "session/district_rules.h"

namespace {
constexpr CodeTable inNebraska(CodeList list) { return CodesOf(Nebraska, list); }
}  // namespace

constexpr CodeRow programFactType[] = {
    {0, "", "None selected"},
    {101, "CEAGFNRS", "Career Education: Agriculture, Food, and Natural Resource Systems", "", "", 1},
    {102, "CEARCCON", "Career Education: Architecture and Construction", "", "", 1},
    {103, "CEAVCOMM", "Career Education: Arts, Audio-Visual, and Communication", "", "", 1},
    {104, "CEBUSMGT", "Career Education: Business Management and Administration", "", "", 1},
    {105, "CEEDUCAT", "Career Education: Education and Training", "", "", 1},
    {106, "CEFINANC", "Career Education: Finance", "", "", 1},
    {107, "CEFOUND", "Career Education: Foundational, Exploratory, Career Development, or Other", "", "", 1},
    {108, "CEGOVTPA", "Career Education: Government and Public Administration", "", "", 1},
    {109, "CEHEALTH", "Career Education: Health Sciences", "", "", 1},
    {110, "CEHSPTOR", "Career Education: Hospitality and Tourism", "", "", 1},
    {111, "CEHUMAN", "Career Education: Human Services", "", "", 1},
    {112, "CEINFOTE", "Career Education: Information Technology", "", "", 1},
    {113, "CELPSSC", "Career Education: Law, Public Safety, Security, and Corrections", "", "", 1},
    {114, "CEMANUFA", "Career Education: Manufacturing", "", "", 1},
    {115, "CEMARKET", "Career Education: Marketing", "", "", 1},
    {116, "CESTEM", "Career Education: Science, Technology, Engineering, and Mathematics", "", "", 1},
    {117, "CETDWL", "Career Education: Transportation, Distribution, Warehousing, and Logistics", "", "", 1},
    {201, "ERLYCHLD", "NDE Approved Early Childhood Education Program", "", "", 2},
    {301, "HOMELESS", "Homeless", "", "", 3},
    {401, "INTERIM", "Rule 18 Interim Program", "", "", 4},
};
constexpr CodeTable ProgramFactType_NE = inNebraska({.rows = programFactType});

constexpr CodeRow programFactParticipation[] = {
    {0, "", "None", "None selected"},
    {1001, "CE0001", "Participant", "Career Education Participant", "", 1},
    {1002, "CE0002", "Postsecondary", "Career Education Participant with Postsecondary", "", 1},
    {1003, "CE0003", "Concentrator", "Career Education Concentrator", "", 1},
    {1004, "CE0004", "Conc and Post", "Career Education Concentrator with Postsecondary", "", 1},
    {2001, "EC0001", "Grant", "NDE Grant Funded Early Childhood Program", "", 2},
    {2002, "EC0002", "Qual Grant", "Qualified NDE Grant Funded Early Childhood Program", "", 2},
    {2003, "EC0003", "Approved", "NDE Approved Early Childhood Program", "", 2},
    {2004, "EC0004", "Qual Approved", "Qualified NDE Approved Early Childhood Program", "", 2},
    {2005, "EC0005", "Endow Grant", "Early Childhood Birth to Age 3 Endowment Grant Program", "", 2},
    {2006, "EC0006", "Home Based", "Home-based Early Childhood Program", "", 2},
    {3001, "HM0001", "Shelters", "Homeless - Shelters", "", 3},
    {3002, "HM0002", "Doubled-Up", "Homeless - Doubled-Up", "", 3},
    {3003, "HM0003", "Unsheltered", "Homeless - Unsheltered", "", 3},
    {3005, "HM0005", "Hotel-Motel", "Homeless - Hotel or Motel", "", 3},
};
constexpr CodeTable ProgramFactParticipation_NE = inNebraska({.rows = programFactParticipation});

constexpr CodeRow technicalSkills[] = {
    {0, "", "None selected"},
    {1001, "CE0001", "Met Technical Skill Attainment through Industry Certification", "", "", 1},
    {1002, "CE0002", "Met Technical Skill Attainment through third party assessment", "", "", 1},
    {1003, "CE0003", "Met Technical Skill Attainment through Locally developed criterion", "", "", 1},
    {1004, "CE0004", "Did not meet Technical Skill Attainment", "", "", 1},
    {1005, "CE0005", "Met Technical Skill Attainment through dual credit and/or articulated courses", "", "", 1},
};
constexpr CodeTable TechnicalSkills_NE = inNebraska({.rows = technicalSkills});

constexpr CodeRow relatedServices[] = {
    {0, "0", " "},
    {1, "1", "1 Occupational Therapy"},
    {2, "2", "2 Physical Therapy"},
    {3, "3", "3 Speech-Language Therapy"},
    {4, "4", "4 Occupational Therapy - Physical Therapy"},
    {5, "5", "5 Physical Therapy - Speech-Language Therapy"},
    {6, "6", "6 Speech-Language Therapy - Occupational Therapy"},
    {7, "7", "7 All"},
    {8, "8", "8 None"},
};
constexpr CodeTable RelatedServices_NE = inNebraska({.rows = relatedServices});

constexpr CodeRow placementType[] = {
    {0, "0", "0 Not applicable"},
    {1, "1", "1 Nonpublic Placement"},
};
constexpr CodeTable PlacementType_NE = inNebraska({.rows = placementType});

constexpr CodeRow spEdSetting[] = {
    {0, " ", " "},
    {1, "B_3_1", "Ages birth to three - 1 - Home"},
    {2, "B_3_2", "Ages birth to three - 2 - Community Based"},
    {3, "B_3_3", "Ages birth to three - 3 - Other"},
    {5, "3_5_5", "Ages three to five - 5 - Separate School"},
    {6, "3_5_6", "Ages three to five - 6 - Separate Class"},
    {7, "3_5_7", "Ages three to five - 7 - Residential Facility"},
    {8, "3_5_8", "Ages three to five - 8 - Home"},
    {9, "3_5_9", "Ages three to five - 9 - Service Provider Location"},
    {5, "6_21_5", "Ages six to twenty-one - 5 - Separate School"},
    {7, "6_21_7", "Ages six to twenty-one - 7 - Residential Facility"},
    {10, "6_21_10", "Ages six to twenty-one - 10 - Public School"},
    {13, "6_21_13", "Ages six to twenty-one - 13 - Home-Hospital"},
    {14, "6_21_14", "Ages six to twenty-one - 14 - Private School"},
    {15, "6_21_15", "Ages six to twenty-one - 15 - Correction - Detention Facility"},
    {16, "RECP_GT10_in", "Regular Early Childhood Program - 16 - 10 plus hours per week at EC Program"},
    {17, "RECP_GT10_out", "Regular Early Childhood Program - 17 - 10 plus hours per week outside EC Program"},
    {18, "RECP_LT10_in", "Regular Early Childhood Program - 18 - less than 10 hours per week at EC Program"},
    {19, "RECP_LT10_out", "Regular Early Childhood Program - 19 - less than 10 hours per week outside EC Program"},
};
constexpr CodeTable SpEdSetting_NE = inNebraska({.rows = spEdSetting});

constexpr CodeRow placementReason[] = {
    {0, "0", "0 Not applicable"},
    {1, "1", "1 Parent Placement"},
};
constexpr CodeTable PlacementReason_NE = inNebraska({.rows = placementReason});

constexpr CodeRow spEdExitReason[] = {
    {0, " ", " "},
    {1, "1", " 1 Transfer to another school district"},
    {2, "2", " 2 Returned to full-time regular education program"},
    {3, "3", " 3 Graduated with a regular high school diploma"},
    {4, "4", " 4 Graduated with a certificate of completion"},
    {5, "5", " 5 Reached maximum age"},
    {6, "6", " 6 Deceased"},
    {7, "7", " 7 Dropped Out"},
    {9, "9", " 9 Withdrawn by parent"},
    {11, "11", "11 Moved known to be continuing"},
    {12, "12", "12 Completion of the IFSP prior to the age of 3 years old"},
    {13, "13", "13 Exit to other program, reached age 3, re-evaluated, found no longer eligible"},
    {14, "14", "14 Exit no referral, reached age 3, re-evaluated, found no longer eligible"},
    {16, "16", "16 Moved out of state"},
    {17, "17", "17 Attempts to contact parents unsuccessful"},
    {18, "18", "18 Student is 22 years or older"},
};
constexpr CodeTable SpEdExitReason_NE = inNebraska({.rows = spEdExitReason});

namespace {
template <int Group>
constexpr auto InGroup = [](const CodeRow& row) { return row.group == 0 || row.group == Group; };

template <const auto& Rows>
const CodeList& OfGroup(int group) {
  static constexpr CodeList lists[] = {{RowsWhere<Rows, InGroup<0>>},
                                       {RowsWhere<Rows, InGroup<1>>},
                                       {RowsWhere<Rows, InGroup<2>>},
                                       {RowsWhere<Rows, InGroup<3>>},
                                       {RowsWhere<Rows, InGroup<4>>}};
  return lists[group >= 1 && group <= 4 ? group : 0];
}
}  // namespace

const CodeList& ProgramFactParticipationOfGroup_NE(int group) { return OfGroup<programFactParticipation>(group); }
const CodeList& TechnicalSkillsOfGroup_NE(int group) { return OfGroup<technicalSkills>(group); }

std::string GetStateDistrictCode_NE() {
  if (const std::string_view own = District_StateCode_NE(); !own.empty()) return std::string(own);
  constexpr std::size_t whole = 6;
  if (StateDistrictNumberText.size() == whole) return std::string(StateDistrictNumberText).insert(2, "-");
  return UnknownDistrict_NE;
}
