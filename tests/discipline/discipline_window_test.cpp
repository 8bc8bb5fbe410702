#include "discipline/records/discipline_window.h"

#include "discipline/codes/code_editor.h"
#include "discipline_school.h"
#include "support/other_editor.h"

using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;

namespace {
constexpr ItemId records = 2601, add = 1061, edit = 1, erase = 1062, done = 1063;
constexpr ItemId removals = 2602, addRemoval = 1067, editRemoval = 1064, eraseRemoval = 1066;
constexpr ItemId find = 1101, date = 1101, timeOfDay = 1102, place = 1104, violation = 2703, revert = 1061;

using DisciplineWindow = DisciplineSchool;

TEST(DisciplineTime, HasOneMeaning) {
  const std::pair<const char*, std::optional<int>> cases[] = {
      {"12:30 AM", 30 * 60}, {"12:30 PM", 750 * 60}, {"1:05 pm", 785 * 60}, {"1:05pm", 785 * 60}, {"", 0},
      {"13:00 PM", {}},      {"9:60 AM", {}},        {"930 AM", {}},        {"10: AM", {}},       {"9:30", {}},
      {"1:2:3 AM", {}},      {"14:30", 870 * 60},    {"2pm", 840 * 60},     {"10:30", {}},        {"14", {}}};
  for (const auto& [typed, seconds] : cases) EXPECT_EQ(DisciplineTime_Parse(typed), seconds) << typed;
}

TEST_F(DisciplineWindow, StoresANewRecordWithTheStudentThatIsShown) {
  note({.StuRefNum = baker, .ViolationCode = 1, .DateAndTime = october(9)});
  ui.click(add).type(place, "Gym").key("Esc").answer("Save changes?", "No");
  ui.click(add)
      .click(revert)
      .type("102")
      .key("Return")
      .click(add)
      .type(date, "9/31")
      .key("Tab")
      .answer("\"9/31\" can't");
  ui.type(date, "10/2").type(timeOfDay, "9:60 AM").key("Return");
  ui.answer("\"9:60 AM\" can't be used here.");
  ui.type(timeOfDay, "1:00 pm").pick(violation, "Fight").type(place, "Gym").click(OK);
  ui.check([&] { EXPECT_THAT(ui.rows(records), ElementsAre(HasSubstr("Fight"), HasSubstr("Tardy"))); }).click(done);
  OpenDisciplineWindow();
  ASSERT_EQ(stored().size(), 2u);
  EXPECT_EQ(stored()[0], (DisciplineRec{2, baker, 2, 0, 0, october(2, 13), "Gym"}));
}

TEST_F(DisciplineWindow, KeepsWhatIsTypedThroughAFailureAndACodeWithoutAName) {
  note({.StuRefNum = adams, .ViolationCode = LastDisciplineCode, .DateAndTime = october(9)});
  ui.click(edit).type(place, "Hall").click(revert).check([&] { EXPECT_EQ(ui.text(place), ""); }).type(place, "Gym");
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("UPDATE"); }; }).click(OK).answer("");
  ui.check([] { sqlFault = nullptr; }).check([] { TestDatabase_KillConnection(SqlDefaultConnection); });
  ui.click(OK).click(done);
  OpenDisciplineWindow();
  EXPECT_EQ(stored()[0], (DisciplineRec{1, adams, LastDisciplineCode, 0, 0, october(9), "Gym"}));
}

TEST_F(DisciplineWindow, TellsOfRecordsThatAnotherDeskHoldsOrHasDeleted) {
  for (const std::int16_t day : {2, 3, 4}) note({.StuRefNum = adams, .DateAndTime = october(day)});
  const OtherEditor other(names::Discipline, 1);
  ui.click(edit).type(place, "G").answer("localhost has it open.").check([&] { EXPECT_EQ(ui.text(place), ""); });
  ui.click(OK).check([&] { otherDeskRuns("DELETE FROM " + SqlName(names::Discipline) + " WHERE RecordNum=1"); });
  ui.click(edit).answer("This record no longer exists.");
  ui.click(erase).answer("Delete #1, 10/03/17", "No").click(erase).answer("Delete #1, 10/03/17", "Yes").click(done);
  OpenDisciplineWindow();
  EXPECT_THAT(stored(), ElementsAre(Field(&DisciplineRec::RecordNum, 3)));
}

TEST_F(DisciplineWindow, DeletesNothingThatAnotherDeskHasChangedSince) {
  note({.StuRefNum = adams, .DateAndTime = october(2)});
  ui.check([&] { otherDeskRuns("UPDATE " + SqlName(names::Discipline) + " SET Comment2='Police called'"); });
  ui.click(erase).answer("Delete #1", "Yes").answer("Someone else has changed this record in the meantime.");
  ui.click(done);
  OpenDisciplineWindow();
  EXPECT_THAT(stored(), ElementsAre(Field(&DisciplineRec::Comment2, "Police called")));
}

TEST_F(DisciplineWindow, StoresNothingForAStudentWhomAnotherDeskHasDeletedOrMoved) {
  const auto otherDesk = [&](const std::string& statement) { return [=, this] { otherDeskRuns(statement); }; };
  const std::string students = SqlName(names::Students), ofAdams = " WHERE StuRefNum=1";
  ui.click(add).click(OK).answer("Choose the violation.").pick(violation, 2);
  ui.type(place, "Gym").check(otherDesk("UPDATE " + students + " SET DbBuildingNumber=12" + ofAdams));
  ui.click(OK).answer("Adams, Jo has moved to ").check([&] { EXPECT_EQ(ui.text(place), "Gym"); });
  ui.check(otherDesk("DELETE FROM " + students + ofAdams)).click(OK).answer("Adams, Jo has been deleted");
  ui.key("Esc").answer("Save changes?", "No");
  ui.click(addRemoval)
      .pick(2701, 1)
      .type(date, "10/2")
      .click(OK)
      .answer("Adams, Jo has been deleted")
      .click(Cancel)
      .click(done);
  OpenDisciplineWindow();
  std::vector<RemovalRecord> removed;
  EXPECT_TRUE(stored().empty() && ReadStudentRecord_Removals(adams, removed) && removed.empty());
}

