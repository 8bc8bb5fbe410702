#include "forms/storage/form_templates.h"
#include "session/codes/test_codes.h"
#include "session/preferences.h"
#include "standards/editors/definition_editor.h"
#include "standards/editors/prior_year.h"
#include "standards_school.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
enum : ItemId {
  Done = 1,
  Save = 1061,
  Delete = 1063,
  Edit = 1064,
  Add = 1065,
  AddAll = 1066,
  List = 2601,
  Area = 2701
};
constexpr ItemId IdField = 1101, TextField = 1102, ReadOnly = 2705;

class Editors : public StandardsSchool {
 protected:
  Editors() {
    TestDatabase_Make({&names::Templates_StandardsBenchmarkForms, &names::Templates_ReportCardForms,
                       &names::ReportSettings, &names::CustomFields_TableListing,
                       &names::CustomFields_TableDescriptions});
  }
  ~Editors() override { sqlFault = nullptr; }
  UiScript& add(const char* id, const char* text) { return ui.click(Add).type(IdField, id).type(TextField, text); }
  UiScript& expectRows(Lines rows) {
    return ui.check([this, rows] { EXPECT_EQ(ui.rows(List), rows); });
  }
  UiScript& failing(const char* statement, int after = 0) {
    return ui.check([=] {
      sqlFault = [=, left = after](std::string_view text) mutable {
        return text.starts_with(statement) && left-- <= 0;
      };
    });
  }
  UiScript& mended() {
    return ui.check([] { sqlFault = nullptr; });
  }
};

TEST_F(Editors, IdsAreUniqueAsTheirTablesSeeThem) {
  ui.check([this] { EXPECT_FALSE(ui.enabled(Edit) || ui.enabled(Delete)); });  // none is selected
  add("ma", "Again").click(OK).answer("This subject area ID is already in use.").type(IdField, "EN ").click(OK);
  expectRows({"EN | Again", "MA | Mathematics", "O'B | Art (visual)"});
  ui.click(Edit).type(TextField, "English").click(OK).click(Done).answer("Save changes?", "Yes");
  SBDefinitionsWindow_Open(SubjectArea);
  EXPECT_THAT(stored(SubjectArea), ElementsAre("EN English", "MA Mathematics", "O'B Art (visual)"));

  ui.pick(Area, "Mathematics");
  add("S1", "Small").click(OK).answer("This standard ID is already in use.").type(IdField, "s1").click(OK);
  ui.pick(Area, "Art -visual)").answer("Save changes?", "Yes");
  add("S1", "Draws").key("Return").click(Save).click(Done);
  SBDefinitionsWindow_Open(Standard);
  EXPECT_THAT(stored(Standard, {"MA"}), testing::UnorderedElementsAre("S1 Numbers", "s1 Small", "S2 Shapes"));
  EXPECT_THAT(stored(Standard, {"O'B"}), ElementsAre("S1 Draws"));
}

TEST_F(Editors, AFailedSaveKeepsTheEditsAndTheWindow) {
  add("S3", "Data").click(OK);
  failing("INSERT").click(Save).answer(Refused).click(Done).answer("Save changes?", "Yes").answer(Refused);
  ui.pick(Area, 2).answer("Save changes?", "Yes").answer(Refused);
  expectRows({"S1 | Numbers", "S2 | Shapes", "S3 | Data"}).check([&] {
    EXPECT_EQ(ui.text(Area), "Mathematics");
    EXPECT_THAT(stored(Standard, {"MA"}), ElementsAre("S1 Numbers", "S2 Shapes"));
  });
  mended().click(Save).click(Done);
  SBDefinitionsWindow_Open(Standard);
  EXPECT_EQ(stored(Standard, {"MA"}).size(), 3u);
}

