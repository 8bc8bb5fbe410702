#include "state/minnesota/print/print_marss_data.h"

#include <algorithm>

#include "platform/fields.h"
#include "platform/private_file.h"
#include "reports/file_layout.h"
#include "reports/table_report.h"
#include "session/codes/student_codes.h"
#include "session/rights.h"
#include "session/school_calendar.h"
#include "session/school_data.h"
#include "session/student_index.h"
#include "state/minnesota/marss_values.h"
#include "state/student_heading.h"
#include "students/state_values.h"
#include "students/student_values.h"

namespace marss {
namespace {
enum class Data { General = 1, Status };
struct Options {
  Data data = Data::General;
  LineKind students = LineKind::Any;
  bool byGrade = false;
  bool operator==(const Options&) const = default;
};

struct Row : RunStudent {
  MarssStatusLine line{};  // for status data
};

struct Column {
  const char* inFile;
  const char* onPaper;  // null: it is not printed
  std::function<std::string(const Row&)> text;
  Align align = Align::Right;
  int chars = 1;  // at least
  const char* group = "";
};

std::string studentNumber(const Row& row) { return num(row.summary->StudentID); }
std::string fullName(const Row& row) { return FormatStudentName_Full(*row.summary); }

std::vector<Column> generalColumns() {
  const auto race = [](const char* inFile, const char* onPaper, std::size_t answer) {
    const auto text = [answer](const Row& row) { return yOrN(IsYesCode(row.contacts->*RaceAnswers[answer])); };
    return Column{inFile, onPaper, text, Align::Center, 1, "Race-Ethnicity"};
  };
  const auto lepStart = [](const Row& row) {
    return Fmt("%8s", Date_ToText(row.summary->LepPart ? row.summary->EllPlacementDate : 0).c_str());
  };
  return {
      {"QEL #", "QEL #", studentNumber},
      {"Student Name", "Student Name", fullName, Align::Left, 21},
      {"Grade", nullptr, [](auto& row) { return GradeCodeText(row.summary->Grade); }},
      {"MARSS #", "MARSS #", [](auto& row) { return row.summary->MarssAlternateID.str(); }, Align::Left, 14},
      {"Soc Sec #", nullptr, [](auto& row) { return ReadableSocialSecurity(*row.summary); }},
      race("Hispanic", "Hi", 0),
      race("AmIndianOrAlaskan", "In", 1),
      race("Asian", "As", 2),
      race("Black_AfrAmer", "Bl", 3),
      race("HawaiianPacIsland", "PI", 4),
      race("White", "Wh", 5),
      {"Race#", "#", [](auto& row) { return num(RaceOrWhite(*row.summary)); }, Align::Center, 1, "Race-Ethnicity"},
      {"Lang", "Lng", [](auto& row) { return num(Num_FromText(row.general->NativeLanguage)); }},
      {"Eco", "Eco", [](auto& row) { return MayRead(Right::Sensitive) ? num(row.general->MN_EconomicIndicator) : ""; }},
      {"Gft", "Gft", [](auto& row) { return yOrN(row.summary->IsGifted); }, Align::Center},
      {"LEP", "LEP", [](auto& row) { return yOrN(row.summary->LepPart); }, Align::Center},
      {"LEP start date", "LEP Start", lepStart},
      {"PSEO_Concurrent", "PSEO\nConcur", [](auto& row) { return yOrN(row.summary->IsPseoConcurrent); },
       Align::Center}};
}

std::vector<Column> statusColumns(const SchoolCalendar& calendar) {
  using Line = MarssStatusLine;
  const auto blanks = [](auto member, int width) {
    return [=](const Row& row) { return Fmt("%*d", width, row.line.*member); };
  };
  const auto zeros = [](auto member, int width) {
    return [=](const Row& row) { return Fmt("%0*d", width, row.line.*member); };
  };
  const auto tenths = [](auto member) { return [=](const Row& row) { return Num_DecimalText(row.line.*member, 1); }; };
  const auto date = [&calendar](auto member) {
    return [&calendar, member](const Row& row) {
      std::string text = Date_ToText(calendar.date(row.line.*member));
      std::erase(text, '/');
      return Fmt("%6s", text.c_str());
    };
  };
  return {{"QEL #", "QEL#", studentNumber},
          {"Student Name", "Student Name", fullName, Align::Left, 19},
          {"Start Date #", "#", blanks(&Line::StatusStartDate, 3), Align::Right, 1, "Start Date"},
          {"Start Date", "Date", date(&Line::StatusStartDate), Align::Right, 1, "Start Date"},
          {"Grade", "Grd", [](auto& row) { return gradeText(row.line); }},
          {"District", "Dist", zeros(&Line::ResidentDistrictNumber, 4)},
          {"Type", "Type", zeros(&Line::DistrictType, 2)},
          {"%", "%", blanks(&Line::PercentEnrolled, 3)},
          {"Aid", "Aid", zeros(&Line::StateAidCategory, 2)},
          {"Spc", "Spc", zeros(&Line::SpecialEdEvalStatus, 1)},
          {"LL", "LL", zeros(&Line::LastLocationOfAttendance, 2)},
          {"End", "End", zeros(&Line::StatusEndCode, 2)},
          {"End Date #", "#", blanks(&Line::StatusEndDate, 3), Align::Right, 1, "End Date"},
          {"End Date", "Date", date(&Line::StatusEndDate), Align::Right, 1, "End Date"},
          {"Attend", "Attend", tenths(&Line::DaysAttended)},
          {"Membership", "Mem", blanks(&Line::MembershipDays, 1)},
          {"PSEO", "PSEO", [](auto& row) { return yOrN(row.line.IsPSEOParticipation); }, Align::Center},
          {"PSEO Hours", "PSEO\nHr", blanks(&Line::PSEOHours, 4)},
          {"Homebound", "Hbd", [](auto& row) { return yOrN(row.line.IsHomeBound); }, Align::Center},
          {"Instr Setting", "SpEd\nSet", blanks(&Line::SpecialEdInstrSetting, 1)},
          {"SPC-SRV-HRS", "SpEd\nHr", tenths(&Line::SpecialEdServHours)},
          {"Title I", "TitleI", [](auto& row) { return yOrN(MarssLine_TitleI(row, row.line)); }, Align::Center},
          {"Trans Dist Num", nullptr, blanks(&Line::TransportingDistNum, 1)},
          {"Trans Dist Type", nullptr, blanks(&Line::TransportingDistType, 1)},
          {"Transportation Category", nullptr, blanks(&Line::TransportationCode, 1)},
          {"Primary Disability", nullptr, zeros(&Line::PrimaryDisability, 2)}};
}

std::vector<Row> chooseRows(const StudentRun& run, const Options& options) {
  std::vector<RunStudent> students = run.students(Who::Marss);
  std::ranges::stable_sort(students, options.byGrade ? CompareStudents_GradeName : CompareStudents_Name,
                           &RunStudent::slot);
  const auto isChosen = [&](const MarssStatusLine& line) { return isOfKind(line, options.students); };
  std::vector<Row> rows;
  for (const RunStudent& student : students) {
    if (options.data == Data::Status) {
      for (const MarssStatusLine& line : student.lines)
        if (isChosen(line)) rows.push_back({student, line});
    } else if (options.students == LineKind::Any || std::ranges::any_of(student.lines, isChosen)) {
      rows.push_back({student});
    }
  }
  return rows;
}

void PrintMarssData_WriteText(const std::vector<Column>& columns, const std::vector<Row>& rows) {
  std::vector<ListColumn<Row>> filed;
  for (const Column& column : columns) filed.push_back({column.inFile, 0, {}, column.text});
  const PrivateFiles privately;
  WriteTextFile(filed, rows, "MARSS TEXT output", "\r", ErrorCreatingTextFile);
}

void RunPrintMarssData(const Options& options) {
  if (MemList_CountInBuilding() == 0)
    return WarningBox("There are no students in the current building.  Unable to print this report.");
  const auto calendar = SchoolCalendar::load();
  const unsigned wanted = Rows::General | Rows::Marss | (options.data == Data::General ? Rows::Contacts : 0u);
  const auto run = calendar ? loadCurrentStudents(wanted) : std::nullopt;
  if (!run) return;
  const std::vector<Column> columns = options.data == Data::General ? generalColumns() : statusColumns(*calendar);
  const std::vector<Row> rows = chooseRows(*run, options);
  std::vector<ListColumn<Row>> printed;
  for (const Column& column : columns)
    if (column.onPaper)
      printed.push_back({column.onPaper, column.chars, column.align,
                         [&column](const Row& row) { return Str_Trim(column.text(row)); }, column.group});
  TableReport<Row> report(printed, {.name = "Print MARSS Data",
                                    .none = "There are no students with the requested criteria.",
                                    .textFile = [&] { PrintMarssData_WriteText(columns, rows); }});
  report.add(rows);
  report.preview();
}

bool PrintMarssDataDialog(Options& options) {
  const DlgScope dialog(325);
  Fields<Options> fields({Field_Radio(2401, 2, &Options::data), Field_Radio(2403, 6, &Options::students),
                          Field_Check(1001, &Options::byGrade)});
  fields.Show(options);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    fields.Accept(hit, options);
    if (hit == OK || hit == Cancel) return hit == OK;
  }
}
}  // namespace
}  // namespace marss

void PrintMarssDataCommand() {
  static bool sortsByGrade = false;  // as it was last time
  if (!MayRead(Right::StateReporting) || !ReadSysInfoSchoolData()) return;
  marss::Options options{.byGrade = sortsByGrade};
  const bool confirmed = marss::PrintMarssDataDialog(options);
  sortsByGrade = options.byGrade;
  if (confirmed) marss::RunPrintMarssData(options);
}
