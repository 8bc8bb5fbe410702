#include "grades/progress_reports/progress_reports.h"

#include "card_school.h"
#include "tools/district/progress_file.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class ProgressReports : public CardSchool {
 protected:
  ProgressReports() {
    fs::remove_all(folder);
    fs::create_directories(folder / "00501 a folder.pr7");
    enroll("Vang", 10, {});
    enroll("Adams", 9, {});
    enroll("Gone", 9, {}, [](StudentsRow& row) { row.IsMember = false; });
  }

  static ProgressBody body(int student, std::string text = "Quiz",
                           const char* rest = "2\t2\tQtr 2\t0\t0\t01\tCall me  ") {
    return {student, Fmt("V2\t%d\t%s", student, rest), std::move(text)};
  }
  void drop(const char* name, const std::vector<ProgressBody>& bodies, DateTimeFields date = {2018, 1, 22}) {
    File_Replace(folder / name, ProgressFile_Bytes(Date_RecordToSeconds(date), {"Good", "Late"}, bodies));
  }
  // Steps up to the answer "Yes".
  UiScript& everybody() {
    ui.type(1102, "1").type(1103, "999").system("folder", folder.string()).click(OK).click(Cancel);
    return ui.answer("Do you wish to print this batch of progress reports?", "Yes");
  }

  const fs::path folder = fs::temp_directory_path() / "qel grades drop";
};

TEST_F(ProgressReports, AreListedAndPrintedForEachParent) {
  giveParents(1, {"Mai", "Tou"});
  drop("00502Algebra.PR7", {body(1, "\"Tests\t \t \r\r \t \tQuiz\t1\t20\t1/9\t18\t90% (dropped)\"")},
       {2018, 1, 22, 23, 59, 59});
  drop("00501.pr7", {body(2)});
  drop("0050.pr7", {}, {2018, 1, 23});
  drop("01202Other school.pr7", {body(1)});
  ui.click(2410).click(OK).answer("Please select a teacher").pick(2701, 3).system("folder", folder.string()).click(OK);
  print().answer("Do you wish to print", "Yes");
  print();
  RunPrintProgressReports();
  ASSERT_EQ(ui.printed.size(), 3u);
  EXPECT_THAT(page(0), ElementsAre("Progress Reports to be Processed | Date Range: 01/22/18 to 01/22/18",
                                   "Selection is: By Teacher - Berg",
                                   "Print | Teacher Name | Report Date | Filename | Progress Reports",
                                   "01/23/18 | ??? | 0", "Y | Berg | 01/22/18 | Algebra | 1", "Olson | 01/22/18 | 1",
                                   "This process will draw from 1 of the 3 available progress report files."));
  EXPECT_THAT(page(2),
              ElementsAre("Progress Report", "Student | : Vang, Jo | Term | : Qtr 2     01/22/18",
                          "Subject | : ALGEBRA | Grade | : 10", "Teacher | : Berg | Advisor | : Olson", "Tests",
                          "Quiz | 1 | 20 | 1/9 | 18 | 90% (dropped)", HasSubstr("Legend:"), "Comments :", "- Late",
                          "Additional Comments :", "Call me", "Tou Vang", "1 Elm St", "Ely, MN  55731"));
}

TEST_F(ProgressReports, KeepTheAddressOnTheFirstPageAndTheLongestTextWhole) {
  giveParents(1, {"Mai"});
  std::string text;
  while (text.size() < 11900) text += std::string(99, 'x') + "\r";
  drop("00502.pr7", {body(1, text + std::string(94, 'y') + "End", "250\t700\tQ")});
  everybody();
  print();
  RunPrintProgressReports();
  ASSERT_GE(ui.printed.size(), 2u);
  EXPECT_EQ(ui.printed[0].back(), "Ely, MN  55731");
  EXPECT_EQ(ui.printed[1][1], "Subject | :  | Grade | : 10");
  EXPECT_THAT(ui.printed.back(), Contains(testing::EndsWith("yEnd")));
}

