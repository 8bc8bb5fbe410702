#include "foodservice/certification/direct_certification.h"

#include "foodservice/certification/certification_import.h"
#include "foodservice/lunch_account.h"
#include "foodservice/status/contact_status.h"
#include "platform/ask_options.h"
#include "reports/file_layout.h"
#include "session/rights.h"
#include "session/session.h"
#include "session/student_index.h"
#include "students/records/lunch_records.h"

namespace {
constexpr ItemId inactiveBox = 1001, countyField = 1149, countyLabel = 2549, firstExplanation = 2501;

constexpr std::array aboutExport{("This option will create a file of enrollment data for the purpose of Direct "
                                  "Certification of children in your school who are eligible for free meals."),
                                 ("Once this file is created, it may electronically submitted (uploaded) to the "
                                  "Department of Child and Families (DCF) for processing."),
                                 ("Later DCF will make a copy of this file available to you that contains the free "
                                  "lunch status determinations, which can then be imported into your QEL database.")};
constexpr std::array aboutImport{
    ("This option will import eligibility information from the file that contains Direct Certification determinations "
     "as made available to you from the Department of Child and Families (DCF)."),
    ("Once this file is imported, lunch status records will be created for students who qualify for free meals."),
    ("Lunch status records that are created as a result of this import can be viewed by selecting Lunch - Data - Edit "
     "Student Lunch Data or Lunch - Reports - Lunch Status.")};

struct Options {
  enum Task { Export = 1, Import } task = Export;
  bool includeInactive = false;
  int county = 0;  // only for the file's name; 0: none
  bool operator==(const Options&) const = default;
};

bool WisconsinDialog(Options& options) {
  const DlgScope dialog(560);
  const auto showTask = [&](ItemId) {
    const bool exporting = options.task == Options::Export;
    for (const ItemId item : {inactiveBox, countyField, countyLabel}) DlgItem_Enable(item, exporting);
    for (ItemId item = firstExplanation; const char* text : exporting ? aboutExport : aboutImport)
      DlgItem_SetTextNoFocus(item++, text);
  };
  showTask(0);
  return Dlg_AskOptions<Options>(
      dialog,
      {Field_Radio(2401, 2, &Options::task), Field_Check(inactiveBox, &Options::includeInactive),
       Field_NumberOrBlank(countyField, &Options::county, {1, 99})},
      options, showTask);
}

bool InformationDialog() {
  const DlgScope dialog(StateSelector == Iowa ? 561 : StateSelector == Minnesota ? 562 : 551);
  Win_Show(dialog);
  for (;;)
    if (const ItemId hit = Dlg_Modal(); hit == OK || hit == Cancel) return hit == OK;
}

using Student = StudentSummaryRecord;
constexpr FileField<Student> enrollmentFields[] = {
    {1, 15, Pad::Cut, [](const Student& s) { return Str_TrimTrailing(Str_UpperCopy(s.LastName)); }},
    {2, 20, Pad::Cut, [](const Student& s) { return Str_TrimTrailing(Str_UpperCopy(s.FirstName)); }},
    {3, 1, Pad::Cut, [](const Student& s) { return letter(Str_UpperCopy(s.MiddleName), ' '); }},
    {4, 0, Pad::Cut, [](const Student& s) { return Fmt("%02d/%02d/%04d", s.BirthMonth, s.BirthDate, s.BirthYear); }},
    {5, 0, Pad::Cut, [](const Student& s) { return s.GeneralStateID.str(); }}};
constexpr FileLayout<Student> enrollmentLine{5, enrollmentFields};
static_assert(sound(enrollmentLine, Join::Tab));

void WriteDirectCertFileWisconsin(const Options& options) {
  std::vector<StudentLunchRecord> records;
  if (!ReadStudentLunchRecords(records)) return;
  const std::string county = options.county ? Fmt("%02d", options.county) : "";
  const std::string zeros(4 - std::min<std::size_t>(DistrictNumberText.size(), 4), '0');
  const auto path = AskOutputFile("SD" + county + zeros + DistrictNumberText + ".txt", "Create file named:");
  if (!path) return;
  FileWriter file(Join::Tab);
  for (std::size_t n = 1; n < records.size(); ++n) {
    const Student& student = MemoryList[n];
    if (IsActiveGradeStudentInBuilding(student) && (student.IsMember || options.includeInactive) &&
        records[n].LunchStatus != 'A')
      file.add(enrollmentLine, student);
  }
  if (File_Replace(*path, file.text()) != noErr) WarningBox("An error occurred opening the Direct Certification file.");
}
}  // namespace

void LaunchDirectCertification() {
  if (!MayChangeLunchStatus() || !MayChangeLunch() || !OpenFoodService()) return;
  Options options;
  if (!(StateSelector == Wisconsin ? WisconsinDialog(options) : InformationDialog())) return;
  if (StateSelector == Wisconsin && options.task == Options::Export) return WriteDirectCertFileWisconsin(options);
  if (const auto* format = foodservice::certificationFormatOf(StateSelector))
    foodservice::importCertifications(*format);
}
