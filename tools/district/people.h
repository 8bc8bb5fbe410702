#pragma once
// Plausible names and addresses for a sample district.
#include <algorithm>
#include <cstdint>
#include <iterator>
#include <random>
#include <span>
#include <string>
#include <string_view>

// The same seed gives the same district on every machine.
class Random {
 public:
  explicit Random(std::uint64_t seed) : engine_(seed) {}
  int below(int n) { return static_cast<int>(engine_() % static_cast<std::uint64_t>(n)); }
  int from(int low, int high) { return low + below(high - low + 1); }
  bool percent(int chance) { return below(100) < chance; }
  const auto& of(const auto& all) { return all[static_cast<std::size_t>(below(static_cast<int>(std::size(all))))]; }
  // Picks earlier ones more often, as with names.
  const auto& commonOf(const auto& all) {
    const int n = static_cast<int>(std::size(all));
    return all[static_cast<std::size_t>(std::min(below(n), below(n)))];
  }

 private:
  std::mt19937_64 engine_;
};

struct StateText {
  int state;  // as StateSelector
  const char *code, *district, *town, *otherTown, *zip, *areaCode;
  int districtNumber;
  const char *stateDistrictNumber, *districtType;
};
const StateText& StateTextOf(int state);

std::string_view Sample_LastName(Random&);
std::string_view Sample_FirstName(Random&, char sex, int birthYear);
char Sample_SexOfAdult(std::string_view firstName);
std::string Sample_Street(Random&, bool farm);
std::string Sample_Phone(Random&, const StateText&);  // "218-555-0142"
