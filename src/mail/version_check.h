#pragma once
// Asks the update server whether there is a newer release of the program.
#include <optional>
#include <string>
#include <string_view>

struct Release {
  bool newer = false;    // than this program
  std::string location;  // where the server says it is: only a browser may open it, and only when the user wants it
};

std::optional<Release> CheckProgramVersion(const std::string& server);  // none: the user has been told

std::optional<Release> ReleaseInVersionFile(std::string_view file);  // for this program, its state and school year
