#include "state/minnesota/graduation/files/standards_files.h"
#include "state/minnesota/graduation/graduating_school.h"

using namespace BasicResult;

namespace {
using StandardsFiles = GraduatingSchool;

std::string blanks(std::size_t count) { return std::string(count, ' '); }
const std::string adamsAndNumber = "Adams,Jo," + blanks(31) + "101" + blanks(7);
}  // namespace

TEST_F(StandardsFiles, CaptureHasTheSchoolYearsResults) {
  store({bst(adams, 'W', XS), bst(adams, 'R', PS, DayOf(2017, 8, 1)), bst(adams, 'R', XS, DayOf(2017, 7, 31)),
         bst(adams, 'M', XS, DayOf(2018, 8, 2)), bst(clark, 'W', PS), bst(join("Of2000", 11, 2000), 'W', PS),
         bst(join("NoYear", 11, 0), 'R', PS), bst(join("Unreported", 11, 2019, notReported), 'R', PS),
         mca(adams, 'M', 11, "E")});
  ui.system("file", file.string());
  CaptureBasicStandards();
  const std::string rest = adamsAndNumber + "00725" + blanks(24) + "\r\n";
  EXPECT_EQ(bytes(), "C1806250106250000010012019RPS20170801" + rest + "C1806250106250000010012019WXS20180301" + rest);
}

TEST_F(StandardsFiles, FourGoWithAStudent) {
  store({bst(adams, 'R', PL, 0), mca(adams, 'S', 8, "P")});
  StandardsHighRow bare = high(adams, "020401", 0, 0);
  bare.Status = bare.TechRequirement = 0;
  store({high(adams, "010401", 12), bare, high(adams, "030401", 5)});
  ok(SqlWriteStudent_Standards_Narratives(errors, {adams, "Moved\nhere"}));
  const auto standard = [](const std::string& middle) {
    return "THS06250106250000010012019" + middle + blanks(40) + adamsAndNumber + blanks(13) + "\r\n";
  };
  const std::string expected[] = {
      "TBS06250106250000010012019RPL" + blanks(8) + "GRAD" + blanks(16) + "00725" + blanks(40) + adamsAndNumber +
          blanks(9) + "\r\n",
      "TMC0625010625000001001S07P0820170412MCA-III" + blanks(13) + "01150" + blanks(40) + adamsAndNumber + blanks(9) +
          "\r\n",
      standard("010401RY       00020170502") + standard("020401" + blanks(20)) + standard("030401RY       PAS20170502"),
      "TCOAdams,Jo," + blanks(31) + "06250000010012019062501     Moved here" + blanks(290) + "101" + blanks(26) +
          "\r\n"};
  for (std::size_t wanted = 0; wanted < 4; ++wanted) {  // the next file is canceled, and no other is offered
    ui.type(1101, "101").type(1102, "101");
    for (std::size_t n = 0; n <= wanted; ++n) ui.system("file", file.string());
    if (wanted < 3) ui.system("file", "");
    ui.click(OK);
    ExportGradStandardsTFiles();
    EXPECT_EQ(bytes(), expected[wanted]);
  }
}
