#include "state/south_dakota/sims_data.h"

#include "platform/alerts.h"
#include "session/codes/language_codes.h"
#include "session/codes/south_dakota_codes.h"

namespace sims {
int CaptureDayOfPeriod_SD(const SchoolDataRecord& school, Capture capture) {
  if (capture == Capture::Spring) return school.YearCapture;
  const int day = capture == Capture::Fall ? fallDay(school) : decemberDay(school);
  return day >= 1 && day <= SchoolDayCount ? day : 0;
}

void askForCaptureDay(Capture capture) {
  constexpr const char* names[] = {"Fall", "December", "Spring"};
  WarningBox(Fmt("Please edit the %s capture date on the school data screen to be a valid day this year.",
                 names[static_cast<int>(capture)]));
}

std::optional<Statuses> loadStatuses() {
  SqlErrorList e;
  Statuses statuses;
  if (!SqlSucceededOrTold(SqlFetchAll_Sims(e, statuses), e, "Error reading Sims data.")) return {};
  return statuses;
}

std::vector<SimsStudent> reportedStudents(const StudentRun& run, const Statuses& statuses) {
  std::vector<SimsStudent> students;
  for (const Student& s : states::reportedStudents(run)) {
    const auto status = statuses.find(s.summary->StuRefNum);
    students.push_back({s, status == statuses.end() ? std::nullopt : std::optional(status->second)});
  }
  return students;
}

std::string startDateOf(const General& general, const std::optional<SimsRow>& status, const SchoolCalendar& calendar) {
  const std::string typed = general.SD_StatusStartDate.str();
  const Seconds1904 start = status ? calendar.date(status->StatusStartDate) : 0;
  const auto date = Date_FromTyped(typed, CurrentSchoolYear);
  return start && date && *date <= calendar.date(1) ? Date_ToText(start) : typed;
}

std::string raceOf(const SimsStudent& s) { return Race_SD().text(RaceOrWhite(*s.summary)); }

std::string transportationOf(const SimsStudent& s) {
  return letter(static_cast<char>(s.general->SD_Transportation), 'N');
}

std::string SIMSLanguageCode_SD(const SimsStudent& s) {
  const Summary& summary = *s.summary;
  if (!summary.LepPart || !summary.IsIaOrSdLanguageSelect) return "N ";
  const std::string letters = LanguageLettersOfStudent(summary);
  return letters.empty() ? "  " : letters;
}
}  // namespace sims
