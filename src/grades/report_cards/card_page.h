#pragma once
// Window: report cards on paper.
#include "grades/report_cards/card_run.h"
#include "grades/report_cards/card_sheet.h"

namespace grades {

CardPaper reportCardPaper();  // as the formatting options say
// Starts on the sheet's first line. False: some courses had no room.
bool drawReportCard(const CardRun&, const Card&, const ContactRecord& addressee, const CardSheet&);
void drawReportCards(const CardRun&);  // the page procedure

}  // namespace grades
