#include <gtest/gtest.h>

#include "platform/text.h"
#include "session/preferences.h"
#include "session/session.h"
#include "shell/shell.h"
#include "support/fixed_clock.h"
#include "support/peer.h"
#include "support/ui_script.h"

namespace {
constexpr ItemId checkNow = 1062, lastCheck = 2501, download = 1;

TEST(SoftwareUpdate, IsLookedForAndOffered) {
  const FixedClock clock({2017, 12, 26, 9});
  CurrentSchoolYear = 2017;
  Preferences = {};
  std::string released = "020817";
  Peer server({[&](const std::string& line) {
    const std::string file = "Bramblecourt\t2017-2018\twindows\tALL\t" + released + "\thttps://updates.example/new\r\n";
    return line.empty() ? Fmt("HTTP/1.1 200 OK\r\nContent-Length: %zu\r\n\r\n", file.size()) + file : "";
  }});
  UiScript ui;
  const auto shows = [&](const char* text) { ui.check([&ui, text] { EXPECT_EQ(ui.text(lastCheck), text); }); };

  UpdateServer = "";
  ui.click(checkNow).answer("No update server is set for this installation.");
  shows("Never checked");
  ui.check([&] { UpdateServer = Fmt("localhost:%d", server.port()); });
  ui.click(checkNow).click(download);
  shows("Last checked 12/26/2017");
  ui.check([&] { released = "020717"; }).click(checkNow).answer("Your QEL software is up to date.").click(Cancel);
  PreferencesCommand();
  EXPECT_EQ(ui.opened, std::vector<std::string>{"https://updates.example/new"});
  EXPECT_EQ(Preferences.LastUpdateCheck, Date_Now());
  UpdateServer = "";
}
}  // namespace
