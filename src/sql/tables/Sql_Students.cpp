#include "sql/tables/Sql_Students.h"

#include "sql/queries.h"
#include "sql/tables/Sql_DeletedNumbers.h"
#include "sql/tables/join_students.h"
#include "sql/tables/named_columns.h"

namespace {
using Row = StudentsRow;
// clang-format off
constexpr auto columns = Numbered<StudentsRow>({
    COLUMN(QELRecordNumber),
    // StudentSummaryRecord
    COLUMN(StudentID), COLUMN(StuRefNum), COLUMN(LastName), COLUMN(FirstName), COLUMN(MiddleName),
    COLUMN(GeneralStateID), COLUMN(EnrollmentType), COLUMN(EllPlacementDate, Sql::Date), COLUMN(LepAssessment),
    COLUMN(LepProfLevel), COLUMN(LepProgram), COLUMN(EllExitDate, Sql::Date), COLUMN(SuffixName),
    COLUMN(IsTitle1Science), COLUMN(IsTitle1SocialStudy), COLUMN(IsTitle1SocialWork), COLUMN(IsTitle1Dental),
    COLUMN(IsTitle1EarlyChildEducation), COLUMN(IsTitle1VocCar), COLUMN(IsTitle1Other), COLUMN(DbBuildingNumber),
    COLUMN(LockerNumber), COLUMN(LockerCombination), COLUMN(MarssAlternateID), COLUMN(SocialSecurityNumber),
    COLUMN(County), COLUMN(BusNumber), COLUMN(Homeroom), COLUMN(Grade), LETTER_OR_BLANK(Gender), COLUMN(KindergartenGroup),
    COLUMN(AdultPriceGroupID), COLUMN(ResidentStatus), COLUMN(Transported), COLUMN(IsMember), COLUMN(IsInUse),
    COLUMN(IsRanked), COLUMN(IsGifted), COLUMN(IsIaOrSdLanguageSelect), COLUMN(IsPseoConcurrent), COLUMN(LepPart),
    COLUMN_AS("IsIncludeInMarss", IsLeftOutOfStateReports), COLUMN(Race), COLUMN(HomeLanguage), COLUMN(PrimaryDisability),
    COLUMN(IaOrSdLanguageChar2), COLUMN_AS("IncludeInAttendance", IsLeftOutOfAttendance), COLUMN(BirthYear), COLUMN(BirthMonth),
    COLUMN(BirthDate),
    COLUMN(GradStandardYear),
    // GeneralStudentRow
    COLUMN(ResidentDistrict), COLUMN(AttendingDistrict), COLUMN(BuildingNumber), COLUMN(AccountableBuilding),
    COLUMN(TransportationDistrictNumber), COLUMN(TransportationDistrictType), COLUMN(MN_TitleOneParticipation),
    COLUMN(MN_MigrantIndicator), COLUMN(MN_Transportation), COLUMN(MN_EconomicIndicator),
    COLUMN(MN_SpecialEdEvalSetting), COLUMN(MN_WardOfState), COLUMN(MN_IndependentStudy), COLUMN(OptOutMinnesotaCare),
    COLUMN(OptOutGeneralAssistMedicalCare), COLUMN(NativeLanguage), COLUMN(SupplementalEducationServices),
    COLUMN(IsTeenParent), COLUMN(IsDisplacedHomemaker), COLUMN(IsSpecialConsiderations),
    COLUMN(IsHighAbilityLearnerCheck), COLUMN(IsHonorsOrAdvancedPlacementCheck), COLUMN(IsNotInHonorRoll),
    COLUMN(EarlyIntServCheck), COLUMN(EarlyInterveningServices), COLUMN(Homeless), COLUMN(UnaccompaniedYouth),
    COLUMN(HomelessServedThroughMcKinneyVento), COLUMN(HomelessStuServCheck), COLUMN(IsTitle1Math), COLUMN(IsTitle3),
    COLUMN(Title1SchoolChoiceStatus), COLUMN(Title1SchoolChoiceSchool), COLUMN(IepValue), COLUMN(IepDate, Sql::Date),
    COLUMN(IepStaffedOutDate, Sql::Date), COLUMN(SpecialEducationDate, Sql::Date),
    COLUMN(SpecialEdExitDate, Sql::Date), COLUMN(Has504PlanDate, Sql::Date), COLUMN(IsSpecialEducation),
    COLUMN(IsHas504Plan), COLUMN(IsParentPlacedPrivateCheck), COLUMN(IsSpecialEdSchoolAgeIndicator),
    COLUMN(IsSpecialEdSurrogateAppointed), COLUMN(SpecialEdPercentage), COLUMN(SpecialEdRelatedServices),
    COLUMN(SpecialEdPlacementType), COLUMN(SpecialEdSetting), COLUMN(SpecialEdPlacementReason),
    COLUMN(SpecialEdExitReason), COLUMN(EducationEnvironment), COLUMN(SD_MultipleDisability1),
    COLUMN(SD_MultipleDisability2), COLUMN(SD_MultipleDisability3), COLUMN(SD_MultipleDisability4),
    COLUMN(SD_MultipleDisability5), COLUMN(SD_OccupationalTherapy), COLUMN(SD_PhysicalTherapy),
    COLUMN(SD_PsychologicalTherapy), COLUMN(SD_CounselingServices), COLUMN(SD_SocialWorkServices),
    COLUMN(SD_AudiologicalServices), COLUMN(SD_RecreationalTherapy), COLUMN(SD_SchoolHealthServices),
    COLUMN(SD_SpeechLanguageTherapy), COLUMN(SD_OtherTherapyServices), COLUMN(SD_OrientationAndMobility),
    COLUMN(SD_Transportation), COLUMN(SD_AssistedTechServices), COLUMN(SD_InstPgmType), COLUMN(SD_EnrollmentStatus),
    COLUMN(SD_StatusStartDate), COLUMN(LepDuration), COLUMN(EllServed), COLUMN(YearsInUSSchools), COLUMN(TestStatus),
    COLUMN(ThirdParty), COLUMN(PayerType), COLUMN(CompletedTerm), COLUMN(Promotion), COLUMN(PayerDistrictNum),
    COLUMN(IA_DiplomaCategory), COLUMN(IA_Dropout), COLUMN(IA_GradFollowupLocation), COLUMN(IA_GradFollowupType),
    COLUMN(IA_d0305_SupplementalServices), COLUMN(IA_d0335_21stCentury), COLUMN(FTE), COLUMN(FullAcademicYear),
    COLUMN(StudentOptionTransfer), COLUMN(MilitaryConnectedStatus), COLUMN(IsActivityCheck), COLUMN(IsCharterCheck),
    COLUMN(IsSportsParticipation), COLUMN(Program1), COLUMN(Program2), COLUMN(Program3),
    COLUMN(ReasonNoAssessment_Reading), COLUMN(ReasonNoAssessment_Math), COLUMN(ReasonNoAssessment_Science),
    COLUMN(PkFundedBy_HeadStart), COLUMN(PkFundedBy_CDCC), COLUMN(PkFundedBy_Empowerment), COLUMN(PkFundedBy_Parent),
    COLUMN(PkFundedBy_Title1), COLUMN(PkFundedBy_SWVPP), COLUMN(PkFundedBy_Other), COLUMN(PreschoolProgramOneType),
    COLUMN(PreschoolProgramTwoType), COLUMN(PreschoolProgramOneHours), COLUMN(PreschoolProgramTwoHours),
    COLUMN(PreschoolProgramOneSession), COLUMN(PreschoolProgramTwoSession), COLUMN(PreschoolQualityCheck),
    COLUMN(PreschoolStandards), COLUMN(PreschoolAttendance), COLUMN(KindergartenLiteracyAssessment),
    COLUMN(SwvppHours), COLUMN(SwvppParentPaidTuition), COLUMN(SwvppEmpowermentTuitionAssistance),
    COLUMN(PerkinsProgram1_ID), COLUMN(PerkinsProgram1_IsConcentratorIndicator),
    COLUMN(PerkinsProgram1_OccuaptionalProficiencyIndicator), COLUMN(PerkinsProgram2_ID),
    COLUMN(PerkinsProgram2_IsConcentratorIndicator), COLUMN(PerkinsProgram2_OccuaptionalProficiencyIndicator),
    COLUMN(PerkinsProgram3_ID), COLUMN(PerkinsProgram3_IsConcentratorIndicator),
    COLUMN(PerkinsProgram3_OccuaptionalProficiencyIndicator), COLUMN(PerkinsProgram4_ID),
    COLUMN(PerkinsProgram4_IsConcentratorIndicator), COLUMN(PerkinsProgram4_OccuaptionalProficiencyIndicator),
    AddedLater{COLUMN(IsLepEligible)}, AddedLater{COLUMN(IsAlternativeAssessment)},
    AddedLater{COLUMN(RedesignatedEnglishFluent)}, AddedLater{COLUMN(GraduationPathway, Sql::SmallInt, "default 9")},
    AddedLater{COLUMN(ReasonNoAssessment_SRI)}, AddedLater{COLUMN(WslsSchool)}});
// clang-format on

// The columns that a part of the row holds: those whose values change it.
template <class Part>
std::vector<std::int16_t> columnsOf() {
  const Value null{.null = true}, one{.i = 1, .d = 1, .s = "1", .t = 1};
  std::vector<std::int16_t> ids;
  for (const auto& column : columns) {
    StudentsRow without, with;
    column.in(without, null);
    column.in(with, one);
    if (static_cast<const Part&>(without) != static_cast<const Part&>(with)) ids.push_back(column.id);
  }
  return ids;
}
const std::vector<std::int16_t>& summary() {
  static const auto ids = columnsOf<StudentSummaryRecord>();
  return ids;
}
const std::vector<std::int16_t>& general() {
  static const auto ids = columnsOf<GeneralStudentRow>();
  return ids;
}

Cond at(int recordNumber) { return {"QELRecordNumber=?", {Arg(recordNumber)}}; }

template <class Rec>
Rc readAll(SqlErrorList& e, std::vector<Rec>& rows, std::vector<std::int16_t> ids) {
  std::vector<Rec> read(1);
  ids.push_back(StudentsTable.id("QELRecordNumber"));
  // In descending order, so that the first row tells how many entries are needed.
  const Pick pick{.order = "QELRecordNumber DESC", .only = std::move(ids)};
  const Rc rc = StudentsTable.each(e, pick, [&](const Row& row) {
    if (row.QELRecordNumber < 1) return;
    const auto place = static_cast<std::size_t>(row.QELRecordNumber);
    if (place >= read.size()) read.resize(place + 1);
    read[place] = row;
  });
  if (SqlSucceeded(rc)) rows = std::move(read);
  return rc;
}

template <class Rec>
Rc readOne(SqlErrorList& e, Rec& record, int recordNumber, bool lock, const std::vector<std::int16_t>& ids) {
  Row row;
  const Rc rc = StudentsTable.one(e, {.where = at(recordNumber), .lock = lock, .only = ids}, row);
  if (!SqlSucceededOrNoData(rc)) return rc;
  record = row;
  return 0;
}
}  // namespace

