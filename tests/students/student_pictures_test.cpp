#include "students/records/student_pictures.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

#include "exports/photo_export.h"
#include "platform/draw.h"
#include "platform/print.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
namespace fs = std::filesystem;

class PicturesTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    fs::create_directories(folder / "005DATAMAC");
    fs::create_directories(folder / "005PCTFILEC");
    ASSERT_EQ(OpenResourceFile.open(folder / "folders"), noErr);
    OpenResourceFile.set(1000, folder, SqlDefaultConnection.login.dataSourceName.view());
    Preferences.PhotoVendor = 1;
    SessionPrivileges.StudentGeneralData = 2;
    MemList_Set({});
    for (const int n : {1, 2, 3}) {
      StudentSummaryRecord s;
      s.StudentID = 100 + n, s.LastName = "Smith", s.FirstName = "Ann", s.GeneralStateID = Fmt("00%d", n);
      s.Grade = 9, s.BirthMonth = 3, s.BirthDate = 5, s.BirthYear = 2003, s.DbBuildingNumber = 5;
      s.IsInUse = s.IsMember = true;
      MemList_Put(n, s);
    }
  }
  void TearDown() override {
    Preferences.PhotoVendor = 0;
    SessionPrivileges = {};
    OpenResourceFile = {};
    fs::remove_all(folder);
    MemList_Set({});
  }
  const fs::path folder = fs::path(std::getenv("QEL_TEST_FOLDER")) / "photos";
  TestDistrict open;
};

TEST_F(PicturesTest, TheIndexNamesThem) {
  UiScript ui;
  ui.answer("The Student Picture Description file could not be found ('\\005DATAMAC\\XREFPICT.TXT').");
  EXPECT_FALSE(LoadStudentPictureIndex(1));
  EXPECT_EQ(StudentPicture(MemoryList[1]), "");  // and the user is not told again
  std::ofstream(folder / "005DATAMAC/XREFPICT.TXT")
      << "\"ID\",\"File\"\r\n\"101\",\"1.jpg\"\r\n\"101\",\"2.jpg\"\r\n\"102\",\"..\\1.jpg\"\r\n"
         "\"104\",\"1.jpg\"\r\n\"103\",\"1.jpg\"";
  std::ofstream(folder / "005PCTFILEC/1.BMP") << "BM";
  Preferences.PhotoVendor = 2;
  EXPECT_EQ(StudentPicture(MemoryList[1]), folder / "005PCTFILEC/1.BMP");
  EXPECT_EQ(StudentPicture(MemoryList[2]), "");
  EXPECT_EQ(StudentPicture(MemoryList[3]), "");  // its line has no end
  StudentSummaryRecord newcomer = MemoryList[1];
  newcomer.StudentID = 104;
  MemList_Put(4, newcomer);
  EXPECT_NE(StudentPicture(MemoryList[4]), "");
  newcomer.DbBuildingNumber = 12;
  newcomer.StuRefNum = 4;
  MemList_Put(4, newcomer);
  EXPECT_NE(StudentPicture(newcomer), "");  // now in building 12
  newcomer.StudentID = 101;
  EXPECT_EQ(StudentPicture(newcomer), "");  // someone in building 5 has this number
}

TEST_F(PicturesTest, OnPaperAPictureIsNeverCoarse) {
  std::ofstream(folder / "005DATAMAC/XREFPICT.TXT") << "\"101\",\"1.jpg\"\r\n";
  ByteImage bitmap("BM" + std::string(60 + 4 * 600, '\0'), false);  // 20 by 600, black and white
  for (const auto& [at, value] : {std::pair{10, 62}, {14, 40}, {18, 20}, {22, 600}, {26, 0x10001}})
    bitmap.set(at, 4, value);
  ASSERT_EQ(File_Replace(folder / "005PCTFILEC/1.bmp", bitmap.bytes()), noErr);
  ASSERT_TRUE(LoadStudentPictureIndex(1));
  const Document document = PrintJob_LayOut([] {
    for (const std::size_t n : {1u, 2u}) DrawStudentPicture(MemoryList[n], {0, 0, 3000, 1000});
  });
  ASSERT_EQ(document.pages.size(), 1u);
  ASSERT_EQ(document.pages[0].items.size(), 1u);
  EXPECT_EQ(std::get<DrawnImage>(document.pages[0].items[0]).rect, (Rect{0, 0, 200, 1000}));
}

TEST_F(PicturesTest, ThePhotographerGetsTheNames) {
  for (const int building : {0, 5}) {
    RegisterSysInfoTables(building, 2017);
    TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
  }
  StudentSummaryRecord adult = MemoryList[2], adams = MemoryList[3];
  adult.Grade = AdultGrade;
  adams.LastName = "Adams", adams.FirstName = "Jo", adams.MiddleName = "Lee", adams.SuffixName = "Jr", adams.Grade = 0;
  MemList_Put(2, adult);
  MemList_Put(3, adams);
  UiScript ui;
  ui.system("file", (folder / "names").string());
  ExportPhotoData();
  std::string text;
  EXPECT_EQ(File_ReadAll(folder / "names", text), noErr);
  EXPECT_EQ(text,
            "ID\tFull_Name\tGrade\tTeacher/Adv\tBirthdate\tLast_Name\tFirst_Name\tMiddle_Name\r"
            "103\tAdams, Jo Lee Jr\t0\t\t03/05/2003\tAdams\tJo\tLee\r"
            "101\tSmith, Ann  \t9\t\t03/05/2003\tSmith\tAnn\t\r");

  ui.system("file", (folder / "no/names").string()).answer("IO Error. Error opening file.");
  ExportPhotoData();
  SessionPrivileges = {};
  ui.answer("You do not have the privileges to export this data.");
  ExportPhotoData();
}
}  // namespace
