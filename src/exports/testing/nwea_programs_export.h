#pragma once
// Window: the file that tells NWEA in which special programs each student takes part.

void ExportSPFData();
