#include "exports/library/library_export.h"

#include "attendance/day_prompt.h"
#include "attendance/reasons_cutoffs.h"
#include "exports/export_files.h"
#include "exports/library/library_files.h"
#include "exports/library/library_lookups.h"
#include "grades/vocabulary/grade_values.h"
#include "platform/alerts.h"
#include "platform/private_file.h"
#include "session/district_rules.h"
#include "session/school_data.h"
#include "state/minnesota/marss_records.h"

namespace exports {
namespace {
bool mayReadAll(LibraryForm form) {
  using enum Right;
  return mayExport({StudentGeneralData, Schedules, Grades, Discipline, Attendance,
                    PeriodAttendanceInUse ? PeriodAttendance : None},
                   true) &&
         (form != LibraryForm::Marss ||
          mayExport({StateReporting, Sensitive}));  // status lines; the economic indicator
}

bool loadTables() {
  return loadCoursesAndStaff() && ReadSysInfoSchoolData() && loaded(ReadGradeNames(), "grade marks") &&
         loaded(LoadSpecialAttAllGrades(), "special days calendars") &&
         (!PeriodAttendanceInUse || loaded(ReadReasonsAndCutoffs(), "period attendance reasons"));
}
}  // namespace
}  // namespace exports

bool ExportLibraryFiles() {
  const PrivateFiles privately;
  using namespace exports;
  if (Login_IsDistrictLevel()) {
    WarningBox("Please log into a building to Export Sagebrush files.");
    return false;
  }
  const LibraryForm form = District_IsInNorthDakota() ? LibraryForm::NorthDakota : LibraryForm::Marss;
  if (!mayReadAll(form) || !loadTables()) return false;
  const std::optional<int> lastDay = form == LibraryForm::NorthDakota ? PromptDayNumber() : SchoolDayCount;
  if (!lastDay || (form == LibraryForm::Marss && !UpdateAllMarssStatusLines())) return false;
  const std::optional<LibraryData> data = LibraryData::load(form, *lastDay);
  if (!data) return false;

  std::vector<ExportFile> files{{"Lookups.txt", [&] { return libraryLookups(*data); }}};
  for (const LibraryFile& file : LibraryFiles) files.push_back({file.name, [&] { return file.lines(*data); }});
  return writeExportFiles(files);
}
