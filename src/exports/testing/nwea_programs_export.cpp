#include "exports/testing/nwea_programs_export.h"

#include "exports/export_files.h"
#include "exports/testing/tested_students.h"
#include "platform/ask_options.h"
#include "session/preferences.h"
#include "session/school_data.h"
#include "session/student_index.h"
#include "session/title_one.h"
#include "students/runs/student_run.h"

namespace exports {
namespace {
using Student = const RunStudent&;
constexpr int everyState = 0;
constexpr ItemId nameOffset = 100;  // from a program's check box to its name

struct Program {
  int entry;  // in the preferences
  ItemId check;
  std::function<bool(Student)> has;
  int state = everyState;
  Right right = Right::None;

  bool applies() const { return (state == everyState || state == StateSelector) && MayRead(right); }
};

// In the order of a student's lines.
std::vector<Program> specialPrograms() {
  std::vector<Program> programs{
      {0, 1001, [](Student s) { return s.summary->LepPart != 0; }},
      {1, 1002, [](Student s) { return s.lunch->LunchStatus == 'F' || s.lunch->LunchStatus == 'R'; }, everyState,
       Right::Sensitive},
      {2, 1003, [](Student s) { return s.summary->IsGifted; }},
      {3, 1004, [](Student s) { return Stu_StateReportingFlags(*s.summary, *s.general).reading; }, Minnesota},
      {23, 1005, [](Student s) { return s.general->IsTitle1Math; }, Iowa},
      {24, 1006, [](Student s) { return s.general->MN_TitleOneParticipation == 'Y'; }, Iowa},
      {25, 1007, [](Student s) { return s.general->IsSpecialEducation; }},
      {26, 1009, [](Student s) { return StateSelector == Iowa ? s.general->IepValue == 1 : s.general->IepValue != 0; }},
      {27, 1010, [](Student s) { return s.general->IepValue > 1; }, Iowa},
      {28, 1008, [](Student s) { return s.general->IsHas504Plan; }}};
  for (int level = 0; level < std::ssize(GradeLevels); ++level)
    programs.push_back({4 + level, static_cast<ItemId>(1011 + level),
                        [level](Student s) { return GradeLevelIndex(*s.summary) == level; }});
  return programs;
}

struct SPFExportOptions : GradeRange {
  enum Grades { AnyGrade = 1, Range };
  int Term = Preferences.SpfTerm;
  IdKind StudentIdKind = static_cast<IdKind>(Preferences.SpfStudentIdKind);
  Grades GradeChoice = AnyGrade;
  bool operator==(const SPFExportOptions&) const = default;
};

// Programs after the kindergarten ones don't need a name.
bool selectedHaveNames(const std::vector<Program>& programs) {
  constexpr int lastThatNeedsOne = 10;
  for (const Program& program : programs) {
    if (program.entry > lastThatNeedsOne || !program.applies() || !DlgItem_GetCheck(program.check)) continue;
    if (!Str_Trim(DlgItem_GetText(program.check + nameOffset)).empty()) continue;
    WarningBox("A selected special program does not have a program name set.");
    DlgItem_SelectText(program.check + nameOffset);
    return false;
  }
  return true;
}

// OK stores the choices in the preferences.
bool SPFExportDialog(SPFExportOptions& options, const std::vector<Program>& programs) {
  using Options = SPFExportOptions;
  const DlgScope dialog(565);
  for (const Program& program : programs) {
    const SpfProgram& saved = Preferences.SpfPrograms[program.entry];
    DlgItem_SetCheck(program.check, saved.Selected);
    FieldText_Show(program.check + nameOffset, saved.Name, decltype(saved.Name)::Max);
    for (const ItemId item : {program.check, ItemId(program.check + nameOffset)}) DlgItem_Show(item, program.applies());
  }
  const auto inRange = [](const Options& o) { return o.GradeChoice == Options::Range; };
  const auto toName = [&](ItemId hit) {
    if (std::ranges::count(programs, hit, &Program::check) && DlgItem_GetCheck(hit))
      DlgItem_SelectText(hit + nameOffset);
  };
  constexpr int anyNumber = 999999999;
  if (!Dlg_AskOptions<Options>(
          dialog,
          {Field_Choice(2701, &Options::Term,
                        {"Fall 8/15 through 11/30", "Winter 12/1 through 2/28", "Spring 3/1 through 6/15",
                         "Summer 6/16 through 8/14"}),
           Field_Choice(2702, &Options::StudentIdKind, {"Student ID", "State ID", "Blank"}),
           Field_Radio(2401, 2, &Options::GradeChoice),
           Field<Options>(Field_Number(1130, &Options::fromGrade, 0, anyNumber, "Enter a grade.")).when(inRange),
           Field<Options>(Field_Number(1131, &Options::toGrade, 0, anyNumber, "Enter a grade.")).when(inRange)},
          options, toName, [&] { return selectedHaveNames(programs); }))
    return false;
  Preferences.SpfTerm = static_cast<std::int16_t>(options.Term);
  Preferences.SpfStudentIdKind = static_cast<std::int16_t>(options.StudentIdKind);
  for (const Program& program : programs)
    Preferences.SpfPrograms[program.entry] = {DlgItem_GetCheck(program.check),
                                              DlgItem_GetText(program.check + nameOffset)};
  return true;
}

void WriteSPFDataFile(const SPFExportOptions& options, std::vector<Program> programs) {
  if (!MemList_Follow() || !ReadSysInfoSchoolData()) return;  // which may decide Title I for a whole grade
  const auto run = StudentRun::load(Rows::General | Rows::Lunch);
  if (!run) return;
  const auto path = AskOutputFile("SPFdata.txt", "Create SPF data file named:");
  if (!path) return;
  std::erase_if(programs, [](const Program& p) { return !p.applies() || !Preferences.SpfPrograms[p.entry].Selected; });
  const std::string term = testingTermText(options.Term);
  FileWriter file(Join::Tab);
  file.add({"Term Name", "Student ID", "Student Last Name", "Student First Name", "Student Middle Initial",
            "Special Program Name"});
  for (Student student : run->students(Who::Building)) {
    const StudentSummaryRecord& s = *student.summary;
    if (!s.IsMember || (options.GradeChoice == SPFExportOptions::Range && !options.holds(s))) continue;
    for (const Program& program : programs)
      if (program.has(student))
        file.add({term, studentIdText(options.StudentIdKind, s), s.LastName.str(), s.FirstName.str(),
                  letter(s.MiddleName, ' '), Preferences.SpfPrograms[program.entry].Name.str()});
  }
  if (File_Replace(*path, file.text()) != noErr) WarningBox("An error occurred opening the SPF data file.");
}
}  // namespace
}  // namespace exports

void ExportSPFData() {
  using namespace exports;
  if (!mayExport({Right::StudentGeneralData})) return;
  const std::vector<Program> programs = specialPrograms();
  SPFExportOptions options;
  if (SPFExportDialog(options, programs)) WriteSPFDataFile(options, programs);
}
