#include "grades/teacher_to_office/teacher_to_office.h"
#include "sql/tables/Sql_Incoming.h"
#include "standards/sb_incoming.h"
#include "standards_school.h"

using testing::ElementsAre;

namespace {
class Results : public StandardsSchool {};

TEST_F(Results, APercentageIsRoundedToTheCutoff) {
  const SBDefinitions definitions = LoadSBDefinitions().value();
  const std::pair<const char*, const char*> cases[] = {{"1000", "A"}, {"900", "A"}, {"895", "A"}, {"894", "B"},
                                                       {"795", "B"},  {"794", "F"}, {"0", "F"},   {"X", "X"}};
  for (const auto& [mark, earned] : cases)
    EXPECT_EQ(SBResult_Symbol(definitions, result(1, ofStandard("G007"), mark)), earned) << mark;
  EXPECT_EQ(SBResult_Symbol(definitions, result(1, {"O'B", "S1"}, "900")), "???");
}

TEST_F(Results, AreListedBelowTheirDefinitions) {
  store({result(1, ofBenchmark("G007"), "A"), result(1, ofStandard("C012"), "875"), result(1, ofStandard("G007"), "B"),
         result(1, ofStandard("G007"), "910", 9), result(2, ofStandard("G007"), "F")});
  const SBDefinitions definitions = LoadSBDefinitions().value();
  const std::vector<SBResult> results = resultsOf(1);
  Lines lines;
  for (const SBLine& line : SBResultLines(definitions, results))
    lines.push_back(line.text + (line.result < 0 ? "" : " " + SBResult_Symbol(definitions, results[line.result])));
  EXPECT_THAT(lines, ElementsAre("MA Mathematics", "Standard S1 Numbers", "Grade 7 A", "Grade 7 B", "ALGEBRA B",
                                 "Benchmark EL B1 Adds", "Grade 7 A"));

  EXPECT_EQ(LatestSBResult(results, {ofStandard(""), true, "", 17}), &results[0]);
  EXPECT_EQ(LatestSBResult(results, {ofStandard("C012"), true, "S1", 17}), &results[2]);
  EXPECT_EQ(LatestSBResult(results, {ofBenchmark(""), false, "", 17}), &results[3]);
  EXPECT_EQ(LatestSBResult(results, {ofBenchmark(""), false, "S2", 17}), nullptr);
  EXPECT_EQ(LatestSBResult(results, {ofBenchmark(""), false, "", 16}), nullptr);
}

class Incoming : public StandardsSchool {
 protected:
  Incoming() { TestDatabase_Make({&names::IncomingStandardsAndBenchmarks}); }

  // Vang's result from teacher 4, under a record number that is now Adams's.
  static std::string sending(const std::string& mark, int day, int grade = 7, int term = 2) {
    const bool calculated = Str_IsDigits(mark);
    return Fmt(
        "INSERT INTO IncomingStandardsAndBenchmarks (Year,Building,TeacherNumber,TeacherName,StuRefNum,"
        "StudentRecordNumber,TermNumber,SubjectAreaID,StandardID,InstanceID,ResultID,ResultPercent,GradeLevel,"
        "TwoDigitYear,Date,IsCalculated,IsUsed,IsStandardResult) "
        "VALUES (2017,5,4,'Olson, A',1,2,%d,'MA','S1','G007','%s',%d,%d,17,'2017-10-%02d',%d,1,1)",
        term, calculated ? "" : mark.c_str(), Num_FromText(mark), grade, day, calculated);
  }
  void send(const std::string& statement) {
    ASSERT_TRUE(SqlSucceeded(SqlExecDefault(errors, statement))) << errors.message;
  }
  int waiting() {
    std::int32_t rows = -1;
    SqlCountRows(errors, names::IncomingStandardsAndBenchmarks, rows);
    return rows;
  }
  bool post() {
    std::vector<SBResult> ignored;
    return ImportSBResultsFromDropFiles(errors, definitions, 4, ignored);
  }

  const SBDefinitions definitions = LoadSBDefinitions().value();
};

TEST_F(Incoming, ReplacesRemovesAndAddsAllOrNothing) {
  const SBKey key = ofStandard("G007");
  store({result(1, key, "F", 1), result(1, key, "F", 2), result(1, key, "F", 3), result(1, key, "500", 4)});
  const std::vector<SBResult> before = resultsOf(1);
  for (const std::string& row : {sending("A", 1), sending("875", 2), sending("", 3), sending("B", 4, 8),
                                 sending("F", 5), sending("A", 5, 6), sending("Z", 6, 7, 99)})
    send(row);
  SqlFault_EachStatement([&] { return post(); },
                         [&](int n) {
                           EXPECT_EQ(resultsOf(1), before) << n;
                           EXPECT_EQ(waiting(), 7) << n;
                         });
  Lines posted;
  for (const SBResult& r : resultsOf(1))
    posted.push_back(Fmt("%s %s %d %s%s", Date_ToText(r.date).c_str(), r.term.c_str(), r.gradeLevel,
                         r.key.symbol.c_str(), SBResult_Percent(r).c_str()));
  EXPECT_THAT(posted, ElementsAre("10/06/17  7 ", "10/05/17 S1 6 A", "10/04/17 S1 8 B", "10/02/17 S1 7 87.5",
                                  "10/01/17 S1 7 A"));
  EXPECT_TRUE(resultsOf(2).empty());
  EXPECT_EQ(waiting(), 0);
  EXPECT_FALSE(post());
}

TEST_F(Incoming, AMarkThatIsNotDefinedIsNamed) {
  for (const int building : {0, 5}) {
    RegisterSysInfoTables(building, 2017);
    TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
  }
  for (const std::string& row : {sending("Z", 1), sending("Y", 2), sending("A", 2), sending("", 3)}) send(row);
  ui.click(2404).click(1001).click(OK).answer("processed for 1 teacher.").check([&] {
    EXPECT_THAT(ui.rows(2601), ElementsAre("Left out: Z for Vang, Jo in MA S1, Grade 7: no result has this ID.",
                                           testing::StartsWith("Processed")));
  });
  ui.click(OK);
  TeacherToOfficeImport();
  EXPECT_EQ(resultsOf(1).size(), 2u);
}

TEST_F(Incoming, ARowWithoutAStuRefNumGoesByItsRecordNumber) {
  send(sending("A", 1));
  send("UPDATE IncomingStandardsAndBenchmarks SET StuRefNum=0");
  EXPECT_TRUE(post());
  EXPECT_EQ(resultsOf(2).size(), 1u);
}

TEST_F(Incoming, RowsThatArriveMeanwhileStay) {
  send(sending("A", 1));
  Connection teacher;
  TestDatabase_Open(teacher);
  bool sent = false;
  sqlFault = [&](std::string_view text) {
    if (text.starts_with("INSERT") && !std::exchange(sent, true)) {
      SqlErrorList ignored;
      EXPECT_TRUE(SqlSucceeded(teacher.run(ignored, sending("B", 2))));
    }
    return false;
  };
  EXPECT_FALSE(post());
  sqlFault = nullptr;
  EXPECT_EQ(waiting(), 2);
  EXPECT_TRUE(post());
  EXPECT_EQ(resultsOf(1).size(), 2u);
}
}  // namespace
