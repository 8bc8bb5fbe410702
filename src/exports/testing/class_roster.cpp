#include "exports/testing/class_roster.h"

#include "exports/export_files.h"
#include "exports/testing/tested_students.h"
#include "lists/windows/section_dialog.h"
#include "platform/alerts.h"
#include "platform/ask_options.h"
#include "reports/file_layout.h"
#include "session/codes/language_codes.h"
#include "session/course_table.h"
#include "session/login.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "session/school_calendar.h"
#include "session/school_data.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "state/iowa/race_translation.h"
#include "students/runs/student_run.h"
#include "students/state_values.h"

namespace exports {
namespace {
constexpr int form = 404, highestGrade = 12;
enum : std::int16_t { Fall = 1, Summer = 4 };
enum : std::int16_t { TeacherNumber = 1, TeacherId };
enum : std::int16_t { NewerRaceCodes = 1, LegacyRaceCodes };

struct NWEACRFSettings {
  std::int16_t term = Fall, studentIdKind = std::int16_t(IdKind::StudentID), teacherIdKind = TeacherNumber,
               raceMode = NewerRaceCodes;
  std::int16_t lowGrade = 0, highGrade = highestGrade;
  void putInOrder() {
    if (lowGrade > highGrade) std::swap(lowGrade, highGrade);
  }
  int totalDays = 0;
  Seconds1904 beginDate = 0, windowStart = 0, windowEnd = 0;
  RaceLetters legacyLetters{};
  bool operator==(const NWEACRFSettings&) const = default;
};
using Settings = NWEACRFSettings;

struct RosterLine {
  const Settings& settings;
  const StudentSummaryRecord& student;
  const RunStudent& rows;
  int course, section;
};

std::string FormatCRFSchoolNumber(const RosterLine& line) {
  return StateSelector == Minnesota ? DistrictNumberText : num(line.rows.general->BuildingNumber);
}

TeacherDemographic teacherOf(const RosterLine& line) {
  const TeacherDemographic* teacher = GetSectionTeacherIds(line.course, line.section);
  return teacher ? *teacher : TeacherDemographic();
}

std::string FormatCRFTeacherID(const RosterLine& line) {
  if (line.settings.teacherIdKind == TeacherNumber)
    return num(GetSectionTeacher(line.course, line.section).value_or(0));
  return line.settings.teacherIdKind == TeacherId ? num(teacherOf(line).TeacherID) : teacherOf(line).FileFolder.str();
}

std::string FormatCRFEthnicGroup(const RosterLine& line) {
  const RaceLetters& legacy = line.settings.legacyLetters;
  const int race = line.student.Race;
  const std::string code =
      line.settings.raceMode == NewerRaceCodes
          ? GetFederalRaceCode(*line.rows.contacts)
          : std::string{race >= 1 && race <= std::ssize(legacy) ? legacy[race - 1] : legacy.back()};
  static constexpr std::pair<const char*, const char*> groups[] = {{"A", "Asian or Pacific Islander"},
                                                                   {"B", "Black"},
                                                                   {"I", "American Indian or Alaskan Native"},
                                                                   {"H", "Hispanic"},
                                                                   {"T", "Multiple"}};
  for (const auto& [groupCode, name] : groups)
    if (code == groupCode) return name;
  return "Caucasian";
}

using L = const RosterLine&;
std::string nothing(L) { return {}; }
std::string birthDateOf(L l) {
  return Fmt("%d/%d/%04d", l.student.BirthMonth, l.student.BirthDate, l.student.BirthYear);
}
std::string gradeOf(L l) { return GetStateGradeLevelText(l.student, CurrentAdminInfo->SchoolData); }
std::string FormatCRFLanguage(L l) { return StateSelector == Iowa ? LanguageNameOfStudent(l.student) : "English"; }

constexpr FileField<RosterLine> column(int at, const char* heading, std::string (*value)(L)) {
  return {at, 0, Pad::Cut, value, heading};
}
constexpr FileField<RosterLine> columns[] = {
    column(1, "Term Name", [](L l) { return testingTermText(l.settings.term); }),
    column(2, "Beginning Instructional Date", [](L l) { return Date_ToText(l.settings.beginDate, true); }),
    column(3, "Total Number of Instructional Days", [](L l) { return num(l.settings.totalDays); }),
    column(4, "Testing Window Start Date", [](L l) { return Date_ToText(l.settings.windowStart, true); }),
    column(5, "Testing Window End Date", [](L l) { return Date_ToText(l.settings.windowEnd, true); }),
    column(6, "School Name", [](L) { return DistrictNameText; }),
    column(7, "School number", FormatCRFSchoolNumber),
    column(8, "Previous Teacher ID", nothing),
    column(9, "Teacher ID", FormatCRFTeacherID),
    column(10, "Teacher Last Name", [](L l) { return teacherOf(l).LastName.str(); }),
    column(11, "Teacher First Name", [](L l) { return teacherOf(l).FirstName.str(); }),
    column(12, "Teacher Middle Initial", nothing),
    column(13, "Class Name", [](L l) { return allCourses[l.course].CourseName.str(); }),
    column(14, "Class Period Name", [](L l) { return num(GetSectionPeriod(l.course, l.section).value_or(0)); }),
    column(15, "Class Subject Name", nothing),
    column(16, "Previous Student ID", nothing),
    column(17, "Student ID", [](L l) { return studentIdText(IdKind(l.settings.studentIdKind), l.student); }),
    column(18, "Student Last Name", [](L l) { return l.student.LastName.str(); }),
    column(19, "Student First Name", [](L l) { return l.student.FirstName.str(); }),
    column(20, "Student Middle Initial", [](L l) { return letter(l.student.MiddleName, ' '); }),
    column(21, "Student Date of Birth", birthDateOf),
    column(22, "Student Gender", [](L l) { return std::string(l.student.Gender == 'M' ? "M" : "F"); }),
    column(23, "Student Grade", gradeOf),
    column(24, "Student Ethnic Group Name", FormatCRFEthnicGroup),
    column(25, "Student Language Preference Name", FormatCRFLanguage),
};
constexpr FileLayout<RosterLine> rosterFile{25, columns};
static_assert(sound(rosterFile, Join::Tab));

void WriteNWEACRFFile(const Settings& settings, const std::vector<ListSection>& sections) {
  const std::optional<fs::path> path = AskOutputFile("CRFdata.txt", "Create CRF data file named:");
  if (!path) return;
  if (!MemList_Follow()) return;
  const std::optional<StudentRun> run = StudentRun::load(Rows::General | Rows::Contacts | Rows::Schedules);
  if (!run) return;
  FileWriter file(Join::Tab);
  std::vector<std::string> headings;
  for (const FileField<RosterLine>& field : columns) headings.push_back(field.name);
  file.add(headings);
  for (const RunStudent& rows : run->students(Who::Building)) {
    const StudentSummaryRecord& student = *rows.summary;
    if (!student.IsMember || student.Grade < settings.lowGrade || student.Grade > settings.highGrade) continue;
    for (const ScheduleSlot& slot : rows.grades->slots)
      if (IsSectionActive(slot.course, slot.section) &&
          std::ranges::count(sections, ListSection{slot.course, slot.section}))
        file.add(rosterFile, {settings, student, rows, slot.course, slot.section});
  }
  if (file.save(*path, "An error occurred opening the CRF data file.") && file.lines() == 1)
    WarningBox("The file has only headings: no student in these grades is in the chosen sections.");
}

// What the workstation remembers, once the dialog has been used.
constexpr std::pair<std::int16_t Settings::*, std::int16_t PreferencesRecord::*> remembered[] = {
    {&Settings::term, &PreferencesRecord::CrfTerm},
    {&Settings::studentIdKind, &PreferencesRecord::CrfStudentIdKind},
    {&Settings::teacherIdKind, &PreferencesRecord::CrfTeacherIdKind},
    {&Settings::lowGrade, &PreferencesRecord::CrfLowGrade},
    {&Settings::highGrade, &PreferencesRecord::CrfHighGrade},
    {&Settings::raceMode, &PreferencesRecord::CrfRaceMode}};

Settings LoadCRFSettings() {
  Settings settings;
  if (Preferences.CrfTerm >= Fall && Preferences.CrfTerm <= Summer)
    for (const auto& [setting, preference] : remembered) settings.*setting = Preferences.*preference;
  if (const std::optional<SchoolCalendar> calendar = SchoolCalendar::load()) settings.beginDate = calendar->date(1);
  settings.totalDays = CurrentAdminInfo->SchoolData.YearCapture;
  return settings;
}

std::vector<Field<Settings>> fieldsOf() {
  const auto date = [](ItemId item, Seconds1904 Settings::*member) {
    const int year = CurrentSchoolYear;
    return Field_Date(item, member,
                      {.year = year, .blank = false, .first = year - 1, .last = year + 1, .longYear = true}, {},
                      "This date is not valid for the current school year.");
  };
  const char* stateId = StateSelector == Nebraska    ? "NDE Staff ID"
                        : StateSelector == Wisconsin ? "DPI Educator File Number"
                                                     : "Teacher File Folder Number";
  return {date(1101, &Settings::beginDate),
          Field_Choice(2701, &Settings::term,
                       {"Fall 8/15 through 11/30", "Winter 12/1 through 2/28", "Spring 3/1 through 6/15",
                        "Summer 6/16 through 8/14"}),
          Field_Choice(2702, &Settings::studentIdKind, {"Student ID", "State ID", "Blank"}),
          Field_Choice(2703, &Settings::teacherIdKind, {"QEL Teacher Number", "Teacher ID", stateId}),
          Field_Number(1102, &Settings::totalDays, 1, 366),
          date(1103, &Settings::windowStart),
          date(1104, &Settings::windowEnd),
          Field_Number(1105, &Settings::lowGrade, 0, highestGrade),
          Field_Number(1106, &Settings::highGrade, 0, highestGrade),
          Field_Radio(2401, 2, &Settings::raceMode)};
}

bool ExportNWEACRFDialog(Settings& settings) {
  const DlgScope dialog(form);
  if (!Dlg_AskOptions(dialog, fieldsOf(), settings)) return false;
  for (const auto& [setting, preference] : remembered) Preferences.*preference = settings.*setting;
  return true;
}
}  // namespace
}  // namespace exports

void ExportNweaCrfCommand() {
  using namespace exports;
  if (!MayRead(Right::Grades) || !Login_IsOneSchool()) return;
  if (!mayExport({Right::StudentGeneralData, Right::Schedules})) return;
  if (!ReadSysInfoSchoolData()) return;
  Settings settings = LoadCRFSettings();
  if (!ExportNWEACRFDialog(settings)) return;
  if (settings.raceMode == LegacyRaceCodes) {
    const std::optional<RaceLetters> letters = SRIPreferencesDialog();
    if (!letters) return;
    settings.legacyLetters = *letters;
  }
  CourseSectionSelection chosen;
  if (LoadCourseData() && LoadAllTeachersAndRooms() && CourseSectionInfoDialog(chosen, SectionsNeeded::AtLeastOne))
    WriteNWEACRFFile(settings, chosen.sections);
}
