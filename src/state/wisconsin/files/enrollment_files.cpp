// Window: the students on the count date and at the end of the year (ISL), and those in special education (OCL).
#include "attendance/attendance_tally.h"
#include "attendance/day_prompt.h"
#include "platform/alerts.h"
#include "session/codes/ell_homeless_codes.h"
#include "session/codes/entry_codes.h"
#include "session/codes/student_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "session/school_data.h"
#include "state/wisconsin/files/wisconsin_file.h"
#include "state/wisconsin/wisconsin_commands.h"

namespace wisconsin {
namespace {
constexpr Kind studentLoad{"ISL", SequenceNumber::ISES_ISL, "TFS", "04", "Creating Student Load (ISL) file...", "ISL ",
                           "ISL "};
constexpr Kind childCount{
    "OCL", SequenceNumber::ISES_ISL, "OCC", "04", "Creating October 1 Child Count Collection (OCL) file...", "ISL ",
    "ISL "};

struct Row : Student {
  IsesCollection collection;
  std::string status = {};          // on the count date: absent or present
  double member = 0, attended = 0;  // days, at the end of the year
};
using Value = std::string (*)(const Row&);

template <Value Of>
std::string onCountDate(const Row& s) {
  return s.collection == IsesCollection::CountDate ? Of(s) : "";
}
template <Value Of>
std::string atYearEnd(const Row& s) {
  return s.collection == IsesCollection::YearEnd ? Of(s) : "";
}

std::string disability(const Row& s) { return DisabilityCode().text(s.summary->PrimaryDisability).substr(0, 3); }
bool hasDisability(const Row& s) { return disability(s) != "N  "; }
bool isEnglishLearner(const Row& s) { return s.summary->LepPart >= 1 && s.summary->LepPart <= 6; }
bool isBornAbroad(const Row& s) { return BirthState_WI().text(s.contacts->BirthState) == "ZZ"; }

std::string status(const Row& s) { return s.status; }
std::string providerSchool(const Row& s) { return ThirdPartyProvider_WI().second(s.general->ThirdParty); }
std::string reason(const Row& s) { return ReasonOutOfDistrict_WI().text(s.summary->EnrollmentType); }
std::string reasonOrNothing(const Row& s) { return Str_Trim(reason(s)).empty() ? "" : reason(s); }
std::string accountableSchool(const Row& s) {
  const bool applies = s.general->ResidentDistrict != DistrictNumber && hasDisability(s) && reason(s) == "RES ";
  return applies ? Fmt("%04d", s.general->AccountableBuilding) : "";
}
std::string tuitionPayer(const Row& s) {
  return GetCodeText_TuitionPayer_WI(s.general->PayerType, s.general->PayerDistrictNum);
}
std::string lunch(const Row& s) {
  const char letter = s.lunch->LunchStatus;
  return {letter == 'F' || letter == 'R' ? letter : 'N'};
}
std::string englishLevel(const Row& s) { return isEnglishLearner(s) ? num(s.summary->LepPart) : "7"; }
std::string daysMember(const Row& s) { return Fmt("%04.1f", s.member); }
std::string daysAttended(const Row& s) { return Fmt("%04.1f", s.attended); }

int exitCode(const AttendanceRec& record) {
  const LastMembership last = GetLastMembershipDay(record);
  if (last.day) return last.code;
  const auto isWithdrawal = [](std::uint8_t code) { return code >= StoredWithdrawal && code < StoredEntry; };
  const auto code = std::find_if(record.AttCodes.rbegin(), record.AttCodes.rend(), isWithdrawal);
  return code == record.AttCodes.rend() ? 0 : *code - StoredWithdrawal;
}

constexpr const char* completed = "HSC";
std::string exitType(const Row& s) {
  constexpr int senior = 12;
  const std::string withdrawal = s.summary->IsMember ? "" : Str_Trim(WithdrawalCode().text(exitCode(*s.attendance)));
  return withdrawal.empty() && s.summary->Grade == senior && s.general->IA_DiplomaCategory ? completed : withdrawal;
}

// Students who left without completing have none, even if Mass Change gave them the seniors' credential.
std::string credential(const Row& s) {
  const std::string exit = exitType(s);
  return exit.empty() || exit == completed ? DiplomaCategory().text(s.general->IA_DiplomaCategory) : "";
}

std::string testStatus(const Row& s) { return GetStudentTestStatusText_WI(*s.general); }
std::string kindergartenProgram(const Row& s) {
  const std::string grade = gradeOrGroupOf(s);
  return grade == "K4" || grade == "KG" ? GetCodeTextOfStudent_KGProgram_WI(*s.summary, s.school()) : "";
}
std::string environment(const Row& s) {
  return hasDisability(s) ? EdEnvironment_WI().text(s.general->EducationEnvironment) : "";
}
std::string language(const Row& s) { return s.summary->LepPart ? s.general->NativeLanguage.str() : ""; }
std::string yearsInUsSchools(const Row& s) {
  return isBornAbroad(s) || isEnglishLearner(s) ? num(s.general->YearsInUSSchools) : "";
}
std::string secondaryDisabilities(const Row& s) {
  const General& general = *s.general;
  return FormatSecondaryDisabilityList(std::array{general.SD_MultipleDisability1, general.SD_MultipleDisability2,
                                                  general.SD_MultipleDisability3, general.SD_MultipleDisability4,
                                                  general.SD_MultipleDisability5});
}
std::string parentPlaced(const Row& s) { return yOrN(hasDisability(s) && s.general->IsParentPlacedPrivateCheck); }
std::string learnerServed(const Row& s) { return isEnglishLearner(s) ? ELLServed_WI().text(s.general->EllServed) : ""; }

std::string IsImmigrantStudent_WI(const Row& s) {
  const DateTimeFields count = Date_SecondsToRecord(CurrentAdminInfo->SchoolData.ThirdFridayDate);
  const Summary& born = *s.summary;
  const bool hadBirthday =
      std::pair<int, int>(count.month, count.day) >= std::pair<int, int>(born.BirthMonth, born.BirthDate);
  const int age = count.year - born.BirthYear - (hadBirthday ? 0 : 1);
  const std::string years = YearsInUSSchools_WI().text(s.general->YearsInUSSchools);
  return yOrN(isBornAbroad(s) && years != "3" && years != "4" && years != "5" && age >= 3 && age <= 21);
}

using enum Pad;
constexpr FileField<Row> studentLoadFields[] = {
    {1, 0, Cut, studentLine},
    {2, 0, Cut, textOf<&Summary::GeneralStateID>},
    {3, 0, Cut, entryDateOf},
    {4, 0, Cut, onCountDate<status>},
    {5, 0, Cut, codeOf<&General::ThirdParty, ThirdPartyProvider_WI>},
    {6, 0, Cut, providerSchool},
    {7, 4, Zeros, numberOf<&General::ResidentDistrict>},
    {8, 0, Cut, accountableSchool},
    {9, 0, Cut, reasonOrNothing},
    {10, 0, Cut, onCountDate<tuitionPayer>},
    {11, 0, Cut, gradeOrGroupOf},
    {12, 0, Cut, lunch},
    {13, 3, Left, disability},
    {14, 0, Cut, englishLevel},
    {16, 0, Cut, atYearEnd<daysMember>},
    {17, 0, Cut, atYearEnd<daysAttended>},
    {18, 0, Cut, atYearEnd<exitType>},
    {19, 0, Cut, atYearEnd<codeOf<&General::CompletedTerm, CompletedTerm_WI>>},
    {20, 0, Cut, atYearEnd<codeOf<&General::Promotion, Promotion_WI>>},
    {21, 0, Cut, atYearEnd<credential>},
    {25, 0, Cut, yOrNOf<&Personal::Migrant>},
    {26, 0, Cut, onCountDate<yOrNOf<&General::IsHas504Plan>>},
    {28, 0, Cut, onCountDate<testStatus>},
    {30, 0, Cut, onCountDate<kindergartenProgram>},
    {31, 0, Cut, onCountDate<environment>},
    {32, 0, Cut, onCountDate<language>},
    {33, 0, Cut, yOrNOf<&General::Homeless>},
    {34, 0, Cut, onCountDate<yearsInUsSchools>},
    {35, 0, Cut, secondaryDisabilities},
    {36, 0, Cut, parentPlaced},
    {37, 0, Cut, onCountDate<IsImmigrantStudent_WI>},
    {38, 0, Cut, learnerServed},
    {39, 0, Cut, atYearEnd<yOrNOf<&General::EarlyIntServCheck>>},
};
constexpr FileLayout<Row> studentLoadLine{39, studentLoadFields};
static_assert(sound(studentLoadLine, Join::Quoted));

constexpr FileField<Row> childCountFields[] = {
    {1, 0, Cut, studentLine},
    {2, 0, Cut, textOf<&Summary::GeneralStateID>},
    {3, 0, Cut, entryDateOf},
    {4, 0, Cut, status},
    {5, 0, Cut, codeOf<&General::ThirdParty, ThirdPartyProvider_WI>},
    {6, 0, Cut, providerSchool},
    {7, 4, Zeros, numberOf<&General::ResidentDistrict>},
    {8, 0, Cut, accountableSchool},
    {9, 0, Cut, reason},
    {10, 0, Cut, gradeOrGroupOf},
    {11, 3, Left, disability},
    {12, 0, Cut, secondaryDisabilities},
    {13, 0, Cut, environment},
    {14, 0, Cut, parentPlaced},
    {15, 0, Cut, englishLevel},
};
constexpr FileLayout<Row> childCountLine{16, childCountFields};
static_assert(sound(childCountLine, Join::Quoted));

// None: the student is not a member on that day.
std::optional<Row> counted(const Student& s, int day) {
  const std::uint8_t code = s.summary->IsLeftOutOfAttendance ? 0 : s.attendance->AttendanceValue[day - 1];
  if (!isMemberDay(code)) return {};
  const auto isAbsent = [](Mark half) { return half == AbsE || half == AbsU; };
  const Halves halves = halvesOf(code);
  return Row{s, IsesCollection::CountDate, isAbsent(halves.am) && isAbsent(halves.pm) ? "A" : "P"};
}

// Finds students who got the seniors' credential because they were in grade 12 by mistake.
bool hasCredentialBelowGrade12(const Student& s) { return s.general->IA_DiplomaCategory && exitType(Row{s}).empty(); }
constexpr Needed neededAtYearEnd[] = {
    {"entry date (school)", [](auto& s) { return s.contacts->EntryDateSchool == 0; }},
    {"primary disability", [](auto& s) { return s.general->IsSpecialEducation && s.summary->PrimaryDisability == 0; }},
    {"credential that fits the grade", hasCredentialBelowGrade12}};
constexpr auto needed = std::span(neededAtYearEnd).first<2>();

void exportRows(const Kind& kind, const char* collection, const FileLayout<Row>& layout, std::span<const Needed> needed,
                const StudentRun& run, const std::function<std::optional<Row>(const Student&)>& rowOf) {
  const std::vector<Student> students = reportedStudents(run);
  std::vector<Student> filed;
  StateFile file(kind, students);
  for (const std::int32_t building : file.buildings()) {
    file.addBuilding(building, {collection, num(springYear())});
    for (const Student& s : studentsOf(building, students))
      if (const std::optional<Row> row = s.hasBuilding() ? rowOf(s) : std::nullopt) {
        file.lines.add(layout, *row);
        filed.push_back(s);
      }
  }
  if (file.save()) tellWhatIsMissing(filed, needed);
}

constexpr unsigned rowsNeeded = Rows::General | Rows::Contacts | Rows::Attendance;

void exportCountDate() {
  const std::optional<int> day = PromptDayNumber(CurrentAdminInfo->SchoolData.ThirdFridayDate);
  if (!day || !EndOfYearDaysSet()) return;
  if (!CurrentAdminInfo->SchoolData.ThirdFridayDate)
    return WarningBox(
        "Please specify the 3rd Friday in September collection date on the screen Edit - Edit School Data.");
  if (const auto run = loadStudents(rowsNeeded | Rows::Lunch))
    exportRows(studentLoad, "CD", studentLoadLine, needed, *run, [&](const Student& s) { return counted(s, *day); });
}

void exportYearEnd() {
  const auto calendar = SchoolCalendar::load();
  if (!calendar || !LoadSpecialAttAllGrades() || !confirmEndOfYearDays(*calendar, "Attendance")) return;
  const auto run = loadStudents(rowsNeeded | Rows::Lunch);
  const auto tally = run ? AttendanceTally::load({}, &*run) : std::nullopt;
  if (!tally) return;
  exportRows(studentLoad, "YE", studentLoadLine, neededAtYearEnd, *run, [&](const Student& s) {
    const TallyRow days = tally->student(s.slot, DayRange{0, s.endOfYearDay() - 1}).value_or(StudentFigures{}).values;
    return Row{s, IsesCollection::YearEnd, "", days[TallyOf::DaysPresent] + days[TallyOf::DaysAbsent],
               days[TallyOf::DaysPresent]};
  });
}
}  // namespace
}  // namespace wisconsin

void ExportISESStudentLoadFile_WI(IsesCollection collection) {
  if (!states::beginReport()) return;
  if (collection == IsesCollection::CountDate)
    wisconsin::exportCountDate();
  else
    wisconsin::exportYearEnd();
}

void ExportChildCountFile_WI() {
  using namespace wisconsin;
  const Seconds1904 october1 = Date_RecordToSeconds({static_cast<std::int16_t>(CurrentSchoolYear), 10, 1});
  const std::optional<int> day = beginReport() ? PromptDayNumber(october1) : std::nullopt;
  const auto run = day ? loadStudents(rowsNeeded) : std::nullopt;
  if (!run) return;
  exportRows(childCount, "CC", childCountLine, needed, *run,
             [&](const Student& s) { return s.general->IsSpecialEducation ? counted(s, *day) : std::nullopt; });
}
