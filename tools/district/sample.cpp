// Runs the steps that the program's parts have announced.
#include "sample.h"

#include <chrono>
#include <cstdio>

namespace {
struct Step {
  std::vector<std::string> after;
  bool (*add)(Sample&);
  enum { Waiting, Begun, Done } progress = Waiting;
};

std::map<std::string, Step>& steps() {
  static std::map<std::string, Step> byName;
  return byName;
}

std::uint64_t seedOf(const std::string& name, std::uint64_t seed) {
  for (const char letter : name) seed = seed * 131 + static_cast<unsigned char>(letter);
  return seed;
}

bool run(const std::string& name, Sample& sample) {
  const auto found = steps().find(name);
  if (found == steps().end() || found->second.progress == Step::Begun) {
    std::fprintf(stderr, "The step '%s' is unknown, or waits for itself.\n", name.c_str());
    return false;
  }
  Step& step = found->second;
  if (step.progress == Step::Done) return true;
  step.progress = Step::Begun;
  for (const std::string& earlier : step.after)
    if (!run(earlier, sample)) return false;

  const auto start = std::chrono::steady_clock::now();
  sample.random = Random(seedOf(name, sample.order.seed));
  if (!step.add(sample)) {
    std::fprintf(stderr, "%s: %s (%s)\n", name.c_str(), sample.errors.message.c_str(),
                 sample.errors.text.substr(0, 300).c_str());
    return false;
  }
  step.progress = Step::Done;
  std::printf("%-20s %5.1f s\n", name.c_str(),
              std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  return true;
}
}  // namespace

SampleStep::SampleStep(std::string name, std::vector<std::string> after, bool (*add)(Sample&)) {
  steps().emplace(std::move(name), Step{std::move(after), add});
}

bool Sample_Make(const Order& order, const std::vector<School>& schools) {
  Sample sample{order, StateTextOf(order.state), Random(order.seed), schools, {}};
  for (const auto& [name, step] : steps())
    if (!run(name, sample)) return false;
  return true;
}
