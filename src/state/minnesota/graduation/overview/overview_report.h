#pragma once
// Window: the Required Standards Overview: which students of a graduating class fall short of which requirement.

void RequiredStandardsOverview();  // the command

namespace graduation {
struct RequiredStandardsOverviewOptions {
  int year = 0;
  bool assumePassing = true;  // in registered courses, so potentially deficient students are not listed
  bool operator==(const RequiredStandardsOverviewOptions&) const = default;
};
void RunRequiredStandardsOverview(const RequiredStandardsOverviewOptions&);
}  // namespace graduation
