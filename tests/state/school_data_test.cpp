#include "reporting_school.h"
#include "state/school_data/state_school_data.h"
#include "support/other_editor.h"

namespace {
constexpr ItemId grid = 1401, save = 1061, readOnlyMark = 2799;

template <int State>
class SchoolData : public ReportingSchool<State> {
 protected:
  SchoolDataRecord saved() {
    SchoolDataRecord data;
    EXPECT_EQ(SqlLoadAll_SysInfo_SchoolData(this->errors, data), 0);
    return data;
  }
};
using IowaSchoolData = SchoolData<Iowa>;
using WisconsinSchoolData = SchoolData<Wisconsin>;
using NebraskaSchoolData = SchoolData<Nebraska>;
using SouthDakotaSchoolData = SchoolData<SouthDakota>;

TEST_F(IowaSchoolData, GroupsAndGpaAreSaved) {
  school.Lines[1] = {7, 5};
  storeSchool();
  ui.cell(grid, {0, 1})
      .choose("Kindergarten")
      .cell(grid, {0, 2})
      .choose("09 Other")
      .type(1102, "3.9996")
      .type(1103, "x");
  ui.check([&] { EXPECT_EQ(ui.text(1102), "4.000"); })
      .click(OK)
      .answer("grade point average")
      .type(1103, "4.5")
      .click(save)
      .answer("must not be below the Minimum GPA, 4.500.")
      .type(1103, "0")
      .click(OK)
      .answer("Save changes?", "Yes");
  EditSchoolDataCommand();
  const SchoolDataRecord data = saved();
  EXPECT_EQ(std::tuple(data.Lines[0].SchoolGradeData01, data.Lines[0].SchoolGradeData02, data.MaxGpa, data.MinGpa),
            std::tuple(2, 9, 4, 0));
  EXPECT_EQ(data.Lines[1].SchoolGradeData01 + data.Lines[1].SchoolGradeData02, 0);
}

TEST_F(WisconsinSchoolData, TheThirdFridayAndProgramsAreSaved) {
  ui.type(1102, "3//15").click(save).answer("Enter a date").type(1102, "9/15").pick(2704, "Raised");
  ui.cell(grid, {6, 2}).choose("50KG 5 Year Old Kindergarten Half-day").click(save).click(OK);
  EditSchoolDataCommand();
  const SchoolDataRecord data = saved();
  EXPECT_EQ(std::tuple(data.ThirdFridayDate, data.GradeScale, data.Lines[6].SchoolGradeData01,
                       data.Lines[6].SchoolGradeData02),
            std::tuple(date(9, 15, 2017), 1, 4, 4));
}

TEST_F(NebraskaSchoolData, IsOnlyShownToAReaderAndWithoutTheLock) {
  school.Lines[0].SchoolGradeData01 = 7;
  storeSchool();
  {
    const OtherEditor other(names::SysInfo_SchoolData);
    ui.cell(grid, {0, 1}).choose(2).answer("localhost has it open.");
    ui.check([&] { EXPECT_TRUE(ui.visible(readOnlyMark)); }).click(OK);
    EditSchoolDataCommand();
  }
  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  ui.cell(grid, {0, 1}).choose(2).answer("read-only privileges").click(OK);
  EditSchoolDataCommand();
  EXPECT_EQ(saved().Lines[0].SchoolGradeData01, 7);
}

TEST_F(SouthDakotaSchoolData, CaptureDaysAndCountsLieInTheirCells) {
  school.Lines[20].SchoolGradeData01 = 60;
  storeSchool();
  ui.pick(2703, "25").check([&] { EXPECT_EQ(ui.text(2507), "Fri 09/22/17"); }).pick(2704, 2);
  ui.type(1101, "88")
      .type(1102, "300")
      .click(save)
      .answer("from 0 to 255")
      .type(1102, "255")
      .type(1103, "5")
      .click(save)
      .click(OK);
  SIMSEditSchoolDataDialog_SD();
  const auto lines = saved().Lines;
  EXPECT_EQ(std::tuple(lines[20].SchoolGradeData01, lines[20].SchoolGradeData02, lines[0].KindergartenIndicator,
                       lines[0].SchoolGradeData03, lines[1].SchoolGradeData03, lines[0].SchoolGradeData04),
            std::tuple(0, 25, 2, 88, 255, 5));
}
}  // namespace
