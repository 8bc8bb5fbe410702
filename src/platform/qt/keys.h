#pragma once
// What a key means wherever it is typed.
#include "platform/qt/ui.h"

int Key_CodeOf(const QKeyEvent&);       // as Dlg_MapKey has it; 0: it has none
bool Key_IsLetter(const QKeyEvent&);    // or a digit
bool Key_IsMnemonic(const QKeyEvent&);  // Alt and a letter. AltGr comes as neither, or as Ctrl and Alt
bool Key_LeadsOut(const QKeyEvent&);    // of the item, or with Ctrl of its pane
bool Key_LeadsTo(const QWidget* field, const QKeyEvent&);        // by the letter of its own label
QPushButton* Key_ButtonFor(const DlgWindow&, const QKeyEvent&);  // null: it is no button's letter
