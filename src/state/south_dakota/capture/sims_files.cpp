// Window: the school file and the student file that South Dakota collects three times a year.
#include <algorithm>
#include <set>

#include "attendance/special_days.h"
#include "platform/alerts.h"
#include "platform/private_file.h"
#include "platform/progress.h"
#include "reports/table_report.h"
#include "session/codes/language_codes.h"
#include "session/codes/south_dakota_codes.h"
#include "session/title_one.h"
#include "state/south_dakota/capture/sims_schools.h"
#include "state/south_dakota/sims_data.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace sims {
namespace {
using enum Pad;

std::string periodLetter(Capture capture) { return {"FDS"[static_cast<int>(capture)]}; }

struct SchoolLine : School {
  Capture capture;
  const SchoolDataRecord& data = CurrentAdminInfo->SchoolData;
};

std::string scheduleLetter(const SchoolLine& s) {
  const int schedule = kindergartenSchedule(s.data);
  return {"HFOY"[schedule >= 1 && schedule <= 4 ? schedule - 1 : 0]};
}

constexpr FileField<SchoolLine> schoolFields[] = {
    {1, 0, Cut, [](auto& s) { return periodLetter(s.capture); }},
    {2, 4, Right, [](auto&) { return num(springYear()); }},
    {3, 5, Right, [](auto&) { return StateDistrictNumberText; }},
    {4, 2, Zeros, [](auto& s) { return num(s.number); }},
    {5, 0, Cut, [](auto& s) { return s.span; }},
    {6, 0, Cut, scheduleLetter},
    {7, 3, Zeros, [](auto& s) { return num(kindergartenDays(s.data)); }},
    {8, 3, Zeros, [](auto& s) { return num(otherDays(s.data)); }},
    {9, 2, Zeros, [](auto& s) { return num(nonInstructionalDays(s.data)); }},
};
constexpr FileLayout<SchoolLine> schoolLine{9, schoolFields};
static_assert(sound(schoolLine, Join::Comma));

struct StudentLine : SimsStudent {
  Capture capture;
  int schoolNumber;
  std::string startDate;
  Seconds1904 endDate;
};

std::string withCentury(const std::string& date) {  // "08/23/17" becomes 20170823; anything else is left blank
  if (date.size() != 8) return "";
  return (date[6] >= '7' && date[6] <= '9' ? "19" : "20") + date.substr(6, 2) + date.substr(0, 2) + date.substr(3, 2);
}

std::string birthDate(const StudentLine& s) {
  return Fmt("%04d%02d%02d", s.summary->BirthYear, s.summary->BirthMonth, s.summary->BirthDate);
}

std::string socialSecurity(const StudentLine& s) {
  const std::string number = s.summary->SocialSecurityNumber.str();
  return number.size() == 9 ? number : "";
}

std::string titleOne(const StudentLine& s) {
  const TitleOneFlags flags = Stu_StateReportingFlags(*s.summary, *s.general);
  return yOrN(flags.reading || flags.math);
}

constexpr int freeMeals = 1, reducedMeals = 2, notTransported = 3;
constexpr FileField<StudentLine> studentFields[] = {
    {1, 0, Cut, [](auto& s) { return periodLetter(s.capture); }},
    {2, 4, Right, [](auto&) { return num(springYear()); }},
    {3, 5, Right, [](auto&) { return StateDistrictNumberText; }},
    {4, 2, Zeros, [](auto& s) { return num(s.schoolNumber); }},
    {5, 15, Cut, textOf<&Summary::FirstName>},
    {6, 1, Cut, textOf<&Summary::MiddleName>},
    {7, 25, Cut, textOf<&Summary::LastName>},
    {8, 0, Cut, birthDate},
    {9, 0, Cut, sexOf},
    {10, 2, Left, [](auto& s) { return raceOf(s); }},
    {11, 0, Cut, textOf<&Summary::MarssAlternateID>},
    {12, 0, Cut, socialSecurity},
    {13, 0, Cut, [](auto& s) { return yOrN(s.general->MN_EconomicIndicator == freeMeals); }},
    {14, 0, Cut, [](auto& s) { return yOrN(s.general->MN_EconomicIndicator == reducedMeals); }},
    {15, 2, Zeros, [](auto& s) { return s.summary->Grade ? num(s.summary->Grade) : "KG"; }},
    {16, 5, Zeros, numberOf<&General::ResidentDistrict>},
    {17, 5, Zeros, numberOf<&General::AttendingDistrict>},
    {18, 8, Left, [](auto& s) { return withCentury(s.startDate); }},
    {19, 8, Left, [](auto& s) { return withCentury(Date_ToText(s.endDate)); }},
    {20, 3, Zeros, [](auto& s) { return num(s.status->PercentEnrolled); }},
    {21, 2, Left, [](auto& s) { return s.status->StatusEndCode ? Fmt("%02d", s.status->StatusEndCode) : ""; }},
    {22, 2, Zeros, numberOf<&Summary::County>},
    {23, 3, Zeros, [](auto& s) { return num(s.status->MembershipDays / 10); }},
    {24, 5, Zeros, [](auto& s) { return tenths(s.status->DaysAttended); }},
    {25, 0, Cut, yOrNOf<&Summary::LepPart>},
    {26, 0, Cut, [](auto& s) { return SIMSLanguageCode_SD(s); }},
    {27, 4, Left, codeOf<&General::MN_SpecialEdEvalSetting, SpEdCategory_SD>},
    {28, 4, Zeros, tenthsOf<&General::SD_OccupationalTherapy>},
    {29, 4, Zeros, tenthsOf<&General::SD_PhysicalTherapy>},
    {30, 4, Zeros, tenthsOf<&General::SD_PsychologicalTherapy>},
    {31, 4, Zeros, tenthsOf<&General::SD_CounselingServices>},
    {32, 4, Zeros, tenthsOf<&General::SD_SocialWorkServices>},
    {33, 4, Zeros, tenthsOf<&General::SD_AudiologicalServices>},
    {34, 4, Zeros, tenthsOf<&General::SD_RecreationalTherapy>},
    {35, 4, Zeros, tenthsOf<&General::SD_SchoolHealthServices>},
    {36, 4, Zeros, tenthsOf<&General::SD_SpeechLanguageTherapy>},
    {37, 0, Cut, [](auto& s) { return transportationOf(s); }},
    {38, 4, Zeros, tenthsOf<&General::SD_OtherTherapyServices>},
    {39, 0, Cut, yOrNOf<&General::SD_AssistedTechServices>},
    {40, 4, Zeros, tenthsOf<&General::SD_OrientationAndMobility>},
    {41, 1, Left, codeOf<&General::SD_InstPgmType, InstructionalProgram_SD>},
    {42, 4, Left, codeOf<&Summary::PrimaryDisability, PrimaryDisability_SD>},
    {43, 2, Left, codeOf<&General::IA_GradFollowupLocation, GraduateStatus_SD>},
    {44, 1, Left, codeOf<&General::SD_EnrollmentStatus, EnrollmentStatus_SD>},
    {45, 4, Left, codeOf<&General::SD_MultipleDisability1, MultipleDisability_SD>},
    {46, 4, Left, codeOf<&General::SD_MultipleDisability2, MultipleDisability_SD>},
    {47, 4, Left, codeOf<&General::SD_MultipleDisability3, MultipleDisability_SD>},
    {48, 4, Left, codeOf<&General::SD_MultipleDisability4, MultipleDisability_SD>},
    {49, 4, Left, codeOf<&General::SD_MultipleDisability5, MultipleDisability_SD>},
    {54, 0, Cut, yOrNOf<&Personal::Migrant>},
    {55, 0, Cut, [](auto&) { return yOrN(false); }},
    {56, 0, Cut, [](auto&) { return yOrN(false); }},
    {57, 0, Cut, titleOne},
    {58, 0, Cut, [](auto&) { return std::string("01"); }},
    {59, 2, Zeros, [](auto& s) { return num(s.summary->Transported ? s.summary->Transported : notTransported); }},
};
constexpr FileLayout<StudentLine> studentLine{59, studentFields};
static_assert(sound(studentLine, Join::Comma));

struct Files {
  FileWriter schools{Join::Comma, "\r"}, students{Join::Comma, "\r"};
};

std::optional<Files> makeFiles(const std::vector<SimsStudent>& students, Capture capture,
                               const SchoolCalendar& calendar) {
  const Progress progress("Creating SD SIMS files...", 1);
  const Schools schools(summariesOf(students));
  Files files;
  std::set<int> attended;
  for (const SimsStudent& s : students) {
    const int endDay = s.status->StatusEndDate, school = schools.numberOf(*s.summary);
    if (endDay >= 1 && endDay <= SchoolDayCount && !calendar.date(endDay)) {
      tellDayWithoutDate(s, endDay);
      return {};
    }
    attended.insert(school);
    files.students.add(studentLine,
                       {s, capture, school, startDateOf(*s.general, s.status, calendar), calendar.date(endDay)});
  }
  for (const School& school : schools.all())
    if (attended.contains(school.number)) files.schools.add(schoolLine, {school, capture});
  return files;
}

std::string figuresOf(const SimsRow& status, const SchoolCalendar& calendar) {
  const std::string exit =
      status.StatusEndDate ? "left " + Date_ToText(calendar.date(status.StatusEndDate)) : "no exit";
  return Fmt("%s, %s of %s days", exit.c_str(), tenths(status.DaysAttended).c_str(),
             tenths(status.MembershipDays).c_str());
}

std::string mealsText(int code) { return code == freeMeals ? "free" : code == reducedMeals ? "reduced" : "full price"; }

using Faults = std::vector<std::string>;
void addTo(Faults& faults, const SimsStudent& s, const std::string& fault) {
  faults.push_back(Fmt("%9d %s", s.summary->StudentID, fault.c_str()));
}

// Lists where the filed figures differ from the attendance as it is now.
void checkFigures(Faults& faults, const SimsStudent& s, Capture capture, const SchoolCalendar& calendar) {
  const auto calculated = calculate(s, capture);
  if (calculated && figuresOf(*calculated, calendar) != figuresOf(*s.status, calendar))
    addTo(faults, s,
          Fmt("Filed: %s. Attendance: %s.", figuresOf(*s.status, calendar).c_str(),
              figuresOf(*calculated, calendar).c_str()));
}

// Lists what differs in other windows, such as Edit Student Data or food service.
void checkData(Faults& faults, const SimsStudent& s, const SchoolCalendar& calendar) {
  const auto add = [&](const std::string& fault) { addTo(faults, s, fault); };
  std::vector<std::string> entries;
  for (const DayRange stay : FindEnrollmentSpans(*s.attendance, {}))
    entries.push_back(Date_ToText(calendar.date(stay.first + 1)));
  const std::string start = startDateOf(*s.general, s.status, calendar);
  if (!entries.empty() && !std::ranges::count(entries, start))
    add(Fmt("Start date is %s; in attendance a member from %s.", start.empty() ? "missing" : start.c_str(),
            entries.front().c_str()));

  const int race = FormerRace(*s.summary, *s.contacts);
  if (race && race != RaceOrWhite(*s.summary))
    add(Fmt("Race is %s; in Edit > Edit Student Data it is %s.", raceOf(s).c_str(), Race_SD().text(race).c_str()));
  const char lunch = s.lunch->LunchStatus;
  const int meals = lunch == 'F' ? freeMeals : lunch == 'R' ? reducedMeals : 0, filed = s.general->MN_EconomicIndicator;
  if (mealsText(meals) != mealsText(filed))
    add(Fmt("Meals are %s; in food service they are %s.", mealsText(filed).c_str(), mealsText(meals).c_str()));
  if (s.general->IsSpecialEducation && !s.general->MN_SpecialEdEvalSetting)
    add("Special education has no category; in Edit > Edit Student Data it is ticked.");
  if (s.summary->LepPart && LanguageLettersOfStudent(*s.summary).empty())
    add("Language is missing; in Edit > Edit Student Data ELL/LEP is ticked.");
}

void CheckSIMSValidity_SD(const std::vector<SimsStudent>& students, Capture capture, const SchoolCalendar& calendar) {
  Report report({.name = "SD SIMS Validity Check", .titles = {"Date : " + TodayDateText()}});
  report.line("Validity check of school data:");
  report.line("Students counted.");
  report.gap(2);
  report.line("Validity check of student data:");
  if (students.empty()) WarningBox("No students were found to be included in SDSIMS reporting.");
  std::vector<const Summary*> byId = summariesOf(students);
  std::ranges::sort(byId, {}, [](const Summary* s) { return std::pair(s->MarssAlternateID, s->StudentID); });
  Faults faults;
  for (const Summary* s : byId)
    if (s->BirthYear == 1900 || BirthDateText(*s).empty())
      faults.push_back(Fmt("    Student %d : Birth date is missing.", s->StudentID));
  for (const SimsStudent& s : students) {
    if (s.status->DaysAttended / 10 > s.status->MembershipDays / 10)
      faults.push_back(
          Fmt("%9d Attendance days cannot exceed membership days or instructional days.", s.summary->StudentID));
    checkData(faults, s, calendar);
  }
  for (const SimsStudent& s : students) checkFigures(faults, s, capture, calendar);  // last: they may list everybody
  if (faults.empty()) faults.push_back("    No problems were found.");
  for (const std::string& fault : faults) report.line(fault);
  report.preview();
}

constexpr int white = 5;  // the default race
constexpr Needed needed[] = {
    {"county", [](auto& s) { return s.summary->County == 0; }},
    {"race", [](auto& s) { return RaceOrWhite(*s.summary) == white && !IsRaceSet(*s.contacts); }}};

bool SIMSCaptureDateInYear_SD(Seconds1904 date) {
  const auto firstOfJuly = [](int year) { return Date_RecordToSeconds({static_cast<std::int16_t>(year), 7, 1}); };
  return date >= firstOfJuly(CurrentSchoolYear) && date <= firstOfJuly(springYear());
}
}  // namespace
}  // namespace sims

