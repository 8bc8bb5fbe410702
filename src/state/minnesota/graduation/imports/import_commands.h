#pragma once
// Window: the commands that import graduation standards.

void ImportGradStandardsFrom2ndBuilding();

// These only say that they are unavailable.
void ImportTestResultsRetired();
void ImportGradStandardsTFiles();
