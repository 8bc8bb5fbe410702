#pragma once

// The command: copies last year's definitions to the open building, unless it has any. Results are not copied.
void ImportSBDefinitionsFromPriorYear();