TEST_F(Editors, DependantsGoOnlyWhenAskedAndThenAllOfThem) {
  define(BenchmarkGroup, {{{.group = "EL"}, "Elementary"}, {{.group = "HS"}, "High School"}});
  define(Benchmark, {{{"O'B", "S1", "EL", "B1"}, "Draws"}});
  define(Benchmark, {{{"MA", "S1", "HS", "B1"}, "Proves"}});
  store({result(1, ofBenchmark("G007"), "A"), result(1, ofBenchmark("G007", "B2"), "900"),
         result(1, ofStandard("G007"), "B")});
  const auto untouched = [&] {
    EXPECT_EQ(resultsOf(1).size(), 3u);
    EXPECT_EQ(stored(Benchmark, ofBenchmark("")).size(), 2u);
    EXPECT_EQ(ui.rows(List).size(), 2u);
  };
  const auto deleting = [&]() -> UiScript& {
    return ui.row(List, 0).click(Delete).answer("Delete EL (this benchmark group definition)?", "Yes");
  };
  ui.row(List, 0).click(Edit).type(IdField, "X").click(OK);
  ui.answer("This benchmark group ID has dependent student result records and standards and benchmarks definitions.");
  deleting().key("Return").check(untouched);
  failing("SELECT COUNT");
  deleting().answer(Refused);
  failing("DELETE", 3);
  deleting().click(1062).answer(Refused).check(untouched);
  mended();
  deleting().check([&] { EXPECT_THAT(ui.text(2501), testing::HasSubstr("including student result records")); });
  ui.click(1062).answer("student results and definitions records were deleted.").click(Save).click(Done);
  SBDefinitionsWindow_Open(BenchmarkGroup);

  const SBDefinitions left = LoadSBDefinitions().value();
  ASSERT_EQ(left.all(Benchmark).size(), 1u);
  EXPECT_EQ(left.all(Benchmark).front().text, "Proves");
  EXPECT_TRUE(left.all(BenchmarkInstance).empty());
  EXPECT_THAT(stored(BenchmarkGroup), ElementsAre("HS High School"));
  EXPECT_EQ(resultsOf(1).size(), 1u);
}

TEST_F(Editors, AnIdThatAFormUsesGoesOnlyWhenAsked) {
  constexpr int standardResult = 25;
  Form card(SnBForms);
  card.items.push_back({.kind = standardResult});
  card.items.back().sb = {{"MA", "S2"}, "", true};
  ASSERT_EQ(WriteTemplate(card, "Grade 7 Card", false), Stored::Yes);
  ui.doubleClick(List, 1).type(IdField, "S3").click(OK).answer("Grade 7 Card", "No");
  ui.click(Delete).answer("Delete S2 (this standard definition)?", "Yes").answer("Grade 7 Card", "No");
  expectRows({"S1 | Numbers", "S2 | Shapes"});
  ui.click(Edit).type(IdField, "S3").click(OK).answer("Grade 7 Card", "Yes");
  ui.click(Edit).type(IdField, "S4").click(OK).click(Save).click(Done);
  SBDefinitionsWindow_Open(Standard);
  EXPECT_THAT(stored(Standard, {"MA"}), ElementsAre("S1 Numbers", "S4 Shapes"));
}

TEST_F(Editors, CutoffsAreCheckedBeforeEveryWrite) {
  const auto bothMessages = [&] {
    ui.answer("Cutoffs must be in descending order.").answer("The lowest cutoff must be set to 0.");
  };
  add("C", "Nearly").type(1103, "80").click(OK).doubleClick(List, 3).type(1103, "50").click(OK).click(Save);
  bothMessages();
  ui.pick(Area, 2).answer("Save changes?", "Yes");
  bothMessages();
  ui.doubleClick(List, 2).type(1103, "70").click(OK).doubleClick(List, 3).type(1103, "0").click(OK).click(Save);
  expectRows({"A | Exceeds | 90", "B | Meets | 80", "C | Nearly | 70", "F | Beginning | 0"}).click(Done);
  SBDefinitionsWindow_Open(ResultDef);
  EXPECT_EQ(stored(ResultDef, {"MA"}).size(), 4u);

  std::vector<SBDefinition> many;
  for (int n = 0; n < 149; ++n) many.push_back(symbol(Fmt("R%d", n).c_str(), "", n));
  define(ResultDef, many);
  ui.click(Add).answer("more than 6 results").click(Cancel);
  add("Z", "Last")
      .click(OK)
      .click(Add)
      .answer("Cannot exceed maximum number")
      .click(Done)
      .answer("Save changes?", "No");
  SBDefinitionsWindow_Open(ResultDef);
}