const Table<StudentsRow> StudentsTable{names::Students, columns, {1}, "KEY(`StuRefNum`)"};

Rc LoadAllStudentSummaries(SqlErrorList& e, std::vector<StudentSummaryRecord>& rows) {
  return readAll(e, rows, summary());
}

Rc LoadFileIntoMem_GeneralStudent(SqlErrorList& e, std::vector<GeneralStudentRow>& rows) {
  return readAll(e, rows, general());
}

Rc LoadFileIntoMem_WholeStudents(SqlErrorList& e, std::vector<StudentsRow>& rows) {
  return StudentsTable.all(e, {.order = "QELRecordNumber"}, rows);
}

Rc SqlFetchOneStudent_Students(SqlErrorList& e, StudentSummaryRecord& record, int recordNumber, bool lock) {
  return readOne(e, record, recordNumber, lock, summary());
}

Rc SqlFetchOneStudent_MoreStudents(SqlErrorList& e, GeneralStudentRow& record, int recordNumber, bool lock) {
  return readOne(e, record, recordNumber, lock, general());
}

Rc SqlFetchOneStudent_Whole(SqlErrorList& e, StudentsRow& record, int recordNumber, bool lock) {
  std::vector<std::int16_t> ids = summary();
  ids.insert(ids.end(), general().begin(), general().end());
  return readOne(e, record, recordNumber, lock, ids);
}

