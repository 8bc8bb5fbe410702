#pragma once
// Window: low balance notices, on paper and by e-mail.
#include "foodservice/balances/account_balances.h"

namespace foodservice {
struct NoticeOptions : BalanceChoice {
  enum { OneUp = 1, WithAddress, TwoUp };
  enum { ByName = 1, ByGrade, ByAdvisor };
  int formHeight = OneUp, sortBy = ByName;
  int building = 0;  // index in BuildingTable; 0: all
  bool email = false, includeInactive = false;
  FixedText<50> replyTo;
  std::string message;  // lines end with CR
  bool operator==(const NoticeOptions&) const = default;
};

// One account's notice to one addressee.
struct Notice {
  const BalanceAccount* account;
  ContactRecord addressee;  // may be empty
  bool emailed = false;
  std::string problem{};  // why it wasn't e-mailed, or which addresses failed
};

struct NoticeRun {
  const NoticeOptions& options;
  const AccountBalances& balances;
  std::vector<Notice> notices;
  bool isProposal = false;  // nothing has been sent yet: the pages show all notices

  bool willBeEmailed(const Notice& notice) const { return isProposal && !Str_Trim(notice.addressee.Email).empty(); }
  std::string greeting(const BalanceAccount&) const;
  std::int64_t sumOf(std::span<const int> students) const;
};

void emailNotices(NoticeRun&);            // marks those that went out
void drawEmailSummary(const NoticeRun&);  // lists those that were sent, or will be
}  // namespace foodservice

void LaunchLowBalanceNotices();
void BuildLowBalanceNotices(const foodservice::NoticeOptions&);  // load the teachers first
