#include <gtest/gtest.h>

#include <set>

#include "session/codes/code_items.h"
#include "session/codes/ell_homeless_codes.h"
#include "session/codes/entry_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/minnesota_codes.h"
#include "session/codes/nebraska_codes.h"
#include "session/codes/south_dakota_codes.h"
#include "session/codes/student_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "sql/tables/Sql_EarlyEducation.h"
#include "sql/tables/Sql_Removals.h"
#include "support/ui_script.h"

namespace {
enum { MN = 1, SD = 2, IA = 4, WI = 5, NE = 6 };

class Codes : public testing::Test {
 protected:
  void SetUp() override { open(MN); }
  void TearDown() override { open(MN); }
  void open(int state, std::string_view zip = "55112", int district = 625) {
    StateSelector = static_cast<std::int16_t>(state);
    DistrictZipText = zip;
    DistrictNumber = district;
  }
};

struct Named {
  const char* name;
  const CodeTable& table;
};
#define TABLE(name) \
  { #name, name }
const Named tables[] = {TABLE(KGLiteracyAssessment_IA),
                        TABLE(TitleISchoolChoice_IA),
                        TABLE(TitleISuppServices_IA),
                        TABLE(PKProgramStandards_IA),
                        TABLE(SWVPP_IA),
                        TABLE(PKFundedHeadStart_IA),
                        TABLE(PKFundedSharedVisions_IA),
                        TABLE(PKFundedEmpowerment_IA),
                        TABLE(PKFundedParent_IA),
                        TABLE(PKFundedTitleI_IA),
                        TABLE(PKFundedSWVPP_IA),
                        TABLE(PKFundedOther_IA),
                        TABLE(RemovalType_IA),
                        TABLE(RemovalReason_IA),
                        TABLE(WeaponType_IA),
                        TABLE(DestinationCode_IA),
                        TABLE(ReceivingEdServices_IA),
                        TABLE(AtRisk_IA),
                        TABLE(FosterCare_IA),
                        TABLE(CPIDualEnrollment_IA),
                        TABLE(EntryType_IA),
                        TABLE(ServiceFacilityType_IA),
                        TABLE(ReasonNoAssessRead_IA),
                        TABLE(ReasonNoAssessSRI_IA),
                        TABLE(ReasonNoAssessMath_IA),
                        TABLE(ReasonNoAssessSci_IA),
                        TABLE(DiplomaType_IA),
                        TABLE(PostGradPlan_IA),
                        TABLE(PostGradLocation_IA),
                        TABLE(StudentOptionTransfer_IA),
                        TABLE(IEPType_IA),
                        TABLE(LevelIToIII_IA),
                        TABLE(CourseDeliveryMethod),
                        TABLE(CourseOrigination_IA),
                        TABLE(AccreditationArea_IA),
                        TABLE(CPRCourseCompletion_IA),
                        TABLE(CEIS_IA),
                        TABLE(MilitaryConnected_IA),
                        TABLE(PKProgram1Type_IA),
                        TABLE(PKProgram2Type_IA),
                        TABLE(PKAttendance_IA),
                        TABLE(TestStatus_WI),
                        TABLE(TuitionPayer_WI),
                        TABLE(ThirdPartyProvider_WI),
                        TABLE(ReasonOutOfDistrict_WI),
                        TABLE(KGProgram_WI),
                        TABLE(EdEnvironment_WI),
                        TABLE(YearsInUSSchools_WI),
                        TABLE(CompletedTerm_WI),
                        TABLE(Promotion_WI),
                        TABLE(RemovalModifiedTerm_WI),
                        TABLE(CourseTerm_WI),
                        TABLE(AltEdProgram_WI),
                        TABLE(BilingualProgram_WI),
                        TABLE(SingleMultiple_WI),
                        TABLE(CollegeCredit_WI),
                        TABLE(CourseEquivalency_WI),
                        TABLE(TeacherRole_WI),
                        TABLE(WorldLanguage_WI),
                        TABLE(IncidentType_WI),
                        TABLE(RemovalType_WI),
                        TABLE(EnglishProficiency_WI),
                        TABLE(ProgramFactType_NE),
                        TABLE(ProgramFactParticipation_NE),
                        TABLE(TechnicalSkills_NE),
                        TABLE(RelatedServices_NE),
                        TABLE(PlacementType_NE),
                        TABLE(SpEdSetting_NE),
                        TABLE(PlacementReason_NE),
                        TABLE(SpEdExitReason_NE),
                        TABLE(Race_SD),
                        TABLE(MealEligibility_SD),
                        TABLE(GraduateStatus_SD),
                        TABLE(EnrollmentStatus_SD),
                        TABLE(SpEdCategory_SD),
                        TABLE(InstructionalProgram_SD),
                        TABLE(PrimaryDisability_SD),
                        TABLE(MultipleDisability_SD),
                        TABLE(ELLStatus),
                        TABLE(ELLPlacementInstrument),
                        TABLE(ELLInstructionalProgram),
                        TABLE(ELLPlacementProficiency),
                        TABLE(ELLServed_WI),
                        TABLE(LEPDuration),
                        TABLE(RedesignatedEnglishFluent),
                        TABLE(HomelessStatus),
                        TABLE(UnaccompaniedYouth),
                        TABLE(HomelessServedMV),
                        TABLE(BirthState_WI),
                        TABLE(CourseLevel),
                        TABLE(StandardAddressed),
                        TABLE(SubjectArea),
                        TABLE(InstructionMethod),
                        TABLE(McccRecordType),
                        TABLE(EeRecordKind),
                        TABLE(EeProgramName),
                        TABLE(EeFeeStatus),
                        TABLE(EeFundingSource),
                        TABLE(EeRegisteringPersonType),
                        TABLE(EeEducationBackground),
                        TABLE(EeEmploymentStatus),
                        TABLE(EeClassRoomVolunteerType),
                        TABLE(EeCountOfClasses),
                        TABLE(EnrollmentCode),
                        TABLE(MigrantCode),
                        TABLE(DisabilityCode),
                        TABLE(DiplomaCategory),
                        TABLE(KGGroupCode),
                        TABLE(KindergartenProgramCode),
                        TABLE(YesNoCode),
                        TABLE(ContactType),
                        TABLE(PhoneKind)};
#undef TABLE

void ExpectSound(const char* name, int state, const CodeList& list) {
  SCOPED_TRACE(std::string(name) + " in state " + std::to_string(state));
  std::set<int> codes;
  std::set<std::string> shown;
  for (int n = 1; n <= static_cast<int>(list.rows.size()); ++n) {
    const int code = list.at(n);
    const bool first = codes.insert(code).second;
    EXPECT_TRUE(first || &list == &SpEdSetting_NE(NE)) << code;
    EXPECT_TRUE(!first || n < list.first || list.index(code) == n) << code;
    EXPECT_LE(list.shown(n).size(), 255u);
    EXPECT_TRUE(list.shown(n).empty() || shown.insert(list.shown(n)).second) << list.shown(n);
  }
  for (const int row : {list.unknown, list.outside, list.standard, list.first})
    EXPECT_LE(row, std::max<int>(1, static_cast<int>(list.rows.size())));
}
}  // namespace

TEST_F(Codes, EveryCodeHasItsOwnPlaceAndTextInItsList) {
  std::set<const CodeList*> seen;
  for (const auto& [name, table] : tables) {
    std::size_t rows = 0;
    for (const int state : {MN, SD, IA, WI, NE}) {
      rows += table(state).rows.size();
      if (seen.insert(&table(state)).second) ExpectSound(name, state, table(state));
    }
    EXPECT_GT(rows, 0u) << name;
  }
  for (const int state : {MN, SD, IA, WI, NE})
    for (const char* zip : {"55112", "58102"}) {
      open(state, zip);
      for (const auto list : {EntryCode, EntryCodeOfNewStudents, WithdrawalCode, WithdrawalCodeOrNone})
        ExpectSound("Entry or withdrawal", state, list());
    }
}

TEST_F(Codes, TextsOfCodes) {
  struct Case {
    const CodeTable& table;
    int state, code;
    const char *text, *filed;
  };
  for (const Case& c : std::initializer_list<Case>{{TitleISchoolChoice_IA, IA, 0, "99", "99"},
                                                   {TitleISchoolChoice_IA, IA, 7, "", "99"},
                                                   {DiplomaType_IA, IA, 7, "99", "99"},
                                                   {DiplomaType_IA, WI, 1, "", ""},
                                                   {PostGradPlan_IA, IA, 77, "99", "99"},
                                                   {RemovalType_IA, MN, 'S', "S", "S"},
                                                   {TestStatus_WI, WI, 0, "", "T"},
                                                   {ReasonOutOfDistrict_WI, WI, 5, "RCC ", "RCC "},
                                                   {CollegeCredit_WI, NE, 1, "Y", "Y"},
                                                   {HomelessStatus, MN, 4, "4", "4"},
                                                   {HomelessStatus, IA, 4, "", "99"},
                                                   {ELLStatus, WI, 0, "", "7"},
                                                   {LEPDuration, NE, 0, "6", "6"},
                                                   {BirthState_WI, WI, 0, "WI", "WI"},
                                                   {BirthState_WI, WI, 254, "", "WI"},
                                                   {DisabilityCode, MN, 13, "00  ", "00  "},
                                                   {DisabilityCode, NE, 4, "07", "07"},
                                                   {KGGroupCode, WI, 7, "KG", "KG"},
                                                   {EeCountOfClasses, MN, 98, "99", "99"},
                                                   {EeCountOfClasses, MN, 99, "", "1"}})
    EXPECT_EQ(std::pair(c.table(c.state).text(c.code), c.table(c.state).filed(c.code)),
              std::pair(std::string(c.text), std::string(c.filed)))
        << c.state << " " << c.code;
}

TEST_F(Codes, PositionsOfComboBoxes) {
  EXPECT_EQ(CompletedTerm_WI(WI).index(9), 1);
  EXPECT_EQ(TestStatus_WI(WI).index(9), 0);
  EXPECT_EQ(BirthState_WI(WI).index(60), 59);
  EXPECT_EQ(KGLiteracyAssessment_IA(IA).at(0), 21);
  EXPECT_EQ(CourseDeliveryMethod(IA).index(99), 2);
  EXPECT_EQ(CourseLevel(MN).at(13), 0);
  EXPECT_EQ(ELLPlacementInstrument(MN).index(0), 0);
  EXPECT_EQ(SpEdSetting_NE(NE).index(5), 5);
  EXPECT_EQ(DisabilityCode(IA).indexOfText("EBD "), 5);
  EXPECT_EQ(DisabilityCode(IA).indexOfText("EBD"), 0);
  EXPECT_EQ(KGProgram_WI(WI).ofText("50kg"), 0);
  EXPECT_EQ(KGProgram_WI(WI).ofText("50KG"), 4);
  EXPECT_EQ(ProgramFactParticipationOfGroup_NE(3).at(3), 3002);
  EXPECT_EQ(ProgramFactParticipationOfGroup_NE(2).index(1003), 1);
  EXPECT_EQ(ProgramFactType_NE(NE).group(117), 1);
  EXPECT_EQ(ProgramFactType_NE(NE).group(118), 0);
}

TEST_F(Codes, EntryAndWithdrawal) {
  EXPECT_EQ(EntryCode().rows.size(), 16u);
  EXPECT_EQ(EntryCodeOfNewStudents().rows.size(), 15u);
  EXPECT_EQ(EntryCode().at(17), 0);
  open(IA);
  EXPECT_EQ(WithdrawalCode().rows.size(), 25u);
  EXPECT_EQ(WithdrawalCodeOrNone().at(26), 26);
  EXPECT_EQ(WithdrawalCodeOrNone().at(1), 0);
  open(WI);
  EXPECT_EQ(EntryCodeOfNewStudents().at(4), 25);  // 24 is left out before it
  EXPECT_EQ(WithdrawalCode().text(50), "TC  ");
  struct Defaults {
    int state;
    const char* zip;
    int entry, withdrawal;
  };
  for (const auto& d : {Defaults{MN, "", 14, 4},
                        {IA, "", 14, 1},
                        {WI, "", 14, 50},
                        {NE, "", 23, 46},
                        {SD, "57104", 14, 4},
                        {SD, "58102", 1, 54}}) {
    open(d.state, d.zip);
    EXPECT_EQ(EntryCode().standardCode(), d.entry) << d.state;
    EXPECT_EQ(EntryCodeOfNewStudents().standardCode(), d.entry) << d.state;
    EXPECT_EQ(WithdrawalCode().standardCode(), d.withdrawal) << d.state;
  }
}

TEST_F(Codes, IowaOffersALongListOnlyToThoseWhoNeedIt) {
  EXPECT_EQ(ELLPlacementInstrumentFor(3).rows.size(), 6u);
  open(IA);
  for (const int code : {0, 7, 55}) EXPECT_EQ(ELLPlacementInstrumentFor(code).rows.size(), 2u) << code;
  EXPECT_EQ(ELLPlacementInstrumentFor(3).index(3), 4);
  EXPECT_EQ(ELLInstructionalProgramFor(14).rows.size(), 6u);
  EXPECT_EQ(ELLInstructionalProgramFor(13).rows.size(), 15u);
}

TEST_F(Codes, RulesOfIowa) {
  open(IA, "", 2475);
  EXPECT_EQ(PadLocationCode_IA("1234", 8), "12340000");
  EXPECT_EQ(PadLocationCode_IA("123456", 8), "123456");
  EXPECT_EQ(PadLocationCode_IA("123456789", 8), "12345678");
  EXPECT_EQ(FormatNumberWithLetter_IA(2, 45) + FormatNumberWithLetter_IA(10, 45) + FormatNumberWithLetter_IA(4, 45),
            "45A45C");
  EXPECT_EQ(GetStateBuildingCodeOfDistrict_IA(), "23228602");
  EXPECT_EQ(AdjustEntryCodeForBuilding(1), 81);
  EXPECT_TRUE(NeedsDestinationLocation_IA(6) && !NeedsDestinationLocation_IA(7) && NeedsReceivingEdServices_IA(29));
  open(IA);
  EXPECT_EQ(AdjustEntryCodeForBuilding(1), 1);
}

TEST_F(Codes, RulesOfWisconsin) {
  open(WI);
  EXPECT_EQ(GetCodeText_TuitionPayer_WI(2, 36), "0036");
  for (const int code : {0, 1, 9}) EXPECT_EQ(GetCodeText_TuitionPayer_WI(code, 36), "NONE");
  EXPECT_EQ(ThirdPartyProvider_WI().second(4), "7302");
  EXPECT_EQ(GetGradeEarnedCode_WI("CP  "), "CBC");
  EXPECT_EQ(GetGradeEarnedCode_WI("I") + GetCompletionStatusCode_WI("I"), "NA");
  EXPECT_EQ(GetIncidentTypeText_WI("TO"), "??");
  IncidentRecord incident;
  EXPECT_EQ(GetRemovalTypesText_WI(incident), "");
  incident.removals.push_back({.Type = "OS"});
  EXPECT_EQ(GetRemovalTypesText_WI(incident), "Out-of-School Suspension");
  incident.removals.push_back({.Type = "EX"});
  EXPECT_EQ(GetRemovalTypesText_WI(incident), "Multiple");
  struct Disabilities {
    std::array<std::int16_t, 5> codes;
    const char *summary, *list;
  };
  for (const Disabilities& d : std::initializer_list<Disabilities>{{{}, "None", ""},
                                                                   {{2, 6}, "Multiple", "CD:LD"},
                                                                   {{12}, "SDD Significant Developmental Delay", ""},
                                                                   {{12, 3}, "Multiple", "DB"}}) {
    EXPECT_EQ(FormatSecondaryDisabilitySummary(d.codes), d.summary);
    EXPECT_EQ(FormatSecondaryDisabilityList(d.codes), d.list);
  }
}

TEST_F(Codes, RulesOfMinnesota) {
  EXPECT_EQ(CourseLevel_LetterCount(12), 3);
  EXPECT_EQ(CourseLevel_LetterCount(0), 0);
  EXPECT_EQ(CourseLevel_CollegeLetter(13), 'D');
  EXPECT_EQ(CourseLevel_CollegeLetter(6), ' ');
  struct Term {
    int type, number;
    const char* kind;
  };
  for (const Term& t :
       {Term{0, 0, "OT"}, {1, 1, "Y"}, {3, 2, "S"}, {7, 4, "Q"}, {8, 1, "T"}, {14, 4, "H"}, {17, 0, "OT"}})
    EXPECT_EQ(std::pair(McccTermNumber(t.type), McccTermTypeText(t.type)), std::pair(t.number, std::string(t.kind)));
  EXPECT_TRUE(IsInstructionLanguageCourseCode("02956") && !IsInstructionLanguageCourseCode("12956"));
  EXPECT_TRUE(MarssPrimaryDisability_IsValid(54) && !MarssPrimaryDisability_IsValid(13));
  EXPECT_EQ(EeProgramList({}), "");
  EXPECT_EQ(EeProgramList({.FundingSource = 2, .ParentFee = true, .Title1 = true}), "P2,PF,T1");
}

namespace {
struct Student {
  std::int16_t destination = 77;  // no such code
  FixedText<5> entryType = "01825";
  std::uint8_t instrument = 3;
  bool operator==(const Student&) const = default;
};

void Edit(Student& student) {
  const DlgScope dlg(90021);
  Fields<Student> fields({Field_Code(2701, &Student::destination, DestinationCode_IA),
                          Field_Code(2702, &Student::entryType, EntryType_IA),
                          Field_Code(2703, &Student::instrument, ELLPlacementInstrumentFor)});
  fields.Show(student);
  for (ItemId hit = 0; hit != OK;) fields.Accept(hit = Dlg_Modal(), student);
}
}  // namespace

TEST_F(Codes, AComboBoxStoresWhatTheUserChooses) {
  open(IA);
  UiScript ui;
  ui.check([&] { EXPECT_EQ(ui.text(2703), "3 Other"); });
  ui.pick(2701, "10 Home-school - non-accredited school").pick(2702, "09999 Other").pick(2703, 8).click(OK);
  Student student;
  Edit(student);
  EXPECT_EQ(student, (Student{10, "09999", 7}));
}

TEST_F(Codes, AnUnknownCodeStaysUntilAnotherIsChosen) {
  open(IA);
  UiScript ui;
  ui.pick(2701, 1).click(OK);  // shown already
  Student student{.entryType = "00000"};
  Edit(student);
  EXPECT_EQ(student, (Student{.entryType = "00000"}));
}
