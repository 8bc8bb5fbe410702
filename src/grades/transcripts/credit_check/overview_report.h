#pragma once
// Window: Credit Check Overview: which students of a class lack credits, in each group of courses and overall.

struct CreditCheckOverviewOptions {
  int gradYear = 0;
  bool assumePass = true;  // omits students who lack only what they are registered for
  bool operator==(const CreditCheckOverviewOptions&) const = default;
};
void CreditCheckOverviewCommand();
void CreditCheckOverview_Run(const CreditCheckOverviewOptions&);  // the preview
