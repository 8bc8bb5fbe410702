#include "forms/card_items.h"

#include "attendance/attendance_tally.h"
#include "forms/form_values.h"
#include "grades/report_cards/ending_days.h"
#include "platform/alerts.h"
#include "standards/sb_definitions.h"
#include "standards/sb_results.h"

namespace forms {
namespace {
// None: the term has not ended, or its ending day or one before it was never entered.
std::optional<DayRange> daysOf(const CardValues& card, TermType term) {
  const auto endingDay = [&](TermType period) { return EndingDayOfTerm(card.endingDays, period); };
  if (term == Term::Year && endingDay(card.term)) return DayRange{0, endingDay(card.term) - 1};
  if (!IsGradingPeriod(term) || !TermEndsBy(card.term, term)) return {};
  return BuildAttendanceSpans(card.endingDays, term).back().days;
}

const SBResult* latestResult(const CardValues& card, const SBItemReference& sb) {
  return LatestSBResult(card.results, {sb, sb.isStandard, sb.term, CurrentSchoolYear % 100});
}
}  // namespace

TermType TermTypeOfShortName(std::string_view name) {
  for (TermType term = Term::Year; term <= Term::Hex6; ++term)
    if (name == TermShortNames[static_cast<std::size_t>(term)]) return term;
  return Term::None;
}

std::string NextTermCode(std::string_view name) {
  const TermType term = TermTypeOfShortName(name);
  if (term == Term::None || term == Term::Year) return std::string(name);
  const bool last = TermEndsBy(term, Term::Year);
  return TermShortNames[static_cast<std::size_t>(last ? Term::Year : term + 1)];
}

std::string AttendanceLabel(const FormItem& item) {
  return item.attendance.term.empty() ? "Any" : item.attendance.term.str();
}
std::string ResultLabel(const FormItem& item) { return item.sb.term.empty() ? "Any" : item.sb.term.str(); }
std::string CommentLabel(const FormItem& item) {
  return item.sb.term.empty() ? "Any term Comment" : item.sb.term.str() + "Comment";
}

std::string ResultOwner(const Form& form, const FormItem& item) {
  if (!form.definitions) return "";
  const SBDefinition* area = form.definitions->find(SBKind::SubjectArea, item.sb);
  const SBDefinition* own = form.definitions->find(item.sb.isStandard ? SBKind::Standard : SBKind::Benchmark, item.sb);
  return (area ? area->text.str() : "??") + ": " + (own ? own->text.str() : "??");
}

std::string AttendanceCounted(const Form&, const FormItem& item) {
  const auto& [figure, type, term] = item.attendance;
  const bool ofOneType = (figure == 'A' || figure == 'T') && (type == 'E' || type == 'U');
  return std::string(AttendanceFigureName(figure)) + (!ofOneType ? "" : type == 'E' ? ", Excused" : ", Unexcused");
}

bool StepAttendance(const Form&, FormItem& copy, bool right) {
  AttendanceCriteria& counted = copy.attendance;
  if (right) {
    counted.term = NextTermCode(counted.term);
  } else if (counted.figure == 'P') {
    counted.figure = 'A';
    counted.type = 'B';
  } else {
    counted.figure = counted.figure == 'A' ? 'T' : 'P';
  }
  return true;
}

bool ReadCardEndingDays(EndingDayNumbers& days) {
  if (ReadEndingDays(days)) return true;
  WarningBox("An error occurred reading the term ending day numbers.");
  return false;
}

void WarnOfMissingEndingDays(const Form& form, const CardValues& card) {
  const auto isAttendance = [&](const FormItem& item) { return item.kind == form.type.attendance; };
  const auto isCounted = [&](const FormItem& item) {
    return isAttendance(item) && daysOf(card, TermTypeOfShortName(item.attendance.term));
  };
  if (std::ranges::none_of(form.items, isAttendance) || std::ranges::any_of(form.items, isCounted)) return;
  WarningBox(
      "Attendance stays empty on these report cards, because their grading periods have no last school day yet.  In "
      "Grades > Reports > Report Cards, choose each period that is over, and enter the number of its last day (for Qtr "
      "1 at \"Q1 End:\").  Then choose a student, and press OK to save it.");
}

std::string AttendanceCellText(const FormValues& v, const FormItem& item) {
  const auto& [figure, type, term] = item.attendance;
  const std::optional<DayRange> days = daysOf(*v.card, TermTypeOfShortName(term));
  if (!days) return "";
  const auto counted = AttendanceTally({*days}, [&](int) { return v.student.attendance; }).student(v.student.slot);
  if (!counted) return "";
  const auto ofType = [&](std::size_t excused, std::size_t unexcused, std::size_t both) {
    return counted->values[type == 'E' ? excused : type == 'U' ? unexcused : both];
  };
  if (figure == 'A') return Fmt("%.1f", ofType(TallyOf::DaysAbsentExc, TallyOf::DaysAbsentUnx, TallyOf::DaysAbsent));
  if (figure == 'T')
    return Fmt("%d", static_cast<int>(ofType(TallyOf::TardiesExc, TallyOf::TardiesUnx, TallyOf::Tardies)));
  return Fmt("%.1f", counted->values[TallyOf::DaysPresent]);
}

std::string ResultText(const CardValues& card, const SBItemReference& sb) {
  const SBResult* result = latestResult(card, sb);
  return result ? SBResult_Symbol(*card.definitions, *result) : "";
}

std::string ResultComment(const CardValues& card, const SBItemReference& sb) {
  const SBResult* result = latestResult(card, sb);
  return result ? result->comment.str() : "";
}

}  // namespace forms
