#pragma once
// Window: the small dialogs that ask for a deposit, a date or a note. None: canceled.
#include <optional>
#include <string>
#include <string_view>

#include "foodservice/lunch_rows.h"
#include "platform/fields.h"

// A date in one of the school year's two calendar years, or up to `yearsBefore` years earlier.
DateRule lunchDateRule(int yearsBefore);
constexpr const char* NotInSchoolYearText = "This date is not valid for the current school year.";

constexpr IntRange LimitCents{-2'000'000'000, 2'000'000'000};  // allowed range for a balance limit

enum class Money { Deposit, Refund };
std::optional<LunchRow> NewStudentDepositDialog(Money);  // also for a family; a refund is negative
struct FamilyDeposit {
  LunchRow row;
  bool toFamily;  // false: to the student
};
std::optional<FamilyDeposit> NewFamilyDepositDialog();

struct DateQuestion {
  std::string_view title = {}, prompt = {};  // empty: those of a status change
  std::optional<Seconds1904> date = {};      // proposed; 0: today; none: the last answer to a question with no date
  int yearsBefore = 1;
};
std::optional<Seconds1904> StatusChangeEffectiveDateDialog(const DateQuestion& = {});
std::optional<Seconds1904> LunchStatusChangeDateDialog();  // for the windows' status popups
std::optional<Seconds1904> AskDeterminationDate();

enum class NoteFor { Student, Family };
std::optional<LunchRow> LunchStatusRecordDialog(NoteFor);  // date and type

bool BalanceDiscrepancyDialog();  // true: "Update Balance"

// The text of a notice; its lines end with CR. If the user clicks Save there, it is stored right away.
std::optional<std::string> LunchNoticeMessageDialog();
