// Measures the heavy work on an opened district, and beside it the cost of the same work done by the plainest means.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <string_view>

#include "bench.h"
#include "session/login.h"
#include "session/session.h"
#include "sql/connection.h"

namespace {
double medianMs(const std::function<void()>& work, const std::function<void()>& before) {
  using Clock = std::chrono::steady_clock;
  std::vector<double> times;
  for (double total = 0; (times.size() < 3 && total < 30000) || (total < 2000 && times.size() < 15);
       total += times.back()) {
    if (before) before();
    const auto start = Clock::now();
    work();
    times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
  }
  std::ranges::nth_element(times, times.begin() + static_cast<std::ptrdiff_t>(times.size() / 2));
  return times[times.size() / 2];
}

// A batch of written rows counts once.
int statementsOf(const BenchCase& measured) {
  if (measured.before) measured.before();
  int statements = 0;
  sqlFault = [&](std::string_view) {
    ++statements;
    return false;
  };
  measured.work();
  sqlFault = nullptr;
  return statements;
}

std::vector<std::pair<BenchCases::Add, BenchNeeds>>& announced() {
  static std::vector<std::pair<BenchCases::Add, BenchNeeds>> files;
  return files;
}

int usage() {
  std::puts(
      "qel-bench [--data-source NAME --settings FOLDER [--user NAME]] [--tsv] [CASE]\n\n"
      "Prints for each case whose name contains CASE: the median in milliseconds, that of the plainest means, the "
      "ratio, and the number of SQL statements.\n"
      "Without a data source only the cases that need no district run. './run --bench' makes a district for it.");
  return 2;
}
}  // namespace

BenchCases::BenchCases(Add add, BenchNeeds needs) { announced().emplace_back(add, needs); }

int main(int argc, char** argv) {
  std::string wanted, source, user = "root", settings;
  bool tsv = false;
  for (int n = 1; n < argc; ++n) {
    const std::string_view arg = argv[n];
    const auto next = [&] { return n + 1 < argc ? argv[++n] : ""; };
    if (arg == "--tsv")
      tsv = true;
    else if (arg == "--data-source")
      source = next();
    else if (arg == "--user")
      user = next();
    else if (arg == "--settings")
      settings = next();
    else if (arg.starts_with("-"))
      return usage();
    else
      wanted = arg;
  }

  std::vector<BenchCase> cases;
  if (!source.empty()) {
    SqlErrorList e;
    if (!LoadDistrictSettings(settings)) return 1;
    if (!SqlSucceeded(SqlDefaultConnection.open(e, {source, user, ""}))) {
      std::fprintf(stderr, "The data source %s can't be opened: %s\n", source.c_str(), e.message.c_str());
      return 1;
    }
    if (!OpenYear()) return 1;
    OpenBuilding(1);
  }
  for (const auto& [add, needs] : announced())
    if (needs == BenchNeeds::Nothing || !source.empty()) add(cases);

  if (tsv)
    std::puts("case\tms\tplain ms\tratio\tstatements");
  else
    std::printf("%-72s %10s %10s %7s %11s\n", "case", "ms", "plain ms", "ratio", "statements");
  for (const BenchCase& c : cases) {
    if (c.name.find(wanted) == std::string::npos) continue;
    const double ms = medianMs(c.work, c.before), plain = c.plain ? c.plainTimes * medianMs(c.plain, c.before) : 0;
    const std::string other = c.plain ? Fmt("%.2f", plain) : "", ratio = c.plain ? Fmt("%.2f", ms / plain) : "";
    const int statements = statementsOf(c);
    if (c.after) c.after();
    if (tsv)
      std::printf("%s\t%.2f\t%s\t%s\t%d\n", c.name.c_str(), ms, other.c_str(), ratio.c_str(), statements);
    else
      std::printf("%-72s %10.2f %10s %7s %11d\n", c.name.c_str(), ms, other.c_str(), ratio.c_str(), statements);
    std::fflush(stdout);
  }
}
