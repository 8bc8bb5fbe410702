#include "students/runs/student_selection.h"

#include <gtest/gtest.h>

#include "session/student_index.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
using List = std::vector<int>;

class SelectStudentsTest : public testing::Test {
 protected:
  void SetUp() override {
    struct Student {
      const char* name;
      std::uint8_t grade, advisor;
      bool member = true, reported = true;
      int building = 5;
    };
    int number = 0;
    for (const Student& student : {Student{"Young", 9, 3},
                                   {"Adams", 12, 2},
                                   {"Moore", 9, 2},
                                   {"Baker", 98, 0},
                                   {"Left", 10, 2, false},
                                   {"Hidden", 11, 3, true, false},
                                   {"Away", 9, 2, true, true, 12}}) {
      StudentSummaryRecord s;
      s.LastName = student.name, s.Grade = student.grade, s.Homeroom = student.advisor, s.IsMember = student.member;
      s.IsLeftOutOfStateReports = !student.reported, s.DbBuildingNumber = student.building, s.IsInUse = true;
      s.StudentID = 100 * ++number, s.StuRefNum = static_cast<std::uint32_t>(number);
      MemList_Put(number, s);
    }
  }
  void TearDown() override { MemList_Set({}); }
  TestDistrict school;
};

TEST_F(SelectStudentsTest, TakesWhomTheUserMeans) {
  const List picked{3, 5, 1, 99, 7};
  for (const auto& [choice, expected] : std::initializer_list<std::pair<StudentSelection, List>>{
           {{.from = 100, .to = 300}, {2, 3, 1}},
           {{.from = 300, .to = 100}, {2, 3, 1}},
           {{.by = PickBy::Grade, .from = 12, .to = 9}, {3, 1, 6, 2}},
           {{.by = PickBy::Grade, .from = 9, .to = 98, .adults = true}, {3, 1, 6, 2, 4}},
           {{.by = PickBy::Grade, .from = 0, .to = 98}, {3, 1, 6, 2}},
           {{.by = PickBy::Advisor, .from = 3, .to = 2}, {2, 3, 6, 1}},
           {{.by = PickBy::All, .members = false, .reported = true}, {2, 5, 3, 1}},
           {{.by = PickBy::Chosen, .pickUp = 100, .chosen = picked}, {5, 3, 1}},
           {{.by = PickBy::Chosen, .chosen = picked, .keepOrder = true}, {3, 5, 1}},
           {{.from = 0, .to = 999, .pickUp = 300}, {3, 1}},
           {{.from = 0, .to = 999, .pickUp = 500}, {2, 6, 3, 1}}})
    EXPECT_EQ(SelectStudents(choice), expected) << static_cast<int>(choice.by) << " " << choice.from;
}

TEST_F(SelectStudentsTest, SaysThatNobodyWasFound) {
  UiScript ui;
  ui.answer("No students matched the selection criteria.").answer("No students match.");
  EXPECT_EQ(SelectStudents({.from = 501, .to = 599}), List{});
  MemList_Set({});
  EXPECT_EQ(SelectStudents({.by = PickBy::All}, "No students match."), List{});
}
}  // namespace
