#include "testscores/import/result_file.h"

#include <gmock/gmock.h>

#include "result_lines.h"
#include "session/codes/test_codes.h"
#include "support/district.h"
#include "testscores/import/layouts/nwea_names.h"

using namespace testscores;
using enum TestImportType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAreArray;

namespace {
using Lines = std::vector<std::string>;

ResultFile read(TestImportType type, const std::string& bytes) {
  TestImportContext context{.type = type, .testingDate = Date_RecordToSeconds({2017, 9, 5}), .testingYear = 2017};
  context.options.fill(true);
  return ReadResultFile(bytes, context);
}

std::string whoAndWhen(const ResultRecord& record) {
  return Fmt("%s; %s; %d", record.listedAs.c_str(), Date_ToText(record.date, true).c_str(), record.dateType);
}

Lines scoresOf(const ResultRecord& record) {
  Lines lines;
  for (const TestScoreRec& score : record.scores) {
    lines.push_back(score.Test.str() + "=" + score.Score.str());
    Str_AppendTo(lines.back(), "|", score.TestScoresComment);
  }
  return lines;
}

const Places sat{{7, "ADAMS"}, {22, "JO"}, {36, "030501"}, {127, "2021"}, {140, "03012005"}};
const Places iowa{{6, "4"}, {7, "1052018"}, {8, "Adams "}, {9, "Jo"}, {11, "03"}};
const Places formerIowa = With({{12, "2008"}, {13, "77"}}, iowa);
const Places assessments = With({{12, "05"}, {13, "2008"}, {14, "77"}}, iowa);
const Places nwea{{1, "77"},
                  {2, "Adams, Jo Ann"},
                  {5, "4"},
                  {6, "Fall 2009"},
                  {10, "2154"},
                  {12, "61"},
                  {13, "9/15/09"},
                  {15, "700"},
                  {16, "210"},
                  {17, "High"},
                  {19, "211"},
                  {20, "Low"},
                  {21, "Geometry"},
                  {22, "212"},
                  {24, "Juggling"},
                  {18, "Computation"},
                  {8, "Math Survey w/ Goals 2-5 NWEA V3"}};

struct Case {
  TestImportType type;
  std::string headings, line, whoAndWhen;
  Lines scores;
};
const Case cases[] = {
    {Act,
     "",
     FixedLine(783, With({{163, "21087766"}, {269, "25"}, {322, "--"}, {332, "13"}, {346, "55"}}, ActOfAdams)),
     "Gr11  12345678  ADAMS, JO; 04/01/2016; 1",
     {"80100201=24", "80100212=25", "80100210=13", "80100213=08", "80100214=21", "80100401=79", "80100410=55",
      "80100413=66", "80100414=77"}},
    {Act,
     "",
     FixedLine(783, With({{1, "03"}, {163, "21087766"}, {227, "      0416"}}, ActOfAdams)),
     "Gr11  12345678  ADAMS, JO; 04/01/2016; 1",
     {"80100201=24", "80100401=79"}},
    {Explore,
     "",
     FixedLine(927,
               {{43, "ADAMS"}, {68, "JO"}, {126, "8201210"}, {146, "17"}, {170, "100"}, {790, "2231"}, {913, "77"}}),
     "Gr08  77  ADAMS, JO; 10/01/2012; 1",
     {"90100411=17", "90100103=100", "90100010=22", "90100002=31"}},
    {Plan,
     "",
     FixedLine(1064,
               {{44, "ADAMS"}, {69, "JO"}, {130, "1020121015"}, {150, "19"}, {168, "050"}, {207, "060"}, {945, "12"}}),
     "Gr10                   ADAMS, JO; 10/15/2012; 0",
     {"10500401=19", "10500101=050", "10500211=060", "10500006=12"}},
    {Sat,
     "",
     FixedLine(1174, With({{151, "510NA 5308 55"}, {619, "61"}, {625, "62"}}, sat)),
     "Gr09    ADAMS, JO; 03/01/2005; 0",
     {"80300201=510", "80300205=530", "80300207=8", "80300209=55", "80300403=61", "80300605=62"}},
    {Sat,
     "",
     FixedLine(1174, With({{127, "2030"}, {140, "02282005"}, {151, "510"}}, sat)),
     "Gr11    ADAMS, JO; 02/28/2005; 0",
     {}},
    {SatSubject,
     "",
     FixedLine(1174, With({{295, "by600"}, {306, "M2700"}, {317, "WH"}, {685, "88"}}, sat)),
     "Gr09    ADAMS, JO; 03/01/2005; 0",
     {"80500224=700", "80500424=88"}},
    {Itbs,
     "",
     FieldsLine(173, '|',
                With({{20, "012"}, {21, "0"}, {40, "30"}, {42, "200"}, {62, "201"}, {173, "99"}}, formerIowa)),
     "Gr04  Adams, Jo  03/2008  77; 01/05/2018; 0",
     {"03200003=012", "03200100=30", "03200203=200", "03200250=201", "03200752=99"}},
    {Ited,
     "a\tb\r\n",
     FieldsLine(173, '\t', With({{7, "11052018"}, {23, "5"}, {25, "6"}, {62, "270"}}, formerIowa)),
     "Gr04  Adams, Jo  03/2008  77; 11/05/2018; 0",
     {"04600020=6", "04600213=270"}},
    {IowaAssessments,
     "",
     FieldsLine(352, '|', With({{16, "6"}, {28, "0"}, {49, "1"}, {53, "7 "}, {113, "70"}, {173, "150"}}, assessments)),
     "Gr04  03/05/2008   77   Adams, Jo; 01/05/2018; 0",
     {"03300106=0|Level 05/06", "03301101=7|Level 05/06", "03302101=70|Level 05/06", "03300201=150|Level 05/06"}},
    {IowaAssessments,
     "",
     FieldsLine(352, '|', With({{16, "9"}, {28, "20"}, {348, "44"}}, assessments)),
     "Gr04  03/05/2008   77   Adams, Jo; 01/05/2018; 0",
     {"03300107=20|Level 09", "03300727=44|Level 09"}},
    {MnDsr,
     "",
     FieldsLine(228, '\t', DsrOfAdams),
     "Gr08  0625000000001  Adams, Jo; 04/12/2017; 0",
     {"99990012=41|MCA-IIIM   Test Code:AB", "99990113=-1.2|Score Char:B   Test Code:AB"}},
    {MnDsr,
     "",
     FieldsLine(
         228, '\t',
         With({{1, "GRAD"}, {10, "KG"}, {75, "123456789012345678"}, {76, "VS"}, {87, "G"}, {90, "GNS"}, {93, ""}},
              DsrOfAdams)),
     "Gr00  0625000000001  Adams, Jo; 04/12/2017; 0",
     {"99880011=41|GRADM   Score Char:G Learn Loc:123456789012345678",
      "99881001=-1.2|Learning Locator:123456789012345678"}},
    {Nwea,
     "ID\tName\r\n",
     FieldsLine(38, '\t', nwea),
     "Gr04  77  Adams, Jo; 09/15/2009; 0",
     {"10000100=215|V3", "10000101=61|V3", "10000112=210|Hig V3", "10000115=211|Low V3"}},
    {Nwea,
     "TermName,StudentID,SchoolName,Discipline,TestType,TestName,TestStartDate,TestRITScore,TestPercentile,"
     "Goal1Name,Goal1RitScore,Goal1Adjective,Goal9Name\r\n",
     "Fall 2012,77,\"East, Upper\",Language,Survey With Goals,Language UseMN 2011,09-15-2012,201,50,"
     "\"Spelling, Punctuation, & Capitalization\",199,LoAvg,\r\n",
     "Student ID: 77; 09/15/2012; 0",
     {"10000010=201|MN  2011", "10000011=50|MN  2011", "10004028=199|LoAvg MN  2011"}},
    {Dibels,
     "Last,First,Student_ID,Year_1st,Class_1st,LNF_1st_Beginning,National_DDS_Percentile_LNF_1st_Beginning,"
     "NWF-WWR_1st_Beginning,Outcome_Score_1st,Teacher_Email\r\n",
     "Adams,Jo,77,2017,\"Room 4, East\",31,45,-1,3,x\r\n",
     "Gr01  77  Adams, Jo; 09/05/2017; 0",
     {"11400110=31|Beginning Class: Room 4, East", "11402110=45|Beginning Class: Room 4, East",
      "11401010=3|Beginning Class: Room 4, East"}},
};

class ResultFiles : public testing::Test {
  const TestDistrict district;
};

TEST_F(ResultFiles, GiveExactlyTheirScoresWithAnyLineEnd) {
  for (const Case& test : cases)
    for (const char* end : {"\r\n", "\r", "\n"}) {
      SCOPED_TRACE(test.whoAndWhen);
      const auto bare = [](const std::string& line) { return line.substr(0, line.find('\r')); };
      const ResultFile file =
          read(test.type, bare(test.headings) + end + bare(test.line) + end + bare(test.line) + end);
      ASSERT_EQ(file.records.size(), 2u);
      EXPECT_TRUE(file.problems.empty());
      EXPECT_EQ(whoAndWhen(file.records[1]), test.whoAndWhen);
      EXPECT_THAT(scoresOf(file.records[1]), UnorderedElementsAreArray(test.scores));
      for (const TestScoreRec& score : file.records[1].scores) EXPECT_TRUE(FindTestCode(score.Test));
    }
}

TEST_F(ResultFiles, ALineThatIsCutGivesNoWrongScoreAndCostsNoOther) {
  for (const Case& test : cases) {
    const std::size_t end = test.line.size() - 2, lastField = test.line.find_last_of("\t|,");
    for (std::size_t length = 1; length < std::min(end, lastField); ++length) {
      const ResultFile file =
          read(test.type, test.headings + test.line + test.line.substr(0, length) + "\n" + test.line);
      ASSERT_GE(file.records.size(), 2u) << test.whoAndWhen << " at " << length;
      ASSERT_THAT(scoresOf(file.records[1]), testing::IsSubsetOf(test.scores)) << length;
      ASSERT_TRUE(!file.problems.empty() || file.records[1].scores.size() == test.scores.size()) << length;
    }
  }
}

TEST_F(ResultFiles, ALastLineWithoutItsEndIsTakenUnlessAValueMayBeCut) {
  const auto unended = [](const std::string& line) { return line.substr(0, line.size() - 2); };
  const std::string itbs = FieldsLine(173, '|', With({{173, "99"}}, formerIowa)), act = FixedLine(783, ActOfAdams);
  const std::string idLast = "Last,First,Year_K,FSF_K_End,Student_ID\rAdams,Jo,2017,31,123\r";
  const std::string mailLast = "Last,First,Year_K,FSF_K_End,Student_ID,Mail\nAdams,Jo,2017,31,123,x\n";
  const std::tuple<TestImportType, std::string, bool> files[] = {
      {Itbs, itbs + itbs.substr(0, itbs.size() - 3), false},
      {Dibels, idLast + "Adams,Jo,2017,31,12", false},
      {Dibels, mailLast + "Adams,Jo,2017,31,123,x", true},
      {Itbs, itbs + unended(FieldsLine(174, '|', formerIowa)), true},
      {Act, act + unended(act), true},
  };
  for (const auto& [type, bytes, isTaken] : files) {
    const ResultFile file = read(type, bytes);
    EXPECT_EQ(file.records.size(), isTaken ? 2u : 1u) << bytes;
    EXPECT_EQ(file.problems.size(), isTaken ? 0u : 1u) << bytes;
  }
}

TEST_F(ResultFiles, MangledOnesAreReadWithoutHarm) {
  for (const Case& test : cases)
    for (std::size_t at = 0; at < test.headings.size() + test.line.size(); at += 7) {
      std::string bytes = test.headings + test.line;
      bytes[at] = "\"\0\r\t,|-9\xFF"[at % 9];
      const ResultFile file = read(test.type, bytes);
      EXPECT_NE(file.records.empty(), file.refusal.empty());
    }
}

TEST_F(ResultFiles, LeaveOutALineWhoseValuesHaveMovedButNoneThatLacksTheBlanksAtItsEnd) {
  for (const Case& test : cases) {
    const std::size_t delimiter = test.line.find_first_of("|\t,");
    const bool isFixed = delimiter == std::string::npos;
    const std::string usual = test.line.substr(0, test.line.size() - 2) + (isFixed ? "  \r\n" : "\r\n");
    std::string bytes = test.headings;
    for (int n = 0; n < 7; ++n) bytes += usual;
    const ResultFile file = read(test.type, bytes + (isFixed ? ' ' : test.line[delimiter]) + usual + test.line);
    EXPECT_EQ(file.records.size(), 8u) << test.whoAndWhen;
    EXPECT_EQ(std::ranges::count(file.problems, LineProblem::Broken, &LineProblem::kind), 1);
  }
}

TEST_F(ResultFiles, OfAnotherKindAreRefused) {
  const std::string act = FixedLine(783, ActOfAdams);
  const std::tuple<TestImportType, std::string, const char*> refused[] = {
      {Act, "", "Unexpected line endings."},
      {Act, FixedLine(782, ActOfAdams) + act, "Record is not long enough for an ACT results record."},
      {SatSubject, act, "not long enough for an SAT results"},
      {Ited, act, "Unknown data file format."},
      {Itbs, FieldsLine(352, '|', assessments), "Unknown data file format."},
      {IowaAssessments, FieldsLine(173, '|', formerIowa), "Line 1: It has 173 fields, but 352 are expected."},
      {MnDsr, act, "The file may contain no records"},
      {Nwea, "TermName,StudentID\nFall,1\n", "Unable to parse in the header line"},
      {Nwea, "a\n" + FieldsLine(38, '\t', nwea) + FieldsLine(38, '\t', With({{6, "Winter 2003-2004"}}, nwea)),
       "2004 or"},
      {Dibels, "Last,First,Student_ID\nA,B,1\n", "Unable to parse in the header line"},
  };
  for (const auto& [type, bytes, message] : refused) {
    const ResultFile file = read(type, bytes);
    EXPECT_TRUE(file.records.empty());
    EXPECT_THAT(file.refusal, testing::Contains(HasSubstr(message)));
  }
}

TEST_F(ResultFiles, NameWhatNoTableKnows) {
  const Case &comprehensive = cases[std::size(cases) - 2], &dibels = cases[std::size(cases) - 1];
  EXPECT_THAT(read(Nwea, comprehensive.headings + comprehensive.line).unknownFieldNames, ElementsAre("Goal9Name"));
  EXPECT_THAT(read(Dibels, dibels.headings + dibels.line).unknownFieldNames, ElementsAre("Teacher_Email"));
  EXPECT_THAT(read(Nwea, "a\n" + FieldsLine(38, '\t', nwea)).records.at(0).unknownNames,
              ElementsAre("Unknown NWEA Goal: Math Survey w/ Goals 2-5 NWEA V3; Juggling"));
  EXPECT_THAT(read(MnDsr, FieldsLine(228, '\t', DsrOfAdams)).records.at(0).unknownNames,
              ElementsAre("Unknown MN Test or strand: MCA-IIIM  M  XYZ"));
}

TEST(NweaNames, FindTheirCodes) {
  const std::tuple<const char*, NWEAScoreKind, const char*> names[] = {
      {"Reading Goals Survey 6+ MN V5", Lexile, "10000280 MN V5"},
      {"Reading Survey 2-5 IA V2", RitScore, "10000202 IA V2"},
      {"Reading Survey With Goals 2-5 MN", Lexile, "0 MN "},
      {"Math Survey w/ Goals 6+ Mid-Iowa Consortium V2", RitScore, "10000120 MISIC v2"},
      {"Math Survey w/ Goals 6+ Mid-Iowa Consortium V2", Percentile, "10000121 MISIC V2"},
      {"NWEA Science Part 1 of 2 - Concepts/Processes V1", Percentile, "10000387 V1"},
      {"NWEA Science Part 2 of 2 - General Science", Lexile, "unknown"},
      {"MN Science Part 2 of 2- General Science V2", RitScore, "unknown"},
      {"MAP: Math 2-5", RitScore, "unknown"},
  };
  for (const auto& [name, kind, expected] : names) {
    const std::optional<NWEATest> test = LookupNWEATestCode(name, kind);
    EXPECT_EQ(test ? Fmt("%d %s", test->code, test->version.c_str()) : "unknown", expected) << name;
  }
  const std::tuple<const char*, const char*, int> goals[] = {
      {"Reading Goals Survey 6+ MN V5", "Literature", 10004234},
      {"Reading Goals Survey 6+ MN V2", "Literature", 10000234},
      {"Reading Goals Survey 6+ MN V5", "Informational Text", 10004237},
      {"Math Survey w/ Goals 6+ IA V1", "Algebraic Thinking", 0},
  };
  for (const auto& [name, goal, code] : goals)
    EXPECT_EQ(LookupNWEAGoalCode(LookupNWEATestCode(name, RitScore).value(), goal), code) << name;
}
}  // namespace
