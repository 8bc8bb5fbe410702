#pragma once
// Window: the commands that bring graduation standards in.

void ImportGradStandardsFrom2ndBuilding();

// These only say that they don't.
void ImportTestResultsRetired();
void ImportGradStandardsTFiles();
