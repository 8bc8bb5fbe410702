// Window: three lists of the data that South Dakota gets about students, on paper or in a text file.
#include <algorithm>

#include "attendance/reports/report_options.h"
#include "platform/ask_options.h"
#include "platform/private_file.h"
#include "reports/table_report.h"
#include "session/codes/south_dakota_codes.h"
#include "session/rights.h"
#include "session/student_index.h"
#include "state/south_dakota/sims_data.h"
#include "state/student_heading.h"
#include "students/student_values.h"

namespace sims {
namespace {
struct Options {
  enum Data { GeneralData = 1, StatusData, SpecialEducationData } data = GeneralData;
  enum Students { Everyone = 1, Nonresidents, SpecialEducation } students = Everyone;
  bool byGrade = SortByGradeChoice;
  bool operator==(const Options&) const = default;
};

struct Row : SimsStudent {
  std::string startDate;
  Seconds1904 endDate;
};
using Columns = std::vector<ListColumn<Row>>;
using Text = std::string (*)(const Row&);

bool isListed(const SimsStudent& s, const Options& options) {
  if (!s.status) return options.students == Options::Everyone && options.data != Options::StatusData;
  if (options.students == Options::Nonresidents)
    return s.general->ResidentDistrict != Num_FromText(StateDistrictNumberText);
  return options.students == Options::Everyone || s.general->MN_SpecialEdEvalSetting != 0;
}

constexpr Text number = numberOf<&Summary::StudentID>, simsNumber = textOf<&Summary::MarssAlternateID>,
               socialSecurity = [](auto&s) { return ReadableSocialSecurity(*s.summary); },
               county = numberOf<&Summary::County>, lep = yOrNOf<&Summary::LepPart>,
               graduateStatus = codeOf<&General::IA_GradFollowupLocation, GraduateStatus_SD>,
               enrollmentStatus = codeOf<&General::SD_EnrollmentStatus, EnrollmentStatus_SD>,
               category = codeOf<&General::MN_SpecialEdEvalSetting, SpEdCategory_SD>,
               disability = codeOf<&Summary::PrimaryDisability, PrimaryDisability_SD>,
               programType = codeOf<&General::SD_InstPgmType, InstructionalProgram_SD>;
constexpr Text multipleDisabilities[] = {codeOf<&General::SD_MultipleDisability1, MultipleDisability_SD>,
                                         codeOf<&General::SD_MultipleDisability2, MultipleDisability_SD>,
                                         codeOf<&General::SD_MultipleDisability3, MultipleDisability_SD>,
                                         codeOf<&General::SD_MultipleDisability4, MultipleDisability_SD>,
                                         codeOf<&General::SD_MultipleDisability5, MultipleDisability_SD>};

std::string name(const Row& s) { return FormatStudentName_Full(*s.summary); }
std::string printedName(const Row& s) { return name(s).substr(0, 22); }
std::string meals(const Row& s) {
  if (!MayRead(Right::Sensitive)) return "";
  const int code = s.general->MN_EconomicIndicator;
  return code == 1 ? "F" : code == 2 ? "R" : " ";
}
template <Text Value>
std::string orDash(const Row& s) {
  return Value(s) == " " ? "-" : Value(s);
}
std::string startDate(const Row& s) { return Fmt("%-8s", s.startDate.c_str()); }
std::string resident(const Row& s) { return Fmt("%05d", s.general->ResidentDistrict); }
std::string attending(const Row& s) { return Fmt("%05d", s.general->AttendingDistrict); }
std::string percent(const Row& s) { return Fmt("%3d", s.status->PercentEnrolled); }
std::string exitCode(const Row& s) { return s.status->StatusEndCode ? Fmt("%02d", s.status->StatusEndCode) : "N "; }
std::string endDay(const Row& s) { return Fmt("%3d", s.status->StatusEndDate); }
std::string endDate(const Row& s) { return Fmt("%-8s", Date_ToText(s.endDate).c_str()); }
std::string attended(const Row& s) { return tenths(s.status->DaysAttended); }
std::string membership(const Row& s) { return tenths(s.status->MembershipDays); }

struct Service {
  const char* title;
  std::int16_t General::*hours;  // in tenths; null: the service has a letter
  Text letter = nullptr;
};
constexpr Service services[] = {{"Occupational Therapy", &General::SD_OccupationalTherapy},
                                {"Physical Therapy", &General::SD_PhysicalTherapy},
                                {"Psychological Services", &General::SD_PsychologicalTherapy},
                                {"Counseling Services", &General::SD_CounselingServices},
                                {"Social Work Services", &General::SD_SocialWorkServices},
                                {"Audiological Services", &General::SD_AudiologicalServices},
                                {"Recreational Therapy", &General::SD_RecreationalTherapy},
                                {"School Health Services", &General::SD_SchoolHealthServices},
                                {"Speech/Language Therapy", &General::SD_SpeechLanguageTherapy},
                                {"Transportation", nullptr, [](auto& s) { return transportationOf(s); }},
                                {"Other Therapy Services", &General::SD_OtherTherapyServices},
                                {"Assistive Technology Services", nullptr, yOrNOf<&General::SD_AssistedTechServices>},
                                {"Orientation and Mobility Services", &General::SD_OrientationAndMobility}};

std::string printedService(const Row& s, const Service& service) {
  return service.hours ? Fmt("%s:  %04.1f  Hrs/Wk", service.title, s.general->*service.hours / 10.0)
                       : Fmt("%s:  %s", service.title, service.letter(s).c_str());
}

// Prints them below the student's line, in two columns.
void addServices(Report& report, const Row& s) {
  constexpr int left = 33, right = 68, multipleDisability = 6;
  constexpr std::size_t lines = (std::size(services) + 1) / 2;
  for (std::size_t n = 0; n < lines; ++n)
    report.line({ReportText{printedService(s, services[n]), left},
                 ReportText{n + lines < std::size(services) ? printedService(s, services[n + lines]) : "", right}});
  if (s.summary->PrimaryDisability == multipleDisability) {
    std::string line = "Mult:";
    for (int n = 1; const Text text : multipleDisabilities) line += Fmt("   Dis%d:%s", n++, text(s).c_str());
    report.line({line, left});
  }
  report.gap();
}

std::string specialEducation(const Row& s) {
  return Fmt("Category: %s     Disability: %s     Instructional Program Type: %s", category(s).c_str(),
             disability(s).c_str(), programType(s).c_str());
}

Columns specialEducationFile() {
  Columns columns{{"QEL #", 0, {}, number},
                  {"Student Name", 0, {}, name},
                  {"Category", 0, {}, category},
                  {"Primary Disability", 0, {}, disability}};
  for (int n = 1; const Text text : multipleDisabilities)
    columns.push_back({Fmt("Multiple Disability %d", n++), 0, {}, text});
  columns.push_back({"Instructional Program Type", 0, {}, programType});
  for (const Service& service : services)
    columns.push_back({service.title, 0, {}, [service](const Row& s) {
                         return service.hours ? Fmt("%4.1f", s.general->*service.hours / 10.0) : service.letter(s);
                       }});
  return columns;
}

struct List {
  const char* name;
  Columns printed, filed;
};

List listOf(Options::Data data) {
  using enum Align;
  if (data == Options::GeneralData)
    return {"SD SIMS General Info",
            {{"QEL #", 8, Right, number},
             {"Student Name", 22, Left, printedName},
             {"SIMS #", 14, Left, simsNumber},
             {"Soc Sec #", 10, Left, socialSecurity},
             {"Race", 5, Left, raceOf},
             {"Cnty", 5, Right, county},
             {"LEP", 4, Center, lep},
             {"Lng", 4, Left, [](auto& s) { return s.summary->LepPart ? SIMSLanguageCode_SD(s) : ""; }},
             {"Meals", 6, Center, orDash<meals>},
             {"Grad\nStatus", 6, Center, graduateStatus},
             {"Enroll\nStatus", 6, Center, orDash<enrollmentStatus>}},
            {{"QEL #", 0, {}, number},
             {"Student Name", 0, {}, name},
             {"SIMS #", 0, {}, simsNumber},
             {"Soc Sec #", 0, {}, socialSecurity},
             {"Race", 0, {}, raceOf},
             {"County", 0, {}, county},
             {"LEP Status", 0, {}, lep},
             {"LEP Language", 0, {}, SIMSLanguageCode_SD},
             {"Meals", 0, {}, meals},
             {"Graduate Status", 0, {}, graduateStatus},
             {"Enrollment Status", 0, {}, enrollmentStatus}}};
  if (data == Options::StatusData)
    return {"SD SIMS Status Info",
            {{"QEL#", 8, Right, number},
             {"Student Name", 22, Left, printedName},
             {"Start Date", 10, Left, startDate},
             {"Res Dist", 8, Left, resident},
             {"Att Dist", 8, Left, attending},
             {"%", 4, Right, percent},
             {"Exit", 5, Center, exitCode},
             {"End Date", 13, Left, [](auto& s) { return endDay(s) + "  " + endDate(s); }},
             {"Attend", 7, Right, attended},
             {"Mem", 7, Right, membership}},
            {{"QEL #", 0, {}, number},
             {"Student Name", 0, {}, name},
             {"Start Date", 0, {}, startDate},
             {"Resident Dist", 0, {}, resident},
             {"Attending Dist", 0, {}, attending},
             {"%", 0, {}, percent},
             {"End", 0, {}, exitCode},
             {"End Date #", 0, {}, endDay},
             {"End Date", 0, {}, endDate},
             {"Attend", 0, {}, attended},
             {"Membership", 0, {}, membership}}};
  return {"SD SIMS Special Ed Info",
          {{"QEL#", 8, Right, number},
           {"Student Name", 23, Left, printedName},
           {"Special Education information", 0, Left, specialEducation}},
          specialEducationFile()};
}

void PrintSIMSDataRun_SD(const Options& options) {
  const PrivateFiles privately;
  const auto calendar = SchoolCalendar::load();
  const auto run = calendar ? loadStudents(Rows::General) : std::nullopt;
  const auto statuses = run ? loadStatuses() : std::nullopt;
  if (!statuses) return;
  std::vector<Row> rows;
  for (const SimsStudent& s : reportedStudents(*run, *statuses))
    if (isListed(s, options))
      rows.push_back(
          {s, startDateOf(*s.general, s.status, *calendar), s.status ? calendar->date(s.status->StatusEndDate) : 0});
  std::ranges::sort(rows, options.byGrade ? CompareStudents_GradeName : CompareStudents_Name, &Row::slot);

  const List list = listOf(options.data);
  const auto writeFile = [&] {
    std::ranges::sort(rows, CompareStudents_Name, &Row::slot);
    WriteTextFile(list.filed, rows, list.name, "\r", ErrorCreatingTextFile);
  };
  TableReport<Row> report(
      list.printed, {.name = list.name, .none = "No students matched the selection criteria.", .textFile = writeFile});
  for (const Row& row : rows)
    report.together([&] {
      report.add(row);
      if (options.data == Options::SpecialEducationData) addServices(report, row);
    });
  report.preview();
}
}  // namespace
}  // namespace sims

void PrintSIMSDataCommand_SD() {
  using sims::Options;
  Options options;
  if (!states::beginReport() ||
      !Dlg_AskOptions<Options>(DlgScope(247),
                               {Field_Radio(2401, 3, &Options::data), Field_Radio(2404, 3, &Options::students),
                                Field_Check(1001, &Options::byGrade)},
                               options))
    return;
  SortByGradeChoice = options.byGrade;
  if (!MemList_CountInBuilding())
    return WarningBox("There are no students in the current building.  Unable to print this report.");
  sims::PrintSIMSDataRun_SD(options);
}
