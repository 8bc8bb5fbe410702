#pragma once
// Window: the command Report Cards, and the report card file of Export All Files.
#include "grades/report_cards/card_options.h"

void RunReportCards();
void PrintReportCards(const ReportCardOptions&);  // after LoadReportCardTables: the preview, and from there the files

// Exports every member of the building as of the end of the year, with the averages that Report Cards printed last.
// Reads what it needs and asks for the file. False: canceled, or the user has been told why there is no file.
bool ExportReportCardText();
