#pragma once
// Window: the designer of report cards.
void RunDesignReportCardForms();  // the command
