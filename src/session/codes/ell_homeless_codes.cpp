#include "session/codes/ell_homeless_codes.h"

namespace {
constexpr CodeList Coded(std::span<const CodeRow> rows) { return {.rows = rows, .show = Show::TextLabel}; }
}  // namespace

constexpr CodeRow ellStatusIA[] = {
    {0, "99", "Not Applicable"},
    {1, "1", "In an English Language Instructional Program"},
    {2, "2", "Identified as ELL but not in program"},
    {3, "3", "Transitioned"},
    {4, "4", "Exited"},
    {5, "5", "Tested and not identified as ELL"},
};
constexpr CodeRow ellStatusWI[] = {
    {7, "7", "Fully English proficient, never ELL/LEP"},
    {1, "1", "ELL/LEP Beginning Preproduction.  WIDA label: Entering"},
    {2, "2", "ELL/LEP Beginning Production.  WIDA label: Beginning"},
    {3, "3", "ELL/LEP Intermediate.  WIDA label: Developing"},
    {4, "4", "ELL/LEP Advanced Intermediate.  WIDA label: Expanding"},
    {5, "5", "ELL/LEP Advanced.  WIDA label: Bridging"},
    {6, "6", "Formerly ELL/LEP, now fully English proficient"},
};
constexpr CodeRow ellStatus[] = {
    {0, "0", "Not Applicable"},
    {1, "1", "In an English Language Instructional Program"},
    {2, "2", "Identified as ELL but not in program"},
    {3, "3", "Transitioned"},
    {4, "4", "Exited"},
    {5, "5", "Tested and not identified as ELL"},
};
constexpr CodeTable ELLStatus{
    {CodeTable::Of{Iowa, Coded(ellStatusIA)}, {Wisconsin, Coded(ellStatusWI)}, {OtherStates, Coded(ellStatus)}}};

constexpr CodeRow ellPlacementInstrumentIA[] = {
    {0, "99", "Not Applicable"},
    {1, "1", "Language Assessment Scale"},
    {2, "2", "IDEA Proficiency Test"},
    {3, "3", "Other"},
    {4, "4", "MAC II"},
    {5, "5", "Woodcock Munoz Language Survey - WMLS"},
    {6, "6", "Kentucky Screener"},
    {7, "7", "Tennessee English Language Placement Assessment - TELPA"},
};
constexpr CodeRow ellPlacementInstrument[] = {
    {0, "0", "Not Applicable"},
    {1, "1", "Language Assessment Scale"},
    {2, "2", "IDEA Proficiency Test"},
    {3, "3", "Other"},
    {4, "4", "MAC II"},
    {5, "5", "Woodcock Munoz Language Survey (WMLS)"},
};
constexpr CodeTable ELLPlacementInstrument{
    {CodeTable::Of{Iowa, Coded(ellPlacementInstrumentIA)},
     {OtherStates, {.rows = ellPlacementInstrument, .show = Show::TextLabel, .absent = 0, .first = 2}}}};

constexpr CodeRow ellInstructionalProgramIA[] = {
    {0, "99", "Not Applicable"},
    {1, "1", "Bilingual Dual Language"},
    {2, "2", "Transitional Bilingual"},
    {3, "3", "Bilingual Heritage Language Preservation"},
    {4, "4", "Not feasible to offer"},
    {5, "5", "English as a Second Language Sheltered English Instruction"},
    {6, "6", "English as a Second Language Structured English Immersion"},
    {7, "7", "Other English as a Second Language (not listed)"},
    {8, "8", "Two Way Immersion Bilingual"},
    {9, "9", "Developmental Bilingual"},
    {10, "10", "Other Bilingual (not listed)"},
    {11, "11", "English as a Second Language SDAIE"},
    {12, "12", "Content-based English as a Second Language"},
    {13, "13", "English as a Second Language Pullout"},
    {14, "14", "Intensive English for Newcomers"},
};
constexpr CodeRow ellInstructionalProgram[] = {
    {0, "0", "Not Applicable"},
    {1, "1", "Bilingual Dual Language"},
    {2, "2", "Transitional Bilingual"},
    {3, "3", "Bilingual Heritage Language Preservation"},
    {4, "4", "-"},
    {5, "5", "English as a Second Language Sheltered English Instruction"},
    {6, "6", "English as a Second Language Structured English Immersion"},
    {7, "7", "Other English as a Second Language (not listed)"},
    {8, "8", "Two Way Immersion Bilingual"},
    {9, "9", "Developmental Bilingual"},
    {10, "10", "Other Bilingual (not listed)"},
    {11, "11", "English as a Second Language SDAIE"},
    {12, "12", "Content-based English as a Second Language"},
    {13, "13", "English as a Second Language Pullout"},
};
constexpr CodeTable ELLInstructionalProgram{
    {CodeTable::Of{Iowa, Coded(ellInstructionalProgramIA)}, {OtherStates, Coded(ellInstructionalProgram)}}};

