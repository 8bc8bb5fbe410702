#include "platform/main_window.h"

#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include "platform/alerts.h"
#include "platform/desktop.h"
#include "platform/dialogs.h"
#include "support/ui_script.h"

using testing::ElementsAre;

namespace {
void MakeWindow() {
  Main_Create("QEL");
  Main_AddCommand("&File", "Switch Databases", 201);
  Main_AddCommand("&File", "-", 0);
  Main_AddCommand("&File", "Exit", 209, "Ctrl+Q");
  Main_AddCommand("Data|Calculate Attendance", "Lists & Labels", 401);
  Main_AddButton("Attendance", 111);
}
}  // namespace

TEST(MainWindow, QueuesCommands) {
  UiScript ui;
  ui.menu("File|Switch Databases").answer("Locked.").menu("Data|Calculate Attendance|Lists & Labels").close();
  MakeWindow();
  EXPECT_EQ(Main_NextCommand(), 201);
  Main_Post(310);  // waits until the message has been read
  Main_Post(311);
  WarningBox("Locked.");
  EXPECT_EQ(Main_NextCommand(), 310);
  EXPECT_EQ(Main_NextCommand(), 311);
  EXPECT_EQ(Main_NextCommand(), 401);
  EXPECT_EQ(Main_NextCommand(), 0);
}

TEST(MainWindow, ACommandKnowsWhetherAltWasHeldWithTheClick) {
  UiScript ui;
  ui.menu("File|Exit", "Alt").menu("File|Exit").stream("Alt+F Alt+S", UiScript::OneByOne);
  MakeWindow();
  for (const bool alt : {true, false, false}) {
    Main_NextCommand();
    EXPECT_EQ(Dlg_Event().alt, alt);
  }
}

TEST(MainWindow, GreysWhenAMenuOpensAndKeysStillWork) {
  MakeWindow();
  bool allowed = false;
  Main_SetAllowed([&](int command) { return command != 209 || allowed; });
  EXPECT_NONFATAL_FAILURE(
      {
        UiScript ui;
        ui.menu("File|Exit");
        try {
          Main_NextCommand();
        } catch (...) {}
      },
      "'Exit' is grey");
  allowed = true;
  UiScript ui;
  ui.key("Ctrl+Q");
  EXPECT_EQ(Main_NextCommand(), 209);
}

TEST(MainWindow, RunsTheIdleProcedure) {
  UiScript ui;
  ui.idle().idle();
  MakeWindow();
  int ticks = 0;
  EXPECT_EQ(Main_NextCommand([&] {
              if (++ticks == 2) Main_Post(209);
            }),
            209);
}

TEST(MainWindow, ReplacesItsMenus) {
  UiScript ui;
  MakeWindow();
  Main_ClearMenus();
  Main_AddCommand("&File", "About", 22101);
  ui.menu("File|About");
  EXPECT_EQ(Main_NextCommand(), 22101);
}

TEST(Desktop, OpensWebAddressesOnly) {
  UiScript ui;
  EXPECT_TRUE(Url_Open("https://example.org/new"));
  for (const char* url : {"file:///etc/passwd", "javascript:alert(1)", "/bin/sh", ""})
    EXPECT_FALSE(Url_Open(url)) << url;
  EXPECT_THAT(ui.opened, ElementsAre("https://example.org/new"));
}
