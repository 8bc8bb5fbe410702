#include "platform/detail_list.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/ui_script.h"

namespace {
using testing::ElementsAre;
constexpr ItemId list = 2601, name = 1101, add = 1062, removeButton = 1063;

struct Room {
  std::string name;
  bool operator==(const Room&) const = default;
};

// Uses the form of User Privileges.
struct DetailLists : testing::Test {
  std::vector<std::string> run() {
    const DlgScope dialog(601);
    Field<Room> field = Field_Text(name, &Room::name, 20);
    field.take = [take = field.take](Room& room) { return DlgItem_GetText(name) != "?" && take(room); };
    DetailList<Room> rooms({.list = list,
                            .columns = {{"Room", 0, Align::Left, [](const Room& room) { return room.name; }}},
                            .fields = {field},
                            .needRecord = {removeButton},
                            .before = [](const Room& a, const Room& b) { return a.name < b.name; }});
    selected = [&] { return ui.rows(list).at(List_FirstSelected(rooms.List())); };
    rooms.Load({{"Gym"}, {"Art"}, {"Lab"}});
    for (;;) {
      const ItemId hit = Dlg_Modal();
      if (!rooms.Accept(hit)) continue;
      if (hit == add) rooms.Add({"New"});
      if (hit == removeButton) rooms.Remove();
      if (hit == OK) break;
    }
    std::vector<std::string> names;
    for (const Room& room : rooms.Records()) names.push_back(room.name);
    return names;
  }
  UiScript& shows(const std::string& room) {
    return ui.check([this, room] {
      EXPECT_EQ(ui.text(name), room);
      EXPECT_EQ(selected(), room);
    });
  }
  UiScript ui;
  std::function<std::string()> selected;
};

TEST_F(DetailLists, TheSelectionFollowsItsRecord) {
  ui.click(add).type(name, "Bnad").click(1001);
  shows("Bnad").type(name, "Music").row(list, 2);  // Gym, before the list is sorted again
  shows("Gym").click(removeButton);
  shows("Lab").click(OK);
  EXPECT_THAT(run(), ElementsAre("Art", "Lab", "Music"));
}

TEST_F(DetailLists, ARefusedValueKeepsItsRecordSelected) {
  ui.type(name, "?")
      .row(list, 2)
      .answer("\"?\"")
      .check([&] { EXPECT_EQ(selected(), "Art"); })
      .type(name, "Shop")
      .click(OK);
  EXPECT_THAT(run(), ElementsAre("Gym", "Shop", "Lab"));
}

TEST_F(DetailLists, WithoutRecordsTheDetailsAreGrey) {
  ui.row(list, 2).click(removeButton);
  shows("Gym").click(removeButton).click(removeButton);
  ui.check([&] { EXPECT_FALSE(ui.enabled(name) || ui.enabled(removeButton)); }).click(add);
  shows("New").click(OK);
  EXPECT_THAT(run(), ElementsAre("New"));
}
}  // namespace
