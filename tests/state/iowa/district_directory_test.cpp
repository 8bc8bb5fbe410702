#include "state/iowa/district_directory.h"

#include <gtest/gtest.h>

#include "platform/files.h"
#include "session/session.h"
#include "support/district.h"

TEST(IowaDirectory, NamesWhatTheDistrictsFileHas) {
  const TestDistrict district;
  const fs::path folder = File_GetPrefsFolder();
  File_Replace(
      folder / "District.ini",
      "SchoolYear=2017\nState=4\nDistrictNumber=9\nDistrictName=AGWSR\nBuilding1Number=5\nBuilding1Name=High\n");
  ASSERT_TRUE(LoadDistrictSettings(folder));
  EXPECT_EQ(IowaDirectory_DistrictName(Iowa, 9), "");
  File_Replace(folder / "IowaDirectory.csv",
               "District,Name,Building,Name\r\n0009,AGWSR Comm School District,0109,AGWSR High School\r\n"
               "0009,Second line,0209,\"Middle, North\"\r\n7110,cut");
  EXPECT_EQ(IowaDirectory_DistrictName(Iowa, 9), "AGWSR Comm School District");
  EXPECT_EQ(IowaDirectory_BuildingName(Iowa, 9, 209), "Middle, North");
  EXPECT_EQ(IowaDirectory_BuildingName(Iowa, 9, 1), "");
  EXPECT_EQ(IowaDirectory_DistrictName(Iowa, 7110), "");
  EXPECT_EQ(IowaDirectory_DistrictName(Minnesota, 9), "");
  StateSelector = Minnesota;
  EXPECT_EQ(IowaDirectory_DistrictName(Iowa, 9), "");
}
