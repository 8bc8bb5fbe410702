#include "session/codes/entry_codes.h"

#include "session/district_rules.h"

constexpr CodeRow entryMN[] = {
    {0, "0   ", "0 Last enrolled last year in a public school in reporting district"},
    {1, "1   ", "1 Last enrolled last year in a Minnesota nonpublic school"},
    {2, "2   ", "2 Last enrolled last year in another state at a public or private school"},
    {3, "3   ", "3 Last enrolled last year in another country"},
    {4, "4   ", "4 Last enrolled last year in a Minnesota public school in another district"},
    {5, "5   ", "5 Student age 5 or younger as of September 1 and have never been in school"},
    {6, "6   ", "6 Student age 6 or older as of September 1 and have never been in school"},
    {7, "7   ", "7 Previously enrolled but have not attended any school for over a year"},
    {11, "11  ", "11 Transferred in from a Minnesota nonpublic or home school"},
    {12, "12  ", "12 Transferred in from another state"},
    {13, "13  ", "13 Transferred in from another country"},
    {14, "14  ", "14 Transferred in from another Minnesota public school district"},
    {21, "21  ", "21 Transferred in from another public school within this district"},
    {22, "22  ", "22 Changed grade levels after the start of the school year in this school"},
    {23, "23  ", "23 Changed resident district in this school"},
    {24, "24  ", "24 Re-enrolling in this school after withdrawing earlier this year"},
};

constexpr CodeRow entryWI[] = {
    {0, "E1  ", "E1 First School This Year"},     {14, "E2  ", "E2 Transfer From In State School"},
    {2, "E3  ", "E3 Transfer From Out Of State"}, {24, "R1  ", "R1 Previously In School This Year"},
    {25, "R2  ", "R2 Return From Last Year"},
};

constexpr CodeRow entryNE[] = {
    {0, "0   ", "0 "},
    {1, "1   ", "1 "},
    {2, "2   ", "2 "},
    {3, "3   ", "3 "},
    {4, "4   ", "4 "},
    {5, "5   ", "5 "},
    {6, "6   ", "6 "},
    {7, "7   ", "7 "},
    {11, "11  ", "11 "},
    {12, "12  ", "12 "},
    {13, "13  ", "13 "},
    {14, "14  ", "14 "},
    {21, "21  ", "21 "},
    {23, "102 ", "102 Transfer In"},
    {24, "103 ", "103 Re-entry"},
};

constexpr CodeRow entryND[] = {
    {1, "1   ", "1  Resident - Default"},
    {2, "2   ", "2  Open Enrolled - Must Have Resident District"},
    {3, "3   ", "3  Tuition Waived"},
    {4, "4   ", "4  Tuition - Parent"},
    {5, "5   ", "5  Tuition - District"},
    {6, "6   ", "6  Tuition - State"},
    {7, "7   ", "7  Tuition - Out of State"},
    {8, "8   ", "8  Foreign Exchange Student"},
    {9, "9   ", "9  Statutory Election"},
    {10, "10  ", "10 HomeBased - Required in Spring"},
    {11, "11  ", "11 ND Out of State - Required in Fall and Spring"},
    {12, "12  ", "12 NonPublic Enrolled - Required in Spring"},
    {13, "13  ", "13 Other State Child Placement - Required in Spring"},
};

constexpr CodeRow entry[] = {
    {0, "0   ", "0 "},   {1, "1   ", "1 "},   {2, "2   ", "2 "},   {3, "3   ", "3 "},   {4, "4   ", "4 "},
    {5, "5   ", "5 "},   {6, "6   ", "6 "},   {7, "7   ", "7 "},   {11, "11  ", "11 "}, {12, "12  ", "12 "},
    {13, "13  ", "13 "}, {14, "14  ", "14 "}, {21, "21  ", "21 "}, {24, "24  ", "24 "},
};