void CreateSIMSFiles_SD(Capture capture) {
  const PrivateFiles privately;
  using namespace sims;
  constexpr std::string_view failure = "Error opening file.";
  const auto calendar = beginReport() && LoadSpecialAttAllGrades() ? SchoolCalendar::load() : std::nullopt;
  if (!calendar) return;
  if (!SIMSCaptureDateInYear_SD(calendar->date(CaptureDayOfPeriod_SD(CurrentAdminInfo->SchoolData, capture))))
    return askForCaptureDay(capture);
  const auto run = loadStudents(Rows::General | Rows::Contacts | Rows::Attendance | Rows::Lunch);
  const auto statuses = run ? loadStatuses() : std::nullopt;
  if (!statuses) return;
  const std::vector<SimsStudent> students = reportedStudents(*run, *statuses);
  if (!std::ranges::all_of(students, [](auto& s) { return s.status.has_value(); }))
    return WarningBox("Please use 'Set-up student data' under the 'Data' menu first before capturing files.");
  const auto files = makeFiles(students, capture, *calendar);
  if (!files) return;
  CheckSIMSValidity_SD(students, capture, *calendar);
  if (const auto path = AskOutputFile("School.txt", "Create SD SIMS School file named:"))
    if (!files->schools.save(*path, failure)) return;
  const auto path = AskOutputFile("Student.txt", "Create SD SIMS Student file named:");
  if (!path || !files->students.save(*path, failure)) return;
  tellWhatIsMissing({students.begin(), students.end()}, needed);
  WarningBox(Fmt("Records for %zu students were processed.", students.size()));
}
