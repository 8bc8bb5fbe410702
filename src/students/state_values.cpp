#include "students/state_values.h"

#include <algorithm>
#include <iterator>

#include "session/codes/iowa_codes.h"
#include "session/codes/student_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/attendance_record.h"

namespace {
struct Race {
  std::uint8_t StudentContactRef::*answer;
  char letter;
  const char* nebraska;
};
constexpr Race races[] = {{&StudentContactRef::EthnicityIndian, 'I', "AM"},
                          {&StudentContactRef::EthnicityAsian, 'A', "AS"},
                          {&StudentContactRef::EthnicityBlack, 'B', "BL"},
                          {&StudentContactRef::EthnicityPacificIslander, 'P', "PI"},
                          {&StudentContactRef::EthnicityWhite, 'W', "WH"}};

std::string RacesOf(const StudentContactRef& ref) {  // "AW": Asian and White
  std::string letters;
  for (const Race& race : races)
    if (IsYesCode(ref.*race.answer)) letters += race.letter;
  return letters;
}

bool IsHispanicStated(const StudentContactRef& ref) { return ref.EthnicityHispanic == 1 || ref.EthnicityHispanic == 2; }

// Codes of Hispanic students; all others have 32 more.
struct RaceCombination {
  std::string_view races;
  int wisconsin, nebraska;
};
// clang-format off
constexpr RaceCombination combinations[] = {
    {"I", 1, 4}, {"A", 2, 3}, {"B", 3, 2}, {"P", 4, 5}, {"W", 5, 1}, {"IA", 6, 13}, {"IB", 7, 11}, {"IP", 8, 15},
    {"IW", 9, 8}, {"AB", 10, 10}, {"AP", 11, 14}, {"AW", 12, 7}, {"BP", 13, 12}, {"BW", 14, 6}, {"PW", 15, 9},
    {"IAB", 16, 23}, {"IAP", 17, 25}, {"IAW", 18, 19}, {"IBP", 19, 24}, {"IBW", 20, 17}, {"IPW", 21, 21},
    {"ABP", 22, 22}, {"ABW", 23, 16}, {"APW", 24, 20}, {"BPW", 25, 18}, {"IABP", 26, 30}, {"IABW", 27, 26},
    {"IAPW", 28, 28}, {"IBPW", 29, 27}, {"ABPW", 30, 29}, {"IABPW", 31, 31}};
// clang-format on
}  // namespace

std::string StateIdText(const StudentSummaryRecord& student) {
  const bool isOwnId = StateSelector == Minnesota || StateSelector == SouthDakota;
  return (isOwnId ? student.MarssAlternateID : student.GeneralStateID).str();
}

bool HasGraduatedBySummer(const StudentContactRef& ref) {
  const auto spring = static_cast<std::int16_t>(CurrentSchoolYear + 1);
  return ref.GraduationDate && ref.GraduationDate < Date_RecordToSeconds({spring, 7, 1});
}

bool GraduatesBelowGrade12(const StudentSummaryRecord& student, const StudentContactRef& ref) {
  return student.Grade < 12 && HasGraduatedBySummer(ref);
}

Seconds1904 EntryDateOf(const StudentContactRef& ref) {
  return ref.EntryDateDistrict ? ref.EntryDateDistrict : ref.EntryDateSchool;
}

std::string MissingFirstDay(const StudentContactRef& ref, const AttendanceRec& attendance,
                            const SchoolCalendar& calendar) {
  const int first = calendar.onOrAfter(EntryDateOf(ref));
  if (first <= 1 || !isMemberDay(attendance.AttendanceValue[first - 2])) return "";
  return ref.EntryDateDistrict ? "first day (Add Student)" : "first day (Add Student) or entry date (district)";
}

int RaceOrWhite(const StudentSummaryRecord& student) {
  constexpr int white = 5;
  return student.Race ? student.Race : white;
}

bool IsRaceSet(const StudentContactRef& ref) { return IsYesCode(ref.EthnicityHispanic) || !RacesOf(ref).empty(); }

int FormerRace(const StudentSummaryRecord& student, const StudentContactRef& ref) {
  const std::string_view letters = StateSelector == SouthDakota ? "IABHW" : "IAHBW";  // South Dakota: as in Race_SD
  const auto codeOf = [&](char race) { return static_cast<int>(letters.find(race == 'P' ? 'A' : race) + 1); };
  const std::string stated = IsYesCode(ref.EthnicityHispanic) ? "H" : RacesOf(ref);
  if (stated.empty()) return 0;
  const int own = RaceOrWhite(student);
  return std::ranges::count(stated, own, codeOf) ? own : codeOf(stated[0]);
}