constexpr CodeRow withdrawalMN[] = {
    {2, "2   ", "2 Transferred to another public school in same district"},
    {3, "3   ", "3 Transferred to an approved nonpublic school"},
    {4, "4   ", "4 Moved outside of the district"},
    {5, "5   ", "5 Moved outside of the state or country"},
    {6, "6   ", "6 Left school after reaching compulsory attendance age without written election"},
    {7, "7   ", "7 Left school after reaching compulsory attendance age with written election"},
    {8, "8   ", "8 Graduated - does not include IEP/IIIP graduates"},
    {9, "9   ", "9 Graduated after meeting IEP or IIIP requirements"},
    {11, "11  ", "11 Deceased"},
    {12, "12  ", "12 Excused from attendance school for physical or mental disability"},
    {13, "13  ", "13 Committed to a correctional facility"},
    {14, "14  ", "14 Withdrawn after 15 consecutive days absence - expected back"},
    {15, "15  ", "15 Left school because of marriage"},
    {16, "16  ", "16 Was expelled and did not return during the year"},
    {17, "17  ", "17 Left school due to pregnancy"},
    {18, "18  ", "18 Withdrew, no transcript requested, or transferred to a non-approved nonpublic school"},
    {19, "19  ", "19 Was drafted or enlisted into the military"},
    {20, "20  ", "20 Transferred to another district or state but did not move"},
    {21, "21  ", "21 Early Childhood withdrawal - IEP, IFSP, or IIIP objectives were met"},
    {22, "22  ", "22 Withdrew to enter a care and or treatment program - instruction is provided"},
    {23, "23  ", "23 Kindergarten withdrawal, expected back next year"},
    {25, "25  ", "25 EC evaluation only, child not eligible for services"},
    {26, "26  ", "26 EC withdrawal by parent"},
    {31, "31  ", "31 Left school for social reasons"},
    {32, "32  ", "32 Left school for financial reasons"},
    {33, "33  ", "33 Left school for family environment reasons"},
    {34, "34  ", "34 Left school for reasons unknown"},
    {35, "35  ", "35 Left school after attaining age 21, did not graduate"},
    {36, "36  ", "36 Enrolled in a post secondary institution without receiving a high school diploma"},
    {37, "37  ", "37 Left school to attend a GED program or withdrew after taking the GED Exam"},
    {41, "41  ", "41 Dropped out of school during current year but re-enrolled somewhere by the following October 1"},
    {42, "42  ",
     "42 Senior who has met all of the local graduation requirements but who has not passed all of the Basic Standards "
     "tests"},
};

constexpr CodeRow withdrawalIA[] = {
    // the first row is for students who have not left
    {0, "0   ", "0 Not Applicable"},
    {1, "1   ", "1 Transferred"},
    {2, "2   ", "2 Open-Enrolled Out"},
    {3, "3   ", "3 Tuitioned-Out District Paid"},
    {4, "4   ", "4 Dropout"},
    {5, "5   ", "5 Expelled"},
    {6, "6   ", "6 Reached Maximum Age"},
    {7, "7   ", "7 Deceased"},
    {8, "8   ", "8 Graduated from High School"},
    {9, "9   ", "9 Illness"},
    {10, "10  ", "10 Whole Grade Sharing Out To Another District"},
    {11, "11  ", "11 Tuitioned-Out Parent Paid"},
    {13, "13  ", "13 No Show"},
    {14, "14  ", "14 End or Change Enrollment"},
    {15, "15  ", "15 Open-Enrolled Out and CPI Dual Enrolled"},
    {16, "16  ", "16 Open-Enrolled Out and CPI Home-School Assistance"},
    {17, "17  ", "17 Open-Enrolled Out and CPI Dual Enrolled and CPI Home-School Assistance"},
    {18, "18  ", "18 Tuitioned-Out and CPI Dual Enrolled"},
    {19, "19  ", "19 Tuitioned-Out and CPI Home-School Assistance"},
    {20, "20  ", "20 Tuitioned-Out and CPI Dual Enrolled and CPI Home-School Assistance"},
    {21, "21  ", "21 Open-Enrolled Out and Served Full Time by a Community College Program"},
    {22, "22  ", "22 Tuitioned-Out and Served Full Time by a Community College Program"},
    {23, "23  ", "23 Whole Grade Sharing Out and CPI Dual Enrolled"},
    {24, "24  ", "24 Whole Grade Sharing Out and CPI Home-School Assistance"},
    {25, "25  ", "25 Whole Grade Sharing Out and CPI Dual Enrolled and CPI Home-School Assistance"},
    {26, "26  ", "26 Whole Grade Sharing Out and Served Full Time by a Community College Program"},
};

constexpr CodeRow withdrawalWI[] = {
    {50, "TC  ", "TC  Transfer to another school covered by WSLS.  Known to be continuing."},
    {51, "TNC ", "TNC Transfer to a school NOT covered by WSLS.  Known to be continuing."},
    {58, "TOS ", "TOS Transfer out of state.  Known to be continuing."},
    {52, "ETC ", "ETC Expected transfer to another school covered by WSLS.  Not known to be continuing."},
    {54, "HSC ", "HSC High School completion."},
    {55, "DE  ", "DE  Death."},
    {56, "MA  ", "MA  Maximum age."},
    {60, "PCC ", "PCC Prior completion credential."},
    {59, "BCA ", "BCA Below compulsory age."},
    {57, "ODO ", "ODO Other Dropout or Possible Dropout."},
    {62, "ISM ", "ISM Interstate move, not known to be continuing."},
    {61, "INM ", "INM International move, not know to be continuing."},
    {2, "2   ", "2 "},
    {3, "3   ", "3 "},
    {4, "4   ", "4 "},
    {5, "5   ", "5 "},
    {6, "6   ", "6 "},
    {8, "8   ", "8 "},
    {9, "9   ", "9 "},
    {11, "11  ", "11 "},
    {12, "12  ", "12 "},
    {13, "13  ", "13 "},
    {14, "14  ", "14 "},
    {15, "15  ", "15 "},
    {16, "16  ", "16 "},
    {17, "17  ", "17 "},
    {18, "18  ", "18 "},
    {19, "19  ", "19 "},
    {20, "20  ", "20 "},
    {21, "21  ", "21 "},
    {22, "22  ", "22 "},
    {23, "23  ", "23 "},
    {31, "31  ", "31 "},
    {32, "32  ", "32 "},
    {33, "33  ", "33 "},
    {34, "34  ", "34 "},
    {35, "35  ", "35 "},
    {36, "36  ", "36 "},
    {37, "37  ", "37 "},
    {41, "41  ", "41 "},
};

