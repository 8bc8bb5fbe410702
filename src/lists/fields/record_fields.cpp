// Fields of records that a student may have several of, and values that a list computes.
#include "health/health_categories.h"
#include "lists/fields/catalogue.h"
#include "session/admin_info.h"
#include "session/codes/entry_codes.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/student_codes.h"
#include "session/course_table.h"
#include "students/student_values.h"

namespace lists {
namespace {
using Entry = HealthHistoryRec;
using Stay = EnrollmentHistoryRecord;
using Removal = RemovalRecord;

// Health history

std::string categoryName(const Entry& entry) { return GetHealthHistoryCategoryName(entry.RecordType); }
int categoryPosition(const Entry& entry) { return HealthCategoryPosition(entry.RecordType); }

FieldValue healthCategory() {
  FieldValue value = number(&Entry::RecordType)
                         .shownAs(categoryName)
                         .sortedBy({numberOf(categoryPosition)})
                         .testedAs(FieldKind::Chosen);
  for (int position = 1; position <= HealthCategoryCount; ++position) {
    const int type = GetHealthHistoryCategoryType(position);
    value.choices.push_back({type, GetHealthHistoryCategoryName(type), GetHealthHistoryCategoryName(type)});
  }
  return value;
}

FieldValue healthField(std::string HealthFieldTexts::*which) {
  const Words plain{0, [which](const RowView& view) { return HealthRowDisplayTexts(view.record<Entry>()).*which; }};
  const Words tagged{
      0, [=](const RowView& view) { return GetHealthFieldTags(view.record<Entry>().RecordType).*which + plain(view); }};
  return text(plain).shownAs(tagged).sortedBy({anyCase(tagged)}).testedAs(FieldKind::Contains);
}

// Enrollment history and removals

constexpr std::size_t locationLength = 8;
std::string accountableDistrictText(const Stay& stay) {
  return PadLocationCode_IA(stay.AccountableDistrict, locationLength);
}
std::string destinationText(const Stay& stay) {
  if (!NeedsDestinationLocation_IA(stay.DestinationCode)) return "";
  return PadLocationCode_IA(stay.DestinationLocation, locationLength);
}
std::string entryCodeText(const Stay& stay) { return EnrollmentCode().desc(stay.EntryCode); }
std::string exitCodeText(const Stay& stay) { return WithdrawalCode().desc(stay.ExitCode); }
std::string fosterCareText(const Stay& stay) {
  return Fmt("%d %s", stay.FosterCare, FosterCare_IA().second(stay.FosterCare).c_str());
}
int lastCode(const Stay& stay) { return stay.ExitCode ? stay.ExitCode : stay.EntryCode; }

std::string statusText(const RowView& view) {
  const Stay& stay = view.record<Stay>();
  const bool hasLeft = stay.ExitDate && stay.ExitDate < view.student.statusDate;
  return hasLeft ? "Ex " + exitCodeText(stay) : "En " + entryCodeText(stay);
}

FieldValue description(Words words) { return wholeText(words).sortedBy({exactly(words)}); }

FieldValue stayCode(const CodeTable& table, Integer code) {
  return storedCode(table, code).sortedBy({leadingNumberOf(textOf(table, code))});
}

FieldValue stayCodeText(const CodeTable& table, Integer code) {
  return wholeText(labelOf(table, code)).shownAs(descOf(table, code)).sortedBy({exactly(descOf(table, code))});
}

FieldValue removalCode(const CodeTable& table, Integer code, Words (*shown)(const CodeTable&, Integer)) {
  FieldValue value =
      number(code).shownAs(shown(table, code)).sortedBy({exactly(shown(table, code))}).testedAs(FieldKind::Chosen);
  for (int position = 1; const CodeRow& row : table().rows)
    value.choices.push_back({row.code, table().shown(position++), row.label});
  return value;
}

// Contacts

struct ContactBlock {
  SubRecord kind;
  const char *category, *prefix;
};
constexpr ContactBlock contactBlocks[] = {
    {SubRecord::Primary, "Contact Primary", "Prim"},     {SubRecord::Secondary, "Contact Secondary", "Sec"},
    {SubRecord::Emergency, "Contact Emergency", "Emer"}, {SubRecord::Doctor, "Contact Doctor", "Doc"},
    {SubRecord::Storm, "Contact Storm", "Storm"},        {SubRecord::Lunch, "Contact Lunch", "Lunch"},
    {SubRecord::Other, "Contact Other", "Other"}};

void addContactFields(FieldRows& rows, const ContactBlock& block) {
  using Contact = ContactRecord;
  const SubRecord kind = block.kind;
  const std::string prefix = std::string(block.prefix) + " ";
  const auto of = [kind](std::function<std::string(const Contact&)> read) {
    return Words{Rows::Contacts, [=](const RowView& view) { return read(view.contact(kind)); }};
  };
  const auto member = [&](auto which) {
    return of([which](const Contact& contact) { return (contact.*which).str(); });
  };
  const auto add = [&](const std::string& name, const std::string& heading, int width, FieldValue value) -> ListField& {
    return rows.add(static_cast<int>(rows.fields.size()), prefix + name, heading, width, {All, All}, std::move(value));
  };
  const Words first = member(&Contact::FirstName), last = member(&Contact::LastName), city = member(&Contact::City),
              state = member(&Contact::State), zip = member(&Contact::Zip);

  rows.category(block.category, Right::None, kind);
  add("Desc", "", 16, text({Rows::Contacts, [kind](const RowView& view) { return view.relation(kind); }}));
  add("Cont Name", "", 34,
      personName(of([](const Contact& contact) { return contact.LastName.str() + ", " + contact.FirstName.str(); }))
          .shownAs(of(FormatContactName))
          .inParts({{prefix + "Cont Title", member(&Contact::Title)},
                    {prefix + "Cont First Name", first},
                    {prefix + "Cont Last Name", last}}));
  add("Address", prefix + "Addr", 28, text(member(&Contact::Address)));
  add("City", "", 20, text(city));
  add("State", "St", 2, text(state));
  add("Zip", "", 10, text(zip));
  add("C S Z", "", 35,
      text(city).shownAs(of(FormatCityStateZip)).sortedBy({anyCase(city), anyCase(state), anyCase(zip)}));
  for (std::size_t n = 0; n < Contact().Phones.size(); ++n) {
    const std::string digit = std::to_string(n + 1), typeHeading = "Ph" + digit + " Type";
    add("Phone" + digit, "", 16, text(of([n](const Contact& contact) { return contact.Phones[n].Number.str(); })));
    FieldValue type = text(of([n](const Contact& contact) { return GetPhoneKindText(contact.Phones[n].Type); }));
    if (kind == SubRecord::Primary)
      type.parts = {
          {typeHeading, type.text},
          {"Ph" + digit + " Desc", of([n](const Contact& contact) { return contact.Phones[n].Description.str(); })}};
    add("Phone" + digit + " Type", typeHeading, 8, std::move(type));
  }
  add("Email", "", 40, text(member(&Contact::Email)));
  add("Password", "", 12, password(member(&Contact::SupervisorPassword))).right = Right::Passwords;
}

// What a list computes

// The text file adds the test's name to the first heading.
FieldValue testScore(std::size_t slot) {
  const auto of = [slot](std::string (*read)(const ListTestResult&)) {
    return Words{0, [=](const RowView& view) { return read(view.test(slot)); }};
  };
  const Words score = of([](const ListTestResult& test) { return test.score.empty() ? " " : test.score; });
  const std::string test = Fmt("Test%zu ", slot + 1);
  return nothing().shownAs(score).inParts(
      {{test + "Score: ", score},
       {test + "Proficiency or Result", of([](const ListTestResult& result) { return result.result; })},
       {test + "Date", of([](const ListTestResult& result) { return Date_ToText(result.date); })},
       {test + "Comment", of([](const ListTestResult& result) { return Str_TrimTrailing(result.comment); })}});
}

FieldValue figure(double ListStudent::*member, int width, int decimals) {
  const Words shown{0, [=](const RowView& view) {
                      return view.student.*member == 0 ? "   . " : Fmt("%*.*f", width, decimals, view.student.*member);
                    }};
  return nothing().shownAs(shown).sortedBy({member});
}

FieldValue periodCounts(std::size_t kind, const std::string& stem) {
  const auto of = [kind](std::function<std::string(const PeriodCounts&)> read) {
    return Words{0, [=](const RowView& view) { return read(view.student.periods[kind]); }};
  };
  std::vector<FieldPart> parts;
  for (std::size_t period = 0; std::cmp_less_equal(period, LastPeriodNumber); ++period)
    parts.push_back({stem + "P" + std::to_string(period),
                     of([period](const PeriodCounts& days) { return std::to_string(days[period]); })});
  parts.push_back({stem + "Tot", of([](const PeriodCounts& days) { return Fmt("%4d", PAList_Total(days)); })});
  parts.push_back({stem + "Days", of(PAList_DaysText)});
  return nothing().inParts(std::move(parts));
}

const NewCoursesStruct& courseOf(const ListSection& at) { return allCourses[static_cast<std::size_t>(at.course)]; }
std::string sectionText(const ListSection& at) { return CourseSectionShortText(at.course, at.section); }
std::string courseName(const ListSection& at) { return at.course ? courseOf(at).CourseName.str() : ""; }
int termOf(const ListSection& at) { return GetSectionTerm(at.course, at.section).value_or(0); }
int periodOf(const ListSection& at) { return GetSectionPeriod(at.course, at.section).value_or(0); }
std::string termText(const ListSection& at) {
  return at.course ? TermShortText(courseOf(at).CourseTermType, static_cast<TermType>(termOf(at))) : "";
}
std::string teacherName(const ListSection& at) { return GetSectionTeacherName(at.course, at.section); }
std::string roomName(const ListSection& at) { return GetSectionRoomName(at.course, at.section); }

FieldValue courseSection() {
  return nothing()
      .shownAs(sectionText)
      .sortedBy({anyCase(courseName), numberOf(termOf), numberOf(periodOf), anyCase(teacherName)})
      .inParts({{"Course Number", number(&ListSection::course).text},
                {"Course Name", courseName},
                {"SectionID", number(&ListSection::section).text},
                {"Term", termText},
                {"Period", number(periodOf).text},
                {"Teacher", teacherName},
                {"Room", roomName}});
}
}  // namespace

void addHealthFields(FieldRows& rows) {
  rows.category("Health History", Right::Health, SubRecord::Health);
  rows.add(146, "HHist Category", "HH Category", 23, {All}, healthCategory());
  rows.add(147, "HHist Comment", "HH Comment", 50, {All}, text(&Entry::Comment).testedAs(FieldKind::Contains));
  rows.add(148, "HHist Date", "HH Date", 10, {All}, recordDate(&Entry::Date).sortedBy({numberOf(&Entry::Date)}));
  rows.add(149, "HHist Grade", "HH Gr", 6, {All}, numberIn(&Entry::Grade));
  rows.add(150, "HHist FieldA", "HH FieldA", 20, {All}, healthField(&HealthFieldTexts::a));
  rows.add(151, "HHist FieldB", "HH FieldB", 20, {All}, healthField(&HealthFieldTexts::b));
  rows.add(152, "HHist Flagged", "HH Flag", 8, {All}, yesNo(&Entry::Flag).testedAs(FieldKind::IsYes));
}

void addRecordFields(FieldRows& rows) {
  rows.category("Enrollment History", Right::Attendance, SubRecord::Enrollment);
  rows.add(277, "EH Account Dist", "EH_AcctDist", 9, {IA},
           wholeText(&Stay::AccountableDistrict).shownAs(accountableDistrictText));
  rows.add(278, "EH CPI DuEnr Code", "EH_CPIDuCd", 7, {IA}, stayCode(CPIDualEnrollment_IA, &Stay::CpiDualEnrollment));
  rows.add(279, "EH CPI DuEnr Text", "EH_CPIDuTxt", 55, {IA},
           stayCodeText(CPIDualEnrollment_IA, &Stay::CpiDualEnrollment));
  rows.add(280, "EH Dest Code", "EH_DestCd", 7, {IA}, stayCode(DestinationCode_IA, &Stay::DestinationCode));
  rows.add(281, "EH Dest Code Text", "EH_DestCodeText", 55, {IA},
           description(descOf(DestinationCode_IA, &Stay::DestinationCode)));
  rows.add(282, "EH Dest Loc", "EH_DestLoc", 12, {IA}, wholeText(&Stay::DestinationLocation).shownAs(destinationText));
  rows.add(283, "EH Entry Code", "EH_EntrCd", 7, {IA}, number(&Stay::EntryCode));
  rows.add(284, "EH Entry Code Text", "EH_EntryCodeText", 55, {IA}, description(entryCodeText));
  rows.add(285, "EH Entry Date", "EH_EntryDate", 10, {IA}, recordDate(&Stay::EntryDate));
  rows.add(286, "EH Entry Type", "EH_EntrTp", 7, {IA},
           numberIn(&Stay::EntryType).sortedBy({anyCase(&Stay::EntryType)}));
  rows.add(287, "EH Exit Code", "EH_ExitCd", 7, {IA}, number(&Stay::ExitCode));
  rows.add(288, "EH Exit Code Text", "EH_ExitCodeText", 55, {IA}, description(exitCodeText));
  rows.add(289, "EH Exit Date", "EH_ExitDate", 10, {IA}, recordDate(&Stay::ExitDate));
  rows.add(290, "EH Foster Care", "EH_FosterCare", 10, {IA}, number(&Stay::FosterCare).shownAs(fosterCareText));
  rows.add(291, "EH FTE", "EH_FTE", 9, {IA}, scaled(&Stay::FTE, 2));
  rows.add(292, "EH Nonpublic Sch#", "EH_NPSN", 9, {IA}, wholeText(&Stay::NonPublicSchoolNumber));
  rows.add(293, "EH Rec Ed Services", "EH_Serv", 7, {IA},
           description(labelOf(ReceivingEdServices_IA, &Stay::ReceivedEducationalService)));
  rows.add(294, "EH Res County", "EH_ResCty", 7, {IA}, number(&Stay::ResidentCounty));
  rows.add(295, "EH Res Dist", "EH_ResDst", 9, {IA}, number(&Stay::ResidentDistrict));
  rows.add(296, "EH S/F Type Code", "EH_SrvFacTypeCd", 9, {IA},
           stayCode(ServiceFacilityType_IA, &Stay::ServiceOrFacilityType));
  rows.add(297, "EH S/F Type Text", "EH_SrvFacTypeTxt", 55, {IA},
           stayCodeText(ServiceFacilityType_IA, &Stay::ServiceOrFacilityType));
  rows.add(298, "EH Serv Prov/Facil", "EH_SrvPrFac", 9, {IA}, wholeText(&Stay::ServiceProviderOrFacility));
  rows.add(299, "EnrHist Status", "Enrollment History Status", 60, {IA},
           number(lastCode).shownAs(statusText).testedAs(FieldKind::None));

  rows.category("Removals", Right::Discipline, SubRecord::Removal);
  rows.add(300, "Removal Behave Incident#", "Rem_Incident", 25, {MN | SD | IA | NE}, number(&Removal::ID));
  rows.add(301, "Removal Date", "Rem_Date", 10, {MN | SD | IA | NE}, recordDate(&Removal::Date));
  rows.add(302, "Removal Length", "Rem_Length", 10, {MN | SD | IA | NE}, scaled(&Removal::LengthInDays, 1));
  rows.add(303, "Removal Reason", "Rem_Reason", 35, {MN | SD | IA | NE},
           removalCode(RemovalReason_IA, &Removal::Reason, labelOf));
  rows.add(304, "Removal Type", "Rem_Type", 35, {MN | SD | IA | NE},
           removalCode(RemovalType_IA, &Removal::Type, labelOf));
  rows.add(305, "Removal Unsafe School Ch", "Rem_USC", 7, {MN | SD | IA | NE},
           yesNo(&Removal::IsUnsafeChoice).testedAs(FieldKind::IsYes));
  rows.add(306, "Removal Weapon", "Rem_Weapon", 20, {MN | SD | IA | NE},
           removalCode(WeaponType_IA, &Removal::WeaponType, descOf));

  for (const ContactBlock& block : contactBlocks) addContactFields(rows, block);

  rows.category("Test Scores", Right::Grades);
  for (std::size_t slot = 0; slot < ListTestSlots; ++slot)
    rows.add(FieldId::TestScore + static_cast<int>(slot), slot ? Fmt("Test Score %zu", slot + 1) : "Test Score",
             Fmt("Test %zu", slot + 1), 20, slot ? OfferedIn{} : OfferedIn{All}, testScore(slot));

  rows.category("Attendance", Right::Attendance);
  rows.add(436, "Days Absent", "Absent", 5, {All}, figure(&ListStudent::daysAbsent, 5, 1));
  rows.add(437, "Times Tardy", "Tardy", 5, {All}, figure(&ListStudent::timesTardy, 3, 0));

  rows.category("Period Attendance", Right::PeriodAttendance);
  rows.add(438, "Absences", "Absent", 5, {All}, periodCounts(0, "PA_Abs_"));
  rows.add(439, "Tardies", "Tardy", 5, {All}, periodCounts(1, "PA_Tdy_"));
  rows.add(440, "Absences/Tardies", "Abs/Tdy", 5, {All}, periodCounts(2, "PA_AbsOrTdy_"));

  rows.category("GPA", Right::Grades);
  rows.add(441, "GPA", "", 5, {All}, figure(&ListStudent::gpa, 0, 3));

  rows.category("Activities", Right::Activities, SubRecord::Activity);
  rows.add(442, "Activity", "", 35, {All}, text(&ListActivity::name).testedAs(FieldKind::None));

  rows.category("Course Sections", Right::Schedules, SubRecord::Section);
  rows.add(443, "Course Section", "", 23, {All}, courseSection());

  rows.category("Internal Data");
  rows.add(444, "Stu Ref Num", "Stu Ref #", 10, {All, All}, number(&StudentSummaryRecord::StuRefNum));
}

}  // namespace lists
