#pragma once
// Window: edits, prints and exports the STAR or Carl Perkins codes of all courses.

void StarAssignCodesDialog();
void PerkinsCodesDialog();
