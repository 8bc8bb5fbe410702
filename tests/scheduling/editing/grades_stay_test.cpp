// No command that writes schedules moves, hides or drops a grade unless the user agrees.
#include <map>

#include "scheduling/course_data/course_window.h"
#include "scheduling/engine/scheduling_school.h"
#include "scheduling/registration/add_courses_window.h"
#include "scheduling/registration/course_picker.h"
#include "scheduling/registration/move_students.h"
#include "scheduling/scheduler/schedule_commands.h"
#include "scheduling/schedules/schedule_window.h"

namespace {
constexpr ItemId list = 2601, grid = 2601, find = 1101, done = 1063;
constexpr int section = 1, course = 2;

class GradesStay : public SchedulingSchool {
 protected:
  // The grades as a report card or transcript would show them, by student, course and term.
  std::map<std::string, std::pair<GradeSet, GradeSet>> grades() {
    EXPECT_TRUE(LoadCourseData());
    std::map<std::string, std::pair<GradeSet, GradeSet>> all;
    for (const int student : {adams, baker, clark, elsewhere})
      for (const ScheduleSlot& slot : slotsOf(student))
        if (HasGrades(slot))
          all[Fmt("%d %d %s", student, slot.course, TermNames[ScheduleLineOf(slot).Term])] = {slot.first, slot.midterm};
    return all;
  }
};

TEST_F(GradesStay, WhateverWritesSchedulesAsksFirst) {
  put(clark, {{art, 1, 0, {.term = A}}, {band}});
  const struct {
    const char* what;
    void (*command)();
    std::function<void()> script;
  } cases[] = {
      {"another term", SchedGradesWin_Open,
       [&] {
         ui.cell(grid, {0, section}).choose(4).answer("grades from ALGEBRA I, Sem 1.", "Cancel");
         ui.cell(grid, {0, section}).choose(1).answer("Keep them for ALGEBRA I?", "Cancel").click(done);
       }},
      {"another term, by way of none", SchedGradesWin_Open,
       [&] {
         ui.cell(grid, {0, section}).choose(1).answer("Keep them for ALGEBRA I?", "Yes");
         ui.cell(grid, {0, section}).choose(4).answer("Keep them for ALGEBRA I, Sem 2?", "Cancel");
         ui.click(done).answer("Save changes?", "No");
       }},
      {"another course", SchedGradesWin_Open,
       [&] {
         ui.cell(grid, {0, course}).type("30").key("Return").answer("Keep them for BAND?", "Cancel");
         ui.type("500").key("Return").answer("No course has this number.");
         ui.type("12").key("Return").click(done);  // in the same line
       }},
      {"no course", SchedGradesWin_Open,
       [&] {
         ui.cell(grid, {0, course}).type("0").key("Return").answer("Delete them", "No").click(done);
       }},
      {"a request", AddCoursesWindow, [&] { ui.row(list, 0).answer("ALGEBRA I has grades.", "No").click(OK); }},
      {"all students' course", DropCoursesCommand,
       [&] { ui.row(list, art - 1).click(OK).answer("irreversible", "Yes").answer("1 student has grades", "No"); }},
      {"more courses", BulkLoadCoursesCommand,
       [&] {
         ui.row(list, band - 1).pick(2701, "9").click(OK).answer("a second time?", "Yes");
         ui.answer("3 students in Grade 9", "Yes").answer("Successfully loaded");
       }},
      {"a class in another course", MoveStudentsCommand,
       [&] {
         ui.type(1101, "20").pick(2702, 2).type(1102, "30").pick(2704, 2).click(OK);
         ui.check([&] { EXPECT_TRUE(ui.visible(2505)); }).click(Cancel);
       }},
      {"a copied class", MoveStudentsCommand,
       [&] {
         ui.pick(2701, 2).type(1101, "20").pick(2702, 2).type(1102, "30").pick(2704, 2).click(OK).click(OK);
         ui.answer("Successfully");
       }},
      {"the scheduler", ScheduleStudentsCommand, [&] { ui.click(OK).answer("already have grades", "No"); }},
      {"the scheduler, for one", ScheduleAStudentCommand,
       [&] { ui.type(find, "cla").click(OK).answer("already has grades", "No"); }},
      {"a section's term", EditCourseDataCommand,
       [&] {
         ui.type(1106, "20")
             .key("Return")
             .cell(2602, {0, 1})
             .choose("Sem2")
             .answer("1 student has grades", "No")
             .click(OK);
       }},
      {"a course's grading scheme", EditCourseDataCommand,
       [&] {
         ui.type(1106, "20").key("Return").click(1062).row(2601, 2).click(OK).answer("This course has grades.", "No");
         ui.check([&] { EXPECT_EQ(Str_Trim(ui.text(2520)), "SM"); });
         ui.click(1062).row(2601, 1).click(OK).click(OK).answer("Save changes?", "No");  // adds quarters
       }},
      {"a section", EditCourseDataCommand,
       [&] {
         ui.type(1106, "20")
             .key("Return")
             .cell(2602, {0, 0})
             .click(1064)
             .answer("1 of them has grades", "No")
             .cell(2602, {0, 0})
             .click(1064)
             .answer("enrolled in this section", "Yes")
             .click(OK)
             .answer("Save changes?", "No");
       }},
  };
  const auto before = grades();
  EXPECT_EQ(before.size(), 3u);
  for (const auto& [what, command, script] : cases) {
    SCOPED_TRACE(what);
    dropTables("%\\_180206\\_%");
    script();
    command();
    EXPECT_EQ(grades(), before);
  }
}

TEST_F(GradesStay, OrLeavesThemOutWhenTheUserSaysSo) {
  ui.cell(grid, {0, section}).choose(4).answer("Keep them", "Yes").click(done).answer("Save changes?", "Yes");
  SchedGradesWin_Open();
  EXPECT_EQ(slotsOf(adams).front().first.term, B);
  ui.cell(grid, {1, course}).type("30").key("Return").answer("Keep them", "No").click(done).answer("Save", "Yes");
  SchedGradesWin_Open();
  for (const ScheduleSlot& slot : slotsOf(adams)) EXPECT_FALSE(HasGrades(slot));
}
}  // namespace