constexpr CodeRow withdrawalNE[] = {
    {2, "2   ", "2 "},
    {3, "3   ", "3 "},
    {4, "4   ", "4 "},
    {5, "5   ", "5 "},
    {6, "6   ", "6 "},
    {8, "8   ", "8 "},
    {9, "9   ", "9 "},
    {11, "11  ", "11 "},
    {12, "12  ", "12 "},
    {13, "13  ", "13 "},
    {14, "14  ", "14 "},
    {15, "15  ", "15 "},
    {16, "16  ", "16 "},
    {17, "17  ", "17 "},
    {18, "18  ", "18 "},
    {19, "19  ", "19 "},
    {20, "20  ", "20 "},
    {21, "21  ", "21 "},
    {22, "22  ", "22 "},
    {23, "23  ", "23 "},
    {31, "31  ", "31 "},
    {32, "32  ", "32 "},
    {33, "33  ", "33 "},
    {34, "34  ", "34 "},
    {35, "35  ", "35 "},
    {36, "36  ", "36 "},
    {37, "37  ", "37 "},
    {41, "41  ", "41 "},
    {45, "200 ", "200 Transfer Out - Intra-district"},
    {46, "201 ", "201 Transfer Out"},
    {47, "202 ", "202 Drop Out"},
    {48, "203 ", "203 Completer: Diploma"},
    {49, "204 ", "204 Completer: No Diploma"},
    {50, "205 ", "205 Not Enrolled, Eligible to Return"},
    {51, "206 ", "206 Deceased"},
    {52, "208 ", "208 Maximum Age"},
};

constexpr CodeRow withdrawalND[] = {
    {51, "1   ", "1   Graduate"},
    {52, "2   ", "2   Drop Out"},
    {53, "3   ", "3   Deceased"},
    {54, "4   ", "4   Transfer Out of District"},
    {55, "5   ", "5   Transfer In District"},
    {56, "6   ", "6   Continued"},
    {58, "8   ", "8   Reached maximum age for services"},
};

constexpr auto withdrawal = std::span(withdrawalNE).first<28>();  // Nebraska has more

namespace {
constexpr auto isNew = [](const CodeRow& row) { return row.code != 24; };

constexpr CodeList Entries(std::span<const CodeRow> rows, std::uint8_t standard) {
  return {.rows = rows, .unknown = 1, .absent = 0, .standard = standard};
}
constexpr CodeList Withdrawals(std::span<const CodeRow> rows, std::uint8_t standard) {
  return {.rows = rows, .absent = 0, .standard = standard};
}

constexpr CodeTable entryCodes{{CodeTable::Of{Minnesota, Entries(entryMN, 12)},
                                {Wisconsin, Entries(entryWI, 2)},
                                {Nebraska, Entries(entryNE, 14)},
                                {OtherStates, Entries(entry, 12)}}};
constexpr CodeTable newEntryCodes{{CodeTable::Of{Minnesota, Entries(RowsWhere<entryMN, isNew>, 12)},
                                   {Wisconsin, Entries(RowsWhere<entryWI, isNew>, 2)},
                                   {Nebraska, Entries(RowsWhere<entryNE, isNew>, 14)},
                                   {OtherStates, Entries(RowsWhere<entry, isNew>, 12)}}};
constexpr CodeTable withdrawalCodes{{CodeTable::Of{Minnesota, Withdrawals(withdrawalMN, 3)},
                                     {Iowa, Withdrawals(std::span(withdrawalIA).subspan(1), 1)},
                                     {Wisconsin, Withdrawals(withdrawalWI, 1)},
                                     {Nebraska, Withdrawals(withdrawalNE, 30)},
                                     {OtherStates, Withdrawals(withdrawal, 3)}}};

// For North Dakota's districts, which run under South Dakota's number.
constexpr CodeList northDakotaEntries = Entries(entryND, 1), northDakotaWithdrawals = Withdrawals(withdrawalND, 4);
bool IsNorthDakota() {
  return (StateSelector == SouthDakota || StateSelector == NorthDakota) && District_IsInNorthDakota();
}
}  // namespace

const CodeList& EntryCode() { return IsNorthDakota() ? northDakotaEntries : entryCodes(); }

const CodeList& EntryCodeOfNewStudents() { return IsNorthDakota() ? northDakotaEntries : newEntryCodes(); }

const CodeList& WithdrawalCode() { return IsNorthDakota() ? northDakotaWithdrawals : withdrawalCodes(); }

const CodeList& WithdrawalCodeOrNone() {
  static constexpr CodeList iowa{.rows = withdrawalIA, .standard = 2};
  return StateSelector == Iowa ? iowa : WithdrawalCode();
}
