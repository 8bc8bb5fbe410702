#pragma once
// Window: the Carl Perkins file, and the same as a report.

void WritePerkinsFile();
void RunPerkinsReport();
