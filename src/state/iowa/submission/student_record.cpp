#include "state/iowa/submission/student_record.h"

#include <algorithm>

#include "session/codes/ell_homeless_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/language_codes.h"
#include "session/district_rules.h"

namespace iowa {
namespace {
struct PreschoolProgram {
  std::string type = "99", hours = "0.0", session = {};
};
struct Literacy {
  std::string instrument, score = {}, secondScore = {};
};
struct Row : Student {
  PreschoolProgram programOne, programTwo;
  Literacy literacy;
};

// For kindergartners, the programs that they were in are reported; type "1" is none.
PreschoolProgram programOf(const Student& s, std::string type, int hours, std::string_view session) {
  const bool reported = isInPreschool(s) || (isInKindergarten(s) && type != "1");
  return reported ? PreschoolProgram{std::move(type), tenths(hours), Str_TrimTrailing(session)} : PreschoolProgram{};
}

std::string secondProgramType(int code) {  // the default is the first program's
  const std::string text = PKProgram2Type_IA().text(code);
  return text.empty() || text[0] == ' ' ? PKProgram2Type_IA().text(PKProgram1Type_IA().standardCode()) : text;
}

struct Instrument {
  int code;  // of KGLiteracyAssessment_IA
  std::string_view test = {}, secondTest = {};
};
constexpr std::string_view readingLevelTest = "91000000";  // its score is not a number
constexpr Instrument instruments[] = {{21},
                                      {22, "11100004"},
                                      {23, "11100002"},
                                      {24, readingLevelTest},
                                      {25, "91100100"},
                                      {26, "85000100"},
                                      {27, "23000101", "23000102"},
                                      {9},
                                      {13}};

std::optional<std::string> bestScore(std::span<const TestScoreRec> scores, std::string_view test) {
  std::optional<int> best;
  for (const TestScoreRec& score : scores) {
    if (test.empty() || score.Test != test) continue;
    if (test == readingLevelTest) return score.Score.str();
    best = std::max(best.value_or(0), Num_FromText(score.Score));
  }
  return best ? std::optional(num(*best)) : std::nullopt;
}

// An instrument that has a test is reported only with a score.
Literacy literacyOf(const Student& s, std::span<const TestScoreRec> scores) {
  const CodeList& codes = KGLiteracyAssessment_IA();
  const int code =
      GetEffectiveCode_KGLiteracyAssessment_IA(s.general->KindergartenLiteracyAssessment, *s.summary, s.school());
  const auto instrument = std::ranges::find(instruments, code, &Instrument::code);
  if (instrument == std::end(instruments)) return {codes.text(codes.standardCode())};
  const auto score = bestScore(scores, instrument->test);
  return {codes.text(score || instrument->test.empty() ? code : codes.standardCode()), score.value_or(""),
          bestScore(scores, instrument->secondTest).value_or("")};
}

std::string localId(const Row& s) {
  return District_ReportsAlternateIds() ? s.summary->MarssAlternateID.str() : num(s.summary->StudentID);
}

std::string advisorFolder(const Row& s) {
  const auto& teachers = s.building().TeacherDemographics;
  return s.summary->Homeroom < teachers.size() ? Str_TrimTrailing(teachers[s.summary->Homeroom].FileFolder) : "";
}

std::string preschoolAttendance(const Row& s) {
  return isInKindergarten(s) ? PKAttendance_IA().text(s.general->PreschoolAttendance) : "0";
}

std::string choiceSchool(const Row& s) {
  return s.general->Title1SchoolChoiceSchool ? Fmt("%04d", s.general->Title1SchoolChoiceSchool) : "";
}

std::string codeIf(bool applies, const CodeTable& codes, int code) {
  return codes().filed(applies ? code : codes().standardCode());
}

constexpr int inEllProgram = 1, exitedEll = 4;  // of ELLStatus
std::string ellPlacement(const Row& s) {
  return IsEnglishLearner_ELLStatus(s.summary->LepPart) ? longDate(s.summary->EllPlacementDate) : "";
}
std::string ellExit(const Row& s) { return s.summary->LepPart == exitedEll ? longDate(s.summary->EllExitDate) : ""; }
std::string ellProgram(const Row& s) {
  return codeIf(s.summary->LepPart == inEllProgram, ELLInstructionalProgram, s.summary->LepProgram);
}

bool isGraduate(const Row& s) { return s.general->IA_DiplomaCategory && s.contacts->GraduationDate; }
template <auto Member, const CodeTable& Codes>
std::string ofGraduate(const Row& s) {
  return codeIf(isGraduate(s), Codes, valueOf(s, Member));
}
template <auto Member, const CodeTable& Codes>
std::string ofPreschooler(const Row& s) {
  return GetCodeTextForStudent_IA(Codes, valueOf(s, Member), *s.summary, s.school());
}
template <auto Member>
std::string programNumber(const Row& s) {  // as typed: "007"
  const std::string text = valueOf(s, Member).str();
  return text.empty() || text.starts_with('-') ? "0" : text;
}

using enum Pad;
constexpr FileField<Row> fields[] = {
    {1, 0, Cut, [](auto&) { return std::string("SD"); }},
    {2, 0, Cut, textOf<&Summary::GeneralStateID>},
    {3, 4, Zeros, numberOf<&General::BuildingNumber>},
    {4, 0, Cut, localId},
    {5, 20, Cut, cleanNameOf<&Summary::FirstName>},
    {6, 20, Cut, cleanNameOf<&Summary::LastName>},
    {7, 0, Cut, birthDateOf},
    {8, 0, Cut, [](auto& s) { return gradeOf(s); }},
    {9, 0, Cut, raceOf<&Personal::EthnicityHispanic>},
    {10, 0, Cut, raceOf<&Personal::EthnicityIndian>},
    {11, 0, Cut, raceOf<&Personal::EthnicityAsian>},
    {12, 0, Cut, raceOf<&Personal::EthnicityBlack>},
    {13, 0, Cut, raceOf<&Personal::EthnicityPacificIslander>},
    {14, 0, Cut, raceOf<&Personal::EthnicityWhite>},
    {15, 0, Cut, sexOf},
    {16, 0, Cut, advisorFolder},
    {17, 0, Cut, dateOf<&Personal::EntryDateDistrict>},
    {18, 0, Cut, preschoolAttendance},
    {19, 0, Cut, [](auto& s) { return oneOrZero(s.general->MN_TitleOneParticipation == 'Y'); }},
    {20, 0, Cut, numberOf<&General::IsTitle1Math>},
    {21, 0, Cut, codeOrDefaultOf<&General::Title1SchoolChoiceStatus, TitleISchoolChoice_IA>},
    {22, 0, Cut, choiceSchool},
    {23, 0, Cut, codeOrDefaultOf<&General::IA_d0305_SupplementalServices, TitleISuppServices_IA>},
    {24, 0, Cut, [](auto& s) { return oneOrZero(s.lunch->LunchStatus == 'F'); }},
    {25, 0, Cut, [](auto& s) { return oneOrZero(s.lunch->LunchStatus == 'R'); }},
    {26, 0, Cut, codeOf<&General::IepValue, IEPType_IA>},
    {27, 0, Cut, dateOf<&General::IepDate>},
    {28, 0, Cut, dateOf<&General::IepStaffedOutDate>},
    {29, 0, Cut, codeOrDefaultOf<&General::EarlyInterveningServices, CEIS_IA>},
    {30, 0, Cut, numberOf<&General::IsHas504Plan>},
    {31, 0, Cut, codeOrDefaultOf<&General::StudentOptionTransfer, StudentOptionTransfer_IA>},
    {32, 0, Cut, numberOf<&Summary::IsGifted>},
    {33, 0, Cut, numberOf<&Personal::AtRisk>},
    {34, 0, Cut, numberOf<&Personal::Migrant>},
    {35, 0, Cut, numberOf<&Personal::IsImmigrant>},
    {36, 0, Cut, dateOf<&Personal::ImmigrantFirstEnrollDate>},
    {37, 0, Cut, codeOrDefaultOf<&General::Homeless, HomelessStatus>},
    {38, 0, Cut, codeOrDefaultOf<&General::UnaccompaniedYouth, UnaccompaniedYouth>},
    {39, 0, Cut, codeOrDefaultOf<&General::HomelessServedThroughMcKinneyVento, HomelessServedMV>},
    {40, 0, Cut, [](auto& s) { return LanguageIsoCodeOfStudent(*s.summary).value_or(""); }},
    {41, 0, Cut, codeOrDefaultOf<&Summary::LepPart, ELLStatus>},
    {42, 0, Cut, codeOrDefaultOf<&Summary::LepAssessment, ELLPlacementInstrument>},
    {43, 0, Cut, codeOrDefaultOf<&Summary::LepProfLevel, ELLPlacementProficiency>},
    {44, 0, Cut, ellPlacement},
    {45, 0, Cut, ellExit},
    {46, 0, Cut, ellProgram},
    {47, 0, Cut, codeOrDefaultOf<&General::ReasonNoAssessment_SRI, ReasonNoAssessSRI_IA>},
    {48, 0, Cut, [](auto& s) { return oneOrZero(isGraduate(s)); }},
    {49, 0, Cut, ofGraduate<&General::IA_DiplomaCategory, DiplomaType_IA>},
    {50, 0, Cut, ofGraduate<&General::IA_GradFollowupLocation, PostGradLocation_IA>},
    {51, 0, Cut, ofGraduate<&General::IA_GradFollowupType, PostGradPlan_IA>},
    {52, 0, Cut, [](auto& s) { return s.programOne.type; }},
    {53, 0, Cut, [](auto& s) { return s.programOne.hours; }},
    {54, 0, Cut, [](auto& s) { return s.programOne.session; }},
    {55, 0, Cut, [](auto& s) { return s.programTwo.type; }},
    {56, 0, Cut, [](auto& s) { return s.programTwo.hours; }},
    {57, 0, Cut, [](auto& s) { return s.programTwo.session; }},
    {58, 0, Cut, ofPreschooler<&General::PkFundedBy_HeadStart, PKFundedHeadStart_IA>},
    {59, 0, Cut, ofPreschooler<&General::PkFundedBy_CDCC, PKFundedSharedVisions_IA>},
    {60, 0, Cut, ofPreschooler<&General::PkFundedBy_Empowerment, PKFundedEmpowerment_IA>},
    {61, 0, Cut, ofPreschooler<&General::PkFundedBy_Parent, PKFundedParent_IA>},
    {62, 0, Cut, ofPreschooler<&General::PkFundedBy_Title1, PKFundedTitleI_IA>},
    {63, 0, Cut, ofPreschooler<&General::PkFundedBy_SWVPP, PKFundedSWVPP_IA>},
    {64, 0, Cut, ofPreschooler<&General::PkFundedBy_Other, PKFundedOther_IA>},
    {65, 0, Cut, [](auto& s) { return s.literacy.instrument; }},
    {66, 0, Cut, [](auto& s) { return s.literacy.score; }},
    {67, 0, Cut, [](auto& s) { return s.literacy.secondScore; }},
    {68, 0, Cut, codeOrDefaultOf<&General::ReasonNoAssessment_Reading, ReasonNoAssessRead_IA>},
    {69, 0, Cut, codeOrDefaultOf<&General::ReasonNoAssessment_Math, ReasonNoAssessMath_IA>},
    {70, 0, Cut, codeOrDefaultOf<&General::ReasonNoAssessment_Science, ReasonNoAssessSci_IA>},
    {71, 0, Cut, programNumber<&General::Program1>},
    {72, 0, Cut, programNumber<&General::Program2>},
    {73, 0, Cut, programNumber<&General::Program3>},
};
constexpr FileLayout<Row> layout{73, fields};
static_assert(sound(layout, Join::Tab));
}  // namespace

void addStudentRecord(FileWriter& file, const Student& s, std::span<const TestScoreRec> scores) {
  const General& general = *s.general;
  file.add(layout, {s,
                    programOf(s, PKProgram1Type_IA().filed(general.PreschoolProgramOneType),
                              general.PreschoolProgramOneHours, general.PreschoolProgramOneSession),
                    programOf(s, secondProgramType(general.PreschoolProgramTwoType), general.PreschoolProgramTwoHours,
                              general.PreschoolProgramTwoSession),
                    literacyOf(s, scores)});
}
}  // namespace iowa
