#pragma once
// Window: Export NWEA CRF Data: the class roster file that NWEA reads before a testing season.
void ExportNweaCrfCommand();
