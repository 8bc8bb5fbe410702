#include "state/south_dakota/capture/sims_schools.h"

#include <algorithm>
#include <map>

#include "session/session.h"

namespace sims {
namespace {
const std::map<int, std::vector<School>> schoolsOfDistrict = {
    {4003, {{1, "0912"}, {2, "PK06"}, {4, "KG05"}, {5, "0708"}}},
    {5003, {{1, "0912"}, {2, "KG06"}, {3, "0708"}, {4, "KG08"}, {5, "KG08"}}},
    {11001, {{1, "0912"}, {2, "PK06"}, {4, "0708"}, {5, "KG08"}}},
    {19004, {{1, "0912"}, {2, "PK05"}, {4, "0608"}}},
    {28002, {{1, "0912"}, {2, "PK06"}, {3, "0708"}}},
    {33002, {{1, "0912"}, {2, "PK06"}, {3, "PK08"}, {4, "PK08"}, {5, "0708"}}},
    {33304, {{1, "0912"}, {2, "0508"}}},
    {38001, {{1, "0912"}, {2, "KG06"}, {3, "0708"}}},
    {39005, {{1, "0912"}, {2, "PK06"}, {3, "0708"}}},
    {41001, {{1, "0912"}, {2, "PK04"}, {3, "0506"}, {4, "0708"}}},
    {43007, {{1, "0912"}, {2, "PK05"}, {3, "0608"}}},
    {48003, {{1, "0912"}, {5, "0708"}, {2, "PK06"}, {6, "KG06"}}},
    {49001, {{1, "0912"}, {2, "PK06"}, {3, "0708"}}},
    {49003, {{1, "0912"}, {2, "PK04"}, {3, "0508"}}},
    {49007, {{1, "0912"}, {2, "PK06"}, {4, "0708"}, {5, "PK03"}}},
    {49304, {{1, "KG06"}, {2, "0912"}, {3, "0608"}}},
    {49322, {{1, "0912"}, {2, "0708"}}},
    {50005, {{1, "0912"}, {2, "0708"}, {3, "KG02"}, {4, "0106"}}},
    {60001, {{1, "0912"}, {2, "PK06"}, {3, "0708"}}},
    {60002, {{1, "0912"}, {2, "KG06"}, {3, "0708"}}},
    {60005, {{1, "0912"}, {2, "PK06"}, {3, "0708"}}},
    {61001, {{1, "0912"}, {3, "0708"}, {4, "PK06"}}},
    {63002, {{1, "0912"}, {2, "PK06"}, {3, "0708"}}},
};

// Schools whose number, entered as a student's resident status, overrides the school for the grade.
struct Placement {
  int district, school;
};
constexpr Placement placements[] = {{4003, 4},  {5003, 4},  {5003, 5},  {11001, 5}, {33002, 3}, {33002, 4},
                                    {48003, 6}, {49007, 2}, {49007, 5}, {50005, 3}, {50005, 4}};
constexpr int elsewhereStatus = 9, elsewhereSchool = 99;

std::string SIMSGradeSpanText_SD(const std::vector<const StudentSummaryRecord*>& students) {
  int lowest = 12, highest = 0;
  for (const StudentSummaryRecord* student : students) {
    lowest = std::min<int>(lowest, student->Grade);
    highest = std::max<int>(highest, student->Grade);
  }
  const auto text = [](int grade) { return grade ? Fmt("%02d", grade) : "KG"; };
  return text(lowest) + text(highest);
}

bool teaches(const School& school, int grade) {  // "PK" and "KG" read as 0
  return grade >= Num_FromText(school.span.substr(0, 2)) && grade <= Num_FromText(school.span.substr(2));
}
}  // namespace

Schools::Schools(const std::vector<const StudentSummaryRecord*>& students)
    : district_(Num_FromText(StateDistrictNumberText)) {
  const auto builtIn = schoolsOfDistrict.find(district_);
  schools_ = builtIn != schoolsOfDistrict.end()
                 ? builtIn->second
                 : std::vector{School{LoggedInBuilding(), SIMSGradeSpanText_SD(students)}};
}

int Schools::numberOf(const StudentSummaryRecord& student) const {
  if (student.ResidentStatus == elsewhereStatus) return elsewhereSchool;
  for (const Placement& placement : placements)
    if (placement.district == district_ && placement.school == student.ResidentStatus) return placement.school;
  const auto school = std::ranges::find_if(schools_, [&](const School& s) { return teaches(s, student.Grade); });
  return (school != schools_.end() ? *school : schools_.front()).number;
}
}  // namespace sims