TEST_F(Editors, InstancesAreAddedUpToTheFirstThatExists) {
  constexpr ItemId forGrade = 2401, forCourse = 2402, select = 1061;
  ui.pick(Area, 2).answer("No standards have been defined for the subject area: Art (visual).");
  ui.click(Add).click(forCourse).click(select).click(OK).answer("Please select a course from the list.");
  ui.row(List, 19).row(List, 11, "Ctrl").row(List, 2, "Ctrl").click(OK);
  ui.check([&] { EXPECT_EQ(ui.text(2501), "Multiple"); }).type(1101, "New").click(OK);
  ui.answer("This standard instance already exists.");
  expectRows({"C003 | New", "C012 | Powers", "G007 | Fractions"});
  ui.doubleClick(List, 1).check([&] { EXPECT_EQ(ui.text(2501), "12  ALGEBRA"); });
  ui.click(forGrade)
      .pick(2701, "7")
      .click(OK)
      .answer("already exists")
      .pick(2701, "3")
      .click(OK)
      .click(Save)
      .click(Done);
  SBDefinitionsWindow_Open(StandardInstance);
  EXPECT_THAT(stored(StandardInstance, ofStandard("")), ElementsAre("C003 New", "G003 Powers", "G007 Fractions"));
}

TEST_F(Editors, AddAllGivesEveryBenchmarkTheInstanceThatItLacks) {
  const TestCodeEntry& test = *TestCodeListOrder().front();
  Preferences.TestCodeSelections[0] = {1, 0, test.code};
  define(Benchmark, {{ofBenchmark(""), "Adds"}, {ofBenchmark("", "B2"), "Divides"}, {ofBenchmark("", "B3"), "Rounds"}});
  define(BenchmarkInstance, {{ofBenchmark("G005", "B2"), "Its own"}});
  ui.click(AddAll).pick(2701, "5").type(1101, "New").click(1062).row(List, 1).answer("Test Scores Selections");
  ui.click(OK).answer("Please select a test score from the list.").row(List, 0).click(OK).click(OK);
  ui.pick(Area, 2).check([&] { EXPECT_FALSE(ui.enabled(Add)); }).click(Done);
  SBDefinitionsWindow_Open(BenchmarkInstance, SBAddAll::Offered);
  Preferences.TestCodeSelections[0] = {};

  EXPECT_THAT(stored(BenchmarkInstance, ofBenchmark("")), ElementsAre("G005 New", "G007 Decimals"));
  EXPECT_THAT(stored(BenchmarkInstance, ofBenchmark("", "B2")), ElementsAre("G005 Its own"));
  EXPECT_EQ(LoadSBDefinitions()->find(BenchmarkInstance, ofBenchmark("G005", "B3"))->testId, test.code);
}