TEST_F(ProgressReports, AreWrittenAsRows) {
  drop("00501.pr7", {body(3)});  // has left
  drop("00502.pr7", {body(2,
                          "1\rPresent Grade : now 87.5% B+\r3\r4\r \t \tQuiz \t1\t20\t1/9\t 18\t90%\r"
                          " \t \tEssay\t2\t50\t* Missing\rx\r \tTests\t \t1\t70\rTotal")});
  everybody();
  askForFile();
  RunPrintProgressReports();
  const std::string before = "Adams, Jo\t102\tQtr 2\tALGEBRA\t9\tBerg\tOlson\t87.5%\tB+\t", after = "Call me\t- Late ";
  EXPECT_THAT(written(),
              ElementsAre(testing::StartsWith("Student\tStudentID\t"), before + "Quiz\t1\t20\t1/9\t18\t90%\t\t" + after,
                          before + "Essay\t2\t50\t\t* Missing\t\t\t" + after, before + "Tests\t1\t70\t\t\t\t\t" + after,
                          before + "Total" + after));
}

TEST_F(ProgressReports, TellOfMangledFilesAndPrintTheOthers) {
  giveParents(2, {"Ann"});
  const std::pair<ProgressBody, const char*> cases[] = {{{1, "V1\t1", ""}, "an older version"},
                                                        {{1, "V3\t1", ""}, "a newer version"},
                                                        {{1, "V2\t2", ""}, "does not match"},
                                                        {{1, std::string(498, 'V'), ""}, "is damaged"}};
  for (const auto& [mangled, message] : cases) {
    drop("00502.pr7", {mangled, body(2), mangled});
    everybody().answer(message);
    print();
    ui.printed.clear();
    RunPrintProgressReports();
    ASSERT_EQ(ui.printed.size(), 1u);
    EXPECT_THAT(page(0)[1], HasSubstr("Adams"));
  }
  drop("00502.pr7", {body(2)});
  for (const int cut : {1, 300, -30}) {  // the trailer is then read at a wrong offset
    drop("00501.pr7", {body(1, std::string(400, 'x'))});
    fs::resize_file(folder / "00501.pr7", fs::file_size(folder / "00501.pr7") - cut);
    ui.type(1102, "1").type(1103, "999").system("folder", folder.string()).click(OK);
    ui.answer("send it again").click(Cancel).answer("Do you wish to print", "Yes");
    print();
    ui.printed.clear();
    RunPrintProgressReports();
    EXPECT_EQ(ui.printed.size(), 1u) << cut;
  }
  fs::remove(folder / "00501.pr7");
  fs::resize_file(folder / "00502.pr7", 8627);
  ui.type(1102, "1").type(1103, "999").system("folder", folder.string()).click(OK);
  ui.answer("Error setting offset into the Progress Report file.");
  RunPrintProgressReports();
  EXPECT_EQ(fs::file_size(folder / "00502.pr7"), 8627u);
}

TEST_F(ProgressReports, AreClearedByDate) {
  ui.system("folder", folder.string()).click(OK).answer("The Drop Folder is empty.");
  RunClearProgressReports();

  drop("00501old.pr7", {}, {2017, 10, 3});
  drop("00501new.pr7", {});
  for (const char* answer : {"No", "Yes"}) {
    EXPECT_TRUE(fs::exists(folder / "00501old.pr7"));
    ui.type(1102, "1/1/15").click(OK).answer("This date is not valid for the current school year.");
    ui.type(1102, "10/3").click(OK).answer("The start date is later than the end date.").type(1101, "9/1");
    ui.system("folder", folder.string()).click(OK).click(Cancel).answer("Do you wish to delete", answer);
    if (*answer == 'Y') ui.answer("Successfully deleted 1 of the 1 files specified.");
    RunClearProgressReports();
  }
  EXPECT_FALSE(fs::exists(folder / "00501old.pr7"));
  EXPECT_TRUE(fs::exists(folder / "00501new.pr7"));
}
}  // namespace
