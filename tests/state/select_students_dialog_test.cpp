#include "state/select_students_dialog.h"

#include <gmock/gmock.h>

#include "session/student_index.h"
#include "support/database.h"
#include "support/district.h"
#include "support/students.h"
#include "support/ui_script.h"

using testing::ElementsAre;

TEST(SelectStudentsDialog, GivesEverybodyARangeOrThosePickedInTheirOrder) {
  constexpr ItemId byGrade = 2403, from = 1101, to = 1102, students = 2601;
  const TestDistrict district;
  TestDatabase_Open();
  TestDatabase_Make({&names::Students});
  MemList_Set({});
  TestStudent_Store(TestStudent(1, "Young", 12));
  TestStudent_Store(TestStudent(2, "Adams", 3));
  UiScript ui;
  StudentSelection selection;

  ui.click(OK);
  ASSERT_TRUE(SelectStudentsDialog(selection));
  EXPECT_THAT(SelectStudents(selection), ElementsAre(2, 1));

  ui.click(byGrade).type(from, "12").type(to, "13").click(OK).answer("\"13\"").type(to, "12").click(OK);
  ASSERT_TRUE(SelectStudentsDialog(selection));
  EXPECT_THAT(SelectStudents(selection), ElementsAre(1));

  ui.doubleClick(students, 1).doubleClick(students, 0).click(OK);
  ASSERT_TRUE(SelectStudentsDialog(selection));
  EXPECT_THAT(SelectStudents(selection), ElementsAre(1, 2));
  MemList_Set({});
}
