#include "state/minnesota/early_education/registration_list.h"

#include <tuple>

#include "reports/table_report.h"
#include "session/codes/minnesota_codes.h"
#include "state/minnesota/early_education/registration_dialog.h"
#include "state/minnesota/marss_values.h"
#include "state/record_list.h"
#include "students/student_values.h"

namespace {
using Record = EarlyEducationRecord;

struct Heading {
  const char *inPane, *inList, *onPaper;
  int chars;
  std::string (*text)(const Record&);
};
constexpr Heading columns[] = {
    {"Type", "Rec\nType", "Record\nType", 6, [](const Record& r) { return EeRecordKind().label(r.RecordKind); }},
    {"Date", "Reg\nDate", "Registr\nDate", 9, [](const Record& r) { return Date_ToText(r.RegistrationDate); }},
    {"Prog", "Program\nName", "Program\nName", 10,
     [](const Record& r) { return EeProgramName().label(r.ProgramName); }},
    {"Count", "Count", "Count\nClass", 6, [](const Record& r) { return EeCountOfClasses().text(r.CountOfClasses); }},
    {"FeeStat", "Fee\nStatus", "Fee\nStatus", 8, [](const Record& r) { return EeFeeStatus().label(r.FeeStatus); }},
    {"County", "Res\nCounty", "Res\nCounty", 8, [](const Record& r) { return r.CountyOfResidence.str(); }},
    {"Hmless", "M-V\nHmless", "M-V\nHomeless", 8, [](const Record& r) { return yOrN(r.McKinneyVentoHomeless); }},
    {"Immuns", "Immuns\nUpToDt", "Immun\nUpToDate", 8, [](const Record& r) { return yOrN(r.ImmunizationsUpToDate); }},
    {"SpNeed", "Spec\nNeeds", "Special\nNeeds", 8, [](const Record& r) { return yOrN(r.ChildSpecialNeeds); }},
    {"Funding", "Funding\nSources", "Funding\nSources", 0, EeProgramList}};

std::vector<ListColumn<Record>> columnsTitled(const char* Heading::*title) {
  std::vector<ListColumn<Record>> titled;
  for (const Heading& column : columns) titled.push_back({column.*title, column.chars, Align::Left, column.text});
  return titled;
}

void addPerson(Report& report, int number, const RegisteringPerson& person) {
  constexpr int nameAt = 8, detailsAt = 46;
  if (person.LastName.empty()) return;
  report.line(
      {ReportText{Fmt("Reg Person %d: %s, %s", number, person.LastName.c_str(), person.FirstName.c_str()), nameAt},
       ReportText{Fmt("DOB:%s  Type:%s  Educ:%s  Employ:%s", Date_ToText(person.DateOfBirth).c_str(),
                      EeRegisteringPersonType().label(person.RegisteringPersonType).c_str(),
                      EeEducationBackground().label(person.EducationBackground).c_str(),
                      EeEmploymentStatus().label(person.EmploymentStatus).c_str()),
                  detailsAt}});
  report.line({Fmt("Income:%s  NumPeople:%d  Interp:%s  ClassPart:%s", person.HouseholdIncome.c_str(),
                   person.NoOfPeopleInHousehold, yOrN(person.InterpretiveAssistance).c_str(),
                   EeClassRoomVolunteerType().label(person.ClassRoomVolunteerType).c_str()),
               detailsAt});
}

void PrintEarlyEducationRecords(const std::vector<Record>& records, const StudentSummaryRecord& student) {
  TableReport<Record> report(columnsTitled(&Heading::onPaper),
                             {.name = "Early Education",
                              .titles = {"Early Education records for " + FormatStudentName_LastFirst(student)},
                              .none = "No early education records"});
  for (const Record& record : records) {
    report.together([&] {
      report.add(record);
      addPerson(report, 1, record.RegisteringPerson1);
      addPerson(report, 2, record.RegisteringPerson2);
    });
    report.gap();
  }
  report.preview();
}

bool CompareEarlyEducationRecords(const Record& a, const Record& b) {
  return std::tie(a.RegistrationDate, a.RecordKind) < std::tie(b.RegistrationDate, b.RecordKind);
}

}  // namespace

bool EarlyEducationDialog(EarlyEducationBlock& records, const StudentSummaryRecord& student) {
  const auto listed = columnsTitled(&Heading::inList);
  return RecordList<Record>{.form = 585,
                            .columns = listed,
                            .none = "No early education records",
                            .most = MaxEarlyEducation,
                            .tooMany = "A maximum of %d Early Education records are allowed per student.",
                            .before = CompareEarlyEducationRecords,
                            .fresh = {.RegistrationDate = Date_Today()},
                            .dialog = EditEarlyEducationRecordDialog,
                            .toDelete = [](auto& r) { return "the record of " + Date_ToText(r.RegistrationDate); },
                            .print = [&](const std::vector<Record>& all) { PrintEarlyEducationRecords(all, student); }}
      .edit(records);
}

std::vector<ListColumn<EarlyEducationRecord>> EarlyEducationPaneColumns() { return columnsTitled(&Heading::inPane); }
