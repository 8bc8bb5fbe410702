// Checks the rules that keep the program's folders apart: who may include what.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <vector>

namespace {
namespace fs = std::filesystem;

// From the ground up. A rule file includes only its own folder and those before it.
const std::vector<std::string> rooms = {"platform",   "sql",        "session",   "students",    "reports",    "staff",
                                        "attendance", "testscores", "standards", "grades",      "scheduling", "health",
                                        "discipline", "activities", "lists",     "foodservice", "mail",       "forms",
                                        "state",      "exports",    "office",    "shell"};

int floorOf(const std::string& path) {
  return static_cast<int>(std::ranges::find(rooms, path.substr(0, path.find('/'))) - rooms.begin());
}

struct Source {
  bool window = false;  // its header says "// Window: "
  std::vector<std::string> includes, sizeSlots;
};

const std::map<std::string, Source>& readSources() {
  static std::map<std::string, Source> sources;
  if (!sources.empty()) return sources;
  const fs::path root = fs::path(std::getenv("QEL_SOURCE_DIR")) / "src";
  const std::regex include("^\\s*#include\\s*([<\"])([^>\"]+)");
  const std::regex sizeSlot("(?:sizeSlot = |WindowGrowth\\[)([1-9]\\d*)");  // 0 also means none
  for (const auto& entry : fs::recursive_directory_iterator(root)) {
    if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
    if (entry.path().parent_path() == root) continue;  // main.cpp, which starts the shell
    Source source;
    std::ifstream in(entry.path());
    std::string line;
    for (int n = 1; std::getline(in, line); ++n) {
      if (n <= 3 && line.starts_with("// Window: ")) source.window = true;
      std::smatch found;
      if (std::regex_search(line, found, include))
        source.includes.push_back((found[1] == "<" ? "<" : "") + found[2].str());
      if (line.find("WindowGrowth[") != line.npos || line.find("sizeSlot = ") != line.npos)
        if (std::regex_search(line, found, sizeSlot)) source.sizeSlots.push_back(found[1]);
    }
    sources[fs::relative(entry.path(), root).string()] = source;
  }
  for (auto& [path, source] : sources)  // a source file is a window if its header is
    if (path.ends_with(".cpp"))
      if (const auto header = sources.find(path.substr(0, path.size() - 3) + "h"); header != sources.end())
        source.window = header->second.window;
  return sources;
}

bool isWindow(const std::string& path, const Source& source) { return source.window || path.starts_with("shell/"); }
}  // namespace

TEST(House, EveryFolderIsKnown) {
  for (const auto& [path, source] : readSources()) EXPECT_LT(floorOf(path), static_cast<int>(rooms.size())) << path;
}

TEST(House, EveryWindowRemembersASizeOfItsOwn) {
  std::map<std::string, std::string> windowOf;
  for (const auto& [path, source] : readSources())
    for (const std::string& slot : source.sizeSlots) {
      const auto [other, isNew] = windowOf.emplace(slot, path);
      EXPECT_TRUE(isNew) << path << " and " << other->second << " have the same place in Preferences.WindowGrowth, "
                         << slot;
    }
}

// Finds messages about a lock that do not say who has it.
TEST(House, WhoeverReadsOfALockReadsWhoHasIt) {
  const std::regex ofLock(
      "(omeone( else)?|omebody( else)?|nother (user|desk)) (is|was|may have|has (it|all|this|the|them)) |"
      "busy or locked|is busy|locked by ");
  const std::regex comment("//[^\n]*"), text("\"(?:[^\"\\\\]|\\\\.)*\"|'\"'"), end(";|[{}]\n"),
      name("HeldText|TellHeld|HolderOf|holder");
  const fs::path root = fs::path(std::getenv("QEL_SOURCE_DIR")) / "src";
  for (const auto& [path, source] : readSources()) {
    std::ifstream in(root / path);
    const std::string code = std::regex_replace(std::string(std::istreambuf_iterator(in), {}), comment, "");
    for (std::sregex_token_iterator statement(code.begin(), code.end(), end, -1), last; statement != last;
         ++statement) {
      const std::string words = *statement;
      std::string said;
      for (std::sregex_iterator each(words.begin(), words.end(), text), none; each != none; ++each)
        said += each->str().substr(1, each->length() - 2);
      EXPECT_TRUE(!std::regex_search(said, ofLock) || std::regex_search(words, name))
          << path << ": \"" << said << "\" is said by HeldText (sql/lock_holder.h)";
    }
  }
}

TEST(House, QtStaysInThePlatform) {
  for (const auto& [path, source] : readSources()) {
    if (path.starts_with("platform/qt/") || path.starts_with("mail/net_link")) continue;
    for (const auto& include : source.includes)
      EXPECT_FALSE(include.starts_with("<Q") || include.starts_with("platform/qt/")) << path << " includes " << include;
  }
}

TEST(House, RulesKnowNoWindowAndNothingAboveThem) {
  const auto& sources = readSources();
  ASSERT_GT(sources.size(), 20u);
  for (const auto& [path, source] : sources) {
    if (path.starts_with("platform/") || isWindow(path, source)) continue;
    for (const auto& include : source.includes) {
      const auto header = sources.find(include);
      if (header == sources.end()) continue;
      EXPECT_LE(floorOf(include), floorOf(path)) << path << " includes " << include << ", which lies above it";
      const bool waits = path == "sql/locks.cpp";  // it shows the dialog in which everybody waits
      EXPECT_TRUE(waits || !isWindow(include, header->second)) << path << " is no window but includes " << include;
    }
  }
}
