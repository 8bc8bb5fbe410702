#include <cstdio>
#include <filesystem>
#include <string_view>

#include "shell/shell.h"

int main(int argc, char** argv) {
  StartOptions options;
  std::error_code none;
  options.settings = std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
  if (!std::filesystem::exists(options.settings / "District.ini", none)) options.settings = "/etc/qel";
  for (int n = 1; n < argc; ++n) {
    const std::string_view option = argv[n];
    const bool known = option == "--settings" || option == "--data-source" || option == "--user";
    if (!known || n + 1 == argc) {
      std::puts(
          "qel [--settings FOLDER] [--data-source NAME [--user NAME]]\n\n"
          "Without --settings, District.ini is next to the program or in /etc/qel. Without --data-source, the last "
          "login is used.");
      return option == "--help" ? 0 : 2;
    }
    const char* value = argv[++n];
    if (option != "--settings" && std::string_view(value).size() > SqlConnectionParams::Name::Max) {
      std::fprintf(stderr, "%s takes at most %zu characters.\n", argv[n - 1], SqlConnectionParams::Name::Max);
      return 2;
    }
    if (option == "--settings")
      options.settings = value;
    else if (option == "--data-source")
      options.login.dataSourceName = value;
    else
      options.login.userName = value;
  }
  if (ShellStart(options)) ShellRunMainLoop();
  ShellQuit();
}
