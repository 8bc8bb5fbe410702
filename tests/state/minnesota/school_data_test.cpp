#include "marss_school.h"
#include "platform/edit_list.h"
#include "state/minnesota/school_data/marss_school_data.h"

namespace {
constexpr ItemId kindergarten = 1401, grades = 1301, endDay = 2701, adjust = 1062, save = 1061;

class MarssSchoolData : public MarssSchool {
 protected:
  SchoolDataRecord stored() {
    SchoolDataRecord data;
    EXPECT_EQ(SqlLoadAll_SysInfo_SchoolData(errors, data), 0);
    return data;
  }
};

TEST_F(MarssSchoolData, CellsAndAdjustedDaysAreSaved) {
  store(pupil(1, "Olson", 3));
  SpecialDaysGrid special{};
  for (const int day : {3, 4, 5, 6, 7, 171}) special[day][9] = 3;
  ASSERT_EQ(SaveAll_SysInfo_SpecialAtt(errors, special), 0);
  SchoolDataRecord expected = stored();

  ui.cell(kindergarten, {0, 6})
      .type("x")
      .key("Tab")
      .answer("Enter a letter from A")
      .type("c")
      .cell(grades, {1, 3})
      .type("123");
  ui.pick(endDay, 1).click(adjust).answer("Please set the End of Year Day Number");
  ui.pick(endDay, "170").click(adjust).click(save).check([&] { EXPECT_FALSE(ui.enabled(save)); });
  ui.cell(grades, {0, 1}).type("1").click(OK).answer("Save changes?", "No");
  MarssSchoolDataDialog();

  expected.YearCapture = 170;
  expected.Lines[0].KindergartenIndicator = 'C';
  expected.Lines[8].SchoolGradeData05 = 123;
  expected.Lines[9].SchoolGradeData03 = 165;
  EXPECT_EQ(stored(), expected);
  EXPECT_EQ(CurrentAdminInfo->SchoolData, expected);
}

TEST_F(MarssSchoolData, AFailedSaveKeepsTheWindowAndAReaderChangesNothing) {
  const SchoolDataRecord before = stored();
  sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); };
  ui.pick(endDay, "170").click(OK).answer("Save changes?", "Yes").answer("");
  ui.click(OK).answer("Save changes?", "No");
  MarssSchoolDataDialog();
  sqlFault = {};

  SessionPrivileges = Rights_AllAt(RightLevel::ReadOnly);
  ui.cell(grades, {0, 1}).type("1").answer("").click(OK);
  MarssSchoolDataDialog();
  EXPECT_EQ(stored(), before);
}
}  // namespace