char GetRaceEthnicityLetter(const StudentContactRef& ref) {
  const std::string own = RacesOf(ref);
  return IsYesCode(ref.EthnicityHispanic) ? 'H' : own.size() > 1 ? 'M' : own.empty() ? ' ' : own[0];
}

int GetStateRaceEthnicityCode(const StudentContactRef& ref) {
  const auto row = std::ranges::find(combinations, RacesOf(ref), &RaceCombination::races);
  if ((StateSelector != Wisconsin && StateSelector != Nebraska) || !IsHispanicStated(ref) ||
      row == std::end(combinations))
    return 0;
  return (StateSelector == Wisconsin ? row->wisconsin : row->nebraska) + (IsYesCode(ref.EthnicityHispanic) ? 0 : 32);
}

std::string GetStateRaceEthnicityCodeText(const StudentContactRef& ref) {
  const int code = GetStateRaceEthnicityCode(ref);
  return code ? Fmt("%04d", code) : "";
}

std::string GetFederalRaceCode(const StudentContactRef& ref) {
  const std::string own = RacesOf(ref);
  if (own.empty() || (StateSelector != Minnesota && !IsHispanicStated(ref))) return "";
  return IsYesCode(ref.EthnicityHispanic) ? "H" : own.size() > 1 ? "T" : own;
}

std::string GetNebraskaHispanicIndicator(const StudentContactRef& ref) {
  if (StateSelector != Nebraska) return "";
  return !IsHispanicStated(ref) ? "0" : IsYesCode(ref.EthnicityHispanic) ? "1" : "2";
}

std::string GetNebraskaRaceCode(const StudentContactRef& ref, int n) {
  if (StateSelector != Nebraska) return "";
  for (const Race& race : races)
    if (IsYesCode(ref.*race.answer) && --n == 0) return race.nebraska;
  return "";
}

namespace {
const SchoolDataLine* KindergartenOf(const StudentSummaryRecord& s, const SchoolDataRecord& school) {
  return s.Grade == 0 ? &school.Lines[static_cast<std::size_t>(GradeLevelIndex(s))] : nullptr;
}
}  // namespace

int GetKGGroupCode_Student(const StudentSummaryRecord& s, const SchoolDataRecord& school) {
  const SchoolDataLine* line = KindergartenOf(s, school);
  return line && !KGGroupCode().rows.empty() ? line->SchoolGradeData01 : 0;
}

std::string GetKGGroupCodeText_Student(const StudentSummaryRecord& s, const SchoolDataRecord& school) {
  return s.Grade == 0 ? KGGroupCode().text(GetKGGroupCode_Student(s, school)) : "";
}

std::string GetStateGradeLevelText(const StudentSummaryRecord& s, const SchoolDataRecord& school) {
  if (s.Grade != 0) return std::to_string(s.Grade);
  const std::string level = KGGroupCode().second(GetKGGroupCode_Student(s, school));
  return level.empty() ? "13" : level;
}

std::string GetCodeTextOfStudent_KGProgram_WI(const StudentSummaryRecord& s, const SchoolDataRecord& school) {
  const SchoolDataLine* line = KindergartenOf(s, school);
  return line ? KGProgram_WI().text(line->SchoolGradeData02) : "";
}

std::string GetCodeTextForStudent_IA(const CodeTable& table, int code, const StudentSummaryRecord& s,
                                     const SchoolDataRecord& school) {
  const bool isInPreschool = s.Grade == 0 && GetKGGroupCode_Student(s, school) == 1;
  return table().filed(isInPreschool ? code : table().standardCode());
}

int GetEffectiveCode_KGLiteracyAssessment_IA(int ownCode, const StudentSummaryRecord& s,
                                             const SchoolDataRecord& school) {
  const SchoolDataLine* line = KindergartenOf(s, school);
  if (!line || GetKGGroupCode_Student(s, school) != 2) return KGLiteracyAssessment_IA().standardCode();
  return ownCode || StateSelector != Iowa ? ownCode : line->SchoolGradeData02;
}

std::string GetStudentTestStatusText_WI(const GeneralStudentRow& g) {
  return TestStatus_WI().text(g.TestStatus ? g.TestStatus : TestStatus_WI().standardCode());
}
