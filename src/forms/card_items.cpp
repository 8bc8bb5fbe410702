#include "forms/card_items.h"

namespace forms {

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

void StepAttendance(const Form&, FormItem& copy, bool right) {
  AttendanceCriteria& counted = copy.attendance;
  if (right) {
    counted.term = NextTermCode(counted.term);
  } else if (counted.figure == 'P') {
    counted.figure = 'A';
    counted.type = 'B';
  } else {
    counted.figure = counted.figure == 'A' ? 'T' : 'P';
  }
}

}  // namespace forms
