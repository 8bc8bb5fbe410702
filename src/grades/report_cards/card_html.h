#pragma once
// Window: report cards as web pages, one after the other in one file.
#include "grades/report_cards/card_run.h"

namespace grades {
bool WriteReportCardRunHtml(const CardRun&);  // asks for the file. False: canceled, or the user has been told
}
