#pragma once
// What a district requires of the class that graduates in a year: for each learning area, up to four lines of
// standards, and how many of each line a student must complete.
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "state/minnesota/graduation/course_standards.h"
#include "state/minnesota/graduation/high_standards.h"

namespace graduation {
struct RequirementLine {
  int area = 0, required = 0;
  std::vector<StandardNumber> standards;

  bool requiresAll() const { return required == std::ssize(standards); }
  bool operator==(const RequirementLine&) const = default;
};
using Requirements = std::vector<RequirementLine>;
constexpr int MostLinesOfAnArea = 4;

std::string RequirementHeading(const RequirementLine&,
                               int count);  // above its standards, of which `count` are needed

// The stored text: a line has area, number in the area, number required and 20 slots for standards, separated by tabs.
std::optional<Requirements> ParseGSYFileText(std::string_view);  // none: a line is incomplete
std::string GSYFileText(const Requirements&);
Requirements BuildDefaultGSYRows();  // what the editor begins a year with: all high standards, none of them required

// These tell the user when they fail. A year that nobody has defined has no lines.
bool OpenGSYFile();  // creates the table if it is missing
std::optional<Requirements> ReadGSYFile(int year);
bool WriteGSYFile(int year, const Requirements&);

// Moves a standard between the lines of one area. `toLine` may be a new one at the end. An emptied line is removed.
// False: nothing has changed.
bool MoveRequiredStandard(Requirements& area, int fromLine, int place, int toLine);

bool IsStandardMet(const StandardNumber&, HighSpan sorted);
int StillNeeded(const RequirementLine&, const std::function<bool(const StandardNumber&)>& isMet);  // 0: the line is met

// The lines that a student has not met, each with the standards that are left.
struct NeededStandards {
  std::string heading;
  std::vector<StandardNumber> standards;  // ascending
};
std::vector<NeededStandards> NeededStandardsOf(const Requirements&, HighSpan sorted);
}  // namespace graduation
