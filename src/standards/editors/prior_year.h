#pragma once

// The command: the open building's definitions begin as a copy of last year's, unless it has any. Results stay behind.
void ImportSBDefinitionsFromPriorYear();
