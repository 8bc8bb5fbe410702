#include "session/preferences.h"
#include "session/save_preferences.h"

#include <cstdlib>
#include <type_traits>
#include <utility>

#include "platform/files.h"
#include "session/session.h"

PreferencesRecord Preferences;
AliasFile OpenResourceFile;

namespace {
constexpr std::size_t recordSize = 36'492;

// Goes through the record's fields in the order of their offsets in the file: one pass reads them, another writes them.
class Pass {
 public:
  explicit Pass(std::string& bytes, bool writing) : image_(std::move(bytes), false), writing_(writing) {}
  const std::string& bytes() const { return image_.bytes(); }

  template <class T>
  requires std::is_integral_v<T>
  void operator()(std::size_t at, T& value) {
    take(at, sizeof value);
    if (writing_)
      image_.set(at, sizeof value, static_cast<std::uint32_t>(value));
    else
      value = static_cast<T>(image_.u(at, sizeof value));
  }
  template <std::size_t N>
  void operator()(std::size_t at, FixedText<N>& text) {  // N + 1 bytes, zero-terminated
    take(at, N + 1);
    if (writing_)
      image_.setText(at, N, text);
    else
      text = image_.text(at, N);
  }
  template <class T, std::size_t N>
  requires std::is_integral_v<T>
  void operator()(std::size_t at, std::array<T, N>& values) {
    for (std::size_t n = 0; n < N; ++n) (*this)(at + n * sizeof(T), values[n]);
  }

 private:
  void take(std::size_t at, std::size_t size) {
    if (at < free_ || at + size > recordSize) std::abort();  // two fields overlap
    free_ = at + size;
  }

  ByteImage image_;
  bool writing_;
  std::size_t free_ = 0;
};

void fields(Pass& f, PreferencesRecord& p) {
  f(0, p.MarkingSystem);
  f(2, p.GradingPeriod);
  f(4, p.FormHeight);
  f(6, p.LabelFormType);
  f(8, p.ScheduleSort);
  f(10, p.HonorRollPrintGpa);
  f(11, p.ReportCardGpaCum);
  f(12, p.ReportCardGpaTerm);
  f(13, p.ReportCardGpaYear);
  f(14, p.SummaryLabelsPrintAttendance);
  f(16, p.PhotoVendor);
  f(18, p.CourseSort);
  f(20, p.ShowPictureWindow);
  f(21, p.FileCardLabels);
  f(22, p.FileCardPhoto);
  f(23, p.ShowAllAvailableCourses);
  f(24, p.DropFolderPollMinutes);
  f(26, p.DropFolderAutoRetrieve);
  f(27, p.DisciplinePrintComments);
  f(28, p.AdvisorListItems);
  f(38, p.ListsNumberItems);
  f(39, p.MarssListsNumberItems);
  f(40, p.HighStandardsIncludeRepeated);
  f(42, p.LabelTopMargin);
  f(44, p.SchedTimeFrame);
  f(46, p.SchedBalanceByGender);
  f(47, p.SchedYearCoursesSamePeriod);
  f(48, p.SchedConflictsInclude);
  f(49, p.SchedQuartersBackToBack);
  f(50, p.SchedTrimestersDifferentTerms);
  f(52, p.TranscriptGradeCutoff);
  f(54, p.TranscriptRecordsItem);
  f(56, p.TranscriptInclude);
  f(63, p.TestQuerySummary);
  f(64, p.TestQueryStudentList);
  f(66, p.MailingLabelPrintChoice);
  f(68, p.MailingLabelSortByZip);
  f(70, p.MealsServedInclude);
  f(76, p.LunchSelectBy);
  f(78, p.LunchDays);
  f(80, p.LowBalanceFormHeight);
  f(82, p.LowBalanceIncludeInactive);
  f(83, p.BarcodePrintSchool);
  f(84, p.BarcodePrintId);
  f(86, p.BarcodeDataItem);
  f(88, p.BarcodePointSize);
  f(90, p.BarcodeFont1);
  f(92, p.BarcodeFont2);
  f(94, p.McccAcademicYear);
  f(96, p.McccCalendar);
  f(98, p.McccNotFixedPeriod);
  f(100, p.CrfTerm);
  f(102, p.CrfStudentIdKind);
  f(104, p.CrfTeacherIdKind);
  f(106, p.CrfLowGrade);
  f(108, p.CrfHighGrade);
  f(110, p.CrfRaceMode);
  f(112, p.LastBuilding);
  f(114, p.LastUserName);
  f(354, p.LastUpdateCheck);
  f(381, p.ReportCardClassRank);
  f(387, p.ReportCardHonorRoll);
  f(402, p.WsnOmitLocalId);
  f(403, p.TestScoreDisplay);
  f(404, p.LetterNoBreakfastPrices);
  f(405, p.LetterNoLunchPrices);
  f(406, p.HearingName);
  f(467, p.HearingPhone);
  f(498, p.HearingStreet);
  f(559, p.HearingCityLine);
  f(620, p.EligibilityName);
  f(681, p.EligibilityPhone);
  for (std::size_t n = 0; n < p.TestCodeSelections.size(); ++n) {
    auto& t = p.TestCodeSelections[n];
    f(820 + n * 12, t.OnScreen);
    f(821 + n * 12, t.OnTranscript);
    f(822 + n * 12, t.Code);
  }
  f(24872, p.ReplyToAddress);
  for (std::size_t n = 0; n < p.WindowGrowth.size(); ++n) {
    auto width = static_cast<std::int16_t>(p.WindowGrowth[n].x),
         height = static_cast<std::int16_t>(p.WindowGrowth[n].y);
    f(25132 + n * 4, width);
    f(25134 + n * 4, height);
    p.WindowGrowth[n] = {width, height};
  }
  for (std::size_t n = 0; n < p.SavedSqlLogins.size(); ++n) {  // the 30 bytes of the password stay zero
    f(25600 + n * 90, p.SavedSqlLogins[n].dataSourceName);
    f(25630 + n * 90, p.SavedSqlLogins[n].userName);
  }
  f(27532, p.SpfTerm);
  f(27534, p.SpfStudentIdKind);
  for (std::size_t n = 0; n < p.SpfPrograms.size(); ++n) {
    f(27542 + n * 38, p.SpfPrograms[n].Selected);
    f(27544 + n * 38, p.SpfPrograms[n].Name);
  }
  f(29442, p.AimsWebIdKind);
  f(29444, p.AimsWebDistrict);
  f(29495, p.AimsWebSchool);
  f(29546, p.AimsWebKindergartenCodes);
  for (std::size_t n = 0; n < p.HealthHistoryCategories.size(); ++n) {
    auto& c = p.HealthHistoryCategories[n];
    f(29560 + n * 36, c.RecordType);
    f(29562 + n * 36, c.Name);
    f(29595 + n * 36, c.LeftRight);
  }
  for (std::size_t n = 0; n < p.LastSettings.size(); ++n) f(30640 + n * 64, p.LastSettings[n]);
}

std::filesystem::path file() {
  return File_GetPrefsFolder() / Fmt("QEL YV Prefs %02d-%02d", CurrentSchoolYear % 100, (CurrentSchoolYear + 1) % 100);
}

void keepWithin(std::int16_t& value, int highest) {
  if (value < 1 || value > highest) value = 1;
}

bool isOpen = false;
std::string stored;  // empty: nothing written since they were opened
}  // namespace

