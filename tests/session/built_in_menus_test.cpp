#include "session/built_in_menus.h"

#include <gmock/gmock.h>

#include "session/admin_info.h"
#include "session/popup_lists.h"

namespace {
std::vector<std::string> ItemsOf(int menuId) {
  Menu menu;
  Menu_AddBuiltInItems(menuId, menu);
  return menu.items;
}
}  // namespace

TEST(BuiltInMenus, StoredPositionsKeepTheirMeaning) {
  const std::vector<std::string> areas = ItemsOf(6600), construction = ItemsOf(10004);
  ASSERT_EQ(areas.size(), 29u);
  EXPECT_EQ(areas[3], "Construction Trades");
  ASSERT_EQ(construction.size(), 40u);
  EXPECT_EQ(construction[2], "(-");
  EXPECT_EQ(construction[39], "Construction Trades - Other");
  for (int area = 1; area <= 29; ++area) EXPECT_GE(ItemsOf(10000 + area).size(), 7u) << area;
  EXPECT_TRUE(ItemsOf(6700).empty());
}

TEST(PopupLists, AreThereFromTheStart) {
  BuildPopupMenus();
  BuildPopupMenus();
  EXPECT_EQ(Popup_Menu(7801).items.size(), 15u);
  EXPECT_EQ(Popup_Menu(10004).items.size(), 40u);
}

TEST(PopupLists, FollowTheBuildingsTeachers) {
  using testing::ElementsAre;
  ClearAdminInfo();
  CurrentAdminInfo->TeacherNames[1] = "Smith (A)";
  CurrentAdminInfo->TeacherNames[3] = "O'Neil";
  CurrentAdminInfo->TeacherNames[4] = " ";
  RebuildTeacherAndRoomPopups();
  EXPECT_THAT(Popup_Menu(1600).items, ElementsAre("", "Smith -A)", "", "O'Neil"));
  EXPECT_THAT(Popup_Menu(1700).items, ElementsAre(""));
  ClearAdminInfo();
}
