#pragma once
// Window: the codes of all courses, to edit, print and export: those of STAR, and those of Carl Perkins.

void StarAssignCodesDialog();
void PerkinsCodesDialog();