bool OpenPreferences() {
  Preferences = {};
  std::string bytes;
  const OSErrorCode code = File_ReadAll(file(), bytes);
  isOpen = code == noErr || code == notFound;
  stored.clear();
  if (code == noErr && bytes.size() >= recordSize) {
    Pass reading(bytes, false);
    fields(reading, Preferences);
    keepWithin(Preferences.MarkingSystem, 4);
    keepWithin(Preferences.GradingPeriod, 6);
    keepWithin(Preferences.FormHeight, 5);
  }
  std::filesystem::path companion = file();
  companion += ".rsc";
  OpenResourceFile.open(companion);
  return isOpen;
}

void SavePreferences() {
  if (!isOpen) return;
  std::string empty(recordSize, '\0');
  Pass writing(empty, true);
  fields(writing, Preferences);
  if (writing.bytes() == stored) return;
  File_ReportOSError(File_Replace(file(), writing.bytes()));
  stored = writing.bytes();  // even after a failure, so that the user is told once and not after every command
}

void ClosePreferences() {
  SavePreferences();
  isOpen = false;
}

std::optional<std::filesystem::path> DistrictDataFolder() {
  constexpr int first = 1000, last = 1019;
  const std::string_view database = SqlDefaultConnection.login.dataSourceName;
  int free = last;
  for (int id = last; id >= first; --id) {
    const auto folder = OpenResourceFile.folder(id);
    if (folder && OpenResourceFile.name(id) == database) return folder;
    if (!folder) free = id;
  }
  const auto chosen = ChooseFolder("Please select the SQL data folder:");
  if (chosen && OpenResourceFile.isOpen()) File_ReportOSError(OpenResourceFile.set(free, *chosen, database));
  return chosen;
}