constexpr CodeRow ellPlacementProficiencyIA[] = {
    {0, "99", "Not Applicable"},
    {1, "1", "Non-proficient"},
    {2, "2", "Limited English Proficient"},
    {3, "3", "Proficient"},
};
constexpr CodeRow ellPlacementProficiency[] = {
    {0, "0", "Not Applicable"},
    {1, "1", "Non-proficient"},
    {2, "2", "Limited English Proficient"},
    {3, "3", "Proficient"},
};
constexpr CodeTable ELLPlacementProficiency{
    {CodeTable::Of{Iowa, Coded(ellPlacementProficiencyIA)}, {OtherStates, Coded(ellPlacementProficiency)}}};

constexpr CodeRow ellServed[] = {
    {0, "N", "No"},
    {1, "S", "Served - No Title III"},
    {2, "T", "Title III Served"},
    {3, "X", "Data not required; valid only for parent placed private students."},
};
constexpr CodeTable ELLServed_WI = CodesOf(Wisconsin, {.rows = ellServed, .show = Show::TextLabel, .absent = 0});

constexpr CodeRow lepDuration[] = {
    {0, "6", "Not an LEP student"},
    {1, "0", "Less than one year"},
    {2, "1", "More than one but less than two years"},
    {3, "2", "More than two but less than three years"},
    {4, "3", "More than three but less than four years"},
    {5, "4", "More than four but less than five years"},
    {6, "5", "More than five years"},
};
constexpr CodeTable LEPDuration = CodesOf(Nebraska, {.rows = lepDuration, .absent = 0});

constexpr CodeRow redesignatedEnglishFluent[] = {
    {0, "00", "Not Applicable"},
    {1, "02", "Redesignated as English Fluent Two Years or Less"},
    {2, "03", "Redesignated as English Fluent More Than Two Years"},
};
constexpr CodeTable RedesignatedEnglishFluent = CodesOf(Nebraska, {.rows = redesignatedEnglishFluent, .absent = 0});

constexpr CodeRow homelessStatusIA[] = {
    {0, "99", "Not Applicable"}, {1, "1", "Sheltered/Transitionally Housed"},
    {2, "2", "Doubled-up"},      {3, "3", "Unsheltered"},
    {6, "6", "Hotel/Motel"},
};
constexpr CodeRow homelessStatus[] = {
    {0, "0", "Not Applicable"}, {1, "1", "Sheltered/Transitionally Housed"},
    {2, "2", "Doubled-up"},     {3, "3", "Unsheltered"},
    {4, "4", "Other"},          {5, "5", "Unknown"},
    {6, "6", "Hotel/Motel"},
};
constexpr CodeTable HomelessStatus{
    {CodeTable::Of{Iowa, {.rows = homelessStatusIA, .show = Show::TextLabel, .absent = 0}},
     {OtherStates, {.rows = homelessStatus, .show = Show::TextDashLabel, .absent = 0}}}};

constexpr CodeRow unaccompaniedYouthIA[] = {
    {0, "99", "99 Not applicable"},
    {1, "0", "0 No"},
    {2, "1", "1 Yes"},
};
constexpr CodeRow unaccompaniedYouth[] = {
    {0, "99", "Not applicable"},
    {1, "0", "No"},
    {2, "1", "Yes"},
};
constexpr CodeTable UnaccompaniedYouth{{CodeTable::Of{Iowa, {.rows = unaccompaniedYouthIA, .absent = 0}},
                                        {OtherStates, {.rows = unaccompaniedYouth, .absent = 0}}}};
