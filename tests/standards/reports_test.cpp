#include "sql/tables/Sql_Contacts.h"
#include "standards/catalog/catalog.h"
#include "standards/query/query_dialog.h"
#include "standards/transcripts/print_transcripts.h"
#include "standards_school.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

namespace {
class Queries : public StandardsSchool {
 protected:
  Queries() {
    enroll("Berg", 7, false);
    for (const SBKey& key : {ofStandard("G007"), ofBenchmark("G007")})
      store({result(1, key, "A", 2), result(1, key, "794", 9), result(2, key, "895", 9), result(2, key, "X", 20),
             result(3, key, "B", 2)});
  }
};

TEST_F(Queries, CountAllTheBestOrTheLatest) {
  const struct {
    ItemId choice;
    const char *cutoff, *figures;
  } cases[] = {{2401, "12/26/17", "2/4= | 50.0% | 1/4= | 25.0% | 1/4= | 25.0%"},
               {2402, "12/26/17", "2/3= | 66.7% | 1/3= | 33.3% | ."},
               {2403, "12/26/17", ". | 1/2= | 50.0% | 1/2= | 50.0%"},
               {2403, "10/9", "1/3= | 33.3% | 1/3= | 33.3% | 1/3= | 33.3%"},
               {2403, "10/8", "1/2= | 50.0% | 1/2= | 50.0% | ."},
               {1003, "10/8", "1/1= | 100.0% | . | ."}};
  for (const auto& c : cases) {
    ui.click(c.choice).type(1101, c.cutoff).click(OK);
    print();
  }
  ui.pick(2701, 2).type(1101, "1/1/90").click(OK).answer("Date contains an inappropriate year.");
  ui.type(1101, "1/1").click(OK).answer("Incomplete query specifications.").click(Cancel);
  RunBenchmarksQuery();
  for (std::size_t n = 0; const auto& c : cases)
    EXPECT_THAT(page(n++),
                IsSupersetOf({"Composite | " + std::string(c.figures), "   Grade 7 | " + std::string(c.figures),
                              std::string("   Grade 7 | . | . | .")}));
}

TEST_F(Queries, TheEighthSymbolBeginsALine) {
  std::vector<SBDefinition> symbols;
  for (const char* id : {"F", "G", "E", "D", "C", "X", "B", "A"})
    symbols.push_back(symbol(id, "", 10 * symbols.size() + 79));
  symbols.front().cutoff = 0;
  define(ResultDef, symbols);
  ui.pick(2707, "Instance").click(OK);
  print().click(Cancel);
  RunStandardsQuery();
  EXPECT_THAT(page(0),
              IsSupersetOf({"A | B | X | C | D | E | G", "Instance | F", "012 ALGEBRA", "Grade 007", "1/5= | 20.0%"}));
}

TEST_F(Queries, AreWrittenAndPrintedWithTheirStudents) {
  ui.check([&] { EXPECT_FALSE(ui.enabled(1002)); }).pick(2702, "Numbers").pick(2703, "Grade 007");
  ui.click(1002).click(2402).click(OK);
  askForFile().click(OK).check([&] { EXPECT_EQ(ui.text(2702), "All"); });
  ui.pick(2702, 2).pick(2703, 3).click(1002).click(2401).click(OK);
  print().click(Cancel);
  RunStandardsQuery();
  const Lines printed = page(0);
  EXPECT_THAT(Lines(printed.end() - 7, printed.end()),
              ElementsAre("Standards Query - Student List", "Student | Grade | ResultID | Percent | Date",
                          "Berg, Jo | 7 | B | 10/02/2017", "Vang, Jo | 7 | F | 79.4 | 10/09/2017",
                          "Vang, Jo | 7 | A | 10/02/2017", "Adams, Jo | 8 | X | 10/20/2017",
                          "Adams, Jo | 8 | A | 89.5 | 10/09/2017"));
  EXPECT_EQ(
      textOf(file),
      "Subject Area:\tMA Mathematics\rBest Results Only\rCutoff Date:\t12/26/17\rInactive Students Included\r\r"
      "Composite\rResult\tNumber\tTotal\tPercent\rA\t2\t3\t66.7\rB\t1\t3\t33.3\rF\t0\t3\t0.0\r"
      "\rStandard\tInstance_ID\tInstance_Type\tResult\tNumber\tTotal\tPercent\r"
      "S1 Numbers\t7\tGrade\tA\t2\t3\t66.7\rS1 Numbers\t7\tGrade\tB\t1\t3\t33.3\rS1 Numbers\t7\tGrade\tF\t0\t3\t0.0\r"
      "Student_Name\tGrade_Level\tActive_Status\tResult\tCalculated\tPercent\tDate\r"
      "Berg, Jo\t7\tI\tB\tN\t\t10/02/2017\rVang, Jo\t7\tA\tA\tN\t\t10/02/2017\r"
      "Adams, Jo\t8\tA\tA\tY\t89.5\t10/09/2017\r");
}

class Catalog : public StandardsSchool {};

TEST_F(Catalog, IsPrintedInBothArrangementsAndWritten) {
  ui.click(1001).click(OK);
  print();
  SBCatalogCommand();
  EXPECT_THAT(page(0),
              ElementsAre("Sort by Standard | Report Date: 12/26/17", "Include Instances for Standards",
                          "MA | Mathematics", "S1 | Numbers", "012 ALGEBRA | Powers", "Grade 7 | Fractions",
                          "EL | Elementary", "B1 | Adds", "B2 | Divides", "S2 | Shapes", "O'B | Art (visual)"));
  ui.pick(2701, 2).click(OK);
  print();
  SBCatalogCommand();
  EXPECT_THAT(page(1),
              ElementsAre(HasSubstr("Sort by Benchmark Group"), "MA | Mathematics", "EL | Elementary", "S1 | Numbers",
                          "B1 | Adds", "B2 | Divides", "S2 | Shapes", "O'B | Art (visual)", "EL | Elementary"));
  ui.click(1001).click(1002).click(OK);
  askForFile().click(OK);
  SBCatalogCommand();
  EXPECT_THAT(textOf(file), testing::EndsWith("\tText\rSA\tMA\t\t\t\t\t\tMathematics\rST\tMA\tS1\t\t\t\t\tNumbers\r"
                                              "STI\tMA\tS1\tC012\t\t\t\tPowers\rSTI\tMA\tS1\tG007\t\t\t\tFractions\r"
                                              "BG\tMA\t\t\tEL\t\t\tElementary\rB\tMA\tS1\t\tEL\tB1\t\tAdds\r"
                                              "BI\tMA\tS1\t\tEL\tB1\tG007\tDecimals\rB\tMA\tS1\t\tEL\tB2\t\tDivides\r"
                                              "BI\tMA\tS1\t\tEL\tB2\tG007\tBy tens\rST\tMA\tS2\t\t\t\t\tShapes\r"
                                              "BG\tMA\t\t\tEL\t\t\tElementary\rSA\tO'B\t\t\t\t\t\tArt (visual)\r"));
}

class Transcripts : public StandardsSchool {
 protected:
  Transcripts() {
    TestDatabase_Make({&names::Contacts, &names::StuContactRef, &names::StuContactRefOther});
    StudentContactRef links{.StuRefNum = 1};
    links.Slots[0] = {1, true, true, true, 1};
    links.Slots[1] = {2, true, true, true, 1};
    const std::vector<ContactRecord> parents{{1}, {2}};
    EXPECT_TRUE(SqlSucceeded(SqlInsert_Contacts(errors, parents)));
    EXPECT_TRUE(SqlSucceeded(SqlSave_StudentContactRef(errors, links)));
    store({result(1, ofBenchmark("G007"), "895"), result(1, ofStandard("C012"), "B")});
  }
  UiScript& everybody() { return ui.type(1102, "999").click(OK); }
};

TEST_F(Transcripts, ArePrintedForEachPrimaryContactOfThoseWithResults) {
  everybody();
  print();
  PrintSBTranscripts({});
  ASSERT_EQ(ui.printed.size(), 2u);
  EXPECT_EQ(page(0), page(1));
  EXPECT_THAT(page(0),
              ElementsAre(HasSubstr("Name - Vang, Jo"), "Result", HasSubstr("Instance | Year"), "MA Mathematics",
                          "Standard S1 Numbers", HasSubstr("ALGEBRA | 17-18 | 7 | S1 | 10/02/17 | B | Olson, A"),
                          "Benchmark EL B1 Adds", HasSubstr("10/02/17 | A | 89.5 | Olson, A")));
}

TEST_F(Transcripts, ThatAreStoppedAreNotShownInPart) {
  store({result(2, ofStandard("C012"), "A")});
  for (const int polls : {1, 4}) {  // while reading; after the first student's pages
    everybody().whilePolling(Cancel, polls);
    PrintSBTranscripts({});
  }
}

TEST_F(Transcripts, AreWrittenWithAllStandards) {
  const fs::path second = fs::temp_directory_path() / "standards definitions.txt";
  everybody();
  askForFile().system("file", second.string()).click(OK);
  PrintSBTranscripts({});
  EXPECT_THAT(
      textOf(file),
      testing::EndsWith("\tTeacher\rJo\tVang\t\t101\t 3/05/2008\tMA\tS1\t\t\tC012\t** Standard Result **\t7\t17-18\t"
                        "S1\t10/02/17\tB\t\t\tOlson, A\rJo\tVang\t\t101\t 3/05/2008\tMA\tS1\tEL\tB1\tG007\t"
                        "Benchmark EL B1 Adds\t7\t17-18\tS1\t10/02/17\tA\t89.5\t\tOlson, A\r"));
  EXPECT_EQ(textOf(second), "SubjectAreaID\tStandardID\tStandardText\rMA\tS1\tNumbers\rMA\tS2\tShapes\r");
}
}  // namespace
