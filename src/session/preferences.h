#pragma once
// What a workstation remembers from one day to the next, in one file per school year.
#include <array>
#include <cstdint>
#include <filesystem>
#include <optional>

#include "platform/alias_file.h"
#include "platform/basics.h"
#include "platform/dates.h"
#include "platform/text.h"
#include "sql/connection.h"

struct TestCodeSelection {
  std::uint8_t OnScreen = 0, OnTranscript = 0;
  FixedText<9> Code;
};
struct SpfProgram {
  std::uint8_t Selected = 0;
  FixedText<35> Name;
};
struct HealthHistoryCategory {
  std::int16_t RecordType = 0;
  FixedText<32> Name;
  std::uint8_t LeftRight = 0;
};

struct PreferencesRecord {
  // Grades and schedules
  std::int16_t MarkingSystem = 1;  // 1 quarters, 2 semesters, 3 trimesters, 4 six weeks
  std::int16_t GradingPeriod = 1, FormHeight = 3, LabelFormType = 1, ScheduleSort = 0, CourseSort = 0,
               TranscriptGradeCutoff = 0, TranscriptRecordsItem = 0, SchedTimeFrame = 1;
  std::uint8_t HonorRollPrintGpa = 1, ReportCardGpaCum = 1, ReportCardGpaTerm = 1, ReportCardGpaYear = 1,
               SummaryLabelsPrintAttendance = 1, ReportCardClassRank = 0, ReportCardHonorRoll = 0,
               ShowAllAvailableCourses = 0, SchedBalanceByGender = 0, SchedYearCoursesSamePeriod = 0,
               SchedConflictsInclude = 1, SchedQuartersBackToBack = 0, SchedTrimestersDifferentTerms = 0,
               HighStandardsIncludeRepeated = 0;
  std::array<std::uint8_t, 7> TranscriptInclude{};
  // Pictures, lists, labels
  std::int16_t PhotoVendor = 0;  // 0 none, 1 Lifetouch, 2 Herff Jones, 3 Jostens
  std::uint8_t ShowPictureWindow = 0, FileCardLabels = 0, FileCardPhoto = 0, ListsNumberItems = 0,
               MarssListsNumberItems = 0, MailingLabelSortByZip = 0, DisciplinePrintComments = 0;
  std::array<FixedText<63>, 6> LastSettings{};  // the saved list, label or form that was used last, by SettingsKind
  std::array<std::uint8_t, 10> AdvisorListItems{};
  std::int16_t LabelTopMargin = 531;  // thousandths of an inch + 1
  std::int16_t MailingLabelPrintChoice = 1;
  // Attendance drop folder
  std::int16_t DropFolderPollMinutes = 5;
  std::uint8_t DropFolderAutoRetrieve = 0;
  // Food service
  std::array<std::uint8_t, 6> MealsServedInclude{};
  std::int16_t LunchSelectBy = 0, LunchDays = 0, LowBalanceFormHeight = 0, BarcodeDataItem = 0, BarcodePointSize = 0,
               BarcodeFont1 = 0, BarcodeFont2 = 0;
  std::uint8_t LowBalanceIncludeInactive = 0, BarcodePrintSchool = 0, BarcodePrintId = 0, LetterNoBreakfastPrices = 0,
               LetterNoLunchPrices = 0;
  FixedText<60> HearingName, HearingStreet, HearingCityLine, EligibilityName;
  FixedText<30> HearingPhone, EligibilityPhone;
  // Test scores, state and vendor files
  std::uint8_t TestQuerySummary = 0, TestQueryStudentList = 0, TestScoreDisplay = 0, McccNotFixedPeriod = 0,
               WsnOmitLocalId = 0;
  std::int16_t McccAcademicYear = 0, McccCalendar = 0, CrfTerm = 0, CrfStudentIdKind = 0, CrfTeacherIdKind = 0,
               CrfLowGrade = 0, CrfHighGrade = 0, CrfRaceMode = 0, SpfTerm = 1, SpfStudentIdKind = 1, AimsWebIdKind = 1;
  std::array<std::int16_t, 7> AimsWebKindergartenCodes{};  // KA, KB, KC, KD, EC, HK, KG
  FixedText<50> AimsWebDistrict, AimsWebSchool, ReplyToAddress;
  std::array<TestCodeSelection, 2000> TestCodeSelections{};
  std::array<SpfProgram, 29> SpfPrograms{};
  std::array<HealthHistoryCategory, 30> HealthHistoryCategories{};
  // The program itself
  std::int16_t LastBuilding = 0;  // index in the building table
  FixedText<32> LastUserName;
  std::uint32_t LastUpdateCheck = 0;                     // a Seconds1904, which has four bytes in the file
  std::array<Point, 100> WindowGrowth{};                 // how far the user has enlarged each module window
  std::array<SqlConnectionParams, 20> SavedSqlLogins{};  // the most recent first; passwords are never written
};
extern PreferencesRecord Preferences;
extern AliasFile OpenResourceFile;  // the saved folders, in a file next to the preferences

bool OpenPreferences();   // without a usable file, sets the defaults; false: it can't be read
void ClosePreferences();  // writes them, unless they were never read or could not be read

// Where the district keeps files that belong to the open database. Asks once on each workstation; none: canceled.
std::optional<std::filesystem::path> DistrictDataFolder();
