// Measures the heavy work on an open district, and the same work done the simplest way.
#include <sys/resource.h>
#include <unistd.h>

#include <QProcess>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <string_view>

#include "bench.h"
#include "session/admin_info.h"
#include "session/login.h"
#include "session/right_names.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "sql/connection.h"
#include "sql/trips.h"

namespace {
double millisecondsOf(const std::function<void()>& work, const std::function<void()>& before) {
  using Clock = std::chrono::steady_clock;
  if (before) before();
  const auto start = Clock::now();
  work();
  return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

double median(std::vector<double> times) {
  std::ranges::sort(times);
  return times[times.size() / 2];
}

struct Asked {
  int statements = 0;      // a batch of written rows counts once
  std::int64_t trips = 0;  // to the server and back
};
Asked askedBy(const BenchCase& measured) {
  if (measured.before) measured.before();
  const std::int64_t before = SqlTrips();
  int statements = 0;
  sqlFault = [&](std::string_view) {
    ++statements;
    return false;
  };
  measured.work();
  sqlFault = nullptr;
  return {statements, SqlTrips() - before};
}

long peakMegabytes() {
  rusage used{};
  getrusage(RUSAGE_SELF, &used);
  return used.ru_maxrss / 1024;
}

using Row = std::array<std::string, 7>;

void print(const Row& row, bool tsv) {
  std::printf(tsv ? "%s\t%s\t%s\t%s\t%s\t%s\t%s\n" : "%-72s %10s %10s %7s %11s %6s %5s\n", row[0].c_str(),
              row[1].c_str(), row[2].c_str(), row[3].c_str(), row[4].c_str(), row[5].c_str(), row[6].c_str());
  std::fflush(stdout);
}

Row measure(const BenchCase& c) {
  constexpr unsigned secondsUntilItHangs = 600;
  alarm(secondsUntilItHangs);
  const Asked asked = askedBy(c);  // a round that is not timed
  const long megabytes = peakMegabytes();
  std::vector<double> ours, plains;  // in turns, so that both run under the same load
  for (double total = 0; (ours.size() < 3 && total < 60000) || (total < 4000 && ours.size() < 15);
       total += ours.back() + plains.back()) {
    ours.push_back(millisecondsOf(c.work, c.before));
    plains.push_back(c.plain ? millisecondsOf(c.plain, c.before) : 0);
  }
  const double ms = median(ours), plain = c.plainTimes * median(plains);
  if (c.after) c.after();
  return {c.name,
          Fmt("%.2f", ms),
          c.plain ? Fmt("%.2f", plain) : "",
          c.plain ? Fmt("%.2f", ms / plain) : "",
          std::to_string(asked.statements),
          std::to_string(asked.trips),
          std::to_string(megabytes)};
}

// Each case runs in its own process: it finds no rights, settings or memory left by another.
bool measureApart(const BenchCase& c, const QStringList& arguments) {
  return QProcess::execute("/proc/self/exe", arguments + QStringList{"--only", QString::fromStdString(c.name)}) == 0;
}

std::vector<std::pair<BenchCases::Add, BenchNeeds>>& announced() {
  static std::vector<std::pair<BenchCases::Add, BenchNeeds>> files;
  return files;
}

int usage() {
  std::puts(
      "qel-bench [--data-source NAME --settings FOLDER [--user NAME]] [--tsv] [CASE]\n\n"
      "Prints for each case whose name contains CASE: the median in milliseconds, that of the simplest way, the "
      "ratio, the number of SQL statements and of trips to the server, and the peak memory use.\n"
      "Without a data source only the cases that need no district run. './run --bench' makes a district for it.");
  return 2;
}
}  // namespace

BenchCases::BenchCases(Add add, BenchNeeds needs) { announced().emplace_back(add, needs); }

int main(int argc, char** argv) {
  std::string wanted, only, source, user = "root", settings;
  bool tsv = false;
  for (int n = 1; n < argc; ++n) {
    const std::string_view arg = argv[n];
    const auto next = [&] { return n + 1 < argc ? argv[++n] : ""; };
    if (arg == "--tsv")
      tsv = true;
    else if (arg == "--data-source")
      source = next();
    else if (arg == "--only")
      only = next();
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
    if (!OpenYear() || !ReadAdminInfo_AllBuildings()) return 1;
    OpenBuilding(1);
    SessionPrivileges = Rights_AllAt(RightLevel::MakeChanges);
    if (!RefreshMemoryList()) return 1;
  }
  for (const auto& [add, needs] : announced())
    if (needs == BenchNeeds::Nothing || !source.empty()) add(cases);

  if (const auto alone = std::ranges::find(cases, only, &BenchCase::name); alone != cases.end()) {
    print(measure(*alone), tsv);
    return 0;
  }
  if (!only.empty()) return usage();
  print({"case", "ms", "plain ms", "ratio", "statements", "trips", "MB"}, tsv);
  int status = 0;
  for (const BenchCase& c : cases) {
    if (c.name.find(wanted) == std::string::npos || measureApart(c, QStringList(argv + 1, argv + argc))) continue;
    print({c.name, "failed"}, tsv);
    status = 1;
  }
  return status;
}
