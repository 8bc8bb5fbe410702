#include "office/student_data/student_fields.h"

#include <algorithm>

#include "office/student_data/student_field_kinds.h"
#include "session/admin_info.h"
#include "session/codes/code_items.h"
#include "session/codes/countries.h"
#include "session/codes/ell_homeless_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/language_codes.h"
#include "session/codes/nebraska_codes.h"
#include "session/codes/student_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "session/district_rules.h"
#include "session/title_one.h"
#include "state/iowa/preschool.h"
#include "students/records/district_defaults.h"
#include "students/student_values.h"

using namespace student_fields;

namespace {
// Fields that the code below the tables uses.
constexpr ItemId stateReport = 1004, teenParent = 1016, titleOne = 1009, healthCareOptOut = 1054,
                 lepParticipation = 1013, payerDistrict = 1145, environment = 2728, parentPlaced = 1036,
                 accountableBuilding = 1136, postGradLocation = 2754, postGradPlan = 2751, specialEd = 1011,
                 specialEdDate = 1129, iep = 1012, iepDate = 1130, plan504 = 1023, plan504Date = 1137, ellDate = 1131,
                 immigrant = 1014, immigrantDate = 1133, migrant = 2743, migrantDate = 1132, nativeLanguage = 1146,
                 languageCode = 1147, languages = 2734;
// Lists, texts and buttons, which have no value of their own.
constexpr ItemId stateIdLabel = 2513, countyLabel = 2530, earlyEducationPane = 376, editPreschool = 1083,
                 preschoolSummary = 2589, iepPlacementLabel = 2659, graduatesLabel = 2570, programsLabel = 2578,
                 historyLabel = 2516, editHistory = 1072, iepDateLabel = 2658, secondaryLabel = 2535,
                 secondaryDisabilities = 2536, editSecondary = 1073, languageName = 2650, programFacts = 2724,
                 editProgramFacts = 1074, nothingToReport = 2699, customFields = 2752, editCustom = 1082,
                 onlyInBuilding = 2577, studentNumber = 2501, age = 2586, migrantYears = 2512;

struct Item {
  bool here;  // in the open state
  Field<StudentRecords> field;
};
using Items = std::vector<Item>;

struct States {
  const bool minnesota = StateSelector == Minnesota, southDakota = StateSelector == SouthDakota,
             iowa = StateSelector == Iowa, wisconsin = StateSelector == Wisconsin, nebraska = StateSelector == Nebraska;
};
constexpr bool all = true;

DateRule dates() { return {.year = CurrentSchoolYear}; }

template <class Rec>
Field<Rec> Date(ItemId item, Seconds1904 Rec::*member, const char* name) {
  return Field_Date(item, member, dates(), std::string(name) + " date must be mm/dd/yy or mm/dd/yyyy format.");
}

Field<General> Number(ItemId item, std::int32_t General::*member) {  // of a district or a school
  using Limits = std::numeric_limits<std::int32_t>;
  return Field_Number(item, member, Limits::min(), Limits::max(), "Please enter a number.");
}

Items nameBlock() {
  const auto isKindergartner = [](const Summary& s) { return s.Grade == 0; };
  return {
      {all, Field_Name(1101, &Summary::LastName)},
      {all, Field_Name(1102, &Summary::FirstName)},
      {all, Field_Name(1117, &Summary::MiddleName)},
      {all, Field_Name(1141, &Summary::SuffixName)},
      {all, Field_Grade(1103)},
      {all, Field_Sex(1109)},
      {all, Field_Code(2702, &Summary::KindergartenGroup, KindergartenGroups).when(isKindergartner)},
      {all, Field_AdultPriceGroup(2758)},
      {all, Field_Advisor(2703)},
      {all, Field_Building(2749)},
      {all, Field_PutBack(Field_Number(1125, &General::BuildingNumber, 0, 99999,
                                       "Building numbers must be a between 0 & 99999 (5 digits)."))},
      {all, Field_Text(1116, &Person::Comments)},
  };
}

Items general(const FieldSwitches& switches) {
  const States in;
  const auto isInKindergarten = [](const StudentRecords& s) { return IowaKindergartenKind(s) == IowaKindergarten; };
  return {
      {all, Field_Check(1001, &Summary::IsMember)},
      {all, Field_Not(1003, &Summary::IsLeftOutOfAttendance)},
      {State_IsServed(StateSelector), Field_Not(stateReport, &Summary::IsLeftOutOfStateReports)},
      {all, Field_Check(1002, &Summary::IsRanked)},
      {all, Field_Not(1008, &General::IsNotInHonorRoll)},
      {!in.nebraska, Field_Check(1010, &Summary::IsGifted)},
      {in.nebraska, Field_Check(1047, &Summary::IsGifted)},
      {in.nebraska, Field_Check(1048, &General::IsHighAbilityLearnerCheck)},
      {all, Field_Check(1018, &General::IsSpecialConsiderations)},
      {in.nebraska, Field_Check(1049, &General::IsHonorsOrAdvancedPlacementCheck)},
      {in.wisconsin, Field_Check(1034, &General::EarlyIntServCheck)},
      {in.minnesota, Field_Check(1015, &General::MN_WardOfState)},
      {in.minnesota, Field_Check(1017, &General::IsDisplacedHomemaker)},
      {in.minnesota || in.nebraska, Field_Check(teenParent, &General::IsTeenParent)},
      {in.nebraska, Field_Check(1046, &General::EarlyIntServCheck)},

      {all, Field_BirthDate(1104)},
      {all, Date(1124, &Person::GraduationDate, "Graduation")},
      {in.nebraska,
       Field_NumberOrBlank(1150, &Person::GradYear, {2000, 2050}, "Graduation year must be a valid four-digit year.")},
      {!in.iowa, Number(1135, &General::ResidentDistrict)},
      {!in.iowa, Number(1143, &General::AttendingDistrict)},
      {!in.iowa, Number(accountableBuilding, &General::AccountableBuilding)},
      {in.wisconsin, Field_Text(1154, &General::WslsSchool)},
      {in.iowa, Field_Code(2763, &General::EarlyInterveningServices, CEIS_IA)},
      {in.iowa,
       Field<StudentRecords>(Field_Code(2768, &General::PreschoolAttendance, PKAttendance_IA)).when(isInKindergarten)},
      {in.iowa, Field_KindergartenLiteracy(2767)},

      {all, Field_ReferenceNumber(1113, switches)},
      {all, Field_SocialSecurity(1105)},
      {all, Field_Text(1106, &Summary::MarssAlternateID)},
      {!in.minnesota && !in.southDakota, Field_StateId(1134, in.iowa ? 10 : 14)},
      {all, Field_Text(1126, &Person::Username)},
      {all, Field_Password(1127)},
      {all, Field_Text(1128, &Person::EmailAddress)},

      {all, Field_Text(1107, &Summary::LockerNumber)},
      {all, Field_LockerCombination(1108)},
      {all, Field_Bus(1118)},
      {all, Field_Number(1119, &Summary::ResidentStatus, 0, 9)},
      {all, Field_Number(1120, &Summary::Transported, 0, 9)},
      {!in.iowa, Field_Number(1121, &Summary::County, 0, in.nebraska ? 100 : 255)},
  };
}

Items specialEducation() {
  const States in;
  const bool hasDisability = in.wisconsin || in.nebraska;
  return {
      {all, Field_Check(specialEd, &General::IsSpecialEducation)},
      {all, Date(specialEdDate, &General::SpecialEducationDate, "Special Ed")},
      {!in.iowa, Field_Check(iep, &General::IepValue)},
      {all, Date(iepDate, &General::IepDate, "IEP")},
      {all, Field_Check(plan504, &General::IsHas504Plan)},
      {all, Date(plan504Date, &General::Has504PlanDate, "504 Plan")},
      {in.iowa, Date(1155, &General::IepStaffedOutDate, "IEP")},
      {in.nebraska, Date(1140, &General::SpecialEdExitDate, "Special educ exit")},
      {in.nebraska,
       Field_Number(1139, &General::SpecialEdPercentage, 0, 100, "Special educ percentage must be between 0 and 100.")},
      {in.iowa, Field_Code(2756, &General::IepValue, IEPType_IA)},
      {hasDisability, Field_Code(2723, &Summary::PrimaryDisability, DisabilityCode)},
      {in.wisconsin, Field_Code(environment, &General::EducationEnvironment, EdEnvironment_WI)},
      {in.wisconsin, Field_Check(parentPlaced, &General::IsParentPlacedPrivateCheck)},
      {in.nebraska, Field_Code(2744, &General::SpecialEdRelatedServices, RelatedServices_NE)},
      {in.nebraska, Field_Code(2745, &General::SpecialEdPlacementType, PlacementType_NE)},
      {in.nebraska, Field_Code(2746, &General::SpecialEdSetting, SpEdSetting_NE)},
      {in.nebraska, Field_Code(2747, &General::SpecialEdPlacementReason, PlacementReason_NE)},
      {in.nebraska, Field_Code(2748, &General::SpecialEdExitReason, SpEdExitReason_NE)},
      {in.nebraska, Field_Check(1030, &General::IsSpecialEdSchoolAgeIndicator)},
      {in.nebraska, Field_Check(1031, &General::IsSpecialEdSurrogateAppointed)},
      {in.nebraska, Field_Check(1058, &General::IsAlternativeAssessment)},
  };
}

Items entry() {
  const States in;
  return {
      {all, Field_Text(1114, &Person::Birthplace)},
      {all, Field_Code(2711, &Person::BirthCountry, BirthCountry)},
      {in.wisconsin, Field_Code(2737, &Person::BirthState, BirthState_WI)},
      {all, Date(1111, &Person::EntryDateDistrict, "Entry")},
      {all, Date(1142, &Person::EntryDateSchool, "Entry")},
      {all, Field_Text(1115, &Person::LastSchoolAttended)},
      {in.wisconsin, Field_Code(2735, &General::YearsInUSSchools, YearsInUSSchools_WI)},
      {in.iowa, Field_Date(1149, &Person::ImmigrantFirstEnrollDate, dates(),
                           "Immigrant First Enrollment Date into US School must be mm/dd/yy or mm/dd/yyyy format.")},
      {all, Field_Code(migrant, &Person::Migrant, MigrantCode)},
      {all, Date(migrantDate, &Person::MigrantDate, "Migrant")},
      {all, Field_Check(immigrant, &Person::IsImmigrant)},
      {all, Date(immigrantDate, &Person::ImmigrantDate, "Immigrant")},
      {all, Field_Text(1112, &Person::ImmigrantFrom)},
      {all, Field_Code(2710, &General::Homeless, HomelessStatus)},
      {in.iowa, Field_Code(2764, &General::UnaccompaniedYouth, UnaccompaniedYouth)},
      {in.iowa, Field_Code(2765, &General::HomelessServedThroughMcKinneyVento, HomelessServedMV)},
      {in.nebraska, Field_Check(1053, &General::HomelessStuServCheck)},
  };
}

Items titlePrograms() {
  const States in;
  const auto reading = [](General& g, bool on) { g.MN_TitleOneParticipation = on ? 'Y' : 'N'; };
  const auto math = [](General& g, bool on) { g.IsTitle1Math = on; };
  return {
      {all, Field_TitleOne(titleOne, &TitleOneFlags::reading, reading)},
      {!in.minnesota && !in.wisconsin, Field_TitleOne(1020, &TitleOneFlags::math, math)},
      {!in.iowa, Field_Check(1021, &General::IsTitle3)},
      {in.nebraska, Field_Check(1039, &Summary::IsTitle1Science)},
      {in.nebraska, Field_Check(1040, &Summary::IsTitle1SocialStudy)},
      {in.nebraska, Field_Check(1041, &Summary::IsTitle1SocialWork)},
      {in.nebraska, Field_Check(1042, &Summary::IsTitle1Dental)},
      {in.nebraska, Field_Check(1043, &Summary::IsTitle1EarlyChildEducation)},
      {in.nebraska, Field_Check(1044, &Summary::IsTitle1VocCar)},
      {in.nebraska, Field_Check(1045, &Summary::IsTitle1Other)},
      {in.iowa, Field_Code(2732, &General::Title1SchoolChoiceStatus, TitleISchoolChoice_IA)},
      {in.iowa, Number(1138, &General::Title1SchoolChoiceSchool)},
      {in.iowa, Field_Code(2733, &General::IA_d0305_SupplementalServices, TitleISuppServices_IA)},
  };
}

// A date is lost without a level, and a Wisconsin student's level is for the teachers to determine.
Field<Summary> ellPlacementDate() {
  Field<Summary> field = Date(ellDate, &Summary::EllPlacementDate, "ELL");
  if (StateSelector != Wisconsin) return field;
  field.take = [take = field.take](Summary& s) {
    Summary typed = s;
    if (!take(typed) || (typed.EllPlacementDate && !s.LepPart)) return false;
    s = typed;
    return true;
  };
  field.why = [why = field.why] {
    Seconds1904 date = 0;
    const bool isDate = FieldText_Date(ellDate, dates(), date) == Typed::Valid;
    return isDate ? "Choose the student's ELL/LEP level first." : why();
  };
  field.putBack = true;  // otherwise the user can't go to the level
  return field;
}

Items englishLearner() {
  const States in;
  const bool onlyYesOrNo = in.minnesota || in.southDakota || in.nebraska;
  return {
      {!onlyYesOrNo, Field_EllStatus(2713)},
      {onlyYesOrNo, Field_Check(lepParticipation, &Summary::LepPart)},
      {in.nebraska, Field_Check(1057, &General::IsLepEligible)},
      {all, ellPlacementDate()},
      {all, Date(1144, &Summary::EllExitDate, "ELL")},
      {in.wisconsin, Field_Code(2738, &General::EllServed, ELLServed_WI)},
      {in.nebraska, Field_Code(2742, &General::LepDuration, LEPDuration)},
      {in.nebraska, Field_Code(2766, &General::RedesignatedEnglishFluent, RedesignatedEnglishFluent)},
      {in.minnesota || in.wisconsin, Field_NativeLanguage(nativeLanguage)},
      {in.iowa || in.nebraska, Field_LanguageCode(languageCode)},
      {in.iowa || in.nebraska, Field_Language(languages)},
      {in.iowa, Field_Code(2715, &Summary::LepAssessment, ELLPlacementInstrumentFor)},
      {in.iowa, Field_Code(2716, &Summary::LepProfLevel, ELLPlacementProficiency)},
      {in.iowa, Field_Code(2717, &Summary::LepProgram, ELLInstructionalProgramFor)},
  };
}

Items stateReporting() {
  const States in;
  return {
      {in.minnesota, Field_Check(healthCareOptOut, &General::OptOutMinnesotaCare)},
      {in.wisconsin, Field_Code(2731, &General::TestStatus, TestStatus_WI)},
      {in.wisconsin, Field_Code(2721, &General::IA_DiplomaCategory, DiplomaCategory)},
      {in.wisconsin, Field_Code(2722, &Summary::EnrollmentType, ReasonOutOfDistrict_WI)},
      {in.wisconsin, Field_Code(2729, &General::ThirdParty, ThirdPartyProvider_WI)},
      {in.wisconsin, Field_Code(2730, &General::PayerType, TuitionPayer_WI)},
      {in.wisconsin, Field_Number(payerDistrict, &General::PayerDistrictNum, 0, 9999)},
      {in.wisconsin, Field_Code(2740, &General::CompletedTerm, CompletedTerm_WI)},
      {in.wisconsin, Field_Code(2741, &General::Promotion, Promotion_WI)},
      {in.iowa, Field_Code(2750, &General::IA_DiplomaCategory, DiplomaType_IA)},
      {in.iowa, Field_Code(postGradLocation, &General::IA_GradFollowupLocation, PostGradLocation_IA)},
      {in.iowa, Field_Code(postGradPlan, &General::IA_GradFollowupType, PostGradPlan_IA)},
      {District_IsInSouthDakota(), Field_Code(2757, &General::GraduationPathway, GraduationPathway)},
      {in.iowa, Field_Code(2760, &General::ReasonNoAssessment_Reading, ReasonNoAssessRead_IA)},
      {in.iowa, Field_Code(2761, &General::ReasonNoAssessment_Math, ReasonNoAssessMath_IA)},
      {in.iowa, Field_Code(2762, &General::ReasonNoAssessment_Science, ReasonNoAssessSci_IA)},
      {in.iowa, Field_Code(2739, &Person::AtRisk, AtRisk_IA)},
      {in.iowa, Field_Code(2755, &General::StudentOptionTransfer, StudentOptionTransfer_IA)},
      {in.iowa, Field_Code(2759, &Person::CprCourseCompletion, CPRCourseCompletion_IA)},
      {in.iowa, Field_Code(2769, &General::MilitaryConnectedStatus, MilitaryConnected_IA)},
      {in.iowa, Field_Program(1151, &General::Program1)},
      {in.iowa, Field_Program(1152, &General::Program2)},
      {in.iowa, Field_Program(1153, &General::Program3)},
      {in.iowa, Field_Check(1050, &General::IA_d0335_21stCentury)},
  };
}

Items race() {
  const States in;
  const bool answers =
      in.iowa || in.wisconsin || in.nebraska || District_IsInSouthDakota() || District_IsInNorthDakota();
  const bool boxes = in.minnesota || answers;
  return {
      {answers && !in.minnesota, Field_Code(2726, &Person::EthnicityHispanic, YesNoCode)},
      {in.minnesota, Field_Yes(1024, &Person::EthnicityHispanic)},
      {boxes, Field_Yes(1025, &Person::EthnicityIndian)},
      {boxes, Field_Yes(1026, &Person::EthnicityAsian)},
      {boxes, Field_Yes(1027, &Person::EthnicityBlack)},
      {boxes, Field_Yes(1028, &Person::EthnicityPacificIslander)},
      {boxes, Field_Yes(1029, &Person::EthnicityWhite)},
      {all, Field_Number(1122, &Summary::Race, 1, 5)},
  };
}

void nameItems() {
  const States in;
  DlgItem_SetText(stateReport, in.iowa ? "SRI" : in.wisconsin ? "WI ISES" : in.nebraska ? "NE NSSRS" : "State Report");
  if (in.minnesota) {
    DlgItem_SetText(teenParent, "Teen Parent");
    DlgItem_SetText(titleOne, "Title I");
    DlgItem_SetText(healthCareOptOut, "Minnesota Health Care Opt Out");
  }
  if (in.nebraska) {
    DlgItem_SetText(countyLabel, "FTE %");  // 0 is full time
    DlgItem_SetText(lepParticipation, "LEP Participation");
    DlgItem_SetText(editHistory, "");  // Iowa's button uses the only Alt letter left for this one
    DlgItem_SetText(editProgramFacts, "Edit Programs Fact...");
  }
  if (!in.minnesota && !in.southDakota) DlgItem_SetText(stateIdLabel, "ID #");
}

void hideOthers() {
  const States in;
  const bool district = Login_IsDistrictLevel();
  const bool reportsNothing = !in.minnesota && !in.iowa && !in.wisconsin && !in.nebraska && !District_IsInSouthDakota();
  const std::pair<bool, std::vector<ItemId>> items[] = {
      {in.minnesota, {earlyEducationPane}},
      {in.iowa,
       {editPreschool, preschoolSummary, iepPlacementLabel, graduatesLabel, programsLabel, historyLabel, editHistory}},
      {!in.iowa, {iepDateLabel}},
      {in.wisconsin, {secondaryLabel, secondaryDisabilities, editSecondary}},
      {in.minnesota || in.wisconsin, {languageName}},
      {in.nebraska, {programFacts, editProgramFacts}},
      {reportsNothing, {nothingToReport}},
      {!district, {customFields, editCustom}},
      {district, {onlyInBuilding}}};
  for (const auto& [here, ids] : items)
    if (!here) std::ranges::for_each(ids, DlgItem_Hide);
}
}  // namespace

