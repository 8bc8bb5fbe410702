#pragma once
// Items on both types of report cards: attendance figures, and results for standards and benchmarks.
#include <span>
#include <string>
#include <string_view>

#include "forms/form_items.h"
#include "session/terms.h"
#include "sql/tables/Sql_SysInfo.h"

struct Card;

// What a report card shows about a student besides the fields that all forms have.
struct CardValues {
  TermType term;  // the card covers all up to its end
  EndingDayNumbers endingDays;
  const SBDefinitions* definitions = nullptr;  // none: the form has no item for them
  std::span<const SBResult> results = {};
  const Card* grades = nullptr;  // none on standards report cards
};

namespace forms {
TermType TermTypeOfShortName(std::string_view);  // "Q1"; none: no such term
std::string NextTermCode(std::string_view);      // "Q2" after "Q1", "Yr" after the last one; others are unchanged

constexpr const char* AttendanceFigureName(char figure) {
  return figure == 'A' ? "Days Absent" : figure == 'T' ? "Times Tardy" : "Days Present";
}

// On the design surface.
std::string AttendanceLabel(const FormItem&), ResultLabel(const FormItem&), CommentLabel(const FormItem&);
std::string ResultOwner(const Form&, const FormItem&);         // "Reading: Knows letters"
std::string AttendanceCounted(const Form&, const FormItem&);   // "Days Absent, Excused"
bool StepAttendance(const Form&, FormItem& copy, bool right);  // right: the next term; down: the next figure

// On paper.
bool ReadCardEndingDays(EndingDayNumbers&);                          // false: the user has been told
void WarnOfMissingEndingDays(const Form&, const CardValues&);        // if no attendance can be counted
std::string AttendanceCellText(const FormValues&, const FormItem&);  // empty for a term that has not ended
// From the latest result of this school year; empty: there is none.
std::string ResultText(const CardValues&, const SBItemReference&),
    ResultComment(const CardValues&, const SBItemReference&);
}  // namespace forms
