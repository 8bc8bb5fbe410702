#pragma once
// Window: labels with a student's name and a number in Code 39, for the scanner at the point of sale.

void LaunchPrintBarcodes();
