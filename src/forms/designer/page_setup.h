#pragma once
// Window: paper and orientation of a designed form: 1 portrait, 2 landscape; 1 letter, 2 legal. False: canceled,
// nothing changed.
bool PageSetupDialog(int& orientation, int& formSize);
