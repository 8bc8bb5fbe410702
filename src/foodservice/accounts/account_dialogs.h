#pragma once
// Window: the small dialogs that ask for a deposit, a date or a note. None: cancelled.
#include <optional>
#include <string>
#include <string_view>

#include "foodservice/lunch_rows.h"
#include "platform/fields.h"

// A date that lies in one of the school year's two calendar years, or in so many before.
DateRule lunchDateRule(int yearsBefore);
constexpr const char* NotInSchoolYearText = "This date is not valid for the current school year.";

constexpr IntRange LimitCents{-2'000'000'000, 2'000'000'000};  // what a limit of a balance may be

enum class Money { Deposit, Refund };
std::optional<LunchRow> NewStudentDepositDialog(Money);  // also for a family; a refund is negative
struct FamilyDeposit {
  LunchRow row;
  bool toFamily;  // else to the student
};
std::optional<FamilyDeposit> NewFamilyDepositDialog();

struct DateQuestion {
  std::string_view title = {}, prompt = {};  // empty: those of a status change
  std::optional<Seconds1904> date = {};      // proposed; 0: today; none: the last answer to a question without one
  int yearsBefore = 1;
};
std::optional<Seconds1904> StatusChangeEffectiveDateDialog(const DateQuestion& = {});
std::optional<Seconds1904> LunchStatusChangeDateDialog();  // of the windows' status popups
std::optional<Seconds1904> AskDeterminationDate();

enum class NoteFor { Student, Family };
std::optional<LunchRow> LunchStatusRecordDialog(NoteFor);  // date and type

bool BalanceDiscrepancyDialog();  // true: "Update Balance"

// The text of a notice, with CR at the ends of its lines. What the user saves there is kept at once, whatever becomes
// of the open transaction.
std::optional<std::string> LunchNoticeMessageDialog();