TEST_F(DisciplineWindow, KeepsTheRemovalsThatAnotherDeskHasAdded) {
  const auto addOther = [&](std::int16_t day) {
    return [this, day] {
      std::vector<RemovalRecord> all;
      SqlFetchOneStudent_Removals(errors, all, adams, false);
      all.push_back({.Date = october(day)});
      SqlWriteStudent_Removals(errors, adams, all);
    };
  };
  ui.check(addOther(2)).click(addRemoval).type(date, "10/2").click(OK).answer("Choose the type of the removal.");
  ui.pick(2701, 2).click(OK).answer("two removals on the same date");
  ui.type(date, "10/3").click(OK).type("101").check([&] { EXPECT_EQ(ui.text(find), "101"); });  // the next child
  ui.key("Return").check(addOther(1)).row(removals, 0).click(eraseRemoval);
  ui.answer("Delete the removal of 10/02/17?", "No").click(eraseRemoval).answer("", "Yes").click(done);
  OpenDisciplineWindow();
  std::vector<RemovalRecord> left;
  ASSERT_TRUE(ReadStudentRecord_Removals(adams, left));
  EXPECT_THAT(left, ElementsAre(Field(&RemovalRecord::Date, october(1)), Field(&RemovalRecord::Date, october(3))));
  EXPECT_EQ(left.back().WeaponType, ' ');  // "Not applicable"
}

TEST_F(DisciplineWindow, AfterALostConnectionKeepsWhatBothDesksHaveDone) {
  const auto otherDesk = [&](const std::string& statement) {
    return [=, this] {
      TestDatabase_KillConnection(SqlDefaultConnection);
      otherDeskRuns(statement);
    };
  };
  note({.StuRefNum = adams, .DateAndTime = october(2), .Locations = "Gym"});
  SqlWriteStudent_Removals(errors, adams, {{.Date = october(1)}, {.Date = october(3)}});
  ui.click(edit).type(place, "Hall").type(1103, "Lee");
  ui.check(otherDesk("UPDATE " + SqlName(names::Discipline) + " SET Locations='Bus',Comment2='Police called'"));
  ui.click(OK).answer("Someone else has changed this record", "No").click(OK);
  ui.row(removals, 1).click(editRemoval).type(date, "10/4");
  ui.check(otherDesk("DELETE FROM " + SqlName(names::Removals) + " ORDER BY Date LIMIT 1")).click(OK).click(done);
  OpenDisciplineWindow();
  const DisciplineRec record = stored().at(0);
  EXPECT_EQ(record.Locations.str() + record.ReportingPerson.str() + record.Comment2, "BusLeePolice called");
  std::vector<RemovalRecord> left;
  ASSERT_TRUE(ReadStudentRecord_Removals(adams, left));
  EXPECT_THAT(left, ElementsAre(Field(&RemovalRecord::Date, october(4))));
}

TEST_F(DisciplineWindow, ChangesNothingForAReader) {
  note({.StuRefNum = adams, .DateAndTime = october(9), .Locations = "Gym"});
  const auto before = stored();
  SessionPrivileges.Discipline = readOnly;
  ui.check([&] { EXPECT_FALSE(ui.enabled(add) || ui.enabled(erase) || ui.enabled(addRemoval)); });
  ui.click(edit).type(place, "H").answer("read-only").check([&] { EXPECT_EQ(ui.text(place), "Gym"); });
  ui.click(OK).click(done);
  OpenDisciplineWindow();
  EXPECT_EQ(stored(), before);
  ui.type("X").answer("read-only").click(OK);
  EditViolations();
  EXPECT_EQ(ReadViolationsAndConsequences()->violations[1], "Tardy");
}

TEST_F(DisciplineWindow, CodeNamesStayWithTheirRowAndSurviveAFailedSave) {
  constexpr ItemId save = 1062, print = 1061;
  ui.key("Up", 3).type("Late").click(save).answer("Do not change existing Violations",
                                                  "No");  // from the first free one
  ui.check([&] { EXPECT_FALSE(ui.text(1101) != "Tardy" || ui.enabled(save)); });
  ui.type("Late").key("Return").answer("Change \"Tardy\" anyway?", "Yes").type("Brawl");
  ui.check([] { sqlFault = [](std::string_view text) { return text.starts_with("INSERT"); }; }).click(save).answer("");
  ui.check([] { sqlFault = nullptr; }).check([&] { EXPECT_TRUE(ui.enabled(save)); }).click(save);
  ui.type("Never saved").system("print", "all").click(print).click(OK).answer("Save changes?", "No");
  EditViolations();
  EXPECT_EQ(ReadViolationsAndConsequences()->violations, (DisciplineCodeNames{"", "Late", "Brawl", "Drugs/Alcohol"}));
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_THAT(ui.printed[0], testing::Contains("2 | - | Never saved"));
  EXPECT_THAT(ui.printed[1], testing::Contains(HasSubstr("Currently Defined Violations (cont.)")));

  const OtherEditor other(names::Violations);
  ui.type("X").answer("localhost has it open.").click(OK);
  EditViolations();
}
}  // namespace