constexpr CodeTable HomelessServedMV = UnaccompaniedYouth;

constexpr CodeRow birthState[] = {
    {2, "AL", "Alabama"},
    {1, "AK", "Alaska"},
    {4, "AS", "American Samoa"},
    {5, "AZ", "Arizona"},
    {3, "AR", "Arkansas"},
    {6, "CA", "California"},
    {7, "CO", "Colorado"},
    {8, "CT", "Connecticut"},
    {10, "DE", "Delaware"},
    {9, "DC", "District of Columbia"},
    {11, "FL", "Florida"},
    {13, "GA", "Georgia"},
    {14, "GU", "Guam"},
    {15, "HI", "Hawaii"},
    {17, "ID", "Idaho"},
    {18, "IL", "Illinois"},
    {19, "IN", "Indiana"},
    {16, "IA", "Iowa"},
    {20, "KS", "Kansas"},
    {21, "KY", "Kentucky"},
    {22, "LA", "Louisiana"},
    {25, "ME", "Maine"},
    {26, "MH", "Marshall Islands"},
    {24, "MD", "Maryland"},
    {23, "MA", "Massachusetts"},
    {27, "MI", "Michigan"},
    {12, "FM", "Micronesia"},
    {28, "MN", "Minnesota"},
    {31, "MS", "Mississippi"},
    {29, "MO", "Missouri"},
    {32, "MT", "Montana"},
    {35, "NE", "Nebraska"},
    {39, "NV", "Nevada"},
    {36, "NH", "New Hampshire"},
    {37, "NJ", "New Jersey"},
    {38, "NM", "New Mexico"},
    {40, "NY", "New York"},
    {33, "NC", "North Carolina"},
    {34, "ND", "North Dakota"},
    {30, "MP", "Northern Marianas"},
    {41, "OH", "Ohio"},
    {42, "OK", "Oklahoma"},
    {43, "OR", "Oregon"},
    {46, "PW", "Palau"},
    {44, "PA", "Pennsylvania"},
    {45, "PR", "Puerto Rico"},
    {47, "RI", "Rhode Island"},
    {48, "SC", "South Carolina"},
    {49, "SD", "South Dakota"},
    {50, "TN", "Tennessee"},
    {52, "TX", "Texas"},
    {51, "TT", "Trust Territories"},
    {53, "UT", "Utah"},
    {56, "VT", "Vermont"},
    {55, "VI", "Virgin Islands"},
    {54, "VA", "Virginia"},
    {57, "WA", "Washington"},
    {58, "WV", "West Virginia"},
    {0, "WI", "Wisconsin"},
    {59, "WY", "Wyoming"},
    {254, "", "Born in US - State is Unknown"},
    {255, "ZZ", "Not Born in US or Territories"},
};
constexpr CodeTable BirthState_WI =
    CodesOf(Wisconsin, {.rows = birthState, .show = Show::TextDashLabel, .absent = 59, .standard = 59});

namespace {
constexpr auto isOfferedInstrument = [](const CodeRow& row) { return row.code == 0 || row.code == 7; };
constexpr auto isOfferedProgram = [](const CodeRow& row) {
  return row.code == 0 || row.code == 1 || row.code == 5 || row.code == 7 || row.code == 10 || row.code == 14;
};
constexpr CodeList offeredInstruments = Coded(RowsWhere<ellPlacementInstrumentIA, isOfferedInstrument>);
constexpr CodeList offeredPrograms = Coded(RowsWhere<ellInstructionalProgramIA, isOfferedProgram>);

const CodeList& Offered(const CodeTable& all, const CodeList& offered, int code) {
  const bool lacksIt = all().text(code) != offered.text(code);
  return StateSelector != Iowa || lacksIt ? all() : offered;
}
}  // namespace

const CodeList& ELLPlacementInstrumentFor(int code) {
  return Offered(ELLPlacementInstrument, offeredInstruments, code);
}
const CodeList& ELLInstructionalProgramFor(int code) { return Offered(ELLInstructionalProgram, offeredPrograms, code); }

bool IsEnglishLearner_ELLStatus(int code) { return StateSelector == Iowa && code >= 1 && code <= 3; }
