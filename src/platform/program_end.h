#pragma once

// At the end of main: windows that have just closed are deleted while the toolkit is whole, and not by its remains.
void Program_End();
