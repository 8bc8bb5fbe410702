#include "grades/teacher_to_office/outside_gradebook.h"

#include "graded_school.h"
#include "grades/teacher_to_office/gradebook_file.h"
#include "platform/alerts.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
using OutsideGradebook = GradedSchool;

TEST_F(OutsideGradebook, StoresTheGradesOfThePeriodAndNamesTheRest) {
  const int adams = enroll("Adams", 9, schedule({{English, 1}, {English, 2}, graded(Algebra, C)}));
  const fs::path folder = fs::temp_directory_path() / "outside gradebook";
  fs::create_directories(folder);
  File_Replace(folder / "00501.pgr",
               "101\tAdams\tJo\t1\tsem 1\t0\tAB-01\tA\tB+\t\tC\tA-\tA\t2\r\n"
               "101\tAdams\tJo\t1\tSem 2\t0\tAB-02\tA\t\t\t\t\t\t1\r\n"
               "99\tNobody \tAl\t1\tSem 1\t0\tAB-01\tA\t\t\t\t\t\t0\r\n"
               "101\tAdams\tJo\t2\tSem 1\t0\tAB-01\tA\t\t\t\t\t\r\n"
               "101\tAdams\tJo\t3\tSem 1\t0\tAB-01\tA\t\t\t\t\t\t0\r\n"
               "101\tAdams\tJo\t2\tSem 1\t0\tAB-01\t\tB++\t\t\tB\t\t0");
  File_Replace(folder / "00502.pgr", "");
  File_Replace(folder / "00503.PGR", "");
  ui.system("folder", folder.string());
  ui.check([&] { EXPECT_FALSE(ui.visible(1001)); })  // grades are posted in any case
      .click(OK)
      .answer("matching student 'Nobody, Al', ID: 99.");
  ui.answer("The selected file is empty.").answer("'00503.PGR' is not a valid").answer("processed from 2 files.");
  ui.check([&] {
      EXPECT_THAT(ui.rows(2601), ElementsAre(HasSubstr("00501.pgr, line 3: "), HasSubstr("line 4: There was a problem"),
                                             HasSubstr("line 6: An undefined grade 'B++'"),
                                             HasSubstr("line 5: The student is not in section 1 of course 3.")));
    }).click(OK);
  OutsideGradebookImport();
  const StuSchedGradesRec grades = stored(adams);
  EXPECT_EQ(grades.slots[0].first, (GradeSet{.subTerm = {A, BPlus}, .exam = C, .term = AMinus, .comment = {0, 0, 2}}));
  EXPECT_EQ(grades.slots[1].first, GradeSet());
  EXPECT_EQ(grades.slots[2].first, (GradeSet{.subTerm = {C, C}, .term = B}));
}

TEST_F(OutsideGradebook, AFileIsStoredWholeOrNotAtAll) {
  const StuSchedGradesRec before = schedule({graded(Algebra, C)});
  const int adams = enroll("Adams", 9, before), baker = enroll("Baker", 9, before);
  TeacherGradesFile file = ReadTeacherGradesFile(
      "101\t\t\t2\tSem 1\t0\tAB-01\t\t\t\t\tA\t\t0\r102\t\t\t2\tSem 1\t0\tAB-01\t\t\t\t\tB\t\t0\r");
  SqlFault_EachStatement(
      [&] {
        ui.answer("");
        return PostTeacherGradesFile(file, Term::Sem1);
      },
      [&](int) { EXPECT_TRUE(stored(adams).slots == before.slots && stored(baker).slots == before.slots); });
  WarningBox("For the answer that the last attempt has left.");
  EXPECT_EQ(stored(baker).slots[0].first.term, B);
}
}  // namespace
