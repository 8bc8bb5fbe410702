#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "platform/program_end.h"
#include "session/record_holder.h"
#include "students/records/student_records.h"
#include "support/ui_script.h"

int main(int argc, char** argv) {
  // Test programs that run in parallel write files of the same name, such as the workstation's settings.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / std::to_string(getpid());
  std::filesystem::create_directories(folder);
  for (const char* place : {"TMPDIR", "HOME"}) setenv(place, folder.c_str(), 1);
  testing::InitGoogleTest(&argc, argv);
  sqlHolderOf = HolderOf;  // as ShellStart does
  sqlWhoHasOneOpen = WhoHasOneOpen;
  UiScript_Begin();
  const int result = RUN_ALL_TESTS();
  Program_End();
  return result;
}
