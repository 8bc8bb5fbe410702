// What the installation and the workstation keep in files.
#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "session/preferences.h"
#include "session/save_preferences.h"
#include "session/session.h"
#include "support/ui_script.h"

namespace {
namespace fs = std::filesystem;

class WorkstationTest : public testing::Test {
 protected:
  void SetUp() override {
    folder = fs::path(getenv("QEL_TEST_FOLDER")) / "workstation";
    fs::remove_all(folder);
    fs::create_directories(folder);
    setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    CurrentSchoolYear = 2017;
    Preferences = {};
  }
  void TearDown() override { unsetenv("XDG_CONFIG_HOME"); }
  fs::path preferences() const { return folder / "QEL" / "QEL YV Prefs 17-18"; }
  fs::path folder;
};

TEST_F(WorkstationTest, RemembersPreferencesButNoPassword) {
  ASSERT_TRUE(OpenPreferences());
  EXPECT_EQ(Preferences.LabelTopMargin, 531);
  Preferences.LabelTopMargin = 400;
  Preferences.GradingPeriod = 9;
  Preferences.LastUserName = "ann";
  Preferences.SavedSqlLogins[19] = {"district", "office", "Secret1"};
  Preferences.HealthHistoryCategories[29] = {7, "Vision", 1};
  Preferences.WindowGrowth[47] = {-3, 250};
  Preferences.LastSettings[5] = "Card";
  SavePreferences();  // as after each command: nothing depends on how the program ends

  std::ifstream in(preferences(), std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(in), {});
  EXPECT_EQ(bytes.size(), 36'492u);
  EXPECT_EQ(bytes.find("Secret1"), std::string::npos);
  Preferences = {};
  ASSERT_TRUE(OpenPreferences());
  EXPECT_EQ(Preferences.LabelTopMargin, 400);
  EXPECT_EQ(Preferences.GradingPeriod, 1);
  EXPECT_EQ(Preferences.LastUserName, "ann");
  EXPECT_EQ(Preferences.SavedSqlLogins[19].userName, "office");
  EXPECT_EQ(Preferences.HealthHistoryCategories[29].Name, "Vision");
  EXPECT_EQ(Preferences.WindowGrowth[47], (Point{-3, 250}));
  EXPECT_EQ(Preferences.LastSettings[5], "Card");

  fs::resize_file(preferences(), 36'491);
  ASSERT_TRUE(OpenPreferences());
  EXPECT_EQ(Preferences.LabelTopMargin, 531);
  EXPECT_EQ(Preferences.LastUserName, "");
}

TEST_F(WorkstationTest, AStartThatFailsEarlyKeepsThePreferences) {
  ASSERT_TRUE(OpenPreferences());
  Preferences.LastUserName = "ann";
  ClosePreferences();
  Preferences = {};
  ClosePreferences();
  ASSERT_TRUE(OpenPreferences());
  EXPECT_EQ(Preferences.LastUserName, "ann");
}

TEST_F(WorkstationTest, AsksOnceForTheFolderOfEachDatabase) {
  ASSERT_TRUE(OpenPreferences());
  UiScript ui;
  ui.system("folder", "").system("folder", folder.string()).system("folder", (folder / "QEL").string());
  SqlDefaultConnection.login.dataSourceName = "north";
  EXPECT_FALSE(DistrictDataFolder());
  EXPECT_EQ(DistrictDataFolder(), folder);
  SqlDefaultConnection.login.dataSourceName = "south";
  EXPECT_EQ(DistrictDataFolder(), folder / "QEL");
  ASSERT_TRUE(OpenPreferences());
  EXPECT_EQ(DistrictDataFolder(), folder / "QEL");
  SqlDefaultConnection.login.dataSourceName = "north";
  EXPECT_EQ(DistrictDataFolder(), folder);
  SqlDefaultConnection.login = {};
}

TEST_F(WorkstationTest, NamesTheDistrictSettingThatIsMissingOrWrong) {
  const auto load = [&](const std::string& text) {
    std::ofstream(folder / "District.ini") << text;
    return LoadDistrictSettings(folder);
  };
  const std::string district =
      "\xEF\xBB\xBFState = 2\r\nDistrictName=Caf\xC3\xA9\nCity=Huron\nStateCode=SD\nZip=57350\n"
      "StateDistrictNumber=625\nHonorRollGpa1=3.6666\nBuilding1Name=High School\nBuilding1SchoolNumber=001\n";
  struct Case {
    std::string text, message;
  };
  const std::string numbers = "SchoolYear=2026\nDistrictNumber=652005\n",
                    whole = district + numbers + "Building1Number=1\n";
  const std::string building = district + "Building1Number=1\n";
  for (const Case& c : {Case{"", "The district settings are missing: State."},
                        {district + numbers, "missing: Building1Number."},
                        {building + "DistrictNumber=49\n", "missing: SchoolYear."},
                        {building + "DistrictNumber=49\nSchoolYear=abc\n", "SchoolYear must be a number"},
                        {building + "DistrictNumber=49\nSchoolYear=17\n", "SchoolYear must be a number"},
                        {building + "DistrictNumber=x\nSchoolYear=2026\n", "DistrictNumber must be a number"},
                        {district + numbers + "Building1Number=1;x\n", "Building1Number must be a number"},
                        {district + numbers + "Building1Number=0\n", "Building1Number must be a number"},
                        {"State=3" + whole.substr(whole.find('\n')), "State must be 1, 2, 4, 5 or 6."},
                        {whole + "Building2Number=01\nBuilding2Name=B\n", "Building2Number is the number of another"},
                        {whole + "Building3Number=3\nBuilding3Name=C\n", "missing: Building2Number."},
                        {whole + "Building1Number=2\n", "Building1Number is there twice."},
                        {whole + "HonorRollGpa2=3,5\n", "HonorRollGpa2 must be a number"},
                        {whole + "PaymentService=yes\n", "PaymentService must be a number from 0 to 1."},
                        {whole + "Building2SchoolNumber=0109\n", "Building2SchoolNumber must be at most 3 digits."},
                        {whole + "DistrictType=x\n", "DistrictType must be at most 2 digits."},
                        {whole + "Stret=Main\n", "Stret is not a setting"}}) {
    UiScript ui;
    ui.answer(c.message);
    EXPECT_FALSE(load(c.text)) << c.message;
  }
  ASSERT_TRUE(load(whole + "Building2Number=20\nBuilding2Name=Middle School\n"));
  EXPECT_EQ(CurrentSchoolYear, 2026);
  CurrentSchoolYear = 2017;
  EXPECT_EQ(DistrictNameText, "Caf\xE9");
  EXPECT_EQ(DistrictCityLine, "Huron SD  57350");
  EXPECT_EQ(StateDistrictNumberText, "00625");
  EXPECT_EQ(HonorRoll.HonorRollMinimumGpa[0], 3.667);
  EXPECT_EQ(BuildingCount, 3);
  EXPECT_EQ(BuildingIndexOfNumber(20), 2);
  EXPECT_EQ(BuildingIndexOfNumber(0), -1);
  BuildingCount = 0;
}
}  // namespace
