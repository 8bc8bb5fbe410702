#pragma once
// Window: the Carl Perkins file, and the same data as a report.

void WritePerkinsFile();
void RunPerkinsReport();
