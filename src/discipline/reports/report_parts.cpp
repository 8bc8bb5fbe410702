#include "discipline/reports/report_parts.h"

#include "session/session.h"
#include "session/student_index.h"

namespace discipline {
namespace {
constexpr ItemId fromField = 1102, toField = 1103;
constexpr int dateColumn = 6, labelColumn = 16, gap = 2;
enum Dates { AllDates = 1, FromTo };

std::vector<Field<DisciplinePeriod>> dayFields() {
  const DateRule rule{.year = CurrentSchoolYear, .rollOver = true};
  return {Field_Date(fromField, &DisciplinePeriod::from, rule), Field_Date(toField, &DisciplinePeriod::to, rule)};
}

ReportText label(const char* text, int column) { return {text, column, Align::Right}; }
ReportText value(std::string text, int column, Face face = Plain) {
  return {std::move(text), column + gap, Align::Left, face};
}
}  // namespace

PeriodItems::PeriodItems(ItemId all) : all_(all), days_(dayFields()) {
  Radio_Check(all_, AllDates);
  days_.Show(period_);
}

bool PeriodItems::accept(ItemId hit) {
  if (hit == all_ && Dlg_Event().what == DlgEvent::Hit) {
    period_ = {};
    days_.Replace(period_);
  } else if ((hit == fromField || hit == toField) && Dlg_Event().what == DlgEvent::Changed) {
    Radio_Check(all_, FromTo);
  } else if (hit == all_ + 1) {
    DlgItem_SelectText(fromField);
  }
  return days_.Accept(hit, period_);
}

std::optional<RecordsByStudent> LoadRecordsByStudent(const DisciplineQuery& query) {
  auto records = MemList_Follow() ? LoadDisciplineRecords(query) : std::nullopt;
  if (!records) return {};
  RecordsByStudent byStudent;
  for (DisciplineRec& record : *records) byStudent[record.StuRefNum].push_back(std::move(record));
  return byStudent;
}

void AddRecord(Report& report, const DisciplineRec& record, int number, const DisciplineCodeTables& codes,
               const RecordStyle& style) {
  report.together([&] {
    report.line({{std::to_string(number), NumberColumn, Align::Right},
                 {Date_ToText(record.DateAndTime), dateColumn},
                 value(Time_ToText(record.DateAndTime), labelColumn),
                 label("Violation:", ConsequenceColumn),
                 value(codes.violations[record.ViolationCode].str(), ConsequenceColumn, style.violation)});
    report.line({label("Location:", labelColumn), value(record.Locations.str(), labelColumn),
                 label("Consequence 1:", ConsequenceColumn),
                 value(codes.consequences[record.ConsequenceCode1].str(), ConsequenceColumn, style.consequence1)});
    report.line({label("Referred By:", labelColumn), value(record.ReportingPerson.str(), labelColumn),
                 label("Consequence 2:", ConsequenceColumn),
                 value(codes.consequences[record.ConsequenceCode2].str(), ConsequenceColumn, style.consequence2)});
    if (style.comments && !record.Comment1.empty())
      report.line({label("Comment 1:", labelColumn), value(record.Comment1, labelColumn)});
    if (style.comments && !record.Comment2.empty())
      report.line({label("Comment 2:", labelColumn), value(record.Comment2, labelColumn)});
  });
  report.gap();
}
}  // namespace discipline
