#include "menus/sample_district.h"

#include <gtest/gtest.h>

#include "session/rights.h"
#include "session/session.h"
#include "session/users.h"
#include "shell/shell.h"
#include "support/database.h"
#include "support/ui_script.h"

SampleDistrict::SampleDistrict(const std::string& options, int state) : asksForLogin_(options == "--empty") {
  const std::string source = TestDatabase_Login().dataSourceName.str();
  TestDatabase_Run("DROP DATABASE " + source);
  TestDatabase_Run("CREATE DATABASE " + source + " CHARACTER SET latin1");
  folder_ = std::filesystem::path(std::getenv("QEL_TEST_FOLDER")) / source;
  std::filesystem::remove_all(folder_);
  std::filesystem::create_directories(folder_);
  const std::string tool =
      Fmt("printf 'Top\\nTop\\n' | \"$QEL_DISTRICT_TOOL\" create %s --year 2017 --state %d --buildings 2 "
          "--data-source %s --settings '%s' >/dev/null",
          options.c_str(), state, source.c_str(), folder_.c_str());
  EXPECT_EQ(std::system(tool.c_str()), 0);
}

SampleDistrict::~SampleDistrict() { ShellQuit(); }

void SampleDistrict::open(Place place, RightLevel level) const {
  ShellQuit();
  UiScript ui;
  ui.pick(2701, place).click(OK);
  if (asksForLogin_) ui.type(1101, AdministratorName).type(1102, "Top").click(OK);
  ASSERT_TRUE(ShellStart({folder_, TestDatabase_Login()}));
  SessionPrivileges = Rights_AllAt(level);
  AdministratorLoggedIn = StateDataWritableFlag = level == RightLevel::MakeChanges;
}
