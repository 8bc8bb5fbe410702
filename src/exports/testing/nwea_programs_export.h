#pragma once
// Window: the file that tells NWEA which special programs each student takes part in.

void ExportSPFData();