StudentsRow JoinStudentRows(const StudentsRow& latest, const StudentsRow& stored, const StudentsRow& now,
                            Overlap& both) {
  StudentsRow joined = latest;
  for (const auto& column : columns) {
    std::array<Value, 3> of;
    for (std::size_t n = 0; const StudentsRow* row : {&latest, &stored, &now}) column.out(*row, of[n++]);
    if (of[2] != of[1]) column.in(joined, JoinValue(of[0], of[1], of[2], both));
  }
  // Half of one date and half of another make no date.
  const auto joinAsOne = [&](const auto& part) {
    part(joined) = JoinValue(part(latest), part(stored), part(now), both);
  };
  joinAsOne([](auto& row) { return std::tie(row.BirthYear, row.BirthMonth, row.BirthDate); });
  joinAsOne([](auto& row) { return std::tie(row.LockerNumber, row.LockerCombination); });
  return joined;
}

void DefaultStudentSexToF(StudentSummaryRecord& record) {
  if (record.Gender == 0 || record.Gender == ' ') record.Gender = 'F';
}

Rc SqlInsert_Students(SqlErrorList& e, const StudentSummaryRecord& record, int recordNumber) {
  return StudentsTable.insert(e, Row{record, {}, recordNumber});
}

Rc SqlSave_Students(SqlErrorList& e, const StudentSummaryRecord& record, int recordNumber) {
  if (!record.IsInUse) return SqlRemoveNumbered(e, StudentsTable, at(recordNumber));
  return StudentsTable.save(e, Row{record, {}, recordNumber}, summary());
}

Rc SqlSave_MoreStudents(SqlErrorList& e, GeneralStudentRow record, int recordNumber) {
  for (char* answer : {&record.MN_TitleOneParticipation, &record.MN_MigrantIndicator})
    if (*answer == 0) *answer = 'N';
  return StudentsTable.update(e, Row{{}, record}, at(recordNumber), general());
}
