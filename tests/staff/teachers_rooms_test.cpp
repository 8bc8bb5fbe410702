#include "staff/teachers_rooms.h"

#include <gtest/gtest.h>

#include "support/database.h"
#include "support/district.h"
#include "support/ui_script.h"

namespace {
class TeachersRoomsTest : public testing::Test {
 protected:
  void SetUp() override {
    TestDatabase_Open();
    const TestDistrict district(TestDistrict::District);
    for (const int building : {0, 5, 12}) {
      RegisterSysInfoTables(building, 2017);
      TestDatabase_Make({&names::SysInfo_Teachers, &names::SysInfo_Rooms});
      Run("INSERT INTO " + SqlName(names::SysInfo_Teachers) + " (TeacherNumber,Teacher,FormerLastName) VALUES (7,'T" +
          std::to_string(building) + "','Before')");
      Run("INSERT INTO " + SqlName(names::SysInfo_Rooms) + " (RoomNumber,Room) VALUES (99,'Gym')");
    }
  }
  void Run(const std::string& statement) { ASSERT_EQ(SqlDefaultConnection.run(e, statement), 0) << e.message; }
  SqlErrorList e;
};

TEST_F(TeachersRoomsTest, ReadsTheDistrictAndWhatIsOpen) {
  const TestDistrict school;
  ASSERT_TRUE(LoadAllTeachersAndRooms());
  EXPECT_EQ(AdminInfoOfBuilding(0)->TeacherNames[7], "T0");
  EXPECT_EQ(CurrentAdminInfo->TeacherNames[7], "T5");
  EXPECT_EQ(CurrentAdminInfo->RoomNames[99], "Gym");

  TeacherRoomTables edited = *CurrentAdminInfo;
  edited.TeacherNames[7] = "";
  edited.TeacherNames[8] = "New";
  UiScript ui;
  SqlFault_EachStatement(
      [&] {
        sqlFault = [&, fault = sqlFault](std::string_view text) { return fault(text) && (ui.answer(""), true); };
        return SaveTeachersAndRooms(edited);
      },
      [&](int) {
        EXPECT_EQ(CurrentAdminInfo->TeacherNames[7], "T5");
        ASSERT_TRUE(LoadAllTeachersAndRooms());
        EXPECT_EQ(CurrentAdminInfo->TeacherNames[7], "T5");
      });
  EXPECT_EQ(static_cast<TeacherRoomTables&>(*CurrentAdminInfo), edited);
  const TestDistrict district(TestDistrict::District);
  ASSERT_TRUE(LoadAllTeachersAndRooms());
  EXPECT_EQ(static_cast<TeacherRoomTables&>(*AdminInfoOfBuilding(1)), edited);
  EXPECT_EQ(AdminInfoOfBuilding(2)->TeacherNames[7], "T12");
}
}  // namespace
