// Window: the file for the Department of Education: for each student a line of data, then removals, stays and courses.
#include <algorithm>
#include <cmath>
#include <map>

#include "attendance/attendance_tally.h"
#include "attendance/report_calendar.h"
#include "platform/dialogs.h"
#include "platform/progress.h"
#include "scheduling/section_texts.h"
#include "session/codes/iowa_codes.h"
#include "session/codes/language_codes.h"
#include "session/codes/state_course_codes.h"
#include "session/course_table.h"
#include "session/district_rules.h"
#include "session/student_index.h"
#include "staff/teachers_rooms.h"
#include "state/iowa/iowa_commands.h"
#include "state/iowa/submission/sri_checks.h"
#include "state/iowa/submission/student_record.h"

namespace iowa {
namespace {
using enum Pad;

// Removals

struct Removal : Student {
  const RemovalRecord& removal;
};

std::string weaponOf(const Removal& r) {
  const std::string text = WeaponType_IA().text(r.removal.WeaponType);
  return text.empty() || text[0] == ' ' ? "N" : text;
}

constexpr FileField<Removal> removalFields[] = {
    {1, 0, Cut, [](auto&) { return std::string("ES"); }},
    {2, 0, Cut, textOf<&Summary::GeneralStateID>},
    {3, 4, Zeros, numberOf<&General::BuildingNumber>},
    {4, 0, Cut, [](auto& r) { return r.removal.ID > 0 ? num(r.removal.ID) : ""; }},
    {5, 0, Cut, [](auto& r) { return letter(r.removal.Type, ' '); }},
    {6, 0, Cut, [](auto& r) { return letter(r.removal.Reason, ' '); }},
    {7, 0, Cut, [](auto& r) { return tenths(r.removal.LengthInDays); }},
    {8, 0, Cut, [](auto& r) { return longDate(r.removal.Date); }},
    {9, 0, Cut, weaponOf},
    {10, 0, Cut, [](auto& r) { return num(r.removal.IsUnsafeChoice); }},
};
constexpr FileLayout<Removal> removalLine{10, removalFields};
static_assert(sound(removalLine, Join::Tab));

// Stays

struct Stay : Student {
  const EnrollmentHistoryRecord& stay;
  MembershipDays days;
  int position;
};

bool leftBeforeTheYear(const Student& s) {
  return s.enrollment.size() == 1 && !s.summary->IsMember && GetLastMembershipDay(*s.attendance).code == 0 &&
         s.attendance->LastLocation > 0;
}

MembershipDays daysOf(const Student& s, const EnrollmentHistoryRecord& stay, const SchoolCalendar& calendar) {
  const int first = calendar.onOrAfter(stay.EntryDate);
  int last = s.endOfYearDay();
  if (const int exit = stay.ExitDate ? calendar.onOrBefore(stay.ExitDate) : 0)
    last = calendar.date(exit) > stay.ExitDate ? 0 : std::min(last, exit);
  if (first == 0 || last < first || leftBeforeTheYear(s)) return {};
  return ComputeReportAttendanceDays(*s.attendance, s.buildingIndex, GradeLevelIndex(*s.summary),
                                     {first - 1, last - 1});
}

std::string facilityOf(const Stay& r) {
  return IsLocationCodeLength_IA(r.stay.ServiceProviderOrFacility) ? r.stay.ServiceProviderOrFacility.str() : "";
}

constexpr std::size_t locationLength = 8;
constexpr FileField<Stay> stayFields[] = {
    {1, 0, Cut, [](auto&) { return std::string("EP"); }},
    {2, 0, Cut, textOf<&Summary::GeneralStateID>},
    {3, 4, Zeros, numberOf<&General::BuildingNumber>},
    {4, 0, Cut, [](auto& r) { return longDate(r.stay.EntryDate); }},
    {5, 0, Cut, [](auto& r) { return r.stay.EntryType.str(); }},
    {6, 0, Cut, [](auto& r) { return num(AdjustEntryCodeForBuilding(r.stay.EntryCode)); }},
    {7, 0, Cut, [](auto& r) { return CPIDualEnrollment_IA().text(r.stay.CpiDualEnrollment); }},
    {8, 0, Cut, [](auto& r) { return num(r.stay.JrSrRule); }},
    {9, 0, Cut, [](auto& r) { return Num_DecimalText(r.stay.FTE, 2); }},
    {10, 0, Cut, [](auto& r) { return num(std::lround(r.days.member)); }},
    {11, 0, Cut, [](auto& r) { return Fmt("%.1f", r.days.member - r.days.present); }},
    {12, 0, Cut, [](auto& r) { return num(r.days.absentUnexcused); }},
    {13, 4, Zeros, [](auto& r) { return num(r.stay.ResidentDistrict); }},
    {14, 2, Zeros, [](auto& r) { return num(r.stay.ResidentCounty); }},
    {15, 0, Cut, [](auto& r) { return PadLocationCode_IA(r.stay.AccountableDistrict, locationLength); }},
    {16, 0, Cut, [](auto& r) { return r.stay.NonPublicSchoolNumber.str(); }},
    {17, 0, Cut, [](auto& r) { return FosterCare_IA().text(r.stay.FosterCare); }},
    {18, 0, Cut, [](auto& r) { return LevelIToIII_IA().text(r.stay.IepLevel); }},
    {19, 0, Cut, facilityOf},
    {20, 0, Cut, [](auto& r) { return ServiceFacilityType_IA().text(r.stay.ServiceOrFacilityType); }},
    {21, 0, Cut, [](auto& r) { return longDate(r.stay.ExitDate); }},
    {22, 0, Cut, [](auto& r) { return r.stay.ExitCode ? num(r.stay.ExitCode) : ""; }},
    {23, 0, Cut, [](auto& r) { return ReceivingEdServices_IA().text(r.stay.ReceivedEducationalService); }},
    {24, 0, Cut, [](auto& r) { return DestinationCode_IA().text(r.stay.DestinationCode); }},
    {25, 0, Cut, [](auto& r) { return PadLocationCode_IA(r.stay.DestinationLocation, locationLength); }},
    {26, 0, Cut, [](auto& r) { return num(r.position); }},
};
constexpr FileLayout<Stay> stayLine{26, stayFields};
static_assert(sound(stayLine, Join::Tab));

// Courses

// What a section's line says, the same for every student.
struct Section {
  std::string name, number, origination, code, commonNumber, accreditation, section, beginsYear, teacher, institution,
      supplementalFte, delivery;
};
struct Course : Student {
  const Section& section;
};

// Each part of a year-long course has its share of the credit and its number: 01001G10012 becomes 01001G05022.
std::string FormatSplitCourseCode_IA(const NewCoursesStruct& course, TermType term) {
  const std::string code = course.ScedCode.str();
  if (!IsYearLongCourse(course) || code.size() != 11 || Num_FromText(code.substr(0, 1)) >= 5) return code;
  const bool byTrimesters = course.CourseTermType == Term::YrTri;
  const int parts = byTrimesters ? 3 : 2, part = term - (byTrimesters ? Term::Tri1 : Term::Sem1) + 1;
  return Fmt("%.6s%03d%d%c", code.c_str(), Num_FromText(code.substr(6, 3)) / parts,
             part >= 1 && part <= parts ? part : Num_FromText(code.substr(9, 1)), code.back());
}

Section describe(int number, int sectionNumber) {
  const NewCoursesStruct& course = allCourses[number];
  const CourseSectionRec& section = course.Sections[sectionNumber - 1];
  const auto& teachers = CurrentAdminInfo->TeacherDemographics;
  const std::string code = Str_TrimTrailing(FormatSplitCourseCode_IA(course, section.TermCode));
  return {.name = course.CourseName.str(),
          .number = IsYearLongCourse(course) ? FormatNumberWithLetter_IA(section.TermCode, number) : num(number),
          .origination = CourseOrigination_IA().text(ClampCourseOriginationIndex(course.CourseType)),
          .code = code.empty() ? "0" : code,
          .commonNumber = course.CommonCourseNumber.str(),
          .accreditation = AccreditationArea_IA().text(course.AccredProgramArea),
          .section = num(sectionNumber),
          .beginsYear = num(IsKindWithoutLetter_IA(section.TermCode)),
          .teacher = section.Teacher < teachers.size() ? teachers[section.Teacher].FileFolder.str() : "",
          .institution = FormatInstitutionProviding(number, sectionNumber),
          .supplementalFte = FormatSupplementalFte(number, sectionNumber),
          .delivery = FormatSectionDeliveryMethod(number, sectionNumber)};
}

std::string accreditationOf(const Course& c) {
  return District_IsAccredited(c.general->BuildingNumber) ? c.section.accreditation : "0";
}

template <std::string Section::*Column>
std::string ofSection(const Course& c) {
  return c.section.*Column;
}
constexpr FileField<Course> courseFields[] = {
    {1, 0, Cut, [](auto&) { return std::string("CR"); }},
    {2, 0, Cut, textOf<&Summary::GeneralStateID>},
    {3, 4, Zeros, numberOf<&General::BuildingNumber>},
    {4, 0, Cut, ofSection<&Section::name>},
    {5, 0, Cut, ofSection<&Section::number>},
    {6, 0, Cut, [](auto&) { return std::string("0"); }},
    {7, 0, Cut, ofSection<&Section::origination>},
    {8, 0, Cut, ofSection<&Section::code>},
    {9, 0, Cut, ofSection<&Section::commonNumber>},
    {10, 1, Cut, accreditationOf},
    {11, 0, Cut, ofSection<&Section::section>},
    {12, 0, Cut, ofSection<&Section::beginsYear>},
    {13, 0, Cut, ofSection<&Section::teacher>},
    {14, 0, Cut, ofSection<&Section::institution>},
    {15, 0, Cut, ofSection<&Section::supplementalFte>},
    {16, 0, Cut, ofSection<&Section::delivery>},
};
constexpr FileLayout<Course> courseLine{16, courseFields};
static_assert(sound(courseLine, Join::Tab));

class Schedules {
 public:
  bool load(const std::vector<Student>& students) {
    return withCoursesOfEachBuilding(students, [&](const std::vector<Student>& ofBuilding) {
      for (const Student& s : ofBuilding) add(s);
    });
  }
  const std::vector<const Section*>& of(const Student& s) { return taken_[s.slot]; }

