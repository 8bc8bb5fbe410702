#pragma once
// What a key means wherever it is typed.
#include "platform/qt/ui.h"

int Key_CodeOf(const QKeyEvent&);     // as in Dlg_MapKey; 0: it has none
bool Key_IsLetter(const QKeyEvent&);  // or a digit
// Alt and a letter. AltGr comes as neither, or as Ctrl and Alt. Digits don't count: when 25.00 is typed after Alt+T,
// Alt may still be down at the 2.
bool Key_IsMnemonic(const QKeyEvent&);
void Key_Press(QAbstractButton&);                          // when its letter is typed
bool Key_IsText(const QKeyEvent&);                         // a character or blank
bool Key_LeadsOut(const QKeyEvent&);                       // out of the item, or with Ctrl out of its pane
bool Key_LeadsTo(const QWidget* field, const QKeyEvent&);  // by the letter of its own label
