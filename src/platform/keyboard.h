#pragma once

// Whether Alt is held at this moment, for what no hit tells: a command chosen from a menu. With a hit, ask Dlg_Event().
bool Key_IsAltDown();