 private:
  void add(const Student& s) {
    for (const ScheduleSlot& slot : s.grades->slots) {
      if (!isFiled(slot)) continue;
      const auto [place, isNew] = sections_.try_emplace({s.buildingIndex, slot.course, slot.section});
      if (isNew) place->second = describe(slot.course, slot.section);
      taken_[s.slot].push_back(&place->second);
    }
  }

  std::map<std::array<int, 3>, Section> sections_;  // by building, course and section
  std::unordered_map<int, std::vector<const Section*>> taken_;
};

// The run

// In order of StuRefNum. A district that has never had any scores has no such table.
bool loadScores(const std::vector<Student>& students, std::vector<TestScoreRec>& scores) {
  SqlErrorList e;
  if (std::ranges::none_of(students, isInKindergarten) || SqlSucceeded(SqlFetchAll_TestScores(e, scores)) ||
      SqlStateToErrorCode(e) == SqlCode::NoSuchTable)
    return true;
  DisplaySqlError("An error occurred reading test scores.", e);
  return false;
}

std::optional<FileWriter> makeFile(const std::vector<Student>& students, const SchoolCalendar& calendar) {
  Progress progress("Creating file for Dept of Education...", static_cast<int>(students.size()), true);
  Schedules schedules;
  std::vector<TestScoreRec> scores;
  if (!LoadAllTeachersAndRooms() || !LoadSpecialAttAllGrades() || !schedules.load(students) ||
      !loadScores(students, scores))
    return {};
  FileWriter file(Join::Tab);
  const Batch batch(file, {num(springYear()), "delimiter=0x09", Fmt("%04d0000", DistrictNumber), "", "020717"});
  for (int done = 0; const Student& s : students) {
    if (++done % 200 == 0 && !progress.Set(done)) return {};
    addStudentRecord(file, s, std::ranges::equal_range(scores, s.summary->StuRefNum, {}, &TestScoreRec::StuRefNum));
    for (const RemovalRecord& removal : s.removals) file.add(removalLine, {s, removal});
    for (int position = 0; const EnrollmentHistoryRecord& stay : s.enrollment)
      file.add(stayLine, {s, stay, daysOf(s, stay, calendar), position++});
    for (const Section* section : schedules.of(s)) file.add(courseLine, {s, *section});
  }
  batch.end();
  return file;
}

bool lacksCounty(const Student& s) {
  return std::ranges::count(s.enrollment, 0, &EnrollmentHistoryRecord::ResidentCounty) > 0;
}
constexpr Needed needed[] = {{"race", [](auto& s) { return !IsRaceSet(*s.contacts); }},
                             {"resident county", lacksCounty}};

std::string fileName() {
  const std::string building = GetStateBuildingCodeOfDistrict_IA();
  return building.empty() ? fileNameOfBuilding("S1") : Fmt("S1_%02d%s", springYear() % 100, building.c_str());
}

std::optional<Period> SPEEDEExpressFileDialog_IA() {
  constexpr ItemId endOfYearItem = 1061;
  const DlgScope dialog(245);
  Win_Show(dialog);
  const ItemId hit = Dlg_Modal();
  if (hit == Cancel) return {};
  return hit == endOfYearItem ? Period::EndOfYear : Period::DuringYear;
}

void CreateSRIExportFile_IA(Period period) {
  const std::vector<int> chosen = askStudents(Wanted::Reported);
  if (chosen.empty()) return;
  const auto calendar = LoadReportDayNames();
  if (!calendar) return;
  const auto run = loadStudents(Rows::All & ~Rows::Marss);
  if (!run || !passesChecks(*run, *calendar, period)) return;
  std::vector<Student> students = studentsAt(*run, chosen);
  std::erase_if(students, std::not_fn(&Student::hasBuilding));
  const auto file = makeFile(students, *calendar);
  if (!file) return;
  const auto path = AskOutputFile(fileName(), "Create file named:");
  if (!path || !file->save(*path, errorOpeningFile)) return;
  tellWhatIsMissing(students, needed);
  WarnOfUnknownLanguages(summariesOf(students), LanguageFiledAs::IsoCode);
  tellProcessed(file->lines() - 2, students.size());
}
}  // namespace
}  // namespace iowa

void CreateDeptOfEducationFile_IA() {
  if (!states::beginReport() || !states::updateEntryDates()) return;
  if (const auto period = iowa::SPEEDEExpressFileDialog_IA()) iowa::CreateSRIExportFile_IA(*period);
}
