#include "students/state_values.h"

#include <gtest/gtest.h>

#include <set>

#include "session/codes/iowa_codes.h"
#include "students/records/attendance_record.h"

namespace {
enum { MN = 1, IA = 4, WI = 5, NE = 6 };

class StateValues : public testing::Test {
 protected:
  void TearDown() override { StateSelector = MN; }

  static StudentContactRef Answers(int hispanic, std::string_view races) {
    StudentContactRef ref;
    ref.EthnicityHispanic = static_cast<std::uint8_t>(hispanic);
    const auto answer = [&](char race) -> std::uint8_t { return races.find(race) == races.npos ? 1 : 2; };
    ref.EthnicityIndian = answer('I');
    ref.EthnicityAsian = answer('A');
    ref.EthnicityBlack = answer('B');
    ref.EthnicityPacificIslander = answer('P');
    ref.EthnicityWhite = answer('W');
    return ref;
  }
};
}  // namespace

TEST_F(StateValues, Race) {
  struct Case {
    int state, hispanic;
    const char *races, *code, *federal;
    char letter;
  };
  for (const Case& c : std::initializer_list<Case>{{WI, 1, "AW", "0044", "T", 'M'},
                                                   {NE, 1, "AW", "0039", "T", 'M'},
                                                   {WI, 2, "AW", "0012", "H", 'H'},
                                                   {MN, 0, "B", "", "B", 'B'},
                                                   {WI, 0, "B", "", "", 'B'},
                                                   {WI, 2, "", "", "", 'H'},
                                                   {NE, 1, "", "", "", ' '}}) {
    StateSelector = static_cast<std::int16_t>(c.state);
    const StudentContactRef ref = Answers(c.hispanic, c.races);
    SCOPED_TRACE(std::to_string(c.state) + " " + std::to_string(c.hispanic) + c.races);
    EXPECT_EQ(GetStateRaceEthnicityCodeText(ref), c.code);
    EXPECT_EQ(GetFederalRaceCode(ref), c.federal);
    EXPECT_EQ(GetRaceEthnicityLetter(ref), c.letter);
    EXPECT_EQ(IsRaceSet(ref), c.letter != ' ');
  }
  StateSelector = NE;
  EXPECT_EQ(GetNebraskaRaceCode(Answers(1, "AW"), 2) + GetNebraskaRaceCode(Answers(1, "AW"), 3), "WH");
}

TEST_F(StateValues, WhoCameLaterHasAFirstDay) {
  constexpr Seconds1904 day = 86400, august = 3'587'500'800 / day * day;
  const auto dateOf = [](int dayNumber) { return dayNumber ? august + dayNumber * day : 0; };
  DayNames days;
  for (int n = 1; n <= 100; ++n) days[static_cast<std::size_t>(n) - 1] = dateOf(n);
  struct {
    int cameToDistrict, cameToSchool;  // on this school day; 0: not known
    const char* missing;
  } const cases[] = {{0, 0, ""},
                     {1, 40, ""},
                     {40, 0, "first day (Add Student)"},
                     {0, 40, "first day (Add Student) or entry date (district)"},
                     {30, 40, ""},
                     {40, 30, "first day (Add Student)"}};
  AttendanceRec attendance;
  std::fill_n(attendance.AttendanceValue.begin(), 29, NonmemberDay);
  for (const auto& c : cases) {
    const StudentContactRef ref{.EntryDateDistrict = dateOf(c.cameToDistrict),
                                .EntryDateSchool = dateOf(c.cameToSchool)};
    EXPECT_EQ(MissingFirstDay(ref, attendance, SchoolCalendar(days)), c.missing) << c.cameToDistrict << c.cameToSchool;
  }
}

TEST_F(StateValues, EveryCombinationOfRacesHasACodeOfItsOwn) {
  for (const int state : {WI, NE}) {
    StateSelector = static_cast<std::int16_t>(state);
    std::set<int> codes;
    for (const int hispanic : {1, 2})
      for (unsigned chosen = 1; chosen < 32; ++chosen) {
        std::string races;
        for (unsigned n = 0; n < 5; ++n)
          if (chosen >> n & 1) races += "IABPW"[n];
        codes.insert(GetStateRaceEthnicityCode(Answers(hispanic, races)));
      }
    EXPECT_EQ(codes.size(), 62u);
    EXPECT_EQ(*codes.begin(), 1);
    EXPECT_EQ(*codes.rbegin(), 63);
    EXPECT_FALSE(codes.contains(32));
  }
}

TEST_F(StateValues, Kindergarten) {
  SchoolDataRecord school;
  school.Lines[6] = {.SchoolGradeData01 = 7, .SchoolGradeData02 = 8};   // KG
  school.Lines[2] = {.SchoolGradeData01 = 1, .SchoolGradeData02 = 26};  // KC
  school.Lines[3] = {.SchoolGradeData01 = 2, .SchoolGradeData02 = 26};  // KD
  const StudentSummaryRecord kg, kc{.KindergartenGroup = 3}, kd{.KindergartenGroup = 4}, first{.Grade = 1};
  StateSelector = WI;
  EXPECT_EQ(GetKGGroupCodeText_Student(kg, school) + GetStateGradeLevelText(kg, school), "KG13");
  EXPECT_EQ(GetCodeTextOfStudent_KGProgram_WI(kg, school) + GetCodeTextOfStudent_KGProgram_WI(first, school), "VARKG");
  StateSelector = IA;
  EXPECT_EQ(GetStateGradeLevelText(kc, school) + GetStateGradeLevelText(first, school), "141");
  EXPECT_EQ(GetCodeTextForStudent_IA(PKProgramStandards_IA, 2, kc, school), "2");
  EXPECT_EQ(GetCodeTextForStudent_IA(PKProgramStandards_IA, 2, kd, school), "99");
  EXPECT_EQ(GetEffectiveCode_KGLiteracyAssessment_IA(0, kd, school), 26);
  EXPECT_EQ(GetEffectiveCode_KGLiteracyAssessment_IA(21, kd, school), 21);
  EXPECT_EQ(GetEffectiveCode_KGLiteracyAssessment_IA(21, kc, school), 0);
}
