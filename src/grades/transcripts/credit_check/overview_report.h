#pragma once
// Window: Credit Check Overview: who of a class lacks credits, in each group of courses and in all.

struct CreditCheckOverviewOptions {
  int gradYear = 0;
  bool assumePass = true;  // those who lack only what they are registered for are not listed
  bool operator==(const CreditCheckOverviewOptions&) const = default;
};
void CreditCheckOverviewCommand();
void CreditCheckOverview_Run(const CreditCheckOverviewOptions&);  // the preview
