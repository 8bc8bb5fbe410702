#include "students/records/record_repairs.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "session/codes/iowa_codes.h"
#include "session/codes/wisconsin_codes.h"
#include "students/records/district_defaults.h"

namespace {
struct PerkinsProgram {
  FixedText<10> GeneralStudentRow::*id;
  std::uint8_t GeneralStudentRow::*isConcentrator, GeneralStudentRow::*proficiency;
};
#define PERKINS(n)                                                                                               \
  {                                                                                                              \
    &GeneralStudentRow::PerkinsProgram##n##_ID, &GeneralStudentRow::PerkinsProgram##n##_IsConcentratorIndicator, \
        &GeneralStudentRow::PerkinsProgram##n##_OccuaptionalProficiencyIndicator                                 \
  }
constexpr PerkinsProgram perkinsPrograms[] = {PERKINS(1), PERKINS(2), PERKINS(3), PERKINS(4)};
#undef PERKINS
}  // namespace

void NormaliseGeneralData(GeneralStudentRow& g) {
  if (g.ResidentDistrict == 0) g.ResidentDistrict = StudentDataRuleValue();
  if (g.AttendingDistrict == 0) g.AttendingDistrict = OwnDistrict();
  if (g.TransportationDistrictNumber == 0) {
    g.TransportationDistrictNumber = DistrictNumber;
    g.TransportationDistrictType = static_cast<std::uint8_t>(Num_FromText(DistrictTypeText));
  }
  for (const auto& program : perkinsPrograms) {
    g.*program.id = Str_TrimTrailing(g.*program.id);
    if (!(g.*program.id).empty()) continue;
    g.*program.isConcentrator = 0;
    g.*program.proficiency = 2;
  }
  if (StateSelector == Minnesota && g.MN_EconomicIndicator >= 3)  // former codes
    g.MN_EconomicIndicator = g.MN_EconomicIndicator == 5 ? 2 : g.MN_EconomicIndicator == 4 ? 1 : 0;
  if (StateSelector != Wisconsin) return;
  const auto orStandard = [](std::uint8_t& code, const CodeTable& table) {
    if (code == 0) code = static_cast<std::uint8_t>(table().standardCode());
  };
  orStandard(g.TestStatus, TestStatus_WI);
  orStandard(g.PayerType, TuitionPayer_WI);
  orStandard(g.ThirdParty, ThirdPartyProvider_WI);
}

void NormaliseRemoval(RemovalRecord& r) {
  if (std::string_view("ESNILF").find(r.Type) == std::string_view::npos) r.Type = 'E';
  if (RemovalReason_IA().index(r.Reason) == 0) r.Reason = 'N';
}

void NormaliseIncident(IncidentRecord& incident) {
  constexpr std::string_view types[] = {"HG", "SG", "OF", "DW", "AE", "AS", "DG", "AL", "TO", "SR"};
  constexpr std::string_view removals[] = {"EX", "OS", "IS", "SP", "HO"};
  const auto orElse = [](FixedText<2>& type, std::span<const std::string_view> known, const char* other) {
    if (std::ranges::count(known, type.view()) == 0) type = other;
  };
  orElse(incident.PrimaryIncidentType, types, "XX");
  orElse(incident.SecondaryIncidentType, types, "XX");
  for (RemovalRec_WI& removal : incident.removals) orElse(removal.Type, removals, "EX");
}

void NormaliseEnrollHist(EnrollmentHistoryRecord& r) {
  if (r.EntryCode < 1 || r.EntryCode > 82) r.EntryCode = 1;
  if (r.ExitCode > 31) r.ExitCode = 0;
}
