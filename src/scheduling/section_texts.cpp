#include "scheduling/section_texts.h"

#include "session/codes/iowa_codes.h"
#include "session/codes/minnesota_codes.h"
#include "session/codes/nebraska_codes.h"
#include "session/codes/state_course_codes.h"
#include "session/course_table.h"

namespace {
using Section = const CourseSectionRec&;
constexpr int LastDeliveryMethod = 7, LastInstructionMethod = 11, English = 11;

std::string textOf(int course, int section, std::string (*text)(Section)) {
  const CourseSectionRec* inUse = SectionInUse(course, section);
  return inUse ? text(*inUse) : "?";
}

bool hasDeliveryMethod(Section s) { return s.DeliveryMethod >= 1 && s.DeliveryMethod <= LastDeliveryMethod; }

std::string institution(Section s) {
  const int number = Num_FromText(s.InstitutionProviding);
  if (StateSelector == Iowa) return FormatStateInstitutionCode(DefaultToStateDistrictNumber(number));
  if (StateSelector != Nebraska) return "";
  const bool lacksCounty = number <= 9999;
  return lacksCounty ? GetStateDistrictCode_NE() : FormatStateInstitutionCode(number).insert(2, "-");
}
}  // namespace

std::string FormatSectionDeliveryMethod(int course, int section) {
  return textOf(course, section, [](Section s) { return std::to_string(hasDeliveryMethod(s) ? s.DeliveryMethod : 1); });
}

std::string FormatSectionDeliveryMethodDesc(int course, int section) {
  return textOf(course, section,
                [](Section s) { return hasDeliveryMethod(s) ? CourseDeliveryMethod().desc(s.DeliveryMethod) : "1"; });
}

std::string FormatSectionInstructionMethod(int course, int section) {
  return textOf(course, section, [](Section s) {
    return s.DeliveryMethod > LastInstructionMethod ? "unknown" : InstructionMethod().desc(s.DeliveryMethod);
  });
}

std::string FormatSectionInstructionMethodCode(int course, int section) {
  return textOf(course, section, [](Section s) {
    return s.DeliveryMethod > LastInstructionMethod ? "0" : InstructionMethod().text(s.DeliveryMethod);
  });
}

std::string FormatInstitutionProviding(int course, int section) { return textOf(course, section, institution); }

std::string FormatSupplementalFte(int course, int section) {
  return textOf(course, section, [](Section s) {
    const int fte = s.FteForSupplementalWeighting;
    return Num_DecimalText(fte >= 0 && fte <= 1000 ? fte : 0, 3);
  });
}

std::string FormatInstructionMinutes(int course, int section) {
  return textOf(course, section, [](Section s) {
    return std::to_string(s.InstructionMinutesPerTerm >= 0 ? s.InstructionMinutesPerTerm : 1);
  });
}

std::string FormatInstructionLanguage(int course, int section) {
  return textOf(course, section, [](Section s) {
    const int language = s.InstructionLanguage;
    return std::to_string(language >= 0 && language <= 999 ? language : English);
  });
}
