#pragma once
// What a key means wherever it is typed.
#include "platform/qt/ui.h"

int Key_CodeOf(const QKeyEvent&);     // as Dlg_MapKey has it; 0: it has none
bool Key_IsLetter(const QKeyEvent&);  // or a digit
// Alt and a letter. AltGr comes as neither, or as Ctrl and Alt. Digits lead nowhere: after Alt+T, the Alt of the 2 in
// 25.00 has only not come up yet.
bool Key_IsMnemonic(const QKeyEvent&);
void Key_Press(QAbstractButton&);                          // by its letter
bool Key_IsText(const QKeyEvent&);                         // a character or blank
bool Key_LeadsOut(const QKeyEvent&);                       // of the item, or with Ctrl of its pane
bool Key_LeadsTo(const QWidget* field, const QKeyEvent&);  // by the letter of its own label
