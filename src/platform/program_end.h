#pragma once

// Call at the end of main. Deletes windows that have just closed, while the toolkit still works.
void Program_End();
