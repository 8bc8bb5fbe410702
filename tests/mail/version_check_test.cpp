#include "mail/version_check.h"

#include <gtest/gtest.h>

#include "platform/text.h"
#include "session/session.h"
#include "support/peer.h"
#include "support/ui_script.h"

namespace {
struct VersionCheck : testing::Test {
  void SetUp() override { CurrentSchoolYear = 2017, StateSelector = Wisconsin; }
};

TEST_F(VersionCheck, FindsTheLineOfThisProgram) {
  struct Case {
    std::string line;
    int found;  // 0 no, 1 up to date, 2 newer
  };
  for (const auto& [line, found] : {Case{"Bramblecourt\t2017-2019\tWindows\tall\t020717\thttp://x\n", 1},
                                    Case{"Bramblecourt\t\t2016-2018\twindows\twi\t020817\thttp://x\tmore\r\n", 2},
                                    Case{"Bramblecourt\t2017-2018\twindows\tWI\t020899\thttp://x", 1},
                                    Case{"Bramblecourt\t2017-2018\twindows\tWI\tsoon\thttp://x", 1},
                                    Case{"Bramblecourt\t2017-2018\twindows\tWI\t020817\n", 0},
                                    Case{"Bramblecourt\t2018-2019\twindows\tWI\t020817\thttp://x", 0},
                                    Case{"Bramblecourt\t2017-2018\twindows\tMN\t020817\thttp://x", 0},
                                    Case{"bramblecourt\t2017-2018\twindows\tWI\t020817\thttp://x", 0}}) {
    const auto release = ReleaseInVersionFile("\n" + line);
    EXPECT_EQ(release ? 1 + release->newer : 0, found) << line;
    EXPECT_EQ(release.value_or(Release{false, "http://x"}).location, "http://x");
  }
  EXPECT_FALSE(ReleaseInVersionFile("Bramblecourt\t2017-2018\twindows\tWI\t020717\ta\n"
                                    "Bramblecourt\t2017-2018\twindows\tWI\t020818\tb\n")
                   ->newer);
}

TEST_F(VersionCheck, AsksAServerThatKeepsTheConnectionOpen) {
  struct Case {
    std::string status, body, problem;
  };
  for (const auto& [status, body, problem] :
       {Case{"200 OK", "Bramblecourt\t2017-2018\twindows\tWI\t020817\thttp://x\r\n", ""},
        Case{"200 OK", "Other\r\n", "Unable to determine the current version"},
        Case{"404 Not Found", "Bramblecourt\t2017-2018\twindows\tWI\t020817\thttp://x\r\n", "Unable to locate"},
        Case{"200 OK", std::string(4096, '\n'), "Unable to locate current version."}}) {
    Peer peer({[&](const std::string& line) {
      return line.empty() ? Fmt("HTTP/1.1 %s\r\nContent-Length: %zu\r\n\r\n", status.c_str(), body.size()) + body : "";
    }});
    UiScript ui;
    if (!problem.empty()) ui.answer(problem);
    EXPECT_EQ(CheckProgramVersion(Fmt("localhost:%d", peer.port())).has_value(), problem.empty()) << status;
    EXPECT_EQ(peer.heard().at(0), "GET /chkversionsql1718.txt HTTP/1.1");
  }
}
}  // namespace
