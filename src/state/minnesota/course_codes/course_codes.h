#pragma once
// The codes that a district gives its courses: a STAR assignment code, and a Carl Perkins program and course code.
#include <map>
#include <string>

#include "sql/names.h"
#include "sql/tables/Sql_Courses.h"

// Every building numbers its own courses, so it has its own codes (005_1718_StarCodes). They begin as a copy of the
// district's (1718_StarCodes), which are read until the copy exists. These tell the user when they fail.
bool ReadStarCodes(StarCodeTable&);
bool ReadPerkinsCodes(PerkinsCodeTable&);
std::string CodesOfBuilding(const TableName&);  // the name of the open building's table
bool MakeCodesOfBuilding(const TableName&);     // if it is missing; call before an AllOrNothing

constexpr int PerkinsProgramCode(std::uint32_t packed) { return static_cast<int>(packed & 0xFFFFFF); }
constexpr int PerkinsCourseCode(std::uint32_t packed) { return static_cast<int>(packed >> 24); }
constexpr std::uint32_t MakePerkinsCode(int program, int course) {
  return static_cast<std::uint32_t>(program) | static_cast<std::uint32_t>(course) << 24;
}

int SectionMeetingDays(int course, int section);  // how many days of the cycle

inline constexpr char NoCodeText[] = "No Code", CodeNotDefinedText[] = "Code not defined";

// The state's lists. Their codes are built in, but only a few of the texts. The others, and newer codes, come from
// StarCodes.csv and PerkinsCodes.csv next to District.ini. Without them, most codes have an empty text.
class CourseCodeTexts {
 public:
  CourseCodeTexts();  // reports a faulty file, and doesn't use it
  std::string LookUpStarAssignDescription(int code) const;
  std::string LookUpPerkinsProgramName(std::uint32_t packed) const;
  std::string LookUpPerkinsCourseDescription(std::uint32_t packed) const;

 private:
  std::map<int, std::string> assignments_, programs_;
  std::map<std::uint32_t, std::string> courses_;
};

// The lowest grade whose students are reported in this program. Above 12: the program is not reported.
int LowestPerkinsGrade(int program);
