#pragma once
// Window: report cards for a spreadsheet: a line for each grade, complete in itself.
#include "grades/report_cards/card_run.h"

namespace grades {
bool WriteReportCardRunText(const CardRun&);  // asks for the file. False: canceled, or the user has been told
}
