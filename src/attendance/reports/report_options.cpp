#include "attendance/reports/report_options.h"

#include "attendance/day_fields.h"

bool SortByGradeChoice = false;

namespace attendance {
namespace {
constexpr int LastGrade = 12, LastCode = 9;
constexpr int ComparisonMenu = 4400, EthnicityMenu = 4600;
constexpr ItemId sortByGrade = 1001;

void showItems(ItemId first, ItemId last, bool shown) {
  for (ItemId item = first; item <= last; ++item) DlgItem_Show(item, shown);
}
}  // namespace

void DaysAndGrades::putInOrder(const SchoolCalendar& calendar) {
  Days_PutInOrder(fromDay, toDay, calendar);
  GradeRange::putInOrder();
}

TallyOptions AttendanceReportOptions::tally() const {
  TallyOptions options{.days = days(), .ethnicChoice = ethnicChoice};
  if (!allCodes) options.codes = {{fromCounty, toCounty}, {fromTransport, toTransport}, {fromResident, toResident}};
  return options;
}

std::optional<AttendanceReportOptions> ReportByStudentDialog(std::string_view title, AlsoAsk also,
                                                             const SchoolCalendar& calendar) {
  using Options = AttendanceReportOptions;
  constexpr ItemId allCodes = 1001, fromDay = 1101, fromGrade = 1103, toGrade = 1104, fromCounty = 1105,
                   toResident = 1110, sortChoices = 2401, firstGradeLabel = 2501, lastGradeLabel = 2502,
                   firstCodeLabel = 2503, lastCodeLabel = 2508, sortBox = 2509, ethnicityLabel = 2512, ethnicity = 2703;
  const DlgScope dialog(145);
  Win_SetTitle(dialog, title);
  const int lastCounty = Options().toCounty;
  Fields<Options> fields(
      {Field_Day(fromDay, 2510, &Options::fromDay, calendar, 1),
       Field_Day(1102, 2511, &Options::toDay, calendar, calendar.today()),
       Field_Number(fromGrade, &Options::fromGrade, 0, LastGrade),
       Field_Number(toGrade, &Options::toGrade, 0, LastGrade), Field_Check(allCodes, &Options::allCodes),
       Field_Number(fromCounty, &Options::fromCounty, 0, lastCounty),
       Field_Number(1106, &Options::toCounty, 0, lastCounty), Field_Number(1107, &Options::fromTransport, 0, LastCode),
       Field_Number(1108, &Options::toTransport, 0, LastCode), Field_Number(1109, &Options::fromResident, 0, LastCode),
       Field_Number(toResident, &Options::toResident, 0, LastCode), Field_Radio(sortChoices, 3, &Options::sort),
       Field_Popup(ethnicity, EthnicityMenu, &Options::ethnicChoice)});
  Options options{{.toDay = calendar.today()}, SortByGradeChoice ? SortBy::Grade : SortBy::Name};
  const auto showCodes = [&] {
    showItems(firstCodeLabel, lastCodeLabel, !options.allCodes);
    showItems(fromCounty, toResident, !options.allCodes);
  };
  fields.Show(options);
  showCodes();
  for (const ItemId item : {firstGradeLabel, fromGrade, lastGradeLabel, toGrade, sortBox})
    DlgItem_Show(item, also == AlsoAsk::GradesAndSort);
  for (const ItemId item : {ethnicityLabel, ethnicity}) DlgItem_Show(item, also == AlsoAsk::Ethnicity);
  DlgItem_SelectText(fromDay);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    if (!fields.Accept(hit, options)) continue;
    if (hit == Cancel) return {};
    if (hit == OK) break;
    SortByGradeChoice = options.sort == SortBy::Grade;
    if (hit != allCodes) continue;
    showCodes();
    if (!options.allCodes) DlgItem_SelectText(fromCounty);
  }
  options.putInOrder(calendar);
  return options;
}

std::optional<AbsentTardyOptions> AbsentTardyCheckDialog(const SchoolCalendar& calendar) {
  using Options = AbsentTardyOptions;
  constexpr ItemId threshold = 1101, countLabel = 2501;
  const DlgScope dialog(148);
  Fields<Options> fields(
      {Field_Radio(2401, 2, &Options::kind), Field_Radio(2403, 3, &Options::excuse),
       Field_Popup(2701, ComparisonMenu, &Options::comparison), Field_Count(threshold, &Options::threshold),
       Field_Day(1102, 2502, &Options::fromDay, calendar, 1, Weekday::Whole),
       Field_Day(1103, 2503, &Options::toDay, calendar, calendar.today(), Weekday::Whole),
       Field_Number(1104, &Options::fromGrade, 0, LastGrade), Field_Number(1105, &Options::toGrade, 0, LastGrade)});
  Options options;
  options.toDay = calendar.today();
  fields.Show(options);
  DlgItem_SetCheck(sortByGrade, SortByGradeChoice);
  DlgItem_SelectText(threshold);
  Win_Show(dialog);
  for (;;) {
    const Plural plural = options.threshold > 1 || options.threshold == 0 ? Plural::Yes : Plural::No;
    DlgItem_SetText(countLabel, CountWords(options.kind, options.excuse, plural));
    const ItemId hit = Dlg_Modal();
    SortByGradeChoice = DlgItem_GetCheck(sortByGrade);
    if (!fields.Accept(hit, options)) continue;
    if (hit == Cancel) return {};
    if (hit == OK) break;
  }
  options.putInOrder(calendar);
  return options;
}

std::optional<int> ReportForADayDialog(const SchoolCalendar& calendar) {
  constexpr ItemId day = 1101;
  const DlgScope dialog(143);
  DaysAndGrades options{.fromDay = calendar.today()};
  Fields<DaysAndGrades> fields(
      {Field_Day(day, 2501, &DaysAndGrades::fromDay, calendar, calendar.today(), Weekday::Whole)});
  fields.Show(options);
  DlgItem_SetCheck(sortByGrade, SortByGradeChoice);
  DlgItem_SelectText(day);
  Win_Show(dialog);
  for (;;) {
    const ItemId hit = Dlg_Modal();
    SortByGradeChoice = DlgItem_GetCheck(sortByGrade);
    if (!fields.Accept(hit, options)) continue;
    if (hit == Cancel) return {};
    if (hit == OK) return options.fromDay;
  }
}

}  // namespace attendance
