#pragma once
// Nebraska's codes for program facts and special education.
#include "session/codes/code_table.h"

extern const CodeTable ProgramFactType_NE, ProgramFactParticipation_NE, TechnicalSkills_NE, RelatedServices_NE,
    PlacementType_NE, SpEdSetting_NE, PlacementReason_NE, SpEdExitReason_NE;

struct ProgramFactType {  // those that have rules of their own
  static constexpr int CareerFoundation = 107, EarlyChildhood = 201, Homeless = 301, Rule18 = 401;
  static constexpr int CareerEducationGroup = 1;
};

// What goes with a program fact of this type: ProgramFactType_NE().group(type).
const CodeList& ProgramFactParticipationOfGroup_NE(int group);
const CodeList& TechnicalSkillsOfGroup_NE(int group);

constexpr char UnknownDistrict_NE[] = "99-9999";
std::string GetStateDistrictCode_NE();  // "65-2005"
