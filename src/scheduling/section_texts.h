#pragma once
// The states' data about a section, as lists and files write it. "?": the section is not in use. Values that the state
// would refuse are replaced.
#include <string>

std::string FormatSectionDeliveryMethod(int course, int section);  // Iowa: "2"
std::string FormatSectionDeliveryMethodDesc(int course, int section);
std::string FormatSectionInstructionMethod(int course, int section);      // Minnesota: "Classroom"
std::string FormatSectionInstructionMethodCode(int course, int section);  // "CR"
std::string FormatInstitutionProviding(int course, int section);  // Iowa "12340000", Nebraska "65-2005"; others: empty
std::string FormatSupplementalFte(int course, int section);       // "0.500"
std::string FormatInstructionMinutes(int course, int section);
std::string FormatInstructionLanguage(int course, int section);
