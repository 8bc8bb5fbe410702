#include "state/minnesota/mccc/mccc_commands.h"

#include "grades/vocabulary/grade_values.h"
#include "platform/ask_options.h"
#include "session/preferences.h"
#include "session/rights.h"
#include "staff/teachers_rooms.h"
#include "state/minnesota/marss_values.h"
#include "state/minnesota/mccc/mccc_records.h"

using namespace minnesota;

namespace {
constexpr const char *staffTitle = "MCCC Staff File", *studentTitle = "MCCC Student File";

bool loadCoursesAndTeachers() {
  if (!MayRead(Right::StateReporting)) {
    WarningBox("You do not have access to State Reporting.");
    return false;
  }
  if (!LoadCourseData()) return false;
  if (LoadAllTeachersAndRooms()) return true;
  WarningBox("An error occurred reading teachers and rooms data.");
  return false;
}

enum class FileKind { Staff, Student };
std::optional<McccFileOptions> McccFileOptionsDialog(FileKind kind) {
  using Options = McccFileOptions;
  constexpr ItemId fixedPeriod = 1001;
  Options options{Preferences.McccAcademicYear, Preferences.McccCalendar, !Preferences.McccNotFixedPeriod};
  const DlgScope dialog(582);
  if (kind == FileKind::Student) {
    Win_SetTitle(dialog, studentTitle);
    DlgItem_Hide(fixedPeriod);
  }
  const struct {
    ItemId item;
    std::int16_t Options::*member;
    const char* refusal;
  } numbers[] = {{1101, &Options::AcademicYear, "Academic Year must be between 1 and 999 inclusive."},
                 {1102, &Options::Calendar, "Calendar must be between 1 and 999 inclusive."}};
  std::vector<Field<Options>> fields;
  for (const auto& [item, member, refusal] : numbers)
    fields.push_back(Field_PutBack(Field_Number(item, member, 1, 999, refusal)));
  fields.push_back(Field_Check(fixedPeriod, &Options::FixedPeriod));
  const auto hasNumbers = [&] {  // the first time they are empty, and may still be
    for (const auto& [item, member, refusal] : numbers) {
      if (options.*member != 0) continue;
      DlgItem_Refuse(item, refusal);
      return false;
    }
    return true;
  };
  if (!Dlg_AskOptions<Options>(dialog, std::move(fields), options, {}, hasNumbers)) return {};
  Preferences.McccAcademicYear = options.AcademicYear;
  Preferences.McccCalendar = options.Calendar;
  Preferences.McccNotFixedPeriod = !options.FixedPeriod;
  return options;
}

IssueList issueList(const char* title, const char* text, const char* overflow) {
  return {{.title = title,
           .text = text,
           .printedTitle = "MCCC Staff file - Course sections with potential issues.",
           .fileName = "",
           .rows = {},
           .none = "All course sections in your QEL database had valid teachers, file folder numbers, rooms, and site "
                   "numbers assigned."},
          overflow};
}

bool write(const char* kind, const std::function<XmlFile()>& make) {
  const std::optional<fs::path> path = askForSubmission(kind);
  if (!path) return false;
  XmlFile file = make();
  return saveSubmission(*path, file);
}
}  // namespace

void ExportMcccCourseFile() {
  if (!loadCoursesAndTeachers()) return;
  if (const auto tally = BuildSectionTally()) write("MCCC_COURSE", [&] { return mcccCourseFile(*tally); });
}

void ExportMcccStaffFile() {
  if (!loadCoursesAndTeachers()) return;
  const auto options = McccFileOptionsDialog(FileKind::Staff);
  const auto tally = options && LoadForCourseReport() ? BuildSectionTally() : std::nullopt;
  IssueList issues = issueList(
      staffTitle, "Courses sections with potential issues:", "More than 100 issues with course section data.");
  if (tally && write("MCCC_STAFF", [&] { return mcccStaffFile(*tally, *options, issues); })) issues.show();
}

void ExportMcccStudentFile() {
  if (!MayRead(Right::Grades) || !loadCoursesAndTeachers() || !ReadGradeNames()) return;
  const auto options = McccFileOptionsDialog(FileKind::Student);
  const auto run = options && LoadForCourseReport() ? marss::loadCurrentStudents(Rows::Schedules) : std::nullopt;
  IssueList issues =
      issueList(studentTitle, "Data with potential issues:", "More than 100 issues with this data file.");
  if (run && write("MCCC_STUDENT", [&] { return mcccStudentFile(*run, *options, issues); })) issues.show();
}
