#pragma once
// What the states ask of a section, as lists and files write it. "?": the section is not in use. A value that the state
// would refuse gives the state's default.
#include <string>

std::string FormatSectionDeliveryMethod(int course, int section);  // Iowa: "2"
std::string FormatSectionDeliveryMethodDesc(int course, int section);
std::string FormatSectionInstructionMethod(int course, int section);      // Minnesota: "Classroom"
std::string FormatSectionInstructionMethodCode(int course, int section);  // "CR"
std::string FormatInstitutionProviding(int course, int section);  // Iowa "12340000", Nebraska "65-2005"; else empty
std::string FormatSupplementalFte(int course, int section);       // "0.500"
std::string FormatInstructionMinutes(int course, int section);
std::string FormatInstructionLanguage(int course, int section);
