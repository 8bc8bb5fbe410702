#include "state/nebraska/program_facts/program_facts.h"

#include <tuple>

#include "session/codes/code_items.h"
#include "session/codes/nebraska_codes.h"
#include "state/record_list.h"

namespace {
using Fact = ProgramFactRecord;
constexpr ItemId beginningItem = 1101, endingItem = 1102, schoolCodeItem = 1103, typeItem = 2701,
                 participationItem = 2702, skillsItem = 2703;
constexpr int participant = 1001, postsecondary = 1002, concentrator = 1003, concentratorAndPostsecondary = 1004;

int groupOf(const Fact& fact) { return ProgramFactType_NE().group(fact.Type); }
bool isCareerEducation(const Fact& fact) { return groupOf(fact) == ProgramFactType::CareerEducationGroup; }
bool isRule18(const Fact& fact) { return fact.Type == ProgramFactType::Rule18; }

// Clears what does not go with the type.
void fitToType(Fact& fact) {
  const auto keepIfOffered = [](std::int16_t& code, const CodeList& offered) {
    if (!std::ranges::count(offered.rows, code, &CodeRow::code)) code = 0;
  };
  keepIfOffered(fact.Participation, ProgramFactParticipationOfGroup_NE(groupOf(fact)));
  keepIfOffered(fact.TechnicalSkills, TechnicalSkillsOfGroup_NE(groupOf(fact)));
  if (isRule18(fact)) return;
  fact.EndingDate = 0;
  fact.SchoolCode = "";
}

const char* faultOf(const Fact& fact) {  // null: none
  const int taking = fact.Participation;
  if (fact.Type == 0) return "Please select a Programs Fact record type.";
  if (fact.Type == ProgramFactType::EarlyChildhood && taking == 0)
    return "Please select a participation choice from the Participation Info menu.";
  if (fact.Type == ProgramFactType::CareerFoundation && taking != participant && taking != postsecondary)
    return "Participation must be Participant or Postsecondary for this career record type.";
  if (isCareerEducation(fact) && (taking == concentrator || taking == concentratorAndPostsecondary) &&
      fact.TechnicalSkills == 0)
    return "Please select a Technical Skills choice from the Technical Skills menu.";
  if (fact.EndingDate && fact.EndingDate < fact.BeginningDate) return "The End Date must not be before the Begin Date.";
  return nullptr;
}

bool EditProgramFactRecord(Fact& record) {
  const DlgScope dialog(548);
  Fact fact = record;
  const auto ofGroup = [&fact](const CodeList& (*listOf)(int group)) {
    CodeChoices choices(listOf);
    choices.of = [&fact, listOf](int) -> const CodeList& { return listOf(groupOf(fact)); };
    return choices;
  };
  Fields<Fact> fields({Field_Code(typeItem, &Fact::Type, ProgramFactType_NE),
                       Field_Date(beginningItem, &Fact::BeginningDate, {CurrentSchoolYear}),
                       Field_Date(endingItem, &Fact::EndingDate, {CurrentSchoolYear}),
                       Field_Text(schoolCodeItem, &Fact::SchoolCode),
                       Field_Code(participationItem, &Fact::Participation, ofGroup(ProgramFactParticipationOfGroup_NE)),
                       Field_Code(skillsItem, &Fact::TechnicalSkills, ofGroup(TechnicalSkillsOfGroup_NE))});
  const auto show = [&] {
    fields.Replace(fact);
    for (const ItemId item : {endingItem, schoolCodeItem}) DlgItem_Enable(item, isRule18(fact));
    DlgItem_Enable(skillsItem, isCareerEducation(fact));
  };
  show();
  DlgItem_SelectText(beginningItem);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    const int typeBefore = fact.Type;
    if (hit == Cancel) return false;
    if (!fields.Accept(hit, fact)) continue;
    if (fact.Type != typeBefore) {
      fitToType(fact);
      show();
    }
    if (hit != OK) continue;
    if (!faultOf(fact)) break;
    WarningBox(faultOf(fact));
  }
  if (fact.Type == ProgramFactType::CareerFoundation) fact.TechnicalSkills = 0;
  record = fact;
  return true;
}

std::string detailOf(const Fact& fact) {
  if (isCareerEducation(fact)) return TechnicalSkills_NE().desc(fact.TechnicalSkills);
  return isRule18(fact) ? fact.SchoolCode.str() : "";
}
}  // namespace

const std::vector<ListColumn<Fact>> ProgramFactColumns = {
    {"Programs Fact Record Type", 34, Align::Left, [](auto& fact) { return ProgramFactType_NE().desc(fact.Type); }},
    {"Begin Date", 10, Align::Left, [](auto& fact) { return Date_ToText(fact.BeginningDate); }},
    {"End Date", 10, Align::Left, [](auto& fact) { return isRule18(fact) ? Date_ToText(fact.EndingDate) : ""; }},
    {"Participation", 14, Align::Left,
     [](auto& fact) { return ProgramFactParticipation_NE().label(fact.Participation); }},
    {"Miscellaneous", 0, Align::Left, detailOf}};

bool ProgramFactsDialog_NE(std::vector<Fact>& facts) {
  const RecordList<Fact> list{
      .form = 547,
      .columns = ProgramFactColumns,
      .none = "No program facts",
      .most = MaxProgramFacts,
      .tooMany = "A maximum of %d Program Facts are allowed per student.",
      .before = [](auto& a, auto& b) { return std::tie(a.BeginningDate, a.Type) < std::tie(b.BeginningDate, b.Type); },
      .fresh = {.BeginningDate = Date_Today()},
      .dialog = EditProgramFactRecord,
      .toDelete =
          [](auto& fact) {
            return "the program fact " + ProgramFactType_NE().desc(fact.Type) + " of " +
                   Date_ToText(fact.BeginningDate);
          }};
  return list.edit(facts);
}