TEST_F(Editors, TwoDesksAddToTheSameDefinitions) {
  const auto otherDesk = [&](SBKind kind, std::vector<SBDefinition> rows) {
    EXPECT_TRUE(LoadSBDefinitions()->replace(kind, {{{SBKey_Parent(kind, rows.front().key), rows}}}));
  };
  ui.click(Add).type(IdField, "PE").type(TextField, "Sports").click(OK).check([&] {
    otherDesk(SubjectArea, {{{"MA"}, "Mathematics"}, {{"MU"}, "Music"}, {{"O'B"}, "Art (visual)"}});
  });
  ui.click(Save).check([&] { EXPECT_EQ(ui.rows(List).size(), 4u); });
  ui.row(List, 1).click(Delete).answer("", "Yes").check([&] { otherDesk(Standard, {{{"MU", "S1"}, "Singing"}}); });
  ui.click(Save).answer("MU Music", "No").check([&] { EXPECT_EQ(ui.rows(List).size(), 4u); });
  ui.row(List, 3).click(Delete).answer("", "Yes").check([&] { otherDesk(Standard, {{{"PE", "S1"}, "Running"}}); });
  ui.click(Done).answer("Save changes?", "Yes").answer("PE Sports", "Yes");
  SBDefinitionsWindow_Open(SubjectArea);
  EXPECT_THAT(stored(SubjectArea), ElementsAre("MA Mathematics", "MU Music", "O'B Art (visual)"));
  EXPECT_THAT(stored(Standard, {"MU"}), ElementsAre("S1 Singing"));
  EXPECT_THAT(stored(Standard, {"PE"}), IsEmpty());

  add("G", "Good").type(1103, "85").click(OK).check([&] {
    otherDesk(ResultDef, {symbol("A", "Exceeds", 90), symbol("N", "Nice", 85), symbol("F", "Beginning", 0)});
  });
  ui.click(Save).answer("N Nice, cutoff 85\n\nCutoffs must be in descending order.");
  ui.doubleClick(List, 1).type(1103, "70").click(OK).click(Save).click(Done);
  SBDefinitionsWindow_Open(ResultDef);
  EXPECT_THAT(stored(ResultDef, {"MA"}), ElementsAre("A Exceeds", "N Nice", "G Good", "F Beginning"));
}

TEST_F(Editors, NothingIsAddedBelowWhatAnotherDeskHasDeleted) {
  ui.pick(Area, "Art -visual)");
  add("S1", "Draws").click(OK).check([&] { define(SubjectArea, {{{"MA"}, "Mathematics"}}); });
  ui.click(Save).answer("what this belongs to:\n\nO'B Art (visual)\n").click(Done).answer("Save changes?", "No");
  SBDefinitionsWindow_Open(Standard);
  EXPECT_THAT(stored(Standard, {"O'B"}), IsEmpty());
}

TEST_F(Editors, WithoutTheRightNothingIsWritten) {
  SessionPrivileges.StandardsAndBenchmarks = 2;
  ui.check([&] { EXPECT_TRUE(ui.visible(ReadOnly) && !ui.enabled(Add) && !ui.enabled(Edit) && !ui.enabled(Delete)); });
  ui.doubleClick(List, 0).type(TextField, "Sums").click(OK).answer("read-only privileges").click(Done);
  SBDefinitionsWindow_Open(SubjectArea);
  EXPECT_EQ(stored(SubjectArea).front(), "MA Mathematics");
  ui.answer("read-only privileges");
  ImportSBDefinitionsFromPriorYear();
}

TEST_F(Editors, LastYearsDefinitionsAreCopiedOnceAndAllOrNone) {
  const SBDefinitions lastYears = LoadSBDefinitions().value();
  RegisterBuildingTables(5, ++CurrentSchoolYear);
  for (TableName* table : AllTableNames())
    if (std::string_view(table->base()).starts_with("SB_")) TestDatabase_Make({table});

  sqlFault = [](std::string_view text) {
    return text.starts_with("INSERT") && text.find("SB_Benchmarks") != text.npos;
  };
  ui.answer(Refused);
  ImportSBDefinitionsFromPriorYear();
  sqlFault = nullptr;
  EXPECT_THAT(stored(SubjectArea), IsEmpty());

  for (const char* message : {"Successfully imported", "already has definitions"}) {
    ui.answer(message);
    ImportSBDefinitionsFromPriorYear();
  }
  const SBDefinitions copied = LoadSBDefinitions().value();
  for (const SBKind kind :
       {SubjectArea, Standard, StandardInstance, BenchmarkGroup, Benchmark, BenchmarkInstance, ResultDef})
    EXPECT_TRUE(std::ranges::equal(copied.all(kind), lastYears.all(kind)));
}
}  // namespace