std::vector<Field<StudentRecords>> StudentFields(const FieldSwitches& switches) {
  std::vector<Field<StudentRecords>> fields;
  for (Items& pane : std::array{nameBlock(), general(switches), specialEducation(), entry(), titlePrograms(),
                                englishLearner(), stateReporting(), race()})
    for (Item& item : pane) {
      if (item.here)
        fields.push_back(std::move(item.field));
      else
        DlgItem_Hide(item.field.item);
    }
  nameItems();
  hideOthers();
  return fields;
}

void ShowStudentTexts(const StudentRecords& r) {
  const States in;
  const auto show = [](ItemId item, const std::string& text) { DlgItem_SetTextNoFocus(item, text); };
  show(studentNumber, r.StudentID ? std::to_string(r.StudentID) : "---");
  const bool isBorn = r.BirthMonth && r.BirthDate;
  show(age, isBorn ? Fmt("(%d)", Date_AgeInYears(r.BirthMonth, r.BirthDate, r.BirthYear)) : "");
  show(migrantYears, YearsAsMigrantText(r));
  if (in.minnesota || in.wisconsin) show(languageName, LanguageNameForStudentCode(r.NativeLanguage));
  if (in.wisconsin)
    show(secondaryDisabilities, FormatSecondaryDisabilitySummary(std::array{
                                    r.SD_MultipleDisability1, r.SD_MultipleDisability2, r.SD_MultipleDisability3,
                                    r.SD_MultipleDisability4, r.SD_MultipleDisability5}));

  if (in.wisconsin) {
    DlgItem_Enable(payerDistrict, r.PayerType == PayedByOtherDistrict);
    for (const ItemId item : {environment, parentPlaced, secondaryLabel, secondaryDisabilities, editSecondary})
      DlgItem_Enable(item, r.PrimaryDisability != 0);
  }
  if (!in.iowa) DlgItem_Enable(accountableBuilding, r.ResidentDistrict != OwnDistrict());
  if (in.iowa) {
    for (const ItemId item : {editPreschool, preschoolSummary})
      DlgItem_Show(item, IowaKindergartenKind(r) == IowaPreschool);
    show(preschoolSummary, FormatPreschoolSummary(r));
    for (const ItemId item : {postGradLocation, postGradPlan})
      DlgItem_Enable(item, r.IA_DiplomaCategory != PostGradLocation_IA().at(1));
  }
  if (in.minnesota) DlgItem_Enable(titleOne, !IsTitleOneSettled(r));
}

