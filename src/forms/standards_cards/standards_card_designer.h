#pragma once
// Window: the designer of standards and benchmarks report cards.
void DesignSBReportCardsCommand();
