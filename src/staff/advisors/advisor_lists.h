#pragma once
// Window: Advisor Lists: the students of chosen advisors, one page per advisor or as a text file.
#include <array>
#include <cstdint>
#include <vector>

void AdvisorListsCommand();

struct AdvisorListOptions {
  std::array<std::uint8_t, 10> items{};  // whether each of the optional columns is wanted
  std::vector<int> advisors = {};
};
void AdvisorListsReport(const AdvisorListOptions&);  // load the teachers first
