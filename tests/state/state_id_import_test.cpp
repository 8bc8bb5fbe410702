#include "reporting_school.h"
#include "state/iowa/iowa_commands.h"
#include "state/wisconsin/wisconsin_commands.h"

namespace {
using testing::ElementsAre;
constexpr ItemId results = 2601;

template <int State>
class Import : public ReportingSchool<State> {
 protected:
  void add(int number, const char* lastName, const char* firstName, const char* id = "", int building = 5) {
    auto made = this->pupil(number, lastName);
    made.DbBuildingNumber = building;
    made.FirstName = firstName;
    made.GeneralStateID = id;
    this->store(made);
  }
  std::string ids() const {
    std::string all;
    for (int n = 1; StuRefNumOf(n) != 0; ++n) {
      EXPECT_EQ(MemoryList[n].GeneralStateID, this->stored(n).GeneralStateID);
      all += MemoryList[n].GeneralStateID.str() + ";";
    }
    return all;
  }
};
using IowaIds = Import<Iowa>;
using WisconsinIds = Import<Wisconsin>;

std::string iowaLine(const char* last, const char* first, const char* id, const char* born = "01/09/2004") {
  return Fmt("ID\t\t\t%s\t%s\t\t\tF\t%s\t\t\t\t\t%s\t1234\t2018\r", last, first, born, id);
}
std::string wisconsinLine(int number, const char* last, const char* first, const char* id) {
  return Fmt(R"("03","%d",,"","%s","%s","","%s","","01/09/2004","F","","","","")"
             "\r\n",
             number, id, first, last);
}

TEST_F(IowaIds, NamesSexAndBirthDateDecide) {
  add(1, "Olson", "JONA");
  add(2, "Berg", "Joan");
  add(3, "Zahn", "Ann", "33");
  add(4, "Aas", "Ann");
  add(5, "Yellow Hawk", "Jo-Ann");
  writeFile("TH\r" + iowaLine("YELLOWHAWK", "JOANN", "55") + iowaLine("olson", "Jonathan", "11") +
            iowaLine("Berg", "Jo", "22") + iowaLine("Zahn", "Ann", "33") + iowaLine("Aas", "Ann", "44", "01/10/2004") +
            "TT\r");
  chooseFile().answer("were in the import file but not in your database").check([&] {
    EXPECT_FALSE(SqlDefaultConnection.inTransaction);
    EXPECT_THAT(ui.rows(results), ElementsAre("Aas, Ann  state:44", "Berg, Jo  state:22"));
  });
  ui.click(OK).check([&] {
    EXPECT_THAT(ui.rows(results), ElementsAre("Records in import file: 5", "Records with no student match: 2",
                                              "# of IDs processed: 3", "   (2 new IDs)"));
  });
  ui.click(OK);
  ImportStudentIDs_IA();
  EXPECT_EQ(ids(), "11;;33;;55;");
}

TEST_F(IowaIds, OtherFilesAndFailuresChangeNothing) {
  add(1, "Olson", "Ann");
  for (const auto& [bytes, message] : {std::pair("", "Unexpected line endings."),
                                       {"TH\nTT\n", "No Student State IDs"},
                                       {"TH\nID\t\tcut\n", "No Student State IDs"}}) {
    writeFile(bytes);
    chooseFile().answer(message);
    ImportStudentIDs_IA();
  }
  writeFile(iowaLine("Olson", "Ann", "11"));
  const auto import = [&] {
    chooseFile();
    ImportStudentIDs_IA();
  };
  failEachStatement(
      import, [&] { ui.click(OK).click(OK); }, [&](int n) { EXPECT_EQ(ids(), ";") << n; });
  EXPECT_EQ(ids(), "11;");
}

TEST_F(WisconsinIds, NobodyGetsAnothersNumber) {
  add(1, "Smith", "Christian");
  add(2, "Smith", "Christopher");
  add(3, "Berg", "Christian");  // whose brother is in the file, and in another school
  add(4, "Olson", "Ann");       // who has a namesake
  add(5, "Smith, Jr", "Ann");
  add(6, "Zahn", "Ann");
  add(7,
      "Pe\xF1"
      "a \"Al\"",
      "Jos\xE9");
  writeFile(R"("01","","00042","1234")"
            "\r\n" +
            wisconsinLine(2, "Smith", "Christopher", "22") + wisconsinLine(1, "Smith", "Christian", "11") +
            wisconsinLine(77, "Berg", "Christopher", "77") + wisconsinLine(4, "Olson", "Ann", "44") +
            wisconsinLine(88, "Olson", "Ann", "88") + wisconsinLine(99, "Smith, Jr", "Ann", "55") +
            wisconsinLine(90,
                          "PE\xD1"
                          "A \"\"AL\"\"",
                          "JOS\xC9", "90") +
            R"("01","","00042","0007")"
            "\r\n" +
            wisconsinLine(6, "Zahn", "Ann", "66"));
  chooseFile().answer("were in the import file").check([&] {
    EXPECT_THAT(ui.rows(results), testing::Contains(testing::HasSubstr("Berg, Christopher")));
  });
  ui.click(OK).check([&] { EXPECT_EQ(ui.rows(results).at(1), "Records with no student match: 3"); }).click(OK);
  ImportWSNIDs_WI();
  EXPECT_EQ(ids(), "11;22;;44;55;;90;");
}

TEST_F(WisconsinIds, ANamesakeInAnotherBuildingKeepsHerNumber) {
  add(1, "Olson", "Ann", "11");
  add(2, "Olson", "Ann", "", 6);
  writeFile(R"("01","","00042","1234")" + ("\r\n" + wisconsinLine(2, "Olson", "Ann", "22")));
  chooseFile().answer("were in the import file").click(OK).click(OK);
  ImportWSNIDs_WI();
  EXPECT_EQ(ids(), "11;;");
}

TEST_F(IowaIds, NoIdIsGivenToTwoChildren) {
  add(1, "Aas", "Ann", "11");
  add(2, "Berg", "Ann", "22");  // would get the ID of Aas
  add(3, "Cole", "Ann");        // would get the ID of Berg
  add(4, "Dahl", "Ann", "55");  // these two have each other's IDs
  add(5, "Eng", "Ann", "44");
  add(6, "Foss", "Christian");  // whose twin is in the file
  add(7, "Gran", "Ann");        // one ID for both
  add(8, "Holm", "Ann");
  writeFile("TH\r" + iowaLine("Berg", "Ann", "11") + iowaLine("Cole", "Ann", "22") + iowaLine("Dahl", "Ann", "44") +
            iowaLine("Eng", "Ann", "55") + iowaLine("Foss", "Christopher", "66") + iowaLine("Gran", "Ann", "77") +
            iowaLine("Holm", "Ann", "77") + "TT\r");
  chooseFile().answer("were in the import file").click(OK).click(OK);
  ImportStudentIDs_IA();
  EXPECT_EQ(ids(), "11;22;;44;55;;;;");
}
}  // namespace
