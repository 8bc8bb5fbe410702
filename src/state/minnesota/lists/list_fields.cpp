#include "state/minnesota/lists/list_fields.h"

#include <algorithm>

#include "session/codes/student_codes.h"
#include "session/rights.h"
#include "state/minnesota/marss_values.h"
#include "students/student_values.h"

namespace marss {
namespace {
using Summary = StudentSummaryRecord;
using General = GeneralStudentRow;
using Personal = StudentContactRef;
using Line = MarssStatusLine;
constexpr int preschoolKey = -1;

// `source`: a member of one of the row's records, or a function of the row.
template <class Source>
auto valueOf(const ListedLine& row, Source source) {
  if constexpr (std::invocable<Source, const ListedLine&>)
    return source(row);
  else if constexpr (std::invocable<Source, const Summary&>)
    return row.summary->*source;
  else if constexpr (std::invocable<Source, const General&>)
    return row.general->*source;
  else if constexpr (std::invocable<Source, const Personal&>)
    return row.contacts->*source;
  else
    return row.line.*source;
}

FieldValue number(auto source) {
  return {FieldKind::Number, [=](const ListedLine& row) { return std::to_string(valueOf(row, source)); },
          [=](const ListedLine& row) { return static_cast<double>(valueOf(row, source)); }};
}

FieldValue testedAs(FieldKind kind, FieldValue value) {
  value.kind = kind;
  return value;
}

FieldValue tenths(std::int16_t Line::*member) {
  return {FieldKind::Decimal, [=](const ListedLine& row) { return Num_DecimalText(row.line.*member, 1); },
          [=](const ListedLine& row) { return row.line.*member / 10.; }};
}

FieldValue text(auto source, FieldKind kind = FieldKind::Text) {
  return {kind, [=](const ListedLine& row) { return std::string(std::string_view(valueOf(row, source))); },
          [=](const ListedLine& row) { return Str_UpperCopy(valueOf(row, source)); }};
}

FieldValue yesOrNo(auto source) {
  return {FieldKind::YesNo, [=](const ListedLine& row) { return yOrN(valueOf(row, source)); },
          [=](const ListedLine& row) { return valueOf(row, source) ? 1. : 0.; }};
}

FieldValue date(auto source) {
  return {FieldKind::Date, [=](const ListedLine& row) { return Date_ToText(valueOf(row, source), true); },
          [=](const ListedLine& row) { return DateKey(valueOf(row, source)); }};
}

FieldValue race(std::uint8_t Personal::*answer) {
  return yesOrNo([=](const ListedLine& row) { return IsYesCode(row.contacts->*answer); });
}

FieldValue shownAs(FieldValue value, std::function<std::string(const ListedLine&)> shown) {
  value.text = std::move(shown);
  return value;
}

FieldValue name() {
  const auto key = [](const ListedLine& row) { return NameKey(FormatStudentName_LastFirstM(*row.summary)); };
  return {FieldKind::Name, [](const ListedLine& row) { return FormatStudentName_LastFirst(*row.summary); }, key};
}

FieldValue grade() {
  const auto key = [](const ListedLine& row) { return isPreschool(row.line) ? preschoolKey : row.line.Grade; };
  return shownAs(number(key), [](const ListedLine& row) { return gradeText(row.line); });
}

std::string gradeBound(std::string_view typed) {
  const std::string letters = Str_UpperCopy(typed.substr(0, 2));
  if (letters.empty()) return "";
  if (letters == "PS") return std::to_string(preschoolKey);
  for (int index = 0; index < GradeKG; ++index)
    if (letters == gradeText(index)) return std::to_string(index);
  const int grade = std::min(Num_FromText(typed), Grade21 - GradeKG);  // no number, as in "KG", is 0
  return std::to_string(gradeIndex(grade));
}

FieldValue sex() {
  return text([](const ListedLine& row) { return std::string(1, row.summary->Gender); }, FieldKind::Letter);
}

FieldValue birthDate() {
  return {FieldKind::Date, [](const ListedLine& row) { return BirthDateText(*row.summary); },
          [](const ListedLine& row) {
            return DateKey(row.summary->BirthYear, row.summary->BirthMonth, row.summary->BirthDate);
          }};
}

FieldValue stateNumber() {
  const auto shown = [](const ListedLine& row) {
    return row.showsRefNum ? std::to_string(row.summary->StuRefNum) : row.summary->MarssAlternateID.str();
  };
  const auto key = [](const ListedLine& row) {
    return row.showsRefNum ? Fmt("%010u", row.summary->StuRefNum) : Str_UpperCopy(row.summary->MarssAlternateID);
  };
  return {FieldKind::Text, shown, key};
}

FieldValue advisor() {
  return shownAs(number(&Summary::Homeroom), [](const ListedLine& row) { return AdvisorText(*row.summary); });
}

FieldValue language() {
  return shownAs(number([](const ListedLine& row) { return Num_FromText(row.general->NativeLanguage); }),
                 [](const ListedLine& row) { return row.general->NativeLanguage.str(); });
}

FieldValue titleOne() {
  return yesOrNo([](const ListedLine& row) { return MarssLine_TitleI(row, row.line); });
}
}  // namespace

std::span<const MarssListField> listFields() {
  using enum EveryLine;
  static const MarssListField fields[] = {
      {"Student ID", "Stu ID", 10, number(&Summary::StudentID)},
      {"Name", "Name", 33, name()},
      {"Grade", "Gr", 4, grade(), IfPrinted},
      {"Sex", "Sex", 4, sex()},
      {"Bus #", "Bus", 4, number(&Summary::BusNumber)},
      {"Birth Date", "Birth Date", 12, birthDate()},
      {"Soc Sec #", "Soc Sec #", 10, text(&Summary::SocialSecurityNumber)},
      {"State ID", "State ID", 17, stateNumber()},
      {"Advisor #", "Advisor", 17, advisor()},
      {"Ethnicity", "Eth", 4, number(&Summary::Race)},
      {"Entry Date Dist", "Entry Dt Dist", 12, date(&Personal::EntryDateDistrict)},
      {"Entry Date Sch", "Entry Dt Sch", 12, date(&Personal::EntryDateSchool)},
      {"Graduation Date", "Grad Date", 12, date(&Personal::GraduationDate)},
      {"Home Language", "Lang", 4, language()},
      {"Econ Indicator", "EcIn", 4, number(&General::MN_EconomicIndicator)},
      {"Prim Disability", "PDis", 4, number(&Line::PrimaryDisability), IfPrinted},
      {"Gifted-Talented", "G-T", 4, yesOrNo(&Summary::IsGifted)},
      {"PSEO", "PSEO", 4, yesOrNo(&Line::IsPSEOParticipation), IfPrintedOrSelected},
      {"IEP", "IEP", 4, yesOrNo(&General::IepValue)},
      {"IEP Date", "IEP Date", 12, date(&General::IepDate)},
      {"LEP Participation", "LEP", 4, yesOrNo(&Summary::LepPart)},
      {"LEP Start Date", "LEP Start", 12, date(&Summary::EllPlacementDate)},
      {"Title I", "Ti1", 4, titleOne()},
      {"Migrant", "Migr", 4, yesOrNo([](const ListedLine& row) { return isMigrant(*row.general); })},
      {"Immigrant", "Imm", 4, yesOrNo(&Personal::IsImmigrant)},
      {"Immigrant Date", "Imm Date", 12, date(&Personal::ImmigrantDate)},
      {"Immigrant From", "Imm From", 20, text(&Personal::ImmigrantFrom)},
      {"Homeless", "Hmless", 4, number(&General::Homeless)},
      {"Transportation", "Tran", 4, number(&Line::TransportationCode), IfPrintedOrSelected},
      {"Stat Start Date", "Start Date", 15, testedAs(FieldKind::Day, number(&Line::StatusStartDate)),
       IfPrintedOrSelected},
      {"Res Dist Num", "Dist", 6, number(&Line::ResidentDistrictNumber), IfPrintedOrSelected},
      {"Res Dist Type", "Type", 4, number(&Line::DistrictType), IfPrintedOrSelected},
      {"Percent Enrolled", "%", 4, testedAs(FieldKind::Decimal, number(&Line::PercentEnrolled)), IfPrintedOrSelected},
      {"State Aid Cat", "Aid", 4, number(&Line::StateAidCategory), IfPrintedOrSelected},
      {"Spec Ed Eval", "SpEv", 4, number(&Line::SpecialEdEvalStatus), IfPrintedOrSelected},
      {"Last Location", "LL", 4, number(&Line::LastLocationOfAttendance), IfPrintedOrSelected},
      {"Stat End Code", "StEnd", 4, number(&Line::StatusEndCode), IfPrintedOrSelected},
      {"Stat End Date", "End Date", 15, testedAs(FieldKind::Day, number(&Line::StatusEndDate)), IfPrintedOrSelected},
      {"Attend Days", "Att", 4, tenths(&Line::DaysAttended), IfPrintedOrSelected},
      {"Memb Days", "Memb", 4, testedAs(FieldKind::Decimal, number(&Line::MembershipDays)), IfPrintedOrSelected},
      {"PSEO Hours", "PS_Hr", 4, testedAs(FieldKind::Decimal, number(&Line::PSEOHours)), IfPrintedOrSelected},
      {"Homebound", "Hbd", 4, yesOrNo(&Line::IsHomeBound), IfPrintedOrSelected},
      {"Spec Setting", "SpSet", 4, number(&Line::SpecialEdInstrSetting), IfPrintedOrSelected},
      {"Ward of State", "Ward", 4, yesOrNo(&General::MN_WardOfState)},
      {"Indep Study", "IS", 4, yesOrNo(&General::MN_IndependentStudy)},
      {"Supp Ed Serv", "SServ", 4, number(&General::SupplementalEducationServices)},
      {"Trans Dist Num", "TDist", 6, number(&Line::TransportingDistNum), IfPrintedOrSelected},
      {"Trans Dist Type", "TType", 4, number(&Line::TransportingDistType), IfPrintedOrSelected},
      {"Sp Ed Srv Hrs", "SpEdSrvHrs", 6, tenths(&Line::SpecialEdServHours), IfPrintedOrSelected},
      {"RcEth Hispanic", "Hisp", 4, race(&Personal::EthnicityHispanic)},
      {"RcEth Am Indian", "Indian", 4, race(&Personal::EthnicityIndian)},
      {"RcEth Asian", "Asian", 4, race(&Personal::EthnicityAsian)},
      {"RcEth Black", "Black", 4, race(&Personal::EthnicityBlack)},
      {"RcEth PacIsland", "PacIsl", 4, race(&Personal::EthnicityPacificIslander)},
      {"RcEth White", "White", 4, race(&Personal::EthnicityWhite)},
      {"PSEO Concurrent", "PSEO_C", 4, yesOrNo(&Summary::IsPseoConcurrent)}};
  return fields;
}

std::optional<int> listFieldNamed(std::string_view name) {
  const auto fields = listFields();
  const auto found = std::ranges::find(fields, name, &MarssListField::name);
  return found == fields.end() ? std::nullopt : std::optional<int>(found - fields.begin());
}

Right rightToShow(int field) {
  if (field == ListFieldId::SocialSecurity) return Right::StudentGeneralData;
  return field == ListFieldId::Economic ? Right::Sensitive : Right::None;
}

KeyRange rangeOfField(int field, std::string_view from, std::string_view to) {
  if (field != ListFieldId::Grade) return {kindOf(field), from, to};
  if (from.empty() && to.empty()) return {FieldKind::None, "", ""};  // every line has a grade
  return {kindOf(field), gradeBound(from), gradeBound(to)};
}
}  // namespace marss
