#pragma once
// Window: the Required Standards Overview: who of a graduating class falls short of which requirement.

void RequiredStandardsOverview();  // the command

namespace graduation {
struct RequiredStandardsOverviewOptions {
  int year = 0;
  bool assumePassing = true;  // in registered courses: the potentially deficient are not listed
  bool operator==(const RequiredStandardsOverviewOptions&) const = default;
};
void RunRequiredStandardsOverview(const RequiredStandardsOverviewOptions&);
}  // namespace graduation