void ShowTypedLanguage(ItemId typedIn, Summary student) {
  if (typedIn == nativeLanguage)
    DlgItem_SetTextNoFocus(languageName, LanguageNameForStudentCode(DlgItem_GetText(nativeLanguage)));
  if (typedIn != languageCode) return;
  if (const std::string code = DlgItem_GetText(languageCode); !code.empty()) SetStudentLanguageFromText(code, student);
  Combo_SetSelection(languages, PlaceOfLanguage(student));
}

ItemId DateToType(ItemId hit, const StudentRecords& before, const StudentRecords& now) {
  const auto ticked = [](auto was, auto is) { return is && !was; };
  switch (hit) {
    case specialEd: return ticked(before.IsSpecialEducation, now.IsSpecialEducation) ? specialEdDate : 0;
    case iep: return ticked(before.IepValue, now.IepValue) ? iepDate : 0;
    case plan504: return ticked(before.IsHas504Plan, now.IsHas504Plan) ? plan504Date : 0;
    case lepParticipation: return ticked(before.LepPart, now.LepPart) ? ellDate : 0;
    case immigrant: return ticked(before.IsImmigrant, now.IsImmigrant) ? immigrantDate : 0;
    case migrant: return now.Migrant && now.Migrant != before.Migrant ? migrantDate : 0;
  }
  return 0;
}
